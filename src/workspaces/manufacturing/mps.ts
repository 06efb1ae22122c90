import type { Amount } from '@/core/amount';
import { api, put } from '@/core/api';
import { changesState } from '@/core/booked';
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

export const fetchMps = (weeks: Horizon, product_id?: string | null, signal?: AbortSignal) =>
  api<{ rows: MpsRow[] }>(`/manufacturing/mps${query({ weeks, product_id })}`, { signal });

/** `qty` is null where the server's own forecast shall count again. */
export type ForecastChange = { product_id: string; week_start: string; qty: string | null };
const weekOf = (rows: readonly MpsRow[], { product_id, week_start }: ForecastChange) =>
  rows.find((row) => row.product_id === product_id)?.weeks.find((week) => week.week_start === week_start);
type Forecast = { items: readonly ForecastChange[]; weeks: Horizon; product_id: string | null };
export const saveForecast = changesState({
  kind: 'mps_forecast',
  decides: false,
  of: ({ weeks, product_id }: Forecast) => ({ id: 'company', weeks, product_id }),
  read: ({ weeks, product_id }, signal) => fetchMps(weeks, product_id, signal),
  reached: (there, { items }) =>
    items.every((item) => {
      const week = weekOf(there?.rows ?? [], item);
      if (!week || item.qty === null) return week?.forecast_manual === false;
      return week.forecast_manual && Number(week.forecast) === Number(item.qty);
    }),
  send: ({ items }, signal) => put<{ saved: number }>('/manufacturing/mps/forecast', { items }, { signal }),
});
