import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

// What was sold, and what was earned with it.

type Turnover = { turnover: Amount; sales_count: number };
type Sold = { qty: Amount; revenue: Amount };
/** What the tills sold. */
export type PosSummary = {
  /** A row for each day of the range, the oldest first. */
  daily_series: (Turnover & { date: string })[];
  totals: Turnover & { discounts_total?: Amount | null };
  by_method?: { method: string; sales_count: number; amount: Amount }[];
  by_cashier?: (Turnover & { cashier_id: string; phone: string | null; role: string })[];
  by_product?: (Sold & { product_id: string; name_az: string })[];
  by_category?: (Sold & { category_id: string | null; name: string })[];
  /** Sales on credit; nothing when there were none. */
  credit?: { amount: Amount; sales_count: number } | null;
};
const SUMMARY = '/reports/pos-summary';
export const fetchPosSummary = (days: ReportDays) => api<PosSummary>(reportPath(SUMMARY, days));
export const posSummaryExcel = (days: ReportDays, lang: string) => reportPath(`${SUMMARY}.xlsx`, { ...days, lang });

// ---------------------------------------------------------------- profit and loss

export type PnlFilter = ReportDays & {
  /** Of one product alone. */
  product_id?: string | null;
  /** Only false is told to the server. */
  include_vat?: boolean;
};
/** Net revenue is what was sold less VAT and returns. */
export type DailyPnl = Record<
  | 'gross_sales'
  | 'returns_total'
  | 'vat_total'
  | 'net_revenue'
  | 'cogs'
  | 'gross_profit'
  | 'salary_payments'
  | 'cash_in'
  | 'cash_out'
  | 'net_profit',
  Amount | null
> & { sales_count: number };
const PNL = '/reports/daily-pnl';
export const fetchPnl = ({ date_from, date_to, product_id, include_vat }: PnlFilter) =>
  api<DailyPnl>(
    reportPath(PNL, { date_from, date_to, product_id }) + (include_vat === false ? '&include_vat=false' : ''),
  );

export type PnlMetric = 'sales' | 'returns' | 'cogs' | 'salaries' | 'cash_in' | 'cash_out';
/** One of the operations behind a figure. */
export type PnlOperation = { label: string; date: string; detail?: string | null; amount: Amount };
/** They always include VAT. */
export const fetchPnlDrill = (metric: PnlMetric, { date_from, date_to, product_id }: PnlFilter) =>
  api<PnlOperation[]>(reportPath(`${PNL}/drill`, { metric, date_from, date_to, product_id }));

// ---------------------------------------------------------------- from one angle each

export type PeakHours = {
  /** Null without sales. */
  peak_hour: number | null;
  total_revenue: Amount;
  total_count: number;
  by_hour: { hour: number; count: number; revenue: Amount }[];
};
export const fetchPeakHours = (days: ReportDays) => api<PeakHours>(reportPath('/reports/peak-hours', days));

export type Discounts = {
  totals: { total_discount: Amount; discount_count: number; total_sales: Amount };
  by_cashier: {
    cashier_id: string;
    cashier_name: string;
    discount_amount: Amount;
    sales_count: number;
    total_sales: Amount;
    discount_pct_of_sales: Amount;
  }[];
};
export const fetchDiscounts = (days: ReportDays) => api<Discounts>(reportPath('/reports/discounts', days));

type Returned = { return_count: number; return_qty: Amount; return_amount: Amount };
export type ReturnsByProduct = {
  totals: Returned;
  rows: (Returned & { product_id: string; name_az: string; barcode: string | null })[];
};
export const fetchReturnsByProduct = (days: ReportDays) =>
  api<ReturnsByProduct>(reportPath('/reports/returns-by-product', days));

/** A row is a line of a sale. */
export type BelowCost = {
  totals: { loss_count: number; total_loss: Amount };
  rows: {
    sale_id: string;
    product_id: string;
    name_az: string;
    sale_date: string;
    cashier_name: string | null;
    qty: Amount;
    sale_price: Amount;
    cost_price: Amount;
    loss_per_unit: Amount;
    total_loss: Amount;
  }[];
};
export const fetchBelowCost = (days: ReportDays) => api<BelowCost>(reportPath('/reports/below-cost', days));

export type Basket = {
  totals: { avg_basket_value: Amount; avg_items_per_basket: Amount; total_sales_count: number };
  by_hour: { hour: number; sales_count: number; avg_basket_value: Amount }[];
};
export type BasketFilter = ReportDays & { location_id: string | null };
export const fetchBasket = ({ date_from, date_to, location_id }: BasketFilter) =>
  api<Basket>(reportPath('/reports/basket-analysis', { date_from, date_to, location_id }));
