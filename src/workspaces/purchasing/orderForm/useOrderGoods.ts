import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { fetchProduct, lookupByBarcode, type ProductHit, type PurchasePrice } from '@/core/catalog';
import { timeLimit } from '@/core/timeLimit';
import { errorText } from '@/ui/errors';
import { uom } from '@/ui/format';
import type { Banner } from '@/ui/lineForm';
import { isBadQty, numberOf } from '@/ui/numbers';
import type { useLines } from '@/ui/useLines';
import { fmtQty, parseNum } from '../amounts';
import { useScaleGoods } from '../scaleGoods';
import { addToLines, costOf, type LineGoods, lineOf, type POFormLine, priceText } from './lines';

type Lines = ReturnType<typeof useLines<POFormLine>>;
type Options = {
  prices: ReadonlyMap<string, PurchasePrice>;
  seesCost: boolean;
  /** Called when goods could not be put on the order. */
  onFail: () => void;
};
type Found = Pick<ProductHit, 'id' | 'name_az'> & Partial<Record<'unit' | 'barcode' | 'cost_price', unknown>>;

const WAIT = 10_000; // for one barcode: the next pieces are in the hand already
const text = (value: unknown) => (typeof value === 'string' ? value : '');

/** Puts goods on an order: chosen, scanned, or weighed by the shop's scales. */
export function useOrderGoods({ newest, change }: Lines, { prices, seesCost, onFail }: Options) {
  const { t } = useTranslation();
  const [banner, setBanner] = useState<Banner>(null);
  const scales = useScaleGoods();
  const fail = (text: string) => {
    setBanner({ text, bad: true });
    onFail();
    return false;
  };

  /** Gives the line's new quantity; null when what stands there can't be read. */
  const add = (goods: LineGoods, more: number): number | null => {
    const there = lineOf(newest(), goods.product_id);
    if (there && isBadQty(there.qty)) {
      fail(`${goods.name}: ${t('mobile.crm2.bad_number')}`);
      return null;
    }
    change((lines) => addToLines(lines, goods, more, priceText(prices.get(goods.product_id))));
    return parseNum(lineOf(newest(), goods.product_id)?.qty ?? '');
  };
  const goodsOf = (product: Found, code?: string): LineGoods => ({
    product_id: product.id,
    name: product.name_az,
    unit: text(product.unit),
    barcode: code || text(product.barcode),
    avg_cost: seesCost ? costOf(product.cost_price as string | number | null) : null,
  });
  const readCost = async (id: string) => {
    const product = await fetchProduct(id).catch(() => null);
    if (!product?.cost_visible) return;
    change((lines) => lines.map((line) => (line.product_id === id ? { ...line, avg_cost: product.cost_price } : line)));
  };

  const addPickedProduct = (product: Found, code?: string): boolean => {
    const goods = goodsOf(product, code);
    const total = add(goods, 1);
    if (total === null) return false;
    setBanner({ text: `${goods.name} ×${fmtQty(total)}` });
    if (total === 1 && seesCost && goods.avg_cost === null) readCost(product.id);
    return true;
  };

  /** Tells whether it is on the order now. */
  const handleScan = async (code: string): Promise<boolean> => {
    setBanner(null);
    try {
      const scaled = await scales.read(code);
      if (!scaled) {
        const product = await timeLimit(WAIT, (signal) => lookupByBarcode(code, signal));
        return product ? addPickedProduct(product, code) : fail(t('mobile.purchasing.unknown_barcode', { code }));
      }
      const { plu, value, valueType, product } = scaled;
      if (!product) return fail(t('mobile.purchasing.unknown_scale_code', { plu }));
      const price = numberOf(product.sale_price as string);
      if (valueType === 'price' && !(price > 0)) {
        return fail(t('mobile.purchasing.no_unit_price', { name: product.name_az }));
      }
      const more = valueType === 'price' ? value / price : value;
      if (!(Number.isFinite(more) && more > 0)) return fail(t('mobile.purchasing.bad_scale_value', { code }));
      const goods = goodsOf(product, code);
      const total = add(goods, more);
      if (total === null) return false;
      const unit = goods.unit ? ` ${uom(goods.unit)}` : '';
      setBanner({ text: `${goods.name} +${fmtQty(more)}${unit} → ${fmtQty(total)}` });
      return true;
    } catch (e) {
      return fail(errorText(e, { none: 'mobile.pos.unknown_error' }));
    }
  };
  return { banner, setBanner, addPickedProduct, handleScan, loadingScales: scales.loading };
}
