import type { CompanySettings } from '@/core/company/settings';

/** How the shop's scales print a barcode: prefix, the product's scale code, its weight or price, perhaps a check digit. */
export type ScaleConfig = {
  enabled: boolean;
  prefix: string;
  pluDigits: number;
  valueDigits: number;
  valueType: 'weight' | 'price';
  divisor: number;
};

/** What stands in a scale's barcode; the scale code with its leading zeros. */
export type ScaleReading = { plu: string; value: number };

export const scaleConfigFromSettings = (settings: CompanySettings): ScaleConfig => ({
  enabled: Boolean(settings.scale_barcode_enabled),
  prefix: settings.scale_barcode_prefix ?? '2',
  pluDigits: settings.scale_plu_digits ?? 5,
  valueDigits: settings.scale_value_digits ?? 6,
  valueType: settings.scale_value_type === 'price' ? 'price' : 'weight',
  divisor: settings.scale_value_divisor || 1000,
});

/** Null for every other barcode. The check digit is not looked at: some scales print none, some a wrong one. */
export function parseScaleBarcode(code: string | null | undefined, config: ScaleConfig): ScaleReading | null {
  const { enabled, prefix, pluDigits, valueDigits, divisor } = config;
  const text = (code ?? '').trim();
  if (!enabled || !/^[0-9]+$/.test(text) || !prefix || !text.startsWith(prefix)) return null;
  if (!(pluDigits > 0 && valueDigits > 0)) return null;
  const valueAt = prefix.length + pluDigits;
  const length = valueAt + valueDigits;
  if (text.length !== length && text.length !== length + 1) return null;
  const value = Number(text.slice(valueAt, length)) / (divisor || 1);
  return Number.isFinite(value) && value > 0 ? { plu: text.slice(prefix.length, valueAt), value } : null;
}
