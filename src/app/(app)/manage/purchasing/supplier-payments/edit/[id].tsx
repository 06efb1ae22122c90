import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchMoneyNodes } from '@/core/company/moneyPlaces';
import { hasPerm, useAuthStore } from '@/core/session';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { bakuDay } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { amountOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { ReasonSection } from '@/ui/reasonSection';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { correctionErr } from '@/workspaces/finance/errors';
import { apcErr, paymentChangeable, SupplierPaymentFacts } from '@/workspaces/purchasing/payment/correction';
import { editSupplierPayment, fetchSupplierPayment, type SupplierPayment } from '@/workspaces/purchasing/payments';

const editErr = correctionErr(apcErr);
const START = { amount: '', desk: null as string | null, reference: '', note: '', date: '' };
const formOf = (p: SupplierPayment): typeof START => ({
  amount: String((p.currency_code && p.amount_fc) || p.amount),
  desk: p.cash_location_id ?? null,
  reference: p.reference ?? '',
  note: p.note ?? '',
  date: bakuDay(p.created_at),
});

export default function SupplierPaymentEditScreen() {
  const { id } = useParams<{ id: string }>();
  return <Edit key={id} id={id} />;
}

function Edit({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/purchasing/supplier-payments');
  const allowed = useAuthStore(({ claims }) => hasPerm(claims, 'ap.payment.edit'));
  const record = useForm(() => fetchSupplierPayment(id), formOf, START, {
    errorText: editErr,
    terms: (payment) => [payment.status, formOf(payment)],
  });
  const { data: p, form, set } = record;
  const desks = (useFresh(fetchMoneyNodes, { focus: false }).data ?? []).filter((node) => node.active !== false);
  const [reason, setReason] = useState('');
  if (!p) return <PageState error={record.error} onRetry={record.reload} />;

  const may = allowed && paymentChangeable(p);
  const currency = p.currency_code;
  const save = () =>
    record.act(
      'save',
      () =>
        editSupplierPayment(id, {
          reason: reason.trim(),
          amount: amountOf(form.amount).toFixed(2),
          cash_location_id: form.desk,
          reference: form.reference.trim() || null,
          note: form.note.trim() || null,
          doc_date: form.date !== bakuDay(p.created_at) ? form.date : null,
        }),
      close,
    );
  return (
    <FormScreen
      saveLabel={t('apc.save_edit')}
      onSave={save}
      record={record}
      disabled={!may || !reason.trim() || !(amountOf(form.amount) > 0)}
    >
      <SupplierPaymentFacts p={p} />
      {!allowed && <Text style={kit.muted}>{t('apc.err.forbidden')}</Text>}
      {p.status === 'cancelled' && (
        <Notice tone="red" text={t('apc.already_cancelled', { reason: p.cancel_reason ?? '' })} />
      )}
      {may && (
        <>
          <Notice tone="orange" text={t('apc.edit_payment_hint')} />
          <FormSection icon="cash" title={t('apc.edit_payment_title')}>
            <MoneyField
              label={currency ? `${t('apc.amount')} (${currency})` : t('apc.amount')}
              required
              value={form.amount}
              onChange={(amount) => set({ amount })}
              comma="keep"
              placeholder="0.00"
              helper={currency ? t('apc.currency_note', { cur: currency }) : undefined}
            />
            <DocDateField doc="supplier_payment" value={form.date} onChange={(date) => set({ date })} />
            <SelectField
              title={t('apc.desk')}
              captioned
              icon="cash-register"
              options={[
                { id: null, label: t('apc.desk_keep') },
                ...desks.map((node) => ({ id: node.id, label: node.name })),
              ]}
              selectedId={form.desk}
              onSelect={(desk) => set({ desk })}
            />
            <Field
              label={t('apc.reference')}
              value={form.reference}
              onChangeText={(reference) => set({ reference })}
              maxLength={80}
            />
            <Field
              label={t('apc.note')}
              value={form.note}
              onChangeText={(note) => set({ note })}
              maxLength={1000}
              multiline
            />
          </FormSection>
          <ReasonSection value={reason} onChange={setReason} />
        </>
      )}
    </FormScreen>
  );
}
