import { api, put } from '../api';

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
  /** "invoice_later": what the company owes is booked only with the supplier's invoice. */
  purchase_invoice_mode: Text;
  /** Whether products are changed from the quick entry. */
  quick_entry_catalog_edit: Flag;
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
export const fetchSettings = (signal?: AbortSignal) => api<CompanySettings>('/settings', { signal });
/** What is left out stays. An empty return code removes the stored one. */
export const updateSettings = (body: CompanySettings & { pos_return_passcode?: string }) =>
  put<CompanySettings>('/settings', body);
