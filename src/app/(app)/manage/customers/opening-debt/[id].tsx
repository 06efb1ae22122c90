import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { DateField } from '@/ui/dateField';
import { tell } from '@/ui/dialog';
import { Across, ChoiceChips, FormSection } from '@/ui/form';
import { money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { MoneyField } from '@/ui/numberField';
import { isBadAmount, sumMoney } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { createOpeningDebt, OPENING_BUCKETS } from '@/workspaces/customers/accounts';
import { fetchCustomerProfile } from '@/workspaces/customers/customers';
import { custErr } from '@/workspaces/customers/errors';

const NOTHING = { amount: '', invoice: '', due: '', asOf: '', d0_30: '', d31_60: '', d61_90: '', d90: '' };

/** What a customer owes from before the company used the system. */
export default function OpeningDebt() {
  const { t } = useTranslation();
  const close = useClose('/manage/customers/list');
  const { id } = useParams<{ id: string }>();
  const { data: customer } = useFresh(() => fetchCustomerProfile(id), { question: id, focus: false });
  const record = useForm<never, typeof NOTHING>(null, () => NOTHING, NOTHING, {
    errorText: (e) => custErr(e, 'mobile.cust3.br.err'),
  });
  const { form, set } = record;
  const [mode, setMode] = useState<'buckets' | 'date'>('buckets');

  const name = customer?.name || customer?.phone;
  useHeader({ title: [t('mobile.cust3.od.title'), name].filter(Boolean).join(' · ') });

  const typed = mode === 'date' ? [form.amount] : OPENING_BUCKETS.map((group) => form[group]);
  const total = sumMoney(typed);
  const ready = total > 0 && !isBadAmount(...typed);
  const save = () => {
    const { amount, invoice, due, asOf } = form;
    const debt =
      mode === 'date'
        ? { customer_id: id, amount, invoice_date: invoice || null, due_date: due || null }
        : {
            customer_id: id,
            as_of: asOf || null,
            d0_30: form.d0_30 || null,
            d31_60: form.d31_60 || null,
            d61_90: form.d61_90 || null,
            d90: form.d90 || null,
          };
    return record.act(
      'save',
      () => createOpeningDebt(debt),
      () => {
        tell(t('mobile.cust3.od.saved'));
        close();
      },
    );
  };
  const amountField = (field: 'amount' | (typeof OPENING_BUCKETS)[number], required = false) => (
    <MoneyField
      key={field}
      label={t(`mobile.cust3.od.${field}`)}
      required={required}
      comma="first"
      placeholder="0.00"
      value={form[field]}
      onChange={(text) => set({ [field]: text })}
    />
  );
  return (
    <FormScreen saveLabel={t('mobile.cust3.od.save')} onSave={save} record={record} disabled={!id || !ready}>
      <FormSection icon="file-clock-outline" title={t('mobile.cust3.od.title')} subtitle={t('mobile.cust3.od.hint')}>
        {!!name && <Text style={kit.strong}>{name}</Text>}
        <ChoiceChips
          options={['buckets', 'date'] as const}
          selected={mode}
          onSelect={setMode}
          labelOf={(one) => t(`mobile.cust3.od.mode_${one}`)}
        />
      </FormSection>
      {mode === 'date' ? (
        <FormSection>
          {amountField('amount', true)}
          <DateField
            sheet
            clearable
            label={t('mobile.cust3.od.invoice_date')}
            value={form.invoice}
            onChange={(invoice) => set({ invoice })}
          />
          <DateField
            sheet
            clearable
            label={t('mobile.cust3.od.due_date')}
            value={form.due}
            onChange={(due) => set({ due })}
          />
        </FormSection>
      ) : (
        <FormSection>
          <DateField
            sheet
            clearable
            label={t('mobile.cust3.od.as_of')}
            value={form.asOf}
            onChange={(asOf) => set({ asOf })}
          />
          <Across>{OPENING_BUCKETS.slice(0, 2).map((group) => amountField(group))}</Across>
          <Across>{OPENING_BUCKETS.slice(2).map((group) => amountField(group))}</Across>
          <Pair label={t('mobile.cust3.od.total')} value={money(total)} bold="both" line="above" />
        </FormSection>
      )}
    </FormScreen>
  );
}
