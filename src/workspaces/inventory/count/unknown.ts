import { createsRecord } from '@/core/booked';
import { lookupByBarcode, sendProduct } from '@/core/catalog';
import { i18n } from '@/i18n/i18n';
import type { ScannedProduct } from '@/workspaces/catalog/scanned';

const make = createsRecord({
  kind: 'unknown_product',
  of: (barcode: string) => barcode,
  list: async (barcode, signal) => {
    const product = await lookupByBarcode(barcode, signal);
    return product ? [product] : [];
  },
  same: () => true,
  send: (barcode, signal) => {
    const name_az = `${i18n.t('mobile.stock_counts.unknown_prefix')} · ${barcode}`;
    const fields = { category_id: null, sale_price: 0, vat_rate: 18, unit: 'pcs', active: true };
    return sendProduct({ name_az, barcode, ...fields }, signal);
  },
});

/** Makes the product for a piece whose barcode the catalogue does not know; somebody names and prices it later. */
export async function createUnknown(barcode: string): Promise<ScannedProduct> {
  const product = await make(barcode);
  return { ...product, barcode, unit: (product.unit as string) ?? null };
}
