import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import type { ReportDays } from './days';
import { reportPath } from './query';

// Goods that changed hands free of charge. Costs are null for who may not see them.

export const GIFT_DIRECTIONS = ['given', 'received'] as const;
export type GiftDirection = (typeof GIFT_DIRECTIONS)[number];
export const GIFT_GROUPS = ['customer', 'supplier', 'product', 'reason', 'rep'] as const;
export type GiftGroup = (typeof GIFT_GROUPS)[number];

export type GiftLine = {
  date: string;
  /** "sales_order", "sale" or "purchase_order". */
  doc_kind: string;
  doc_id: string | null;
  doc_no: string | null;
  party_name: string | null;
  reason: string | null;
  rep_name: string | null;
  product_name: string | null;
  direction: GiftDirection;
  qty: Amount;
  /** What came back later. */
  returned_qty: Amount | null;
  list_value: Amount;
  cost: Amount | null;
  /** "none" for what is no stock item. */
  gift_mode: string | null;
  /** Received, though nobody had ordered it. */
  not_on_po: boolean;
};
export type GiftReport = {
  given_qty: Amount;
  given_cost: Amount | null;
  given_list_value: Amount;
  received_qty: Amount;
  received_list_value: Amount;
  /** `key` is the name to show. */
  groups: { key: string; qty: Amount; list_value: Amount; cost: Amount | null }[];
  rows: GiftLine[];
};
export type GiftFilter = ReportDays & { direction: GiftDirection | 'all'; group_by: GiftGroup };
export const fetchGiftReport = ({ date_from, date_to, direction, group_by }: GiftFilter) =>
  api<GiftReport>(reportPath('/gifts/report', { date_from, date_to, direction, group_by }));

/** What is left of a product's sales once its own cost and that of its gifts are taken off. */
export type GiftMargin = {
  product_id: string;
  product_name: string | null;
  sold_qty: Amount;
  revenue_net: Amount;
  sales_cost: Amount;
  gift_qty: Amount | null;
  gift_cost: Amount | null;
  margin: Amount;
  margin_pct: Amount | null;
};
export const fetchGiftMargin = (days: ReportDays) => api<GiftMargin[]>(reportPath('/gifts/product-margin', days));
