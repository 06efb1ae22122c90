import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { joined } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import type { ReportDays } from './days';
import { reportPath } from './query';
import type { Mood } from './report/rows';

/** Reasons of movements that the report can be asked for; its rows may have others. */
export const REASONS = [
  'receipt',
  'sale',
  'sale_return',
  'sale_return_damaged',
  'adjustment',
  'opening',
  'transfer',
  'stocktake',
] as const;
export const DIRECTIONS = ['in', 'out'] as const;

type InOut = Record<'in_qty' | 'out_qty' | 'in_value' | 'out_value', Amount>;
export type StockMovements = {
  totals: InOut & { movements_count: number; net_value: Amount };
  by_reason: (InOut & { reason: string; count: number })[];
  by_location: (InOut & { location_id: string; name: string; count: number })[];
  /** By value. */
  top_products: (InOut & { product_id: string; name_az: string; barcode: string | null })[];
  recent: {
    id: string;
    product_name: string;
    ts?: string | null;
    location_name: string | null;
    reason: string;
    /** "in", or it went out. */
    direction?: string | null;
    qty: Amount;
    ref_doc_no?: string | null;
    counterparty?: string | null;
    note?: string | null;
    user_phone?: string | null;
  }[];
};
export type MovementsFilter = ReportDays & {
  location_id: string | null;
  direction: (typeof DIRECTIONS)[number] | null;
  reason: (typeof REASONS)[number] | null;
};
export const fetchStockMovements = ({ date_from, date_to, location_id, direction, reason }: MovementsFilter) =>
  api<StockMovements>(
    reportPath('/reports/inventory-movements', { date_from, date_to, location_id, direction, reason }),
  );

/** A product at one place. */
export type InPlace = {
  product_id: string;
  name_az: string;
  barcode: string | null;
  location_name: string | null;
  qty_on_hand: Amount;
};
export type LowStockRow = InPlace & {
  reorder_threshold: Amount | null;
  /** Sold a day. */
  sales_velocity: Amount | null;
  /** Null where nothing is sold. */
  days_remaining: Amount | null;
};
export type SlowMovingRow = InPlace & {
  stock_value: Amount;
  last_sale_date: string | null;
  days_without_sale?: number | null;
};
export const IDLE_DAYS = ['30', '60', '90', '180'] as const;

type Filter = { days_no_sale?: string; location_id: string | null };
const rowsOf = async <R>(report: string, filter: Filter) =>
  (await api<{ rows?: R[] }>(reportPath(`/reports/${report}`, filter))).rows ?? [];

export const fetchLowStock = (location_id: string | null) => rowsOf<LowStockRow>('low-stock', { location_id });
export const fetchNegativeStock = (location_id: string | null) => rowsOf<InPlace>('negative-stock', { location_id });
export const fetchSlowMoving = (days_no_sale: string, location_id: string | null) =>
  rowsOf<SlowMovingRow>('slow-moving', { days_no_sale, location_id });

/** How pressing it is to order more. */
export const restTone = (days: Amount | null): Mood | null => {
  if (days === null) return null;
  const left = numberOf(days);
  return left < 7 ? 'out' : left < 14 ? 'warn' : 'in';
};

/** The document behind a movement and its other party, else what was noted, or who did it. */
export const referenceOf = ({ ref_doc_no, counterparty, note, user_phone }: StockMovements['recent'][number]) =>
  ref_doc_no ? joined(ref_doc_no, counterparty) : (note ?? user_phone);
