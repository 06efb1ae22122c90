import { dotted, isBadNumber, num } from '@/ui/numbers';
import type { AvtoSettings } from './settings';
import { PART_TIERS, type PartTier } from './stages';

// What the dealership's settings hold while they are being changed, and what is sent of them.

const text = (value: string | number | null | undefined) => String(value ?? '');

export const settingsForm = (there: AvtoSettings) => ({
  customs: text(there.customs_alert_days),
  aged: text(there.aged_stock_days),
  rate: text(there.default_usd_rate),
  place: there.parts_location_id,
  dead: text(there.dead_stock_days),
  markup: text(there.service_markup_pct),
  wholesale: text(there.wholesale_discount_pct),
  bronze: text(there.tier_discounts?.bronze),
  silver: text(there.tier_discounts?.silver),
  gold: text(there.tier_discounts?.gold),
  platinum: text(there.tier_discounts?.platinum),
});
export type SettingsForm = ReturnType<typeof settingsForm>;

export const NO_SETTINGS: SettingsForm = {
  ...{ customs: '', aged: '', rate: '', place: null, dead: '', markup: '', wholesale: '' },
  ...{ bronze: '', silver: '', gold: '', platinum: '' },
};

/** The nearest whole number; null for nothing and for what is no number. */
const whole = (typed: string) => (Number.isNaN(num(typed)) ? null : Math.round(num(typed)));

/** What is sent, or the key of the text that says what is wrong. An optional figure that was emptied stays as it is stored. */
export function settingsOf(
  form: SettingsForm,
): Partial<AvtoSettings> | 'mobile.avto2.err_numbers' | 'mobile.crm2.bad_number' {
  const [customs, aged, dead] = [whole(form.customs), whole(form.aged), whole(form.dead)];
  if (!customs || !aged || Number.isNaN(num(form.rate))) return 'mobile.avto2.err_numbers';
  // Words instead of a discount are marked, and count as none.
  const tiers = PART_TIERS.map((tier) => [tier, /\d/.test(form[tier]) ? dotted(form[tier]) : ''] as const);
  if (isBadNumber(form.dead, form.markup, form.wholesale, ...tiers.map(([, discount]) => discount))) {
    return 'mobile.crm2.bad_number';
  }
  return {
    customs_alert_days: customs,
    aged_stock_days: aged,
    default_usd_rate: dotted(form.rate),
    parts_location_id: form.place,
    ...(dead !== null && { dead_stock_days: dead }),
    ...(form.markup.trim() && { service_markup_pct: dotted(form.markup) }),
    ...(form.wholesale.trim() && { wholesale_discount_pct: dotted(form.wholesale) }),
    tier_discounts: Object.fromEntries(tiers.filter(([, discount]) => discount)) as Partial<Record<PartTier, string>>,
  };
}
