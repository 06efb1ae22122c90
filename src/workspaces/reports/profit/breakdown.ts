import type { Amount } from '@/core/amount';
import { minus, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type Mood, moodOf } from '../report/rows';
import type { DailyPnl, PnlMetric } from '../sales';

export type Line = {
  /** The end of its text's key. */
  key: string;
  text: string;
  tone?: Mood;
  strong?: boolean;
  /** What it is made of can be asked for. */
  metric?: PnlMetric;
};

const plain = (amount: Amount | null) => ({ text: money(amount ?? 0) });
const outflow = (amount: Amount | null): Pick<Line, 'text' | 'tone'> =>
  numberOf(amount) > 0 ? { text: minus(amount), tone: 'out' } : plain(amount);

/** From what was sold down to what is left of it. */
export function breakdownOf(pnl: DailyPnl, withVat: boolean): Line[] {
  return [
    { key: withVat ? 'gross_sales' : 'gross_sales_no_vat', ...plain(pnl.gross_sales), metric: 'sales' },
    { key: 'returns', ...outflow(pnl.returns_total), metric: 'returns' },
    ...(withVat ? [{ key: 'vat', ...outflow(pnl.vat_total) }] : []),
    { key: 'net_revenue', text: money(pnl.net_revenue), strong: true },
    { key: 'cogs', ...outflow(pnl.cogs), metric: 'cogs' },
    { key: 'gross_profit', text: money(pnl.gross_profit), strong: true },
    { key: 'salaries', ...outflow(pnl.salary_payments), metric: 'salaries' },
    { key: 'cash_in', ...plain(pnl.cash_in), metric: 'cash_in' },
    { key: 'cash_out', ...outflow(pnl.cash_out), metric: 'cash_out' },
    { key: 'net_profit', text: money(pnl.net_profit), tone: moodOf(numberOf(pnl.net_profit)), strong: true },
  ];
}
