import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { fetchEmployees } from '@/core/company/employees';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { Field, FieldLabel, FormSection } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { MonthStepper } from '@/ui/monthPicker';
import { useClose } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { hrErr } from '@/workspaces/hr/errors';
import { PayFields, usePayForm } from '@/workspaces/payroll/payForm';
import { paySalary } from '@/workspaces/payroll/payments';

type Paid = { id: string; name: string | null; monthly_salary: Amount | null };
/** Those who have left are paid their last salary, too. */
const fetchPaid = () => fetchEmployees<Paid>(({ id, name, monthly_salary }) => ({ id, name, monthly_salary }), true);

/** One employee's salary, paid by itself. */
export default function NewSalaryPayment() {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/salary');
  const thisMonth = useToday().slice(0, 7);
  const staff = useFresh(fetchPaid, { focus: false, errorText: hrErr });
  const pay = usePayForm({ month: '' });
  const { record, amount } = pay;
  const { form, set } = record;
  const period = form.month || thisMonth;
  const choose = (employee: string | null) => {
    const salary = staff.data?.find((one) => one.id === employee)?.monthly_salary;
    set({ employee: employee ?? '', ...(salary != null && { amount: Number(salary).toFixed(2) }) });
  };
  const save = () =>
    record.act(
      'save',
      () =>
        paySalary({
          employee_id: form.employee,
          employee: staff.data?.find((one) => one.id === form.employee)?.name ?? undefined,
          period,
          amount,
          account: form.account,
          note: form.note.trim() || null,
          doc_date: form.date || businessToday(),
        }),
      close,
    );
  return (
    <FormScreen record={record} saveLabel={t('mobile.hr2.pay.save')} disabled={!pay.ready} onSave={save}>
      <FormSection
        icon="account-outline"
        title={t('mobile.hr2.adv.sec_who')}
        subtitle={t('mobile.hr2.pay.sec_who_sub')}
      >
        <ListField
          captioned
          required
          list={staff}
          icon="account-outline"
          title={t('mobile.hr2.w.employee')}
          placeholder={t('mobile.ui.select')}
          options={(staff.data ?? []).map(({ id, name, monthly_salary }) => ({
            id,
            label: joined(name || '—', monthly_salary != null && money(monthly_salary)),
          }))}
          selectedId={form.employee || undefined}
          onSelect={choose}
        />
        <FieldLabel required>{t('mobile.hr2.w.period')}</FieldLabel>
        <MonthStepper period={period} onChange={(month) => set({ month })} />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.hr2.w.pay')}>
        <DocDateField doc="salary_payment" value={form.date} onChange={(date) => set({ date })} />
        <PayFields {...pay} />
        <Field label={t('mobile.hr2.note')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
