import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export const RESTAURANT_TYPES = [
  'full_service',
  'casual_dining',
  'fine_dining',
  'quick_service',
  'fast_food',
  'cafe',
  'bar',
  'bakery',
  'cloud_kitchen',
  'food_court',
  'mixed',
] as const;
export const QR_ORDERING_MODES = ['off', 'staff_approval', 'open_table_auto', 'prepay_required'] as const;

/** A restaurant of the company. */
export type Restaurant = {
  id: string;
  code: string;
  name: string;
  restaurant_type: string;
  timezone: string;
  currency_code: string;
  location_id: string | null;
  kitchen_location_id: string | null;
  bar_location_id: string | null;
  /** HH:MM:SS; what is sold before belongs to the day before. */
  business_day_cutoff: string;
  /** The codes of the order modes, with commas between them. */
  order_modes: string;
  service_charge_pct: Amount;
  qr_ordering_mode: string;
  qr_trust_onsite_network: boolean;
  qr_require_otp: boolean;
  active: boolean;
};
export type RestaurantInput = Omit<Restaurant, 'id'>;

const PATH = '/restaurant/restaurants';
/** Active and inactive ones. */
export const fetchRestaurants = (signal?: AbortSignal) => api<Restaurant[]>(PATH, { signal });

const createRestaurant = createsRecord({
  kind: 'restaurant',
  of: (_: RestaurantInput) => 'all',
  list: (_, signal) => fetchRestaurants(signal),
  same: (there, sent) => sameFields(there, sent),
  send: (body, signal) => post<Restaurant>(PATH, body, { signal }),
});
/** A change says the same when it is sent again, so a lost answer does no harm. */
const updateRestaurant = (id: string, body: RestaurantInput) => put<unknown>(`${PATH}/${pathId(id)}`, body);
export const saveRestaurant = savesRecord(createRestaurant, updateRestaurant);
