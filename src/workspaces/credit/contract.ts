import { textOf } from '@/i18n/i18n';
import { dmy } from '@/ui/days';
import { decimal, money } from '@/ui/format';
import { colors, TINT } from '@/ui/theme';
import type { InternalCredit, InternalCreditLine } from './calls';

export const isOpen = ({ status }: Pick<InternalCredit, 'status'>) => status === 'active' || status === 'late';

/** The colour of the word that says how an instalment stands. */
export const LINE_TONE: Record<InternalCreditLine['status'], string> = {
  paid: TINT.green.fg,
  partial: TINT.orange.fg,
  late: colors.danger,
  waiting: colors.textMuted,
  waived: colors.textMuted,
  cancelled: colors.textMuted,
};

export const isBehind = ({ status, days_late }: InternalCreditLine) =>
  status === 'late' || (status === 'partial' && days_late > 0);

const SUMS = ['principal', 'interest', 'payment', 'paid'] as const;

/** What the columns of the schedule add up to. */
export const scheduleTotals = (lines: readonly InternalCreditLine[]) =>
  SUMS.map((column) => ({ column, sum: lines.reduce((sum, line) => sum + Number(line[column]), 0) }));

/** A rate as it is written: "2.50" is 2.5. */
export const rateText = (rate: InternalCredit['rate_pct']) => decimal(Number(rate));

const ct = (key: string, values?: Record<string, unknown>) => textOf(`mobile.kredit4.ct.${key}`, values);
const word = (key: string) => textOf(`mobile.kredit4.int.${key}`);

/** The contract as it is printed, in the language of the app. */
export function contractText(credit: InternalCredit) {
  const title = ct('title', { no: credit.doc_no ?? '' });
  const date = dmy(credit.sale_date);
  const paragraphs = [
    ct('parties', { customer: credit.customer_name ?? '', phone: credit.customer_phone ?? '' }),
    ct('goods', { goods: credit.products.join(', '), total: money(credit.sale_total) }),
    ct('terms', {
      down: money(credit.down_payment),
      credit: money(credit.principal),
      months: credit.months,
      rate: rateText(credit.rate_pct),
      interest: money(credit.interest_total),
      monthly: money(credit.monthly_payment),
    }),
    ct('rules'),
  ];
  const captions = ['month', 'date', 'col_principal', 'col_interest', 'col_payment'].map(word);
  const rows = credit.lines.map((line) => [
    String(line.n),
    dmy(line.due_date),
    money(line.principal),
    money(line.interest),
    money(line.payment),
  ]);
  const signatures = [ct('seller_sign'), ct('customer_sign')];
  const [, , ...amounts] = captions;
  const text = [
    title,
    date,
    '',
    ...paragraphs,
    '',
    word('schedule'),
    ...rows.map(([n, due, ...sums]) => `${n}. ${due} — ${sums.map((sum, i) => `${amounts[i]} ${sum}`).join(', ')}`),
    '',
    ...signatures.map((who) => `${who}: ${'_'.repeat(12)}`),
  ].join('\n');
  return { title, date, paragraphs, captions, rows, signatures, text };
}
