/*
 * Reads and writes products, categories, brands and suppliers on the server, and keeps a copy of
 * products and categories in the phone's database. Full product records pass through toProduct,
 * which turns loose amounts into numbers, before store writes them to the phone, either as a whole
 * or by changes. Creating goes through createsRecord, which is told how to list candidates and how
 * to recognise the record that was sent. A product's update reads the record first and sends it
 * back with the changes on top. Product reads from the copy show active rows only, but the counts
 * include inactive ones.
 */
import type { FilePart } from '@/platform/files';
import type { Amount } from './amount';
import { ApiError, api, clockAhead, del, deleteRecord, fetchAllPages, type PageResult, post, put } from './api';
import { createsRecord, savesRecord } from './booked';
import { fetchSettings } from './company/settings';
import { getDb, type Statements } from './db';
import { pathId, query } from './paths';
import { queue } from './queue';
import { uploadPart } from './upload';

/** A product record as the server keeps it; amounts come as numbers or decimal texts. */
export type ProductRecord = { id: string; name_az: string } & Partial<Record<(typeof EDITABLE)[number], unknown>> & {
    cost_price?: string | number | null;
  } & Record<string, unknown>;

export type LocalProduct = {
  id: string;
  barcode: string | null;
  name_az: string;
  name_ru: string | null;
  category_id: string | null;
  cost_price: number;
  sale_price: number;
  vat_rate: number;
  unit: string;
  promo_price: number | null;
  promo_from: string | null;
  promo_until: string | null;
  is_favorite: boolean;
  active: boolean;
};
export type Product = LocalProduct & { scale_product_code: string | null; plu_code: string | null };
export type Category = { id: string; name: string; parent_id: string | null; product_count: number };
export type ProductHit = {
  id: string;
  name_az: string;
  barcode: string | null;
  unit: string | null;
  cost_price: string | number | null;
  sale_price: string | number | null;
};

/**
 * The fields updateProduct carries over from the server's record. A field left out here is not
 * sent back unless the caller changes it; cost_price is left out because it is handled separately
 * there.
 */
const EDITABLE = [
  'barcode',
  'plu_code',
  'scale_product_code',
  'name_az',
  'name_ru',
  'category_id',
  'brand_id',
  'extra_barcodes',
  'location_prices',
  'sale_price',
  'vat_rate',
  'unit',
  'tax_code',
  'uom_id',
  'currency_code',
  'reorder_threshold',
  'reorder_qty',
  'preferred_supplier_id',
  'promo_price',
  'promo_from',
  'promo_until',
  'is_favorite',
  'active',
  'track_batches',
  'image_url',
  'sold_by_weight',
  'net_weight_kg',
  'item_type',
  'fa_category_id',
  'scale_label_name',
  'shelf_life_days',
  'scale_department',
  'active_for_scale',
] as const;

/**
 * Null, an empty text and anything unreadable become 0: "12.50" gives 12.5, "1,234.50" gives 0.
 */
const number = (value: unknown) => Number(value) || 0;
/**
 * Only undefined is turned into null. The cast converts nothing, so a number sent by the server
 * stays a number.
 */
const text = (value: unknown) => (value ?? null) as string | null;

/** One that can't be read is none: as a 0 it would give the goods away. */
function promoPrice(value: unknown): number | null {
  // Number would read null and an empty text as 0, so they are sorted out first. A real "0" stays
  // a price of 0.
  const price = value === null || value === undefined || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(price) ? price : null;
}

/**
 * A record without an active field counts as inactive, and upsertProducts would then remove it
 * from the phone.
 */
export function toProduct(r: ProductRecord): Product {
  return {
    id: r.id,
    barcode: text(r.barcode),
    name_az: r.name_az,
    name_ru: text(r.name_ru),
    category_id: text(r.category_id),
    cost_price: number(r.cost_price),
    sale_price: number(r.sale_price),
    vat_rate: number(r.vat_rate),
    unit: text(r.unit) ?? '',
    promo_price: promoPrice(r.promo_price),
    promo_from: text(r.promo_from),
    promo_until: text(r.promo_until),
    is_favorite: Boolean(r.is_favorite),
    active: Boolean(r.active),
    scale_product_code: text(r.scale_product_code),
    plu_code: text(r.plu_code),
  };
}

// ---------------------------------------------------------------- the server's catalogue

