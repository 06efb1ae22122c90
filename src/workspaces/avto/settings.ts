import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import type { PartTier } from './stages';

/** What the owner's panel counts. */
export type AvtoSummary = {
  /** Cars that have stood here for `aged_stock_days` or longer. */
  aged: number;
  aged_stock_days: number;
};
export const fetchAvtoSummary = (signal?: AbortSignal) => api<AvtoSummary>('/avto/summary', { signal });

/** One record for the cars, the service centre and the parts. */
export type AvtoSettings = {
  customs_alert_days: number;
  aged_stock_days: number;
  default_usd_rate: Amount;
  parts_location_id: string | null;
  dead_stock_days: number | null;
  service_markup_pct: Amount | null;
  wholesale_discount_pct: Amount | null;
  tier_discounts: Partial<Record<PartTier, Amount>> | null;
  default_labour_rate: Amount | null;
  comeback_days: number | null;
  avg_km_per_day: number | null;
  reminder_lead_days: number | null;
  inspection_template: string[] | null;
};
export const fetchAvtoSettings = (signal?: AbortSignal) => api<AvtoSettings>('/avto/settings', { signal });
/** What is left out stays as it is. */
export const saveAvtoSettings = (changes: Partial<AvtoSettings>) => put<unknown>('/avto/settings', changes);
