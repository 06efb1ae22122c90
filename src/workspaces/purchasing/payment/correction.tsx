import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { errorIn } from '@/ui/errors';
import { fmtDate, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import type { SupplierPayment } from '../payments';

/** A cancelled payment, a refund and one of nothing stay as they are. */
export const paymentChangeable = ({ status, amount }: Pick<SupplierPayment, 'status' | 'amount'>) =>
  status !== 'cancelled' && numberOf(amount) > 0;

/** Why a payment could not be cancelled or corrected. */
export const apcErr = errorIn('apc.err', 'mobile.fin2.err');

export function SupplierPaymentFacts({ p }: { p: SupplierPayment }) {
  const { t } = useTranslation();
  const amount = p.status === 'cancelled' ? (p.cancelled_amount ?? p.amount) : p.amount;
  return (
    <Panel gap={2}>
      <Pair bold="value" label={t('apc.supplier')} value={p.supplier_name || '—'} />
      <Pair bold="value" label={t('apc.amount')} value={money(amount)} />
      <Pair label={t('apc.date')} value={fmtDate(p.created_at)} />
      <Pair label={t('apc.debt')} value={p.is_advance ? t('apc.advance') : (p.payable_doc_no ?? '—')} />
      <Pair label={t('apc.desk')} value={codeText('accounts.', p.account)} />
      <Pair label={t('apc.reference')} value={p.reference} none="hide" />
      <Pair label={t('apc.note')} value={p.note} none="hide" />
    </Panel>
  );
}