const allProducts = (path: string) =>
  fetchAllPages<ProductRecord, Product>(path, undefined, (page) => page.map(toProduct));

export const fetchProducts = () => allProducts('/products');
export const fetchProductsChangedSince = (time: string) => allProducts(`/products${query({ updated_since: time })}`);
export const fetchCategories = () => api<Category[]>('/categories');

/**
 * Only a 404 means that no product has the code. Other errors are passed on, so that a failed
 * request isn't taken for a missing product.
 */
export async function lookupByBarcode(code: string, signal?: AbortSignal): Promise<ProductRecord | null> {
  try {
    return await api<ProductRecord>(`/products/by-barcode${query({ code })}`, { signal });
  } catch (e) {
    if (e instanceof ApiError && e.status === 404) return null;
    throw e;
  }
}

/**
 * Gives the first page only, with the amounts as the server sent them, numbers or texts.
 */
export async function searchProductsOnline(q: string, limit = 20, signal?: AbortSignal): Promise<ProductHit[]> {
  const params = new URLSearchParams({ q, limit: String(limit), offset: '0' });
  const { items } = await api<PageResult<ProductHit>>(`/products?${params}`, { signal });
  return items.map((p) => ({
    id: p.id,
    name_az: p.name_az,
    barcode: p.barcode ?? null,
    unit: p.unit ?? null,
    cost_price: p.cost_price,
    sale_price: p.sale_price,
  }));
}

export const nextBarcode = async () => (await api<{ barcode: string }>('/products/next-barcode')).barcode;
export const fetchProductRecord = (id: string) => api<ProductRecord>(`/products/${pathId(id)}`);

/**
 * Whether the cost may be seen has to be read from the raw record, because toProduct turns a
 * missing cost into 0, which looks like a real one.
 */
export async function fetchProduct(id: string) {
  const record = await fetchProductRecord(id);
  return {
    ...toProduct(record),
    cost_visible: record.cost_price !== null && record.cost_price !== undefined,
    net_weight_kg: (record.net_weight_kg ?? null) as string | number | null,
  };
}

type ProductFields = Record<string, unknown>;

/** Does not find out after a lost answer whether the product is there. */
export const sendProduct = (fields: ProductFields, signal?: AbortSignal) =>
  post<ProductRecord>('/products', { ...fields, cost_price: fields.cost_price ?? null }, { signal });

const DAY = 24 * 60 * 60 * 1000;
const makeProduct = createsRecord({
  kind: 'product',
  // The time is a day before now, after clockAhead() is taken off the phone's clock. With the
  // phone at 12:00 and clockAhead() at two hours in milliseconds, it is 10:00 of the day before.
  // The name and this time narrow the search for a product that has no barcode.
  of: ({ barcode, name_az }: ProductFields) => {
    const updated_since = new Date(Date.now() - clockAhead() - DAY).toISOString();
    return { id: 'new', code: String(barcode ?? ''), filter: query({ q: String(name_az), updated_since }) };
  },
  // A barcode gives one candidate at most; without one, every page of the filtered list is read.
  list: async ({ code, filter }, signal) => {
    if (!code) return fetchAllPages<ProductRecord>(`/products${filter}`);
    const product = await lookupByBarcode(code, signal);
    return product ? [product] : [];
  },
  // Amounts are compared as numbers, since the server may answer "2.50" for a 2.5 that was sent.
  // The name has to match exactly.
  same: (product, { name_az, sale_price }) =>
    product.name_az === name_az && number(product.sale_price) === number(sale_price),
  name: (product) => product.name_az,
  send: sendProduct,
});
export const createProduct = async (fields: ProductFields) => toProduct(await makeProduct(fields));
export const quickCreateProduct = (fields: ProductFields) => makeProduct({ ...fields, auto_assign_codes: true });

/** Changes some fields and leaves the rest as the server has them. The cost price is sent only when it was changed. */
export async function updateProduct(id: string, changes: ProductFields) {
  const record = await fetchProductRecord(id);
  // Tests whether the field is there, not whether it has a value: a null is sent back as null, and
  // a field the record lacks is not sent at all.
  const kept = Object.fromEntries(EDITABLE.filter((field) => field in record).map((field) => [field, record[field]]));
  // The order matters: changes override what was kept, and the cost comes last so that it is
  // always in the body. Changing only sale_price to 9.9 sends that price, the other kept fields
  // and a null cost; a cost changed to 0 goes out as 0.
  const body = { ...kept, ...changes, cost_price: changes.cost_price ?? null };
  return toProduct(await put<ProductRecord>(`/products/${pathId(id)}`, body));
}
export const saveProduct = savesRecord(createProduct, updateProduct);

