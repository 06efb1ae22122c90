import type { ParseKeys } from 'i18next';
import { readClock } from '@/ui/days';
import { dotted, num } from '@/ui/numbers';
import type { Restaurant, RestaurantInput } from './restaurants';

export const ORDER_MODES = ['dine_in', 'takeaway', 'delivery', 'quick', 'staff_meal'] as const;

export const NEW_RESTAURANT: RestaurantInput = {
  code: '',
  name: '',
  restaurant_type: 'full_service',
  timezone: 'Asia/Baku',
  currency_code: 'AZN',
  location_id: null,
  kitchen_location_id: null,
  bar_location_id: null,
  business_day_cutoff: '06:00:00',
  order_modes: 'dine_in,takeaway',
  service_charge_pct: '0',
  qr_ordering_mode: 'staff_approval',
  qr_trust_onsite_network: true,
  qr_require_otp: false,
  active: true,
};

/** What the form shows of a restaurant. */
export const settingsOf = (one: RestaurantInput) => ({
  code: one.code,
  name: one.name,
  restaurant_type: one.restaurant_type,
  currency_code: one.currency_code,
  cutoff: one.business_day_cutoff.slice(0, 5),
  service: String(one.service_charge_pct ?? ''),
  order_modes: one.order_modes,
  qr_ordering_mode: one.qr_ordering_mode,
  qr_trust_onsite_network: one.qr_trust_onsite_network,
  qr_require_otp: one.qr_require_otp,
});
export type Settings = ReturnType<typeof settingsOf>;

export const modesOf = (modes: string): string[] =>
  modes
    .split(',')
    .map((mode) => mode.trim())
    .filter(Boolean);
export const withMode = (modes: string, mode: string, on: boolean): string =>
  [...modesOf(modes).filter((one) => one !== mode), ...(on ? [mode] : [])].join(',');

/** Why the form can't be saved. */
export function settingsFault({ code, name, cutoff, service }: Settings): ParseKeys | null {
  if (!code.trim() || !name.trim()) return 'mobile.rest2.adm.err_code_name';
  if (!readClock(cutoff)) return 'mobile.rest2.adm.err_cutoff';
  const share = num(service.trim() || '0');
  return share >= 0 && share <= 100 ? null : 'mobile.rest2.adm.err_service';
}

/** What the form doesn't show stays as the restaurant has it now. */
export function restaurantBody(now: Restaurant | null, { cutoff, service, ...form }: Settings): RestaurantInput {
  const clock = readClock(cutoff);
  const { id: _, ...rest } = { id: '', ...NEW_RESTAURANT, ...now };
  return {
    ...rest,
    ...form,
    code: form.code.trim(),
    name: form.name.trim(),
    currency_code: form.currency_code.trim() || 'AZN',
    business_day_cutoff: clock ? `${clock}:00` : rest.business_day_cutoff,
    service_charge_pct: dotted(service) || '0',
  };
}
