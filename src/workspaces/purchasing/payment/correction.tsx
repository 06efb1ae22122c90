import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { errorText } from '@/ui/errors';
import { Field, FormSection } from '@/ui/form';
import { fmtDate, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import type { SupplierPayment } from '../payments';

/** A cancelled payment, a refund and one of nothing stay as they are. */
export const paymentChangeable = ({ status, amount }: Pick<SupplierPayment, 'status' | 'amount'>) =>
  status !== 'cancelled' && numberOf(amount) > 0;

/** Why a payment could not be cancelled or corrected. */
export const apcErr = (e: unknown) =>
  errorText(e, { keys: (code) => [`apc.err.${code}`], none: 'mobile.mgmt.save_failed' });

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

type ReasonProps = { value: string; onChange: (text: string) => void; disabled?: boolean };

/** Why something that was booked is taken back or put right. */
export function ReasonSection({ value, onChange, disabled }: ReasonProps) {
  const { t } = useTranslation();
  return (
    <FormSection icon="comment-text-outline" title={t('apc.reason')}>
      <Field
        accessibilityLabel={t('apc.reason')}
        required
        value={value}
        onChangeText={onChange}
        placeholder={t('apc.reason_ph')}
        maxLength={1000}
        multiline
        editable={!disabled}
      />
    </FormSection>
  );
}
