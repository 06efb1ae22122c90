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
import { useAction } from '@/ui/useAction';
import { useLeave } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useStay } from '@/ui/useStay';
import { paymentErr } from '@/workspaces/finance/kit';
import { correctionOf, NEW_PAY, newDayOf, PayFields, payBody, usePayDesks } from '@/workspaces/finance/payFields';
import { isCorrectable, ReceiptNotes } from '@/workspaces/finance/receipt/facts';
import { editCustomerReceipt, fetchCustomerReceipt } from '@/workspaces/finance/receipts';

const START = { ...NEW_PAY, day: '' };

export default function ReceiptEditScreen() {
  const { id } = useParams<{ id: string }>();
  return <Edit key={id} id={id} />;
}

function Edit({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'ar.payment.edit'));
  const { data: r, error: unread, reload } = useFresh(() => fetchCustomerReceipt(id));
  const { form, set } = useFill(r, correctionOf, START);
  const [reason, setReason] = useState('');
  const desks = usePayDesks();
  const { busy, error, run } = useAction(paymentErr);
  const off = busy !== null;
  useStay(off);
  useHeader({ title: `${t('mobile.misc4.edit_title')} ${r?.doc_no ?? ''}`.trim() });
  if (!r) return <PageState error={unread} onRetry={reload} />;

  const open = may && isCorrectable(r);
  const amount = amountOf(form.amount);
  const save = () =>
    run('save', async () => {
      const next = await editCustomerReceipt(id, {
        ...payBody(form),
        reason: reason.trim(),
        amount: amount.toFixed(2),
        doc_date: newDayOf(form),
      });
      leave(() => router.replace({ pathname: '/manage/finance/receipt/[id]', params: { id: next } }));
    });
  return (
    <FormScreen
      saveLabel={t('mobile.misc4.edit_submit')}
      onSave={save}
      saving={off}
      disabled={!open || !reason.trim() || !(amount > 0)}
      error={error}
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
              disabled={off}
            />
          </FormSection>
          <ReasonSection value={reason} onChange={setReason} disabled={off} />
        </>
      )}
    </FormScreen>
  );
}