export const deleteProduct = (id: string) => deleteRecord(`/products/${pathId(id)}`);
export const fetchNextScaleCodes = () =>
  api<{ next_scale_product_code: string; next_plu_code: string }>('/products/next-codes');

export type PriceChange = {
  changed_at: string;
  field: string;
  old_value: string | number | null;
  new_value: string | number | null;
};
export const fetchPriceHistory = (id: string) => api<PriceChange[]>(`/products/${pathId(id)}/price-history`);
export const fetchProductCost = <T = Record<string, unknown>>(id: string) => api<T>(`/products/${pathId(id)}/cost`);
export const fetchCostMethod = async (id: string) =>
  (await api<{ method: string }>(`/costing/products/${pathId(id)}/method`)).method;
/** What a product last cost at a supplier. */
export type PurchasePrice = {
  product_id: string;
  unit_price: string | number;
  vat_included: boolean;
  supplier_name: string | null;
  price_date: string | null;
  po_doc_no?: string | null;
};
export const fetchPurchasePrices = (supplierId: string) =>
  api<PurchasePrice[]>(`/product-purchase-prices${query({ supplier_id: supplierId })}`);

export const uploadProductPhoto = (id: string, file: FilePart) =>
  uploadPart<{ image_url: string }>(`/products/${pathId(id)}/photo`, file);
export const clearProductImage = (id: string) => del<{ image_url: string | null }>(`/products/${pathId(id)}/photo`);

type CategoryInput = { name: string; parent_id: string | null };
const createCategory = createsRecord({
  kind: 'category',
  of: (_: CategoryInput) => 'new',
  list: fetchCategories,
  // The parent counts too, so categories of the same name under different parents are not mistaken
  // for each other.
  same: (category, { name, parent_id }) => category.name === name && category.parent_id === parent_id,
  send: (input, signal) => post<Category>('/categories', input, { signal }),
});
export const saveCategory = savesRecord(createCategory, (id, input) =>
  put<Category>(`/categories/${pathId(id)}`, input),
);
export const deleteCategory = (id: string) => deleteRecord(`/categories/${pathId(id)}`);

export type BrandRecord = { id: string; name: string } & Record<string, unknown>;
export const fetchBrands = <T = BrandRecord>() => fetchAllPages<T>('/brands');
/**
 * These four fields are taken from the brand passed in, so it should be the full record; other
 * fields go out only if they are among the changes.
 */
export const updateBrand = <T extends { id: string }>(brand: T, changes: object) => {
  const { website, is_private_label, seo_slug, notes } = brand as Record<string, unknown>;
  return put<BrandRecord>(`/brands/${pathId(brand.id)}`, { website, is_private_label, seo_slug, notes, ...changes });
};
const makeBrand = createsRecord({
  kind: 'brand',
  of: (_: { name: string }) => 'new',
  list: () => fetchBrands(),
  same: (brand, { name }) => brand.name === name,
  send: (brand, signal) => post<BrandRecord>('/brands', brand, { signal }),
});
const saveNewBrand = savesRecord(makeBrand, async (id, brand) => {
  // Reads the stored brand so that updateBrand can carry over its four fields. If the list doesn't
  // have it, only the id and the new values are left to work with.
  const made = (await fetchBrands()).find((one) => one.id === id);
  return updateBrand(made ?? { id }, brand);
});
export const createBrand = (brand: { name: string }) => saveNewBrand(null, brand);

/** A product among all that can be chosen, as short as it comes. */
export type PickProduct = {
  id: string;
  name_az: string;
  barcode?: string | null;
  unit: string | null;
  cost_price: Amount | null;
  active?: boolean;
};
export const fetchPickProducts = async (): Promise<PickProduct[]> =>
  (await api<PickProduct[]>('/products/picker')).map(({ id, name_az, barcode, unit, cost_price, active }) => ({
    ...{ id, name_az, barcode, unit, cost_price, active },
  }));
