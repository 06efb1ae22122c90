import type { Amount } from '@/core/amount';
import { ApiError, api } from '@/core/api';
import { pathId, query } from '@/core/paths';
import { i18n } from '@/i18n/i18n';
import { avtoErr } from './errors';

// What the dealership earns: with cars, in the workshop and with parts.

export type DashPeriod = 'month' | 'year';
export const DASH_LINES = ['cars', 'service', 'parts'] as const;
export type DashLine = (typeof DASH_LINES)[number];

export type AvtoDashboard = {
  from: string;
  /** The day after the last one. */
  to: string;
  cars: {
    sold: number;
    revenue: Amount;
    margin: Amount;
    avg_margin_pct: number | null;
    avg_days_in_stock: number | null;
    /** Cars that stand here for `aged_days` and longer, today. */
    aged: number;
    aged_days: number;
    in_stock: number;
  };
  service: {
    orders: number;
    income: Amount;
    hours_sold: Amount;
    efficiency_pct: number | null;
    avg_invoice: Amount;
    /** The same job again within `comeback_days`. */
    comebacks: number;
    comeback_days: number;
    comeback_pct: number | null;
  };
  parts: {
    revenue: Amount;
    margin_pct: number | null;
    stock_value?: Amount | null;
    dead_stock_value?: Amount | null;
    special_orders?: number | null;
  };
  monthly: ({ month: number } & Record<DashLine, Amount>)[];
};
/** `month` is YYYY-MM, also for its year. */
export const fetchAvtoDashboard = (period: DashPeriod, month?: string) =>
  api<AvtoDashboard>(`/avto/dashboard${query({ period, month })}`);

/** The figures that can be opened. */
export const DASH_METRICS = ['cars', 'stock_days', 'aged', 'orders', 'efficiency', 'parts_sales', 'stock'] as const;
export type DashMetric = (typeof DASH_METRICS)[number];

export type DashCell = string | number | boolean | null | undefined;
/** A value for each column, the server's path of the record, and why it doesn't count. */
export type DashRow = Record<string, DashCell> & { link?: string | null; reason?: string | null };
export type AvtoDashboardDetail = {
  /** The first one is the title of a row. */
  columns: string[];
  rows: DashRow[];
  excluded: DashRow[];
  totals: Record<string, Amount | null>;
};
export const fetchDashboardDetail = (metric: DashMetric, period: DashPeriod, month: string) =>
  api<AvtoDashboardDetail>(`/avto/dashboard/detail/${pathId(metric)}${query({ period, month })}`);

const SCREENS: Record<string, string> = {
  vehicles: '/avto/car',
  'service/orders': '/avto/service/order',
  deals: '/avto/sales/deal',
  parts: '/avto/parts',
};
/** The screen for a record that the server names; null for any other link. */
export function mobileLink(link: string | null | undefined): string | null {
  const found = /^\/avto\/(vehicles|service\/orders|deals|parts)\/([0-9a-f-]+)$/i.exec(link ?? '');
  return found && `${SCREENS[found[1].toLowerCase()]}/${found[2]}`;
}

export const figuresErrorText = (e: unknown): string =>
  e instanceof ApiError && e.status === 403 ? i18n.t('lifeA.no_access') : avtoErr(e);
