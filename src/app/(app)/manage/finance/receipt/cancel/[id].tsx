import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { CancelForm } from '@/ui/cancelForm';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { paymentErr } from '@/workspaces/finance/errors';
import { isCorrectable, ReceiptFacts, ReceiptNotes } from '@/workspaces/finance/receipt/facts';
import { cancelCustomerReceipt, fetchCustomerReceipt } from '@/workspaces/finance/receipts';

export default function ReceiptCancelScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const close = useClose({ pathname: '/manage/finance/receipt/[id]', params: { id } });
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'ar.payment.cancel'));
  const record = useRecord(() => fetchCustomerReceipt(id), {
    question: id,
    errorText: paymentErr,
    terms: ({ amount, method, cash_location_id }) => [amount, method, cash_location_id],
  });
  const r = record.data;
  useHeader({ title: `${t('mobile.misc4.cancel_title')} ${r?.doc_no ?? ''}`.trim() });
  if (!r) return <PageState error={record.error} onRetry={record.reload} />;

  const blocked = !may ? (
    <Text style={kit.muted}>{t('mobile.misc4.no_perm')}</Text>
  ) : isCorrectable(r) ? null : (
    <ReceiptNotes r={r} leaves />
  );
  return (
    <CancelForm
      key={id}
      record={record}
      label={t('mobile.misc4.cancel_submit')}
      hint={t('mobile.misc4.rc.cancel_hint')}
      confirm={t('mobile.misc4.br.cancel')}
      blocked={blocked}
      onSubmit={async (reason) => {
        await cancelCustomerReceipt(id, reason);
        close();
      }}
    >
      <ReceiptFacts r={r} />
    </CancelForm>
  );
}
