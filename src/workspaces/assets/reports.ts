import type { Amount } from '@/core/amount';
import { api } from '@/core/api';
import { query } from '@/core/paths';
import type { FaStatus } from './assets';

/** The whole register, beside what the ledger says. */
export type FaSummary = {
  cost: Amount;
  accumulated: Amount;
  nbv: Amount;
  /** The depreciation of the next month to post. */
  next_plan: Amount;
  next_period?: string | null;
  /** Cards from the former list that lack their opening values. */
  incomplete_opening: number;
  matches_gl?: boolean | null;
  gl_cost: Amount;
  cost_difference: Amount;
  gl_accumulated: Amount;
  accumulated_difference: Amount;
};
export const fetchFaSummary = (signal?: AbortSignal) => api<FaSummary>('/fixed-assets/summary', { signal });

/** Cost, accumulated depreciation and net value: at the start of a period, what came and went in it, and at its end. */
export const MOVE_COLS = [
  'cost_open',
  'cost_add',
  'cost_disp',
  'cost_close',
  'acc_open',
  'acc_add',
  'acc_dep',
  'acc_disp',
  'acc_close',
  'nbv_open',
  'nbv_close',
] as const;
export type MoveCol = (typeof MOVE_COLS)[number];

type CategoryRow = {
  /** None for assets without a category. */
  category_id?: string | null;
  code: string;
  category: string;
  category_en?: string | null;
  category_ru?: string | null;
};
type Asset = { asset_id: string; asset_no: string; name: string };
/** The ids of the assets behind each figure. */
type Behind = { assets: Partial<Record<string, string[]>> };
type Moves = Record<MoveCol, Amount>;

export type MovementReport = {
  rows: (CategoryRow & Moves & Behind)[];
  total: Moves & Behind;
  details: (Asset & Moves)[];
};
export type ForecastReport = {
  /** What the periods are called, in their order. */
  periods: string[];
  rows: (CategoryRow & Behind & { values: Record<string, Amount>; total: Amount })[];
  totals: Record<string, Amount>;
  total: Amount;
  details: (Asset & { values: Record<string, Amount>; total: Amount })[];
};
type Sums = { count: number; cost: Amount; accumulated: Amount; nbv: Amount };
export type ResponsibleReport = Sums & {
  rows: (Sums & {
    /** None for assets that nobody answers for. */
    employee_id?: string | null;
    employee?: string | null;
    assets: (Asset & {
      category?: string | null;
      location?: string | null;
      serial_no?: string | null;
      status: FaStatus;
      cost: Amount;
      nbv: Amount;
    })[];
  })[];
};

export const HORIZONS = ['12m', '5y'] as const;
export type Horizon = (typeof HORIZONS)[number];

/** The paths are for `FaExports` as well. */
export const movementPath = (start: string, end: string) => `/fixed-assets/reports/movement${query({ start, end })}`;
export const forecastPath = (start: string, horizon: Horizon) =>
  `/fixed-assets/reports/forecast${query({ start, horizon })}`;
export const RESPONSIBLE_PATH = '/fixed-assets/reports/responsible';

export const fetchFaMovement = (start: string, end: string) => api<MovementReport>(movementPath(start, end));
export const fetchFaForecast = (start: string, horizon: Horizon) => api<ForecastReport>(forecastPath(start, horizon));
export const fetchFaResponsible = () => api<ResponsibleReport>(RESPONSIBLE_PATH);
