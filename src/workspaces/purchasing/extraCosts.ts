import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesTotals } from '@/core/booked';
import { pathId } from '@/core/paths';

/** What a purchase costs beyond its goods. */
export const COST_KINDS = ['delivery', 'customs', 'insurance', 'other'] as const;
export type CostKind = (typeof COST_KINDS)[number];
export const COST_CURRENCIES = [
  ...['AZN', 'USD', 'EUR', 'RUB', 'TRY', 'GBP', 'CNY', 'GEL', 'KZT', 'UAH', 'CHF', 'JPY', 'AED'],
] as const;
/** By what it is spread over the goods. */
export const SPLIT_METHODS = ['amount', 'quantity', 'weight', 'equal'] as const;
export type SplitMethod = (typeof SPLIT_METHODS)[number];

export type ExtraCostLine = {
  kind: CostKind;
  label: string | null;
  amount: number;
  vat_amount: number;
  /** Null for manats. */
  currency_code: string | null;
  /** Null for the order's own supplier. */
  payee_id: string | null;
  eqaime_no: string | null;
};
export type ExtraCosts = { split_method: SplitMethod; cost_date: string; costs: ExtraCostLine[] };
export type Owed = { payee_id: string; payee_name: string | null; amount: Amount };

export type ExtraCostPreview = {
  split_method: SplitMethod;
  weight_available: boolean;
  vat_payer: boolean;
  lines: {
    po_line_id: string;
    product_name: string | null;
    method: string;
    received_qty: Amount;
    in_stock_qty: Amount;
    sold_qty: Amount;
    share: Amount;
    stock_part: Amount;
    cogs_part: Amount;
    asset_qty: Amount;
    asset_part: Amount;
    cost_before?: Amount | null;
    cost_after?: Amount | null;
    layers?: { doc_no?: string | null; seq?: number | null; before: Amount; after: Amount }[];
  }[];
  extras_total: Amount;
  stock_total: Amount;
  cogs_total: Amount;
  asset_total: Amount;
  extras_vat: Amount;
  debts: Owed[];
};

const path = (order: string) => `/purchase-orders/${pathId(order)}/extra-costs`;
export const previewExtraCosts = (order: string, body: ExtraCosts) =>
  post<ExtraCostPreview>(`${path(order)}/preview`, body);

type Landed = { payees: { amount: Amount }[] };
const total = (rows: readonly { amount: Amount }[]) => rows.reduce((sum, row) => sum + (Number(row.amount) || 0), 0);
const add = changesTotals({
  kind: 'purchase_extra_costs',
  decides: true, // a colleague's equal cost is another one
  of: ({ order }: { order: string; body: ExtraCosts }) => order,
  read: (order, signal) => api<Landed>(`/purchase-orders/${pathId(order)}/landed`, { signal }),
  totals: ({ payees }) => ({ owed: total(payees) }),
  change: ({ body }) => ({ owed: body.costs.reduce((sum, cost) => sum + cost.amount + cost.vat_amount, 0) }),
  send: ({ order, body }, signal) => post<void>(path(order), body, { signal }),
});
export const addExtraCosts = (order: string, body: ExtraCosts) => add({ order, body });
export const settleExtraCosts = (order: string) => add.settle(order);
