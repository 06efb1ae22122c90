import { Stack } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

/** What each report is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'mobile.rep3.title',
  sales: 'mobile.rep3.r.sales',
  profit: 'mobile.rep3.r.profit',
  'month-end': 'mobile.rep3.r.month_end',
  'peak-hours': 'mobile.rep3.r.peak_hours',
  discounts: 'mobile.rep3.r.discounts',
  returns: 'mobile.rep3.r.returns',
  gifts: 'mobile.rep3.r.gifts',
  'below-cost': 'mobile.rep3.r.below_cost',
  basket: 'mobile.rep3.r.basket',
  shifts: 'mobile.rep3.r.shifts',
  'product-margin/index': 'mobile.rep3.r.product_margin',
  'product-margin/[id]': 'mobile.rep3.r.pm_product',
  'product-margin/settings': 'mobile.rep3.r.pm_settings',
  inventory: 'mobile.rep3.r.inventory',
  'low-stock': 'mobile.rep3.r.low_stock',
  'slow-moving': 'mobile.rep3.r.slow_moving',
  'negative-stock': 'mobile.rep3.r.negative_stock',
  'cash-flow': 'mobile.rep3.r.cash_flow',
  aging: 'mobile.rep3.r.ar_aging',
  customers: 'mobile.rep3.r.customers',
  'branch-aging': 'mobile.rep3.r.branch_aging',
  purchasing: 'mobile.rep3.r.purchasing',
  hr: 'mobile.rep3.r.hr',
  consignment: 'mobile.rep3.r.consignment',
  'fifo-layers': 'mobile.rep3.r.fifo_layers',
  'cost-movements': 'mobile.rep3.r.cost_movements',
  'standard-variances': 'mobile.rep3.r.standard_variances',
};

export default function ReportsLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route: { name } }) => ({
        ...manageStackOptions,
        ...(name !== 'index' && { headerBackTitle: t('mobile.common.back') }), // a report's own name needs the room
        title: TITLES[name] && t(TITLES[name]),
      })}
    />
  );
}
