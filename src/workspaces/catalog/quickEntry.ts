import { savesRecord } from '@/core/booked';
import { fetchProductRecord, type ProductRecord, quickCreateProduct, updateProduct } from '@/core/catalog';
import { pressedIn } from '@/core/sendOnce';
import { isBarcode, isNoNumber, isNoPercent, isNoPrice, numberOf } from '@/ui/numbers';
import { weightBarcode } from './barcodes';

export type Entry = {
  barcode: string;
  name_az: string;
  category_id: string | null;
  uom_id: string | null;
  cost_price: string;
  sale_price: string;
  vat_rate: string;
  sold_by_weight: boolean;
};
export type SavedEntry = Entry & { id: string; plu_code: string | null; scale_product_code: string | null };

export const newEntry: Entry = {
  barcode: '',
  name_az: '',
  category_id: null,
  uom_id: null,
  cost_price: '0',
  sale_price: '0',
  vat_rate: '18',
  sold_by_weight: false,
};

/** The next product begins in the same category, with the same unit and VAT, and with what was entered meanwhile. */
export function nextEntry(saved: Entry, now = saved): Entry {
  const { category_id, uom_id, vat_rate } = saved;
  const entered = Object.entries(now).filter(([field, value]) => value !== saved[field as keyof Entry]);
  return { ...newEntry, category_id, uom_id, vat_rate, ...Object.fromEntries(entered) };
}

export function entryFields(entry: Entry) {
  return {
    name_az: entry.name_az.trim(),
    category_id: entry.category_id,
    uom_id: entry.uom_id,
    cost_price: numberOf(entry.cost_price),
    sale_price: numberOf(entry.sale_price),
    vat_rate: numberOf(entry.vat_rate, 18, 18),
    sold_by_weight: entry.sold_by_weight,
    barcode: entry.sold_by_weight ? null : entry.barcode.trim() || null,
  };
}

/**
 * A scanner has typed into the name, where the cursor waits for the next product, and its line end saves: it is the barcode.
 * Only what has another one and a price may be called by such a number.
 */
export const isScanned = ({ name_az, barcode, sale_price, sold_by_weight }: Entry) =>
  isBarcode(name_az) && !sold_by_weight && !(barcode.trim() && numberOf(sale_price) > 0);

export function entryFault({ name_az, cost_price, sale_price, vat_rate, sold_by_weight }: Entry) {
  if (!name_az.trim()) return 'mobile.products.required_name';
  // A price of points alone, such as 1.2.3, is only marked; one with a comma is an amount that would be lost.
  const prices = [cost_price, sale_price].filter((price) => price.includes(',') || !isNoNumber(price));
  if (prices.some(isNoPrice) || isNoPercent(vat_rate)) return 'mobile.crm2.bad_number';
  return sold_by_weight && !(numberOf(sale_price) > 0) ? 'mobile.inv2.qe.weighted_price_required' : null;
}

/** The record, and whether it was made with other fields: by an earlier try whose answer was lost. */
const makeOnce = savesRecord(
  async (fields: ReturnType<typeof entryFields>) => ({ record: await quickCreateProduct(fields), again: false }),
  async (id) => ({ record: await fetchProductRecord(id), again: true }),
);

/**
 * Saves one product. A weighed one gets its barcode in a second step; when that step fails, `created` remembers the
 * record, and the next try goes on with it instead of making the product twice.
 */
export async function saveEntry(entry: Entry, created: { record: ProductRecord | null }): Promise<SavedEntry> {
  const fields = entryFields(entry);
  const { record, again } = created.record
    ? { record: created.record, again: true }
    : await pressedIn(created, () => makeOnce(null, fields));
  created.record = record;
  const scaleCode = entry.sold_by_weight ? (record.scale_product_code as string | null) : null;
  const barcode = scaleCode ? weightBarcode(scaleCode) : fields.barcode;
  if (scaleCode || again) {
    await updateProduct(record.id, {
      ...fields,
      cost_price: again ? fields.cost_price : null, // null: as it was made
      barcode,
      unit: record.unit,
      active: true,
      plu_code: record.plu_code,
      scale_product_code: record.scale_product_code,
    });
  }
  created.record = null;
  return {
    ...entry,
    barcode: barcode ?? '',
    id: record.id,
    plu_code: (record.plu_code as string) ?? null,
    scale_product_code: (record.scale_product_code as string) ?? null,
  };
}
