import { useRouter } from 'expo-router';
import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { CustomerReceipt } from '../receipts';

const isCancelled = ({ status }: CustomerReceipt) => status === 'cancelled';
/** One that was cancelled or replaced stays as it is, and a branch's share changes with its whole payment. */
export const isCorrectable = (r: CustomerReceipt) => !isCancelled(r) && !r.replaced_by_id && !r.business_payment_id;

type Place = { method: string; cash_location_name: string | null };
/** Where the money lies. */
export const placeText = (t: TFunction, { method, cash_location_name }: Place): string =>
  cash_location_name || (method === 'cash' ? t('mobile.fin2.pay.desk_default') : '—');

/** `full`: all that is known of it, not only what tells it from others. */
export function ReceiptFacts({ r, full }: { r: CustomerReceipt; full?: boolean }) {
  const { t } = useTranslation();
  const amount = isCancelled(r) ? (r.cancelled_amount ?? r.amount) : r.amount;
  return (
    <Panel gap={2}>
      <Pair bold="value" label={t('mobile.fin2.pay.customer')} value={r.customer_name || '—'} />
      <Pair bold="value" label={t('mobile.fin2.pay.amount')} value={money(amount)} />
      <Pair label={t('mobile.fin2.pay.method')} value={codeText('accounts.', r.method)} />
      {full && <Pair label={t('mobile.fin2.pay.desk')} value={placeText(t, r)} />}
      <Pair label={t('mobile.misc4.reference')} value={r.reference_no || '—'} />
      {full && <Pair label={t('mobile.misc4.date')} value={fmtDateTime(r.created_at)} />}
      {full && <Pair label={t('mobile.fin2.pay.note')} value={r.note} none="hide" />}
    </Panel>
  );
}

/** What has become of a receipt, and where that shows. `leaves`: the other document takes the place of this screen. */
export function ReceiptNotes({ r, leaves }: { r: CustomerReceipt; leaves?: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { replaced_by_id, business_payment_id } = r;
  const go = leaves ? router.replace : router.navigate;
  return (
    <>
      {isCancelled(r) && (
        <Notice tone="red" text={t('mobile.misc4.already_cancelled', { reason: r.cancel_reason ?? '' })} />
      )}
      {replaced_by_id && (
        <Notice
          tone="orange"
          icon="file-replace-outline"
          text={t('mobile.misc4.rc.open_new')}
          onPress={() => router.replace({ pathname: '/manage/finance/receipt/[id]', params: { id: replaced_by_id } })}
        />
      )}
      {business_payment_id && !isCancelled(r) && (
        <Notice
          tone="orange"
          icon="source-branch"
          text={t('mobile.cust3.br.err.part_of_business_payment')}
          onPress={() =>
            go({ pathname: '/manage/finance/business-payment/view/[id]', params: { id: business_payment_id } })
          }
        >
          <Text style={kit.link}>{t('mobile.misc4.br.open_business_receipt')}</Text>
        </Notice>
      )}
    </>
  );
}
