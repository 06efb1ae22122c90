import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field } from '@/ui/form';
import { parseDmy } from '@/ui/format';
import { type ChoiceProps, SearchField } from '@/ui/listField';
import { searchServiceCustomers, searchServiceProducts } from './lists';
import { priorityText } from './texts';
import { PRIORITIES, type Priority } from './workOrders';

// Choices from what is too long to load: the server finds at most thirty. `value` and `onChange` have the id and the name;
// with `none`, such as "—", the choice can be taken back.

type Props = Omit<ChoiceProps, 'title'> & { title?: string };

export function CustomerField(field: Props) {
  const { t } = useTranslation();
  return (
    <SearchField
      title={t('mobile.svc2.wo.customer')}
      placeholder={t('mobile.svc2.pick')}
      {...field}
      search={searchServiceCustomers}
    />
  );
}

export function ProductField(field: Props) {
  const { t } = useTranslation();
  return (
    <SearchField
      title={t('mobile.svc2.mat.product')}
      placeholder={t('mobile.svc2.pick')}
      {...field}
      search={searchServiceProducts}
      asTyped
    />
  );
}

type Job = { service_type: string; priority: Priority };
type JobProps = { form: Job; set: (change: Partial<Job>) => void };

/** What kind of work it is, and how urgent. */
export function JobFields({ form, set }: JobProps) {
  const { t } = useTranslation();
  return (
    <>
      <Field
        label={t('mobile.svc2.wo.service_type')}
        placeholder={t('mobile.svc2.wo.service_type_ph')}
        value={form.service_type}
        onChangeText={(service_type) => set({ service_type })}
      />
      <ChoiceChips
        label={t('mobile.svc2.wo.priority')}
        options={PRIORITIES}
        selected={form.priority}
        onSelect={(priority) => set({ priority })}
        labelOf={priorityText}
      />
    </>
  );
}

const WHOLE = 10; // "31.12.2026": nobody is still typing that

type DayProps = { label: string; value: string; onChange: (text: string) => void };

/** A day typed as day, month and year. The form keeps the text, and reads it with `parseDmy`. */
export function DayText({ label, value, onChange }: DayProps) {
  const { t } = useTranslation();
  const isWrong = value.trim().length >= WHOLE && !parseDmy(value);
  return (
    <Field
      label={label}
      placeholder={t('mobile.svc2.date_ph')}
      keyboardType="phone-pad"
      value={value}
      onChangeText={onChange}
      fault={isWrong ? t('mobile.svc2.err_date') : undefined}
    />
  );
}
