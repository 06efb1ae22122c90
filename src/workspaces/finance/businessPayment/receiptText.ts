import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { BusinessPayment, BusinessPaymentLine } from '../businessPayments';
import { placeText } from '../receipt/facts';

/** What of a branch's share has closed debts, and what is an advance. */
export const usedText = (t: TFunction, { applied, advance }: BusinessPaymentLine, between: string) => {
  const ahead = numberOf(advance) > 0 && `${t('mobile.misc4.br.col_advance')} ${money(advance)}`;
  return [`${t('mobile.misc4.br.receipt_applied')} ${money(applied)}`, ahead].filter(Boolean).join(between);
};

/** The receipt of a business's payment, to be sent as a message. */
export function receiptText(t: TFunction, p: BusinessPayment, company: string): string {
  const fact = (label: string, value: string | null) => `${label}: ${value || '—'}`;
  const branch = (line: BusinessPaymentLine) => {
    const name = (line.branch_name || '—') + (line.branch_no ? ` (${line.branch_no})` : '');
    return `${joined(name, line.zone, line.doc_no)}: ${money(line.amount)} (${usedText(t, line, ', ')})`;
  };
  return [
    company,
    fmtDateTime(p.created_at),
    '',
    `${t('mobile.misc4.br.receipt_title')} ${p.doc_no ?? ''}`.trim(),
    ...(p.status === 'cancelled'
      ? [t('mobile.misc4.br.cancelled').toUpperCase(), `${t('apc.reason')}: ${p.cancel_reason ?? ''}`]
      : []),
    ...(numberOf(p.edit_count) > 0
      ? [`${t('mobile.misc4.br.edited')}: ${joined(fmtDateTime(p.edited_at), p.edit_reason)}`]
      : []),
    '',
    fact(t('mobile.misc4.br.f_business'), p.business_name),
    fact(t('mobile.fin2.pay.amount'), money(p.amount)),
    fact(t('mobile.fin2.pay.method'), codeText('accounts.', p.method)),
    fact(t('mobile.fin2.pay.desk'), placeText(t, p)),
    fact(t('mobile.misc4.reference'), p.reference_no),
    fact(t('mobile.fin2.pay.received_by'), p.received_by_name || p.user_name),
    ...(p.note ? [fact(t('mobile.fin2.pay.note'), p.note)] : []),
    '',
    ...p.lines.map(branch),
    fact(t('mobile.misc4.br.receipt_total'), money(p.amount)),
    '',
    t('mobile.misc4.br.receipt_hint'),
  ].join('\n');
}
