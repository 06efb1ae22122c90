import { api, del, type PageResult, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

export type UomInput = {
  code: string;
  name_az: string | null;
  name_ru?: string | null;
  active: boolean;
  /** Such as 1.5 kg. */
  allows_decimal?: boolean;
};
/** A unit of measure. */
export type Uom = UomInput & { id: string };
export type CurrencyInput = {
  code: string;
  symbol: string | null;
  active: boolean;
  decimals?: number | null;
  /** Reports are made in it. */
  is_base?: boolean;
};
export type Currency = CurrencyInput & { id: string };

const items = async <T>(path: string, signal?: AbortSignal) => (await api<PageResult<T>>(path, { signal })).items;

export const fetchUoms = (signal?: AbortSignal) => items<Uom>('/uoms?limit=200', signal);
export const fetchCurrencies = (signal?: AbortSignal) => items<Currency>('/currencies?limit=200', signal);

const createUom = createsRecord({
  kind: 'unit_of_measure',
  of: (_: UomInput) => 'all',
  list: (_, signal) => fetchUoms(signal),
  same: (unit, { code, name_az }) => unit.code === code && unit.name_az === name_az,
  name: (unit) => unit.code,
  send: (body, signal) => post<Uom>('/uoms', body, { signal }),
});
export const saveUom = savesRecord(createUom, (id, body) => put<void>(`/uoms/${pathId(id)}`, body));
export const deleteUom = changesState({
  kind: 'unit_of_measure_deletion',
  of: (id: string) => id,
  read: async (id, signal) => (await fetchUoms(signal)).find((unit) => unit.id === id) ?? null,
  reached: (unit) => unit === null,
  send: (id, signal) => del<void>(`/uoms/${pathId(id)}`, undefined, { signal }),
});

const createCurrency = createsRecord({
  kind: 'currency',
  of: (_: CurrencyInput) => 'all',
  list: (_, signal) => fetchCurrencies(signal),
  same: (currency, { code }) => currency.code === code,
  name: (currency) => currency.code,
  send: (body, signal) => post<Currency>('/currencies', body, { signal }),
});
export const saveCurrency = savesRecord(createCurrency, (id, body) => put<void>(`/currencies/${pathId(id)}`, body));
export const deleteCurrency = changesState({
  kind: 'currency_deletion',
  of: (id: string) => id,
  read: async (id, signal) => (await fetchCurrencies(signal)).find((currency) => currency.id === id) ?? null,
  // A deleted one may stay for its history.
  reached: (currency) => currency === null || !currency.active,
  send: (id, signal) => del<void>(`/currencies/${pathId(id)}`, undefined, { signal }),
});

type Text = string | null;
type Flag = boolean | null;
type Count = number | null;
/** What the company has set. Percentages and amounts come as texts. */
export type CompanySettings = Partial<{
  name: Text;
  voen: Text;
  vat_regime: Text;
  primary_language: Text;
  base_currency_code: Text;
  allow_negative_stock: Flag;
  so_approval_normal: Flag;
  so_approval_expeditor: Flag;
  so_approval_portal: Flag;
  so_default_delivery: Text;
  customer_branches_enabled: Flag;
  pos_discount_max_pct_cashier: Text;
  pos_discount_max_pct_manager: Text;
  pos_cashier_can_return: Flag;
  /** The code itself never comes. */
  pos_return_passcode_set: Flag;
  loyalty_points_per_azn: Text;
  loyalty_points_redeem_rate: Text;
  birthday_discount_pct: Text;
  referral_bonus_points: Count;
  po_min_margin_pct: Text;
  po_extras_warn_pct: Text;
  po_price_warn_pct: Text;
  purchase_invoice_mode: Text;
  plu_enabled_formats: string[];
  /** How the shop's scales print a barcode. */
  scale_barcode_enabled: Flag;
  scale_barcode_prefix: Text;
  scale_plu_digits: Count;
  scale_value_digits: Count;
  scale_value_type: Text;
  scale_value_divisor: Count;
  label_width_mm: Count;
  label_height_mm: Count;
}>;
export const fetchSettings = () => api<CompanySettings>('/settings');
/** What is left out stays. An empty return code removes the stored one. */
export const updateSettings = (body: CompanySettings & { pos_return_passcode?: string }) =>
  put<CompanySettings>('/settings', body);
