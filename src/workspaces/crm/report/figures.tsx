import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { decimal, money, NONE } from '@/ui/format';
import { Line } from '@/ui/reportCards';
import { TINT } from '@/ui/theme';
import type { CrmReport } from '../reports';

// What the managers' figures and the report share.

const crm = (key: string, values?: object) => i18n.t(`mgmt.crm.${key}` as never, { ...values }) as string;
/** "Calls 3"; the value stands behind its name. */
export const named = (key: string, value: number | string) => `${crm(key)} ${value}`;
export const percent = (value: Amount | null | undefined) => (value == null ? NONE : `${decimal(value)}%`);

export type DealNumbers = Partial<CrmReport['deals']>;
const worth = (count: number | undefined, value: DealNumbers['won_mrr']) => `${count ?? 0} · ${money(value)}`;
const DEALS = {
  d_created: (of: DealNumbers) => String(of.created ?? 0),
  d_won: (of: DealNumbers) => String(of.won ?? 0),
  d_lost: (of: DealNumbers) => String(of.lost ?? 0),
  win_rate: (of: DealNumbers) => percent(of.win_rate),
  cycle: (of: DealNumbers) => decimal(of.avg_cycle_days ?? NONE),
  won_mrr: (of: DealNumbers) => money(of.won_mrr),
  won_one_off: (of: DealNumbers) => money(of.won_one_off),
  won_first_year: (of: DealNumbers) => money(of.won_first_year),
  pipeline: (of: DealNumbers) => worth(of.open, of.open_first_year),
  weighted: (of: DealNumbers) => money(of.open_weighted),
};

type DealsProps = { of: DealNumbers; show: readonly (keyof typeof DEALS)[] };
export const DealLines = ({ of, show }: DealsProps) =>
  show.map((name) => <Line key={name} label={crm(name)} value={DEALS[name](of)} />);

/** A whole percentage; halves go up. */
export const shareOf = (count: number, all: number) => (all > 0 ? Math.round((100 * count) / all) : 0);

type FunnelRow = CrmReport['funnel'][number];
/** The bars of a funnel, of which the longest is full. */
export function funnelBars(rows: readonly FunnelRow[]) {
  const scale = Math.max(1, ...rows.map(({ count }) => count));
  return rows.map(({ name, kind, color, count }, i) => ({
    key: String(i),
    label: name ?? crm('won'),
    count,
    share: count / scale,
    color: kind === 'won' ? TINT.green.fg : (color ?? undefined),
  }));
}

type Answers = Pick<CrmReport['summary'], 'avg_response_min' | 'within_hour'>;
/** How quickly leads are answered, as a figure. */
export const responseFigure = ({ avg_response_min, within_hour }: Answers) => ({
  label: crm('avg_response'),
  value: decimal(avg_response_min ?? NONE),
  sub: within_hour === null ? undefined : crm('within_hour', { p: decimal(within_hour) }),
});
