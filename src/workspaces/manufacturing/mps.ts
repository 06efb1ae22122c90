import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { query } from '@/core/paths';

/** How many weeks can be planned ahead. */
export const HORIZONS = [4, 8, 12] as const;
export type Horizon = (typeof HORIZONS)[number];

export type MpsWeek = {
  week_start: string;
  week_no: number;
  forecast: Amount;
  /** Typed by somebody; otherwise the server's own. */
  forecast_manual: boolean;
  confirmed: Amount;
  scheduled: Amount;
  safety: Amount;
  /** Below 0 it falls short. */
  projected: Amount;
  suggested: Amount;
};
export type MpsRow = {
  product_id: string;
  product_name: string | null;
  on_hand: Amount;
  uom: string;
  weeks: MpsWeek[];
};

export const fetchMps = (weeks: Horizon, product_id?: string | null) =>
  api<{ rows: MpsRow[] }>(`/manufacturing/mps${query({ weeks, product_id })}`);

/** `qty` is null where the server's own forecast shall count again. */
export type ForecastChange = { product_id: string; week_start: string; qty: string | null };
/** Sent again it says the same, so a lost answer does no harm. */
export const saveForecast = (items: readonly ForecastChange[]) =>
  put<{ saved: number }>('/manufacturing/mps/forecast', { items });