/** Whether what a list calls by its name is the product that was sent. Many documents have the same quantities. */
export async function areNamed(...pairs: (readonly [name: string | null | undefined, id: string | null])[]) {
  const products = await fetchPickProducts();
  // An empty name and a missing one both become null, and so does an id that is null or not in the
  // list. A line without a product therefore matches a pair whose id is null.
  return pairs.every(([name, id]) => (name || null) === (products.find((one) => one.id === id)?.name_az ?? null));
}

export type SupplierOption = { id: string; name: string; active?: boolean; status?: string; contact?: string | null };
export async function fetchSupplierOptions(): Promise<SupplierOption[]> {
  const suppliers = await fetchAllPages<SupplierOption>('/suppliers');
  // A supplier without an active flag or a status counts as active.
  return suppliers.filter((s) => s.active !== false && (s.status ?? 'active') === 'active');
}

export const fetchActiveSuppliers = () => fetchAllPages<SupplierOption>('/suppliers?status=active');

export const fetchFaCategories = async () =>
  (await api<{ categories?: { id: string; name: string }[] }>('/fixed-assets/lov')).categories ?? [];
export const fetchQuickEntryEdit = async () => Boolean((await fetchSettings()).quick_entry_catalog_edit);

export const PRODUCT_FILES = {
  export: (search: string) => `/products/export.xlsx${query({ q: search.trim() })}`,
  pluExport: '/products/scale-export.xlsx',
  import: '/products/import',
  importUpdate: '/products/import-update',
  template: '/products/import-template.xlsx',
};

// ---------------------------------------------------------------- the phone's own copy

const PRODUCT_COLUMNS = [
  'id',
  'barcode',
  'name_az',
  'name_ru',
  'category_id',
  'cost_price',
  'sale_price',
  'vat_rate',
  'unit',
  'promo_price',
  'promo_from',
  'promo_until',
  'is_favorite',
  'active',
] as const;
/**
 * The order sets each value's place in a gathered row; the names have to be both columns of the
 * table and keys of the type.
 */
const CATEGORY_COLUMNS = ['id', 'name', 'parent_id', 'product_count'] as const;
const SLICE = 2000; // rows in one statement: one a row takes several times as long

const inTurn = queue(); // all gather their rows in the same place

/**
 * Makes room in a table and fills in new rows, as one step. The rows are gathered beside the table first, slice by
 * slice, so that a sale queued meanwhile waits for the last step only, and not for the whole catalogue.
 */
const store = <R>(
  table: string,
  columns: readonly (keyof R & string)[],
  rows: readonly R[],
  makeRoom: (tx: Statements) => Promise<unknown>,
) =>
  inTurn(async () => {
    const db = await getDb();
    // A store that failed never reached its last line and left the table behind, so it is dropped
    // here before a new one is made.
    await db.exec('DROP TABLE IF EXISTS temp.gathered; CREATE TEMP TABLE gathered (item)');
    // 50,000 rows take 25 statements. With no rows the loop is skipped but makeRoom still runs, so
    // replacing with an empty list empties the table.
    for (let i = 0; i < rows.length; i += SLICE) {
      // Each row becomes an array in column order, which is why it can be read back by position.
      // JSON true and false come out of SQLite as 1 and 0, the form the flag columns are read in.
      const items = rows.slice(i, i + SLICE).map((row) => columns.map((column) => row[column]));
      await db.run('INSERT INTO temp.gathered SELECT value FROM json_each(?)', JSON.stringify(items));
    }
    // One expression for each column: barcode, second in the product list, is read by "item ->>
    // 1".
    const values = columns.map((_, i) => `item ->> ${i}`);
    // Deleting and inserting share a transaction, so a failing row brings the old rows back and no
    // reader finds the table half filled.
    await db.transaction(async (tx) => {
      await makeRoom(tx);
      // The arrays join with commas inside the template. Table and column names become part of the
      // SQL text, so they have to be fixed names from this code. When an id was gathered twice,
      // the later row replaces the earlier one.
      await tx.run(`INSERT OR REPLACE INTO ${table} (${columns}) SELECT ${values} FROM temp.gathered`);
    });
    await db.exec('DROP TABLE temp.gathered');
  });

/**
 * Inactive products are stored as well and only hidden when read.
 */
export const replaceProducts = (products: readonly LocalProduct[]) =>
  store('products', PRODUCT_COLUMNS, products, (tx) => tx.run('DELETE FROM products'));
