import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { CancelForm } from '@/ui/cancelForm';
import { money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { apcErr, paymentChangeable, SupplierPaymentFacts } from '@/workspaces/purchasing/payment/correction';
import { cancelSupplierPayment, fetchSupplierPayment } from '@/workspaces/purchasing/payments';

export default function SupplierPaymentCancelScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const close = useClose('/manage/purchasing/supplier-payments');
  const allowed = useAuthStore(({ claims }) => hasPerm(claims, 'ap.payment.cancel'));
  const record = useRecord(() => fetchSupplierPayment(id), {
    question: id,
    errorText: apcErr,
    terms: ({ amount, status, advance_debts }) => [amount, status, advance_debts],
  });
  const p = record.data;
  useHeader({ title: t(p?.is_advance ? 'apc.cancel_advance' : 'apc.cancel_title_short') });
  if (!p) return <PageState error={record.error} onRetry={record.reload} />;

  const may = allowed && paymentChangeable(p);
  const blocked = may ? null : (
    <>
      {!allowed && <Text style={kit.muted}>{t('apc.err.forbidden')}</Text>}
      {p.status === 'cancelled' && (
        <Notice tone="red" text={t('apc.already_cancelled', { reason: p.cancel_reason ?? '' })} />
      )}
    </>
  );
  return (
    <CancelForm
      key={id}
      record={record}
      label={t('apc.cancel_submit')}
      hint={t('apc.cancel_payment_hint')}
      blocked={blocked}
      onSubmit={async (reason) => {
        await cancelSupplierPayment(id, reason);
        close();
      }}
    >
      <SupplierPaymentFacts p={p} />
      {may && p.is_advance && (p.advance_debts ?? []).length > 0 && (
        <Notice tone="orange" text={t('apc.advance_hint')}>
          {p.advance_debts?.map((debt, i) => (
            <InnerRow
              key={debt.payable_id}
              first={i === 0}
              title={debt.doc_no ?? '—'}
              value={money(debt.amount)}
              onPress={() =>
                router.navigate({ pathname: '/manage/purchasing/payables/[id]', params: { id: debt.payable_id } })
              }
            />
          ))}
        </Notice>
      )}
    </CancelForm>
  );
}
