import { useTranslation } from 'react-i18next';
import { ChoiceChips, Field, FormSection, ToggleRow } from '@/ui/form';
import { ListField } from '@/ui/listField';
import { Notice } from '@/ui/notice';
import { DecimalField, MoneyField } from '@/ui/numberField';
import { isBadNumber } from '@/ui/numbers';
import { useFresh } from '@/ui/useFresh';
import { svcErr } from '../errors';
import { useServiceEmployees } from '../lists';
import { answerTypeText, timeKindText, typedDec } from '../texts';
import {
  ANSWER_TYPES,
  type AnswerType,
  addExpense,
  addTask,
  addTime,
  fetchWorkOrder,
  TIME_KINDS,
  type TimeKind,
} from '../workOrders';
import { LineScreen, useLine } from './lineScreen';

/** Hours of work: the technician's, unless somebody else is chosen. */
export function NewTime({ id }: { id: string }) {
  const { t } = useTranslation();
  const line = useLine(id, { employee: null as string | null, kind: 'work' as TimeKind, hours: '1' });
  const { form, set } = line;
  const order = useFresh(() => fetchWorkOrder(id), { focus: false, errorText: svcErr });
  const people = useServiceEmployees();
  const technician = order.data?.technician_name || '—';
  const save = () => {
    const hours = typedDec(form.hours, { positive: true, isBad: isBadNumber });
    if (!hours) return line.refuse(t('mobile.svc2.err_hours'));
    const employee_id = form.employee ?? order.data?.technician_id ?? null;
    return line.save(() => addTime(id, { employee_id, hours, kind: form.kind }));
  };
  const unknown = !form.employee && !order.data; // whose hours they are
  return (
    <LineScreen line={line} right="time" waits={unknown} onSave={save}>
      {unknown && order.error && <Notice tone="red" icon="refresh" text={order.error} onPress={() => order.reload()} />}
      <FormSection icon="clock-outline" title={t('mobile.svc2.time.title')}>
        <ListField
          list={people}
          captioned
          title={t('mobile.svc2.time.employee')}
          options={[{ id: null, label: technician }, ...(people.data ?? [])]}
          selectedId={form.employee}
          onSelect={(employee) => set({ employee })}
          placeholder={technician}
        />
        <ChoiceChips
          label={t('mobile.svc2.time.kind')}
          options={TIME_KINDS}
          selected={form.kind}
          onSelect={(kind) => set({ kind })}
          labelOf={timeKindText}
        />
        <DecimalField label={t('mobile.svc2.time.hours')} value={form.hours} onChange={(hours) => set({ hours })} />
      </FormSection>
    </LineScreen>
  );
}

export function NewExpense({ id }: { id: string }) {
  const { t } = useTranslation();
  const line = useLine(id, { category: '', amount: '', billable: false });
  const { form, set } = line;
  const save = () => {
    const amount = typedDec(form.amount, { positive: true });
    if (!amount) return line.refuse(t('mobile.svc2.err_amount'));
    return line.save(() => addExpense(id, { category: form.category.trim() || null, amount, billable: form.billable }));
  };
  return (
    <LineScreen line={line} right="expense" onSave={save}>
      <FormSection icon="cash-minus" title={t('mobile.svc2.exp.title')}>
        <Field
          label={t('mobile.svc2.exp.category')}
          placeholder={t('mobile.svc2.exp.category_ph')}
          value={form.category}
          onChangeText={(category) => set({ category })}
        />
        <MoneyField
          required
          label={t('mobile.svc2.exp.amount')}
          placeholder="0.00"
          value={form.amount}
          onChange={(amount) => set({ amount })}
        />
        <ToggleRow
          title={t('mobile.svc2.exp.billable')}
          value={form.billable}
          onChange={(billable) => set({ billable })}
        />
      </FormSection>
    </LineScreen>
  );
}

/** A task for the checklist. */
export function NewTask({ id }: { id: string }) {
  const { t } = useTranslation();
  const line = useLine(id, { title: '', answer_type: 'check' as AnswerType, required: false });
  const { form, set } = line;
  const save = () => {
    const title = form.title.trim();
    if (!title) return line.refuse(t('mobile.svc2.task.err_title'));
    return line.save(() => addTask(id, { ...form, title }));
  };
  return (
    <LineScreen line={line} right="create" onSave={save}>
      <FormSection icon="playlist-check" title={t('mobile.svc2.task.title')}>
        <Field
          required
          label={t('mobile.svc2.task.title_field')}
          value={form.title}
          onChangeText={(title) => set({ title })}
        />
        <ChoiceChips
          label={t('mobile.svc2.task.answer_type')}
          options={ANSWER_TYPES}
          selected={form.answer_type}
          onSelect={(answer_type) => set({ answer_type })}
          labelOf={answerTypeText}
        />
        <ToggleRow
          title={t('mobile.svc2.task.required')}
          value={form.required}
          onChange={(required) => set({ required })}
        />
      </FormSection>
    </LineScreen>
  );
}
