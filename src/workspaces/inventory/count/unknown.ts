import { createsRecord } from '@/core/booked';
import { createProduct, lookupByBarcode } from '@/core/catalog';
import { i18n } from '@/i18n/i18n';
import type { ScannedProduct } from '@/workspaces/catalog/scanned';

/** Makes the product for a piece whose barcode the catalogue does not know; somebody names and prices it later. */
export const createUnknown = createsRecord({
  kind: 'unknown_product',
  of: (barcode: string) => barcode,
  list: async (barcode, signal): Promise<ScannedProduct[]> => {
    const product = await lookupByBarcode(barcode, signal);
    return product ? [{ ...product, barcode, unit: (product.unit as string) ?? null }] : [];
  },
  same: () => true,
  send: (barcode): Promise<ScannedProduct> =>
    createProduct({
      name_az: `${i18n.t('mobile.stock_counts.unknown_prefix')} · ${barcode}`,
      barcode,
      category_id: null,
      sale_price: 0,
      vat_rate: 18,
      unit: 'pcs',
      active: true,
    }),
});