export const replaceCategories = (categories: readonly Category[]) =>
  store('categories', CATEGORY_COLUMNS, categories, (tx) => tx.run('DELETE FROM categories'));

export async function upsertProducts(products: readonly LocalProduct[]) {
  // Keeps the last entry for each id. Otherwise a product listed first as active and then as
  // inactive would be deleted by makeRoom and put straight back by the insert.
  const newest = [...new Map(products.map((p) => [p.id, p])).values()];
  const sold = newest.filter((p) => p.active);
  // One JSON text carries all the ids, so the statement has a single parameter however many there
  // are.
  const gone = JSON.stringify(newest.filter((p) => !p.active).map((p) => p.id));
  await store('products', PRODUCT_COLUMNS, sold, (tx) =>
    tx.run('DELETE FROM products WHERE id IN (SELECT value FROM json_each(?))', gone),
  );
}

const count = async (table: string) =>
  (await (await getDb()).first<{ n: number }>(`SELECT count(*) AS n FROM ${table}`))?.n ?? 0;
export const countProducts = () => count('products');
export const countCategories = () => count('categories');

type Row = Omit<LocalProduct, 'is_favorite' | 'active'> & { is_favorite: number; active: number };

/**
 * The text in where is appended to the SQL as it stands and has to continue the condition, with
 * AND or ORDER BY; what a user typed belongs in params. SQLite gives the flags as numbers, which
 * are turned back into booleans here.
 */
async function active(where: string, ...params: (string | number)[]): Promise<LocalProduct[]> {
  const rows = await (await getDb()).all<Row>(`SELECT * FROM products WHERE active = 1 ${where}`, ...params);
  return rows.map((row) => ({ ...row, is_favorite: row.is_favorite === 1, active: row.active === 1 }));
}

/**
 * Percent and underscore keep their LIKE meaning by becoming GLOB's star and question mark. GLOB's
 * own signs are put in brackets, so that they match only themselves.
 */
const SIGNS = new Map(Object.entries({ '%': '*', _: '?', '*': '[*]', '?': '[?]', '[': '[[]' }));
/** A letter as GLOB finds it in either case, in every alphabet: LIKE knows only that of the Latin ones. */
function inAnyCase(letter: string): string {
  // The four forms of i form one group because the usual case conversion doesn't link the dotted
  // and dotless ones: "I" becomes "i", never "ı". With the group, QIFIL finds Qıfıl.
  const forms = 'iıIİ'.includes(letter) ? 'iıIİ' : letter + letter.toLowerCase() + letter.toUpperCase();
  // Signs come first, then letters become a set, such as "[əəƏ]" for "ə"; digits, spaces and other
  // characters stand for themselves.
  return SIGNS.get(letter) ?? (/\p{L}/u.test(letter) ? `[${forms}]` : letter);
}

/**
 * An empty search lists the first products by name. Otherwise " b3 " is trimmed and becomes
 * "*[bbB]3*", which matches anywhere in either name or the barcode. A null name_ru or barcode
 * simply doesn't match.
 */
export function searchProducts(search: string, limit = 50): Promise<LocalProduct[]> {
  const typed = search.trim();
  if (!typed) return active('ORDER BY name_az LIMIT ?', limit);
  const like = `*${Array.from(typed, inAnyCase).join('')}*`;
  const where = 'AND (name_az GLOB ? OR name_ru GLOB ? OR barcode GLOB ?) ORDER BY name_az LIMIT ?';
  return active(where, like, like, like, limit);
}

/**
 * The rows come in no promised order, and unknown or inactive ids are missing from the result, so
 * callers should match by id and not by position.
 */
export const getProducts = async (ids: readonly string[]) =>
  ids.length === 0 ? [] : active('AND id IN (SELECT value FROM json_each(?))', JSON.stringify(ids));

/**
 * The code has to match in full, apart from spaces around it. An empty code gives null without a
 * query.
 */
export async function findByBarcode(code: string): Promise<LocalProduct | null> {
  const typed = code.trim();
  return typed ? ((await active('AND barcode = ? LIMIT 1', typed))[0] ?? null) : null;
}

export const listFavorites = (limit = 12) => active('AND is_favorite = 1 ORDER BY name_az LIMIT ?', limit);
