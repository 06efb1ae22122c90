import type { ParseKeys } from 'i18next';
import { dotted, isBadMoney, isBadNumber, numberOf } from '@/ui/numbers';
import type { MenuItem, MenuItemInput } from '../menu';

type Kept = 'category_id' | 'recipe_id' | 'ch_dine_in' | 'ch_takeaway' | 'ch_delivery' | 'ch_qr' | 'modifier_group_ids';
/** What is edited of a dish. */
export type DishForm = Pick<MenuItem, Kept> &
  Record<'code' | 'name' | 'price' | 'vat_rate' | 'kitchen_station' | 'course' | 'prep' | 'allergens', string>;

const NEW: MenuItemInput = {
  ...{ code: '', name: '', name_ru: null, name_en: null, description: null, image_url: null, category_id: null },
  ...{ price: '0', vat_rate: '18.00', price_tax_inclusive: true },
  ...{ service_charge_applicable: true, discount_eligible: true },
  ...{ recipe_id: null, kitchen_station: null, course: null, prep_minutes: null, allergens: null },
  ...{ ch_dine_in: true, ch_takeaway: true, ch_delivery: true, ch_qr: true },
  ...{ available: true, active: true, modifier_group_ids: [] },
};

export const dishForm = (dish: MenuItemInput): DishForm => {
  const { code, name, category_id, recipe_id, ch_dine_in, ch_takeaway, ch_delivery, ch_qr, modifier_group_ids } = dish;
  return {
    ...{ code, name, category_id, recipe_id, ch_dine_in, ch_takeaway, ch_delivery, ch_qr, modifier_group_ids },
    price: String(dish.price),
    vat_rate: String(dish.vat_rate),
    kitchen_station: dish.kitchen_station ?? '',
    course: dish.course ?? '',
    prep: String(dish.prep_minutes ?? ''),
    allergens: dish.allergens ?? '',
  };
};
export const NEW_DISH = dishForm(NEW);

/** Why it can't be saved; null when it can. What is wrong with the VAT the server says. */
export function dishFault({ code, name, price, prep }: DishForm): ParseKeys | null {
  if (!code.trim() || !name.trim()) return 'mobile.rest2.mi.err_code_name';
  if (isBadMoney(price) || numberOf(price) < 0) return 'mobile.rest2.mi.err_price';
  return isBadNumber(prep) ? 'mobile.crm2.bad_number' : null;
}

/** What is saved: the rest of the dish stays as it is by now, such as that it is sold out. */
export function dishBody({ prep, ...form }: DishForm, now: MenuItem | null): MenuItemInput {
  const { id: _, category_name: __, ...rest } = { id: '', category_name: null, ...(now ?? NEW) };
  return {
    ...rest,
    ...form,
    code: form.code.trim(),
    name: form.name.trim(),
    price: dotted(form.price) || '0',
    vat_rate: dotted(form.vat_rate) || '0',
    kitchen_station: form.kitchen_station.trim() || null,
    course: form.course || null,
    allergens: form.allergens.trim() || null,
    prep_minutes: Math.max(0, Math.round(numberOf(prep))) || null,
  };
}

/** More than this share of the price is too much for what a dish is made of, in percent. */
const MOST = 35;
export const isDear = (foodCost: number): boolean => foodCost > MOST;

/** Which share of the price without VAT the recipe costs, in percent; null without a price. */
export function foodCostOf({ price, vat_rate }: Pick<DishForm, 'price' | 'vat_rate'>, cost: number, withVat: boolean) {
  const gross = numberOf(price);
  const vat = withVat ? Math.max(0, numberOf(vat_rate)) : 0;
  // The digits left out are what binary fractions miss by: 3.5 of 10 is 35, not a hair more.
  return gross > 0 ? Number(((cost * (100 + vat)) / gross).toPrecision(12)) : null;
}
