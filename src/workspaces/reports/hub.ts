import type { IconName } from '@/ui/icon';

export type Tile = {
  key: string;
  to: string;
  icon: IconName;
  /** Any one of them opens it. */
  perms: readonly string[];
  /** Only where customers have branches. */
  branches?: boolean;
};

const VIEW = ['reports.view'];
const COST = ['inventory.cost.view'];
const report = (key: string, icon: IconName, perms: readonly string[] = VIEW, path = key.replaceAll('_', '-')) => ({
  key,
  to: `/manage/reports/${path}`,
  icon,
  perms,
});

/** All reports in their groups, with those of other workspaces that belong among them. */
export const REPORT_GROUPS = [
  {
    key: 'sales',
    tiles: [
      report('product_margin', 'chart-scatter-plot', ['reports.view', 'report.sales.product']),
      report('sales', 'chart-bar'),
      report('profit', 'finance'),
      report('month_end', 'calendar-month-outline'),
      { key: 'manager', to: '/manager', icon: 'view-dashboard-outline', perms: VIEW },
      report('peak_hours', 'clock-time-four-outline'),
      report('discounts', 'sale-outline'),
      report('returns', 'keyboard-return'),
      report('gifts', 'gift-outline'),
      report('below_cost', 'trending-down'),
      report('basket', 'basket-outline'),
      report('shifts', 'cash-register'),
      {
        key: 'delivery_dashboard',
        to: '/manage/delivery/dashboard',
        icon: 'truck-fast-outline',
        perms: ['delivery.reports'],
      },
      {
        key: 'courier_report',
        to: '/manage/delivery/courier-report',
        icon: 'account-cash-outline',
        perms: ['delivery.reports'],
      },
    ],
  },
  {
    key: 'inventory',
    tiles: [
      report('inventory', 'swap-vertical'),
      report('low_stock', 'package-down'),
      report('slow_moving', 'tortoise'),
      report('negative_stock', 'minus-circle-outline'),
      { key: 'stock_valuation', to: '/manage/inventory/costing/valuation', icon: 'cash-check', perms: COST },
      report('fifo_layers', 'layers-outline', COST),
      report('cost_movements', 'chart-timeline-variant', COST),
      report('standard_variances', 'scale-unbalanced', COST),
    ],
  },
  {
    key: 'finance',
    tiles: [
      report('cash_flow', 'cash-multiple', ['cash.read', 'cash.write']),
      report('ar_aging', 'account-clock-outline', VIEW, 'aging?kind=ar'),
      report('ap_aging', 'truck-delivery-outline', VIEW, 'aging?kind=ap'),
    ],
  },
  {
    key: 'customers',
    tiles: [
      report('customers', 'account-group-outline'),
      { ...report('branch_aging', 'source-branch', ['reports.view', 'ar.read']), branches: true },
      {
        ...report('business_aging', 'domain', ['reports.view', 'ar.read'], 'branch-aging?level=business'),
        branches: true,
      },
    ],
  },
  { key: 'purchasing', tiles: [report('purchasing', 'cart-arrow-down')] },
  { key: 'consignment', tiles: [report('consignment', 'storefront-outline', ['consignment.view'])] },
  { key: 'hr', tiles: [report('hr', 'badge-account-horizontal-outline')] },
] as const satisfies readonly { key: string; tiles: readonly Tile[] }[];
