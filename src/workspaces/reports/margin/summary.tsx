import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { PM_GROUPINGS, type PmGroup, type PmGrouping, type PmRow, type PmSummary } from '../productMargin';
import { pct, qty } from '../report/format';
import { Kpi, Kpis } from '../report/kpis';
import { FactRow, moodOf } from '../report/rows';
import { Change, ClassPill } from './figures';
import { forecastMonth, forecastText, PM_SORTS, type PmSort } from './rules';

export function MarginKpis({ of: { kpi, prev, change_pct }, costs }: { of: PmSummary; costs: boolean }) {
  const { t } = useTranslation();
  const before = (value: string) => t('mobile.rep3.pm.before', { value });
  return (
    <Kpis>
      <Kpi
        wide
        label={t('mobile.rep3.pm.k_sales')}
        value={money(kpi.sales)}
        tone={change_pct === null ? null : moodOf(numberOf(change_pct))}
        sub={change_pct === null ? undefined : t('mobile.rep3.pm.vs_prev', { change: pct(change_pct, true) })}
      />
      {costs && (
        <>
          <Kpi label={t('mobile.rep3.pm.k_cost')} value={money(kpi.cost)} />
          <Kpi
            label={t('mobile.rep3.pm.k_margin')}
            value={money(kpi.margin)}
            sub={prev ? before(money(prev.margin)) : undefined}
          />
          <Kpi
            label={t('mobile.rep3.pm.k_margin_pct')}
            value={pct(kpi.margin_pct)}
            sub={prev ? before(pct(prev.margin_pct)) : undefined}
          />
        </>
      )}
      <Kpi label={t('mobile.rep3.pm.k_qty')} value={qty(kpi.qty)} />
      <Kpi
        label={t('mobile.rep3.pm.k_products')}
        value={String(kpi.products ?? 0)}
        sub={t('mobile.rep3.pm.customers_n', { count: kpi.customers ?? 0 })}
      />
    </Kpis>
  );
}

type OrderProps = {
  costs: boolean;
  sort: PmSort;
  onSort: (by: PmSort) => void;
  grouping: PmGrouping;
  onGroup: (by: PmGrouping) => void;
};

/** How the products stand. */
export function OrderChips({ costs, sort, onSort, grouping, onGroup }: OrderProps) {
  const { t } = useTranslation();
  return (
    <>
      <ChipSet
        options={costs ? PM_SORTS : PM_SORTS.slice(1, 3)}
        value={sort}
        onChange={onSort}
        labelOf={(by) => t(`mobile.rep3.pm.sort_${by}`) + (by === sort ? ' ↓' : '')}
      />
      <Text style={kit.muted}>{t('mobile.rep3.pm.group_by')}</Text>
      <ChipSet
        options={PM_GROUPINGS}
        value={grouping}
        onChange={onGroup}
        labelOf={(by) => t(`mobile.rep3.pm.by_${by}`)}
      />
    </>
  );
}

type RowProps = { first: boolean; costs: boolean; onPress: Press };

/** A product; `inside` an open group. */
export function ProductRow({ of, first, costs, inside, onPress }: RowProps & { of: PmRow; inside?: boolean }) {
  const { t } = useTranslation();
  return (
    <View style={inside && s.inside}>
      <FactRow
        first={first}
        title={of.name}
        sub={joined(of.category, costs && of.abc && `ABC ${of.abc}`)}
        value={money(costs ? of.margin : of.sales)}
        tone={costs && numberOf(of.margin) < 0 ? 'out' : undefined}
        badge={
          <View style={kit.wrap}>
            {costs && <ClassPill of={of.group} />}
            <Change by={of.change_pct} isNew={of.is_new} />
          </View>
        }
        facts={[
          [t('mobile.rep3.pm.c_qty'), qty(of.qty)],
          [t('mobile.rep3.pm.c_sales'), money(of.sales)],
          costs && [t('mobile.rep3.pm.c_cost'), money(of.cost)],
          costs && [t('mobile.rep3.pm.c_margin_pct'), pct(of.margin_pct)],
          costs && [t('mobile.rep3.pm.c_share'), pct(of.share)],
          numberOf(of.gift_qty) !== 0 && [t('mobile.rep3.pm.c_gift_qty'), qty(of.gift_qty)],
        ]}
        onPress={onPress}
      />
    </View>
  );
}

export function GroupRow({ of, first, costs, open, onPress }: RowProps & { of: PmGroup; open: boolean }) {
  const { t } = useTranslation();
  return (
    <FactRow
      first={first}
      title={of.name ?? t('mobile.rep3.pm.no_group')}
      open={open}
      sub={t('mobile.rep3.pm.products_n', { count: of.products.length })}
      value={money(costs ? of.margin : of.sales)}
      badge={<Change by={of.change_pct} />}
      facts={[
        [t('mobile.rep3.pm.c_qty'), qty(of.qty)],
        [t('mobile.rep3.pm.c_sales'), money(of.sales)],
        costs && [t('mobile.rep3.pm.c_margin_pct'), pct(of.margin_pct)],
        costs && [t('mobile.rep3.pm.c_share'), pct(of.share)],
      ]}
      onPress={onPress}
    />
  );
}

/** What all products come to, what the next month may bring, and how the figures are counted. */
export function Totals({ of: { kpi, forecast_month, forecast_total }, costs }: { of: PmSummary; costs: boolean }) {
  const { t, i18n } = useTranslation();
  const next = forecast_total;
  return (
    <>
      <Pair label={t('mobile.rep3.pm.total')} value={money(costs ? kpi.margin : kpi.sales)} bold="both" line="above" />
      {numberOf(next.qty) > 0 && (
        <Pair
          label={t('mobile.rep3.pm.forecast_line', { month: forecastMonth(forecast_month, i18n.language) })}
          value={forecastText(t, qty(next.qty), next, costs)}
        />
      )}
      {costs && (
        <>
          <Text style={kit.muted}>{t('mobile.rep3.pm.note_share')}</Text>
          <Text style={kit.muted}>{t('mobile.rep3.pm.note_gift')}</Text>
        </>
      )}
    </>
  );
}

const s = StyleSheet.create({ inside: { paddingLeft: 18 } });
