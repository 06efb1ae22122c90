/*
 * Turns the outcome of taking or changing a payment into a result page: a headline, a few lines of
 * figures and one follow-up action. The flags of `PayResult` can overlap, so the headline takes
 * the first that applies: a requested change, then a payment kept on the phone, then one awaiting
 * approval, then a finished one. The action depends on `unpaid`, `asked` and `row`, in that order.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareText } from '@/platform/files';
import { Button } from '@/ui/button';
import { money } from '@/ui/format';
import type { IconName } from '@/ui/icon';
import { Notice } from '@/ui/notice';
import { ResultPage } from '@/ui/resultPage';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import type { PaymentRow } from '../payments';
import { ReceiptButton } from '../receipt';
import { methodLabel } from './editPaymentForm';
import type { Payer } from './rules';

export type PayResult = {
  row: PaymentRow | null;
  paid: number;
  method: string;
  debtAfter: number;
  /** It waits on this phone for a network. */
  offline?: boolean;
  /**
   * Only alters the wording of the waiting and finished headlines; a requested change or an
   * offline payment reads the same with or without it.
   */
  delivered?: boolean;
  /** The order is delivered, but its money is not recorded. */
  unpaid?: boolean;
  /** The payment that the office is asked to change. */
  asked?: PaymentRow;
};

type Look = [icon: IconName, tone: Tone, title: string];

type Props = { result: PayResult; payer: Payer; customerId: string; onClose: () => void };

/** What has become of the payment, and its receipt. */
export function PaymentResult({ result, payer, customerId, onClose }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const { row, paid, method, debtAfter, offline, delivered, unpaid, asked } = result;
  // A requested change has its own headline and hint, so its row must not also count as a payment
  // awaiting approval.
  const pending = row?.status === 'pending' && !asked;
  // An overpayment shows no negative debt: 30 owed and 50 paid gives -20, shown as 0.
  const left = money(Math.max(0, debtAfter));
  const [icon, tone, title]: Look = asked
    ? ['clock-outline', 'orange', t('mobile.pay.edit_req_sent')]
    : offline
      ? ['cloud-upload-outline', 'orange', t('mobile.pay.saved_offline')]
      : pending
        ? [
            'clock-outline',
            'orange',
            t(delivered ? 'mobile.deliver.delivered_pay_waiting' : 'mobile.pay.accepted_waiting'),
          ]
        : ['check-circle', 'green', t(delivered ? 'mobile.deliver.done' : 'mobile.pay.accepted')];

  // A booked amount can be text such as '50.00'; without `Number` it would differ from a `paid` of
  // 50 and show a change that nobody made.
  const amountChanged = asked && Number(asked.amount) !== paid;
  // Used when there is no row to make a receipt from, so the text is built from `payer` and
  // `result` alone. A deposit of null means unknown and gets wording without it, while 0 is still
  // stated.
  const shareReceipt = () => {
    const { name, deposit } = payer;
    const told = { name, amount: money(paid), method: methodLabel(method).toLocaleLowerCase(), debt: left };
    return shareText(
      deposit === null
        ? t('mobile.field.receipt_no_deposit', told)
        : t('mobile.field.receipt_text', { ...told, deposit: money(deposit) }),
    );
  };

  // Conditions that fail leave false, undefined or '' among the lines, and the `map` turns them
  // all into null. The remaining debt is left out while the money is not booked, since the figure
  // would not hold yet. For an unpaid delivery the notice names the amount instead and leads to
  // the pay page, filled in with two decimals: 12.5 becomes '12.50'.
  return (
    <ResultPage
      icon={icon}
      tone={tone}
      title={title}
      lines={[
        row?.doc_no && t('mobile.pay.receipt_no', { no: row.doc_no }),
        payer.name,
        unpaid ? null : amountChanged ? `${money(asked.amount)} → ${money(paid)}` : money(paid),
        asked && asked.method !== method && `${methodLabel(asked.method)} → ${methodLabel(method)}`,
        !offline && !pending && !asked && !unpaid && `${t('mobile.field.debt_after')}: ${left}`,
      ].map((line) => line || null)}
      closeLabel={t('mobile.ui.close')}
      onClose={onClose}
    >
      {asked && <Text style={kit.muted}>{t('mobile.pay.old_valid')}</Text>}
      {pending && <Text style={kit.muted}>{t('mobile.pay.waiting_hint')}</Text>}
      {offline && <Text style={kit.muted}>{t('mobile.pay.offline_hint')}</Text>}
      {unpaid ? (
        <Notice
          tone="red"
          icon="cash-remove"
          text={t('mobile.deliver.money_missing', { amount: money(paid) })}
          onPress={() =>
            router.replace({ pathname: '/field/pay', params: { customer: customerId, amt: paid.toFixed(2), method } })
          }
        />
      ) : asked ? null : row ? (
        <ReceiptButton row={row} />
      ) : (
        <Button look="line" icon="share-variant" label={t('mobile.field.send_receipt')} onPress={shareReceipt} />
      )}
    </ResultPage>
  );
}
