import { useTranslation } from 'react-i18next';
import { fetchAccountBalances, type PayAccount } from '@/core/company/payAccounts';
import { fetchActivePlaces } from '@/core/company/places';
import { AccountChips, overdraft } from '@/ui/accountChips';
import { businessToday } from '@/ui/days';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { amountOf } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useForm } from '@/ui/useRecord';
import { hrErr } from '@/workspaces/hr/errors';
import { StaffField } from '@/workspaces/hr/kit';
import { createAdvance } from '@/workspaces/payroll/payments';

const START = { employee: '', date: '', amount: '', account: 'cash' as PayAccount, place: '', note: '' };

/** Money that an employee gets ahead of the salary. */
export default function NewAdvance() {
  const { t } = useTranslation();
  const close = useClose('/manage/hr/advances');
  const places = useFresh(fetchActivePlaces, { focus: false, errorText: hrErr });
  const record = useForm(
    async () => ({ balances: await fetchAccountBalances() }),
    () => START,
    START,
    { focus: true, terms: () => undefined, errorText: hrErr },
  );
  const { form, set } = record;
  const balances = record.data?.balances ?? null;
  const place = form.place || places.data?.[0]?.id;
  const amount = amountOf(form.amount);
  const ready = !!form.employee && !!place && amount > 0 && !overdraft(balances, form.account, amount);
  const save = () =>
    record.act(
      'save',
      () =>
        createAdvance({
          employee_id: form.employee,
          amount,
          advance_date: form.date || businessToday(),
          account: form.account,
          location_id: place ?? '',
          note: form.note.trim() || null,
        }),
      close,
    );
  return (
    <FormScreen record={record} saveLabel={t('mobile.hr2.adv.save')} disabled={!ready} onSave={save}>
      <FormSection
        icon="account-outline"
        title={t('mobile.hr2.adv.sec_who')}
        subtitle={t('mobile.hr2.adv.sec_who_sub')}
      >
        <StaffField
          required
          title={t('mobile.hr2.w.employee')}
          placeholder={t('mobile.ui.select')}
          value={form.employee}
          onChange={(employee) => set({ employee })}
        />
        <DocDateField
          doc="salary_advance"
          label={t('mobile.hr2.w.date')}
          value={form.date}
          onChange={(date) => set({ date })}
        />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.hr2.w.amount')} subtitle={t('mobile.hr2.adv.sec_money_sub')}>
        <MoneyField
          required
          label={t('mobile.hr2.w.amount')}
          placeholder="0.00"
          value={form.amount}
          onChange={(typed) => set({ amount: typed })}
        />
        <AccountChips
          label={t('mobile.hr2.pay.account')}
          texts="mobile.hr2.pay"
          value={form.account}
          onChange={(account) => set({ account })}
          balances={balances}
          amount={amount}
        />
        <ListField
          captioned
          required
          list={places}
          icon="storefront-outline"
          title={t('mobile.hr2.adv.place')}
          placeholder={t('mobile.ui.select')}
          options={(places.data ?? []).map(({ id, name }) => ({ id, label: name }))}
          selectedId={place}
          onSelect={(id) => set({ place: id ?? '' })}
        />
        <Field label={t('mobile.hr2.w.notes')} value={form.note} onChangeText={(note) => set({ note })} />
      </FormSection>
    </FormScreen>
  );
}
