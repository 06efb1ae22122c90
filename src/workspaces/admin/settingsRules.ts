import type { CompanySettings, updateSettings } from '@/core/company/settings';
import { keepDigits } from '@/ui/numbers';

/** Percentages and amounts: typed texts. */
const AMOUNTS = {
  pos_discount_max_pct_cashier: '0',
  pos_discount_max_pct_manager: '0',
  loyalty_points_per_azn: '0',
  loyalty_points_redeem_rate: '0',
  birthday_discount_pct: '0',
  po_min_margin_pct: '0',
  po_extras_warn_pct: '30',
  po_price_warn_pct: '50',
};
const COUNTS = {
  referral_bonus_points: 0,
  scale_plu_digits: 5,
  scale_value_digits: 5,
  scale_value_divisor: 1000,
  label_width_mm: 58,
  label_height_mm: 40,
};
const FLAGS = {
  so_approval_normal: false,
  so_approval_expeditor: true,
  so_approval_portal: true,
  customer_branches_enabled: false,
  pos_cashier_can_return: false,
  allow_negative_stock: false,
  scale_barcode_enabled: false,
};
const TEXTS = { name: '', voen: '', base_currency_code: 'AZN', scale_barcode_prefix: '' };
const CHOICES = {
  vat_regime: null as string | null,
  primary_language: null as string | null,
  so_default_delivery: 'pickup',
  purchase_invoice_mode: 'on_receipt',
  scale_value_type: 'weight',
};
const FIELDS = { ...TEXTS, ...CHOICES, ...FLAGS, ...AMOUNTS, ...COUNTS };

export type AmountField = keyof typeof AMOUNTS;
export type CountField = keyof typeof COUNTS;
export type FlagField = keyof typeof FLAGS;
export type ChoiceField = keyof typeof CHOICES;
/** `code`: a new return code; `uncode`: the stored one goes. */
export type SettingsForm = typeof FIELDS & { code: string; uncode: boolean };

export const START: SettingsForm = { ...FIELDS, code: '', uncode: false };
export const toForm = (stored: CompanySettings): SettingsForm => ({
  ...START,
  ...Object.fromEntries(
    Object.entries(FIELDS).map(([field, usual]) => [field, stored[field as keyof typeof FIELDS] ?? usual]),
  ),
});

const amountFields = Object.keys(AMOUNTS) as AmountField[];
export const amountsOf = (form: SettingsForm) => amountFields.map((field) => String(form[field]));
export const countOf = (text: string) => Number(keepDigits(text));

/** Without a new code the stored one stays. */
export const toBody = ({ code, uncode, ...form }: SettingsForm): Parameters<typeof updateSettings>[0] => ({
  ...form,
  name: form.name.trim(),
  voen: form.voen.trim() || null,
  ...Object.fromEntries(amountFields.map((field) => [field, String(form[field]).replace(',', '.').trim()])),
  ...(uncode ? { pos_return_passcode: '' } : code && { pos_return_passcode: code }),
});
