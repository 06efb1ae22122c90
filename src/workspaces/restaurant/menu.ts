/*
 * Reads and changes the menu on the server: categories, dishes and modifier groups, each under its
 * own path below /restaurant/menu. The three follow one pattern: a fetch function reads the full
 * list, and the same function serves the creating and deleting helpers, which need it to find a
 * record again. A new record is compared with that list through same, so a creation whose answer
 * was lost can be recognised. Dishes and groups are saved through one function each, built from
 * the creation and a PUT to the record's id.
 */
import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';

// One menu serves all restaurants of the company.

export type MenuCategory = {
  id: string;
  name: string;
  sort_order: number;
  active: boolean;
  menu_id: string | null;
  name_ru: string | null;
  name_en: string | null;
  kitchen_station: string | null;
};
export const COURSES = ['starter', 'main', 'dessert', 'beverage'] as const;
/**
 * These are also the names of the boolean fields in MenuItem, so a channel can be used directly as
 * a key of a dish.
 */
export const CHANNELS = ['ch_dine_in', 'ch_takeaway', 'ch_delivery', 'ch_qr'] as const;

export type MenuItem = {
  id: string;
  code: string;
  name: string;
  name_ru: string | null;
  name_en: string | null;
  description: string | null;
  image_url: string | null;
  category_id: string | null;
  category_name?: string | null;
  price: Amount;
  vat_rate: Amount;
  price_tax_inclusive: boolean;
  service_charge_applicable: boolean;
  discount_eligible: boolean;
  recipe_id: string | null;
  kitchen_station: string | null;
  course: string | null;
  prep_minutes: number | null;
  allergens: string | null;
  ch_dine_in: boolean;
  ch_takeaway: boolean;
  ch_delivery: boolean;
  ch_qr: boolean;
  /** False while it is sold out. */
  available: boolean;
  active: boolean;
  modifier_group_ids: string[];
};
/**
 * What a form sends: the id goes into the path, and the category is given by category_id alone.
 */
export type MenuItemInput = Omit<MenuItem, 'id' | 'category_name'>;

export type Modifier = {
  id: string;
  name: string;
  price_delta: Amount;
  is_default: boolean;
  sort_order: number;
  active: boolean;
};
/** What can be chosen with a dish, such as how it is cooked. */
export type ModifierGroup = {
  id: string;
  name: string;
  required: boolean;
  min_select: number;
  max_select: number;
  free_count?: number | null;
  active: boolean;
  modifiers: Modifier[];
};
/** Each save gives the options new ids. */
export type ModifierGroupInput = Omit<ModifierGroup, 'id' | 'modifiers'> & { modifiers: Omit<Modifier, 'id'>[] };

const PATH = '/restaurant/menu';
const CATEGORIES = `${PATH}/categories`;
const ITEMS = `${PATH}/items`;
const GROUPS = `${PATH}/modifier-groups`;

export const fetchMenuCategories = (signal?: AbortSignal) => api<MenuCategory[]>(CATEGORIES, { signal });
const makeCategory = createsRecord({
  kind: 'menu_category',
  // One key for all new categories, since a new one has no id yet.
  of: (_: { name: string; sort_order: number }) => 'all',
  list: (_, signal) => fetchMenuCategories(signal),
  // The name alone decides: a category of that name at another sort_order still counts as the one
  // sent.
  same: (there, sent) => there.name === sent.name,
  send: (sent, signal) =>
    post<MenuCategory>(
      CATEGORIES,
      { ...sent, active: true, menu_id: null, name_ru: null, name_en: null, kitchen_station: null },
      { signal },
    ),
});
export const createCategory = (name: string, sort_order: number) => makeCategory({ name, sort_order });
export const deleteCategory = deletesRecord<{ id: string }>(
  'menu_category_deletion',
  (_, signal) => fetchMenuCategories(signal),
  CATEGORIES,
);

/** Inactive ones, too. */
export const fetchMenuItems = (signal?: AbortSignal) => api<MenuItem[]>(ITEMS, { signal });
const createMenuItem = createsRecord({
  kind: 'menu_item',
  of: (_: MenuItemInput) => 'all',
  list: (_, signal) => fetchMenuItems(signal),
  // Here all that was sent is compared, not just the name, so two dishes that share a name but
  // differ in price are told apart.
  same: (there, sent) => sameFields(there, sent),
  send: (body, signal) => post<MenuItem>(ITEMS, body, { signal }),
});
/** A change says the same when it is sent again, so a lost answer does no harm. */
export const saveMenuItem = savesRecord(createMenuItem, (id, body) => put<MenuItem>(`${ITEMS}/${pathId(id)}`, body));
export const deleteMenuItem = deletesRecord<{ id: string }>(
  'menu_item_deletion',
  (_, signal) => fetchMenuItems(signal),
  ITEMS,
);
/** Marks it as sold out, or as there again. */
export const setItemAvailability = (id: string, available: boolean) =>
  post<MenuItem>(`${ITEMS}/${pathId(id)}/availability`, { available });

export const fetchModifierGroups = (signal?: AbortSignal) => api<ModifierGroup[]>(GROUPS, { signal });
const createModifierGroup = createsRecord({
  kind: 'modifier_group',
  of: (_: ModifierGroupInput) => 'all',
  list: (_, signal) => fetchModifierGroups(signal),
  // The options are taken out and compared as rows of their own, because those on the server carry
  // ids that the sent ones lack.
  same: (there, { modifiers, ...sent }) => sameFields(there, sent) && sameRows(there.modifiers, modifiers),
  send: (body, signal) => post<ModifierGroup>(GROUPS, body, { signal }),
});
/**
 * The PUT carries the group with its full list of options. An option missing from the body is not
 * kept, so callers have to pass on those they did not touch.
 */
export const saveModifierGroup = savesRecord(createModifierGroup, (id, body) =>
  put<ModifierGroup>(`${GROUPS}/${pathId(id)}`, body),
);
export const deleteModifierGroup = deletesRecord<{ id: string }>(
  'modifier_group_deletion',
  (_, signal) => fetchModifierGroups(signal),
  GROUPS,
);
