import { useTranslation } from 'react-i18next';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import type { Tone } from '@/ui/theme';
import type { ActivityTotals, Tab } from '../activity';
import type { Filter } from './rules';

type Tile = { label: string; value: string; sub: string; tone: Tone; filter?: Extract<Filter, string> };
type Props = { totals: ActivityTotals; tab: Tab; onFilter: (filter: Filter) => void };

/** The figures of the period; some of them narrow the list. */
export function Totals({ totals, tab, onFilter }: Props) {
  const { t } = useTranslation();
  const collected: Tile = {
    label: t('mobile.activity.t_collected'),
    value: money(totals.collected),
    sub: t('mobile.activity.n_pay', { n: totals.pay_count }),
    tone: 'green',
  };
  const returns: Tile = {
    label: t('mobile.activity.t_returns'),
    value: money(totals.returns),
    sub: t('mobile.activity.n_ret', { n: totals.return_count }),
    tone: 'orange',
  };
  const tiles: Record<Tab, Tile[]> = {
    all: [
      {
        label: t('mobile.activity.t_sales'),
        value: money(totals.sales),
        sub: t('mobile.activity.n_orders', { n: totals.sales_count }),
        tone: 'purple',
      },
      collected,
      returns,
    ],
    order: [
      {
        label: t('mobile.activity.t_orders'),
        value: String(totals.sales_count),
        sub: money(totals.sales),
        tone: 'purple',
      },
      {
        label: t('mobile.activity.t_delivered'),
        value: String(totals.delivered_count),
        sub: money(totals.delivered),
        tone: 'green',
        filter: 'delivered',
      },
      {
        label: t('mobile.activity.t_to_deliver'),
        value: String(totals.to_deliver_count),
        sub: money(totals.to_deliver),
        tone: 'blue',
        filter: 'to_deliver',
      },
    ],
    payment: [
      collected,
      {
        label: t('mobile.activity.t_customers'),
        value: String(totals.pay_customers),
        sub: t('mobile.activity.who_paid'),
        tone: 'purple',
        filter: 'by_customer',
      },
      {
        label: t('mobile.activity.t_pending'),
        value: money(totals.pending),
        sub: t('mobile.activity.n_pay', { n: totals.pending_count }),
        tone: 'orange',
        filter: 'pending',
      },
    ],
    return: [returns],
  };
  return (
    <Figures across={tab === 'return' ? 1 : 3}>
      {tiles[tab].map(({ label, value, sub, tone, filter }) => (
        <Figure
          key={label}
          label={label}
          value={filter ? `${value} ›` : value}
          sub={sub}
          fill={tone}
          onPress={filter && (() => onFilter(filter))}
        />
      ))}
    </Figures>
  );
}
