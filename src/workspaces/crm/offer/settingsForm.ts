import { dec, dotted, numberOf } from '@/ui/numbers';
import { OFFER_TEXTS, type OfferSettings, type OfferSettingsInput } from '../meta';

/** What all offers have in common, as it is typed. */
export type SettingsForm = Record<'days' | 'vat' | 'yearly' | (typeof OFFER_TEXTS)[number], string> & {
  with_vat: boolean;
  logo: string | null;
};
const texts = (of: (name: (typeof OFFER_TEXTS)[number]) => string | null) =>
  Object.fromEntries(OFFER_TEXTS.map((name) => [name, of(name)]));

export const NO_SETTINGS = {
  ...{ days: '', vat: '', yearly: '', with_vat: false, logo: null, ...texts(() => '') },
} as SettingsForm;
export const settingsForm = (there: OfferSettings) =>
  ({
    days: String(there.offer_valid_days),
    vat: dec(there.vat_rate),
    yearly: dec(there.yearly_discount_pct),
    with_vat: there.prices_with_vat,
    logo: there.offer_logo,
    ...texts((name) => there[name] ?? ''),
  }) as SettingsForm;

export const isBadDays = (text: string) => !/^\d{1,4}$/.test(text.trim()) || Number(text) < 1;
export const isBadPercent = (text: string) => !/^\d{1,3}([.,]\d\d?)?$/.test(text.trim()) || numberOf(text) > 100;
export const canSave = ({ days, vat, yearly }: SettingsForm) =>
  !isBadDays(days) && !isBadPercent(vat) && !isBadPercent(yearly);

/** Settings that the app doesn't know go back as they came. */
export const settingsBody = (
  { days, vat, yearly, with_vat, logo, ...form }: SettingsForm,
  { defaults: _, ...there }: OfferSettings,
): OfferSettingsInput => ({
  ...there,
  offer_valid_days: Number(days),
  vat_rate: dotted(vat),
  prices_with_vat: with_vat,
  yearly_discount_pct: dotted(yearly),
  offer_logo: logo,
  ...texts((name) => (form[name].trim() ? form[name] : null)),
});
