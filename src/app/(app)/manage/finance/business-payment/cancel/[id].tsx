import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { CancelForm } from '@/ui/cancelForm';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { BusinessFacts } from '@/workspaces/finance/businessPayment/facts';
import { cancelBusinessPayment, fetchBusinessPayment } from '@/workspaces/finance/businessPayments';
import { paymentErr } from '@/workspaces/finance/errors';

export default function BusinessPaymentCancelScreen() {
  const { t } = useTranslation();
  const { id } = useParams<{ id: string }>();
  const close = useClose({ pathname: '/manage/finance/business-payment/view/[id]', params: { id } });
  const may = useAuthStore(({ claims }) => hasPerm(claims, 'ar.payment.cancel'));
  const record = useRecord(() => fetchBusinessPayment(id), {
    question: id,
    errorText: paymentErr,
    terms: ({ amount, method, cash_location_id, lines }) => [amount, method, cash_location_id, lines],
  });
  const p = record.data;
  useHeader({ title: `${t('mobile.misc4.cancel_title')} ${p?.doc_no ?? ''}`.trim() });
  if (!p) return <PageState error={record.error} onRetry={record.reload} />;

  const blocked = !may ? (
    <Text style={kit.muted}>{t('mobile.misc4.no_perm')}</Text>
  ) : (
    p.status === 'cancelled' && (
      <Notice tone="red" text={t('mobile.misc4.already_cancelled', { reason: p.cancel_reason ?? '' })} />
    )
  );
  return (
    <CancelForm
      key={id}
      record={record}
      label={t('mobile.misc4.cancel_submit')}
      hint={t('mobile.misc4.br.cancel_business_hint')}
      confirm={t('mobile.misc4.br.cancel')}
      blocked={blocked}
      onSubmit={async (reason) => {
        await cancelBusinessPayment(id, reason);
        close();
      }}
    >
      <BusinessFacts p={p}>
        <Pair
          label={t('mobile.misc4.br.receipt_doc')}
          value={p.lines.map((line) => `${line.doc_no ?? '—'} (${line.branch_name ?? '—'})`).join(', ')}
        />
      </BusinessFacts>
    </CancelForm>
  );
}
