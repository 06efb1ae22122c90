import { dec, isBadNumber, num } from '@/ui/numbers';
import { isBadKm, readKm } from '../numbers';
import type { AvtoBookingSettings } from '../serviceLists';
import type { AvtoSettings } from '../settings';

// The workshop's rules and its online booking while they are being changed, and what is sent of them.

export const serviceForm = (there: AvtoSettings) => ({
  rate: dec(there.default_labour_rate),
  comeback: dec(there.comeback_days),
  km: dec(there.avg_km_per_day),
  lead: dec(there.reminder_lead_days),
  inspection: (there.inspection_template ?? []).join('\n'),
});
export type ServiceForm = ReturnType<typeof serviceForm>;
export const NO_RULES: ServiceForm = { rate: '', comeback: '', km: '', lead: '', inspection: '' };

export const isUnreadable = ({ rate, comeback, km, lead }: ServiceForm) =>
  isBadNumber(rate) || isBadKm(comeback, km, lead);

/** The checklist is always sent; a figure that was emptied stays as it is stored. `now` is the record as it stands. */
export function rulesOf(form: ServiceForm, now: AvtoSettings): Partial<AvtoSettings> {
  const { customs_alert_days, aged_stock_days, default_usd_rate } = now;
  const [rate, comeback, km, lead] = [num(form.rate), readKm(form.comeback), readKm(form.km), readKm(form.lead)];
  return {
    ...{ customs_alert_days, aged_stock_days, default_usd_rate },
    ...(!Number.isNaN(rate) && { default_labour_rate: String(rate) }),
    ...(comeback !== null && { comeback_days: comeback }),
    ...(km !== null && { avg_km_per_day: km }),
    ...(lead !== null && { reminder_lead_days: lead }),
    inspection_template: form.inspection
      .split('\n')
      .map((line) => line.trim())
      .filter(Boolean),
  };
}

// ---------------------------------------------------------------- the online booking

const RANGES = {
  open_hour: [0, 23],
  close_hour: [1, 24],
  slot_minutes: [15, 240],
  days_ahead: [1, 90],
} as const;
type Figure = keyof typeof RANGES;
const FIGURES = Object.keys(RANGES) as Figure[];

export type BookingRules = Record<Figure, string> & { enabled: boolean };
export const NO_BOOKING: BookingRules = {
  ...{ enabled: false, open_hour: '', close_hour: '' },
  ...{ slot_minutes: '', days_ahead: '' },
};
export const bookingRules = (there: AvtoBookingSettings): BookingRules => ({
  enabled: there.enabled,
  open_hour: String(there.open_hour),
  close_hour: String(there.close_hour),
  slot_minutes: String(there.slot_minutes),
  days_ahead: String(there.days_ahead),
});

/** What is sent, or the key of the text that says what is wrong. */
export function bookingRulesOf(
  form: BookingRules,
): Omit<AvtoBookingSettings, 'path'> | 'mobile.avto2.err_booking_range' | 'avto.err_hours_invalid' {
  const isWithin = (name: Figure) => {
    const [least, most] = RANGES[name];
    return form[name] !== '' && Number(form[name]) >= least && Number(form[name]) <= most;
  };
  if (!FIGURES.every(isWithin)) return 'mobile.avto2.err_booking_range';
  const [open_hour, close_hour, slot_minutes, days_ahead] = FIGURES.map((name) => Number(form[name]));
  if (close_hour <= open_hour) return 'avto.err_hours_invalid';
  return { enabled: form.enabled, open_hour, close_hour, slot_minutes, days_ahead };
}
