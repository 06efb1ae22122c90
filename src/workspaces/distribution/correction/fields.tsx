import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { Field, FormSection } from '@/ui/form';
import { fmtDate } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { Pair } from '@/ui/pair';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import type { CorrectionDraft } from './rules';

type Props = {
  form: CorrectionDraft;
  set: (change: Partial<CorrectionDraft>) => void;
  options: { id: string; label: string }[];
  editable: boolean;
};

/** Whose shop and debt are corrected, and why. */
export function CorrectionFields({ form, set, options, editable }: Props) {
  const { t } = useTranslation();
  const today = useToday();
  const ph = (text: string) => (editable ? text : undefined);
  return (
    <FormSection icon="account-outline" title={t('mobile.dist4.dad.customer')}>
      {editable ? (
        <>
          <SelectField
            title={t('mobile.dist4.dad.customer')}
            icon="storefront-outline"
            placeholder={t('mobile.dist4.dad.pick_customer')}
            options={options}
            selectedId={form.customer ?? undefined}
            onSelect={(customer) => set({ customer })}
          />
          <DateField
            sheet
            label={t('mobile.dist4.dad.date')}
            required
            value={form.date || today}
            onChange={(date) => set({ date })}
          />
        </>
      ) : (
        <>
          <Text style={kit.text}>{options.find(({ id }) => id === form.customer)?.label}</Text>
          <Pair label={t('mobile.dist4.dad.date')} value={fmtDate(form.date)} />
        </>
      )}
      <MoneyField
        label={t('mobile.dist4.dad.debt_change')}
        helper={ph(t('mobile.dist4.dad.debt_hint'))}
        placeholder="0.00"
        comma="first"
        minus
        value={form.debt}
        onChange={(debt) => set({ debt })}
      />
      <Field
        label={t('mobile.dist4.dad.reason')}
        required={editable}
        placeholder={ph(t('mobile.dist4.dad.reason_ph'))}
        value={form.reason}
        onChangeText={(reason) => set({ reason })}
      />
      <Field
        label={t('mobile.dist4.dad.reference')}
        placeholder={ph(t('mobile.dist4.dad.reference_ph'))}
        value={form.reference}
        onChangeText={(reference) => set({ reference })}
      />
      <Field label={t('mobile.dist4.dad.note')} value={form.note} onChangeText={(note) => set({ note })} />
    </FormSection>
  );
}
