import type { Amount } from '@/core/amount';
import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

// What property, land and profit tax are reckoned from. The company's register of fixed assets is another one.

export type TaxAsset = {
  id: string;
  name: string;
  inventory_no: string | null;
  /** A code of `depr_groups`. */
  depr_group: string;
  location_id: string | null;
  /** The year that the record tells of. */
  year: number;
  acquisition_date: string;
  acquisition_value: Amount;
  value_start_year: Amount;
  value_end_year: Amount;
  /** From property tax. */
  exempt: boolean;
  disposed_at: string | null;
  note: string | null;
};
const ASSETS = '/tax/fixed-assets';
const asset = (id: string) => `${ASSETS}/${pathId(id)}`;
export const fetchTaxAssets = (year: number, signal?: AbortSignal) =>
  api<TaxAsset[]>(ASSETS + query({ year }), { signal });
export const fetchTaxAsset = (id: string, signal?: AbortSignal) => api<TaxAsset>(asset(id), { signal });

type AssetBody = Omit<TaxAsset, 'id'>;
const createAsset = createsRecord({
  kind: 'tax_asset',
  forOne: true,
  of: ({ year }: AssetBody) => ({ id: String(year), year }),
  list: ({ year }, signal) => fetchTaxAssets(year, signal),
  same: sameFields,
  send: (body, signal) => post<unknown>(ASSETS, body, { signal }),
});
/** Without an id a new one. */
export const saveTaxAsset = savesRecord(createAsset, (id, body) => put<unknown>(asset(id), body));
export const deleteTaxAsset = changesState({
  kind: 'tax_asset_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchTaxAsset,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(asset(id), undefined, { signal }),
});

/** What the assets and plots of a year come to. */
export type TaxAssetsSummary = {
  depreciation: { groups: { group: string; rate: Amount | null; amount: Amount }[]; total: Amount };
  property: { start: Amount; end: Amount; average: Amount; exempt: { average: Amount }; annual_tax: Amount };
  land: { plots: { id: string; tax: Amount; rate_per_100m2: Amount | null }[]; total: Amount };
};
export const fetchAssetsSummary = (year: number) => api<TaxAssetsSummary>(`/tax/assets/summary${query({ year })}`);

// ---------------------------------------------------------------- land

export type LandPlot = {
  id: string;
  name: string;
  cadastre_no: string | null;
  area_m2: Amount;
  /** A code of `land_purposes`. */
  purpose: string;
  /** A code of `land_regions`. */
  region: string;
  exempt: boolean;
  note: string | null;
};
const PLOTS = '/tax/land-plots';
const plot = (id: string) => `${PLOTS}/${pathId(id)}`;
export const fetchLandPlots = (signal?: AbortSignal) => api<LandPlot[]>(PLOTS, { signal });
export const fetchLandPlot = (id: string, signal?: AbortSignal) => api<LandPlot>(plot(id), { signal });

type PlotBody = Omit<LandPlot, 'id'>;
const createPlot = createsRecord({
  kind: 'land_plot',
  of: (_: PlotBody) => 'all',
  list: (_, signal) => fetchLandPlots(signal),
  same: sameFields,
  send: (body, signal) => post<unknown>(PLOTS, body, { signal }),
});
/** Without an id a new one. */
export const saveLandPlot = savesRecord(createPlot, (id, body) => put<unknown>(plot(id), body));
export const deleteLandPlot = changesState({
  kind: 'land_plot_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchLandPlot,
  reached: (there) => there === null,
  send: (id, signal) => del<void>(plot(id), undefined, { signal }),
});
