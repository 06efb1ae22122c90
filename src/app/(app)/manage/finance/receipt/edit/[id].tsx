import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { amountOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { ReasonSection } from '@/ui/reasonSection';
import { kit } from '@/ui/styles';
import { useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { correctionErr, paymentErr } from '@/workspaces/finance/errors';
import { correctionOf, NEW_PAY, newDayOf, PayFields, payBody, usePayDesks } from '@/workspaces/finance/payFields';
import { isCorrectable, ReceiptNotes } from '@/workspaces/finance/receipt/facts';
import { editCustomerReceipt, fetchCustomerReceipt } from '@/workspaces/finance/receipts';

const START = { ...NEW_PAY, day: '' };
const editErr = correctionErr(paymentErr);

export default function ReceiptEditScreen() {
  const { id } = useParams<{ id: string }>();
  return <Edit key={id} id={id} />;
}

function Edit({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'ar.payment.edit'));
  const record = useForm(() => fetchCustomerReceipt(id), correctionOf, START, { errorText: editErr });
  const { data: r, form, set } = record;
  const [reason, setReason] = useState('');
  const desks = usePayDesks();
  useHeader({ title: `${t('mobile.misc4.edit_title')} ${r?.doc_no ?? ''}`.trim() });
  if (!r) return <PageState error={record.error} onRetry={record.reload} />;

  const open = may && isCorrectable(r);
  const amount = amountOf(form.amount);
  const save = () =>
    record.act(
      'save',
      () =>
        editCustomerReceipt(id, {
          ...payBody(form),
          reason: reason.trim(),
          amount: amount.toFixed(2),
          doc_date: newDayOf(form),
        }),
      (next) => leave(() => router.replace({ pathname: '/manage/finance/receipt/[id]', params: { id: next } })),
    );
  return (
    <FormScreen
      saveLabel={t('mobile.misc4.edit_submit')}
      onSave={save}
      record={record}
      disabled={!open || !reason.trim() || !(amount > 0)}
    >
      {!may && <Text style={kit.muted}>{t('mobile.misc4.no_perm')}</Text>}
      <ReceiptNotes r={r} leaves />
      {open && (
        <>
          <Notice tone="orange" text={t('mobile.misc4.rc.edit_hint')} />
          <FormSection icon="cash" title={r.customer_name || t('mobile.fin2.pay.payment')}>
            <PayFields
              form={form}
              set={set}
              desks={desks}
              ownDesk={r.cash_location_name}
              receiver={false}
              noteMax={1000}
            />
          </FormSection>
          <ReasonSection value={reason} onChange={setReason} />
        </>
      )}
    </FormScreen>
  );
}
