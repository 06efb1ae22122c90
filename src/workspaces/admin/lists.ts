import { api, type PageResult } from '@/core/api';

/** A unit of measure. */
export type Uom = { id: string; code: string; name_az: string | null; name_ru?: string | null; active: boolean };
export type Currency = { code: string; symbol: string | null; active: boolean };

const items = async <T>(path: string) => (await api<PageResult<T>>(path)).items;

export const fetchUoms = () => items<Uom>('/uoms?limit=200');
export const fetchCurrencies = () => items<Currency>('/currencies?limit=200');

/** What the company has set; each workspace adds the fields that it reads. */
export type CompanySettings = {
  name?: string | null;
  plu_enabled_formats?: string[];
  /** How the shop's scales print a barcode. */
  scale_barcode_enabled?: boolean | null;
  scale_barcode_prefix?: string | null;
  scale_plu_digits?: number | null;
  scale_value_digits?: number | null;
  scale_value_type?: string | null;
  scale_value_divisor?: number | null;
};
export const fetchSettings = () => api<CompanySettings>('/settings');
