import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { Notice } from '@/ui/notice';
import { RecordPage } from '@/ui/recordPage';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { paymentChangeable, SupplierPaymentFacts } from '@/workspaces/purchasing/payment/correction';
import { fetchSupplierPayment } from '@/workspaces/purchasing/payments';

export default function SupplierPaymentScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const claims = useAuthStore((session) => session.claims);
  const record = useFresh(() => fetchSupplierPayment(id), { question: id });
  useHeader({ title: record.data?.supplier_name || t('mobile.pur2.sp.title') });
  return (
    <RecordPage record={record}>
      {(p) => (
        <>
          {p.status === 'cancelled' && (
            <Notice tone="red" text={t('apc.already_cancelled', { reason: p.cancel_reason ?? '' })} />
          )}
          {p.status === 'cancelled' && p.replaced_by_id && (
            <Button
              look="soft"
              label={t('apc.open_replacement')}
              leads
              onPress={() =>
                router.replace({
                  pathname: '/manage/purchasing/supplier-payments/[id]',
                  params: { id: p.replaced_by_id ?? '' },
                })
              }
            />
          )}
          <SupplierPaymentFacts p={p} />
          {!p.is_advance && p.payable_id && (
            <Button
              look="line"
              icon="file-document-outline"
              label={p.payable_doc_no ?? t('apc.debt')}
              leads
              onPress={() =>
                router.navigate({ pathname: '/manage/purchasing/payables/[id]', params: { id: p.payable_id ?? '' } })
              }
            />
          )}
          {paymentChangeable(p) && hasPerm(claims, 'ap.payment.edit') && (
            <Button
              look="line"
              icon="pencil-outline"
              label={t('apc.edit')}
              leads
              onPress={() =>
                router.navigate({ pathname: '/manage/purchasing/supplier-payments/edit/[id]', params: { id } })
              }
            />
          )}
          {paymentChangeable(p) && hasPerm(claims, 'ap.payment.cancel') && (
            <Button
              look="line"
              tone="red"
              icon="cancel"
              label={t(p.is_advance ? 'apc.cancel_advance' : 'apc.cancel')}
              leads
              onPress={() =>
                router.navigate({ pathname: '/manage/purchasing/supplier-payments/cancel/[id]', params: { id } })
              }
            />
          )}
        </>
      )}
    </RecordPage>
  );
}
