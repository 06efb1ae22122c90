import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { RecordPage } from '@/ui/recordPage';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useCustomerCard } from '@/workspaces/finance/payment/customerCard';
import { isCorrectable, ReceiptFacts, ReceiptNotes } from '@/workspaces/finance/receipt/facts';
import { shareReceipt } from '@/workspaces/finance/receipt/shareReceipt';
import { fetchCustomerReceipt } from '@/workspaces/finance/receipts';

export default function ReceiptScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id } = useParams<{ id: string }>();
  const claims = useAuthStore((session) => session.claims);
  const openCustomer = useCustomerCard('office');
  const record = useFresh(() => fetchCustomerReceipt(id), { question: id });
  useHeader({ title: record.data?.doc_no || t('mobile.misc4.rc.title') });
  const params = { id };
  return (
    <RecordPage record={record}>
      {(r) => (
        <>
          <ReceiptNotes r={r} />
          <ReceiptFacts r={r} full />
          <Button
            look="soft"
            icon="file-pdf-box"
            label={t('mobile.misc4.rc.pdf')}
            onPress={() => shareReceipt(id, r.doc_no)}
          />
          {openCustomer && (
            <Button
              look="soft"
              icon="account-outline"
              label={t('mobile.misc4.open_customer')}
              leads
              onPress={() => openCustomer(r.customer_id)}
            />
          )}
          {isCorrectable(r) && hasPerm(claims, 'ar.payment.edit') && (
            <Button
              look="soft"
              icon="pencil-outline"
              label={t('mobile.misc4.br.edit')}
              leads
              onPress={() => router.navigate({ pathname: '/manage/finance/receipt/edit/[id]', params })}
            />
          )}
          {isCorrectable(r) && hasPerm(claims, 'ar.payment.cancel') && (
            <Button
              look="line"
              tone="red"
              icon="close-circle-outline"
              label={t('mobile.misc4.br.cancel')}
              leads
              onPress={() => router.navigate({ pathname: '/manage/finance/receipt/cancel/[id]', params })}
            />
          )}
        </>
      )}
    </RecordPage>
  );
}
