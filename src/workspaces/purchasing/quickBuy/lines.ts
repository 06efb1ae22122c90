import type { ProductHit, ProductRecord } from '@/core/catalog';
import type { PayAccount } from '@/core/company/payAccounts';
import { newKey } from '@/core/mergeRows';
import { dec, isBadQty, isNoPrice, numberOf, roundQty, sumMoney } from '@/ui/numbers';
import { fmtQty, parseNum } from '../amounts';

export type QbLine = {
  key: string;
  /** A product of the catalogue, or one to be made. */
  mode: 'existing' | 'new';
  product_id: string;
  label: string | null;
  name: string;
  barcode: string;
  /** One of the two: a known vendor, or the name of one to be made. */
  supplier_id: string;
  supplier_new_name: string;
  /** As typed, like the prices. */
  qty: string;
  purchase_price: string;
  sale_price: string;
  /** The sale price that was filled in; while it stands there, the product keeps its own. */
  filled_price: string;
  vat_rate: string;
  unit: string;
};
type Content = Omit<QbLine, 'key'>;
export type QuickBuyDraft = {
  v: 1;
  locationId: string | null;
  lines: Content[];
  payNow: boolean;
  account: PayAccount;
  invoiceNo: string;
};
/** The vendor that a product usually comes from; empty when it has none. */
export type Preferred = Readonly<Record<string, string>>;

const BLANK: Content = {
  mode: 'existing',
  product_id: '',
  label: null,
  name: '',
  barcode: '',
  supplier_id: '',
  supplier_new_name: '',
  qty: '1',
  purchase_price: '0.00',
  sale_price: '',
  filled_price: '',
  vat_rate: '18',
  unit: 'pcs',
};
export const makeLine = (fields: Partial<QbLine>): QbLine => ({ ...BLANK, ...fields, key: newKey() });
export const newProduct = (barcode = '') => makeLine({ mode: 'new', sale_price: '0.00', barcode });

export const hasInput = (line: Partial<QbLine>) =>
  !!(line.product_id || line.name?.trim() || line.barcode?.trim() || line.supplier_new_name?.trim());
const hasProduct = (line: QbLine) => (line.mode === 'new' ? line.name.trim() !== '' : line.product_id !== '');
const vendorOf = (line: QbLine, preferred: Preferred) =>
  line.supplier_new_name.trim().toLowerCase() ||
  line.supplier_id ||
  (line.mode === 'existing' ? preferred[line.product_id] : '') ||
  '';
export const lacksVendor = (line: QbLine, preferred: Preferred) => hasProduct(line) && !vendorOf(line, preferred);
export const isValid = (line: QbLine, preferred: Preferred) =>
  parseNum(line.qty) > 0 && parseNum(line.purchase_price) > 0 && hasProduct(line) && !!vendorOf(line, preferred);
export const vendorsOf = (lines: readonly QbLine[], preferred: Preferred) =>
  new Set(lines.filter((line) => isValid(line, preferred)).map((line) => vendorOf(line, preferred))).size;

type Amounts = Pick<QbLine, 'qty' | 'purchase_price'>;
export const totalOf = (lines: readonly Amounts[]) =>
  sumMoney(lines.map((line) => parseNum(line.qty) * parseNum(line.purchase_price)));
/** A line with a figure that can't be read: it must not go out as 0. */
export const unreadable = (lines: readonly QbLine[]) =>
  lines.find((line) => isBadQty(line.qty) || [line.purchase_price, line.sale_price].some(isNoPrice));

/** Adds to the line of the product, or puts a new one on top. */
export function addProduct(
  lines: readonly QbLine[],
  product: Pick<ProductHit, 'id' | 'name_az' | 'barcode'>,
  more: number,
) {
  const there = lines.find((line) => line.mode === 'existing' && line.product_id === product.id);
  if (there) {
    const qty = fmtQty(parseNum(there.qty) + more);
    return lines.map((line) => (line === there ? { ...line, qty } : line));
  }
  const fields = { product_id: product.id, label: product.name_az, barcode: product.barcode ?? '' };
  return [makeLine({ ...fields, qty: fmtQty(more) }), ...lines];
}
/** The same for a barcode that the catalogue does not know. */
export function addUnknown(lines: readonly QbLine[], barcode: string) {
  const there = lines.find((line) => line.mode === 'new' && line.barcode.trim() === barcode);
  if (!there) return [newProduct(barcode), ...lines];
  return lines.map((line) => (line === there ? { ...line, qty: fmtQty(parseNum(line.qty) + 1) } : line));
}

/** Fills in what the catalogue knows; what somebody has typed or chosen stays. */
export const withRecord = (lines: readonly QbLine[], product: ProductRecord) =>
  lines.map((line) => {
    if (line.product_id !== product.id) return line;
    const cost = numberOf(product.cost_price);
    const sale = dec(product.sale_price);
    const price = line.sale_price === '' && line.filled_price === '' ? sale : line.sale_price;
    return {
      ...line,
      purchase_price: cost > 0 && line.purchase_price === BLANK.purchase_price ? dec(cost) : line.purchase_price,
      ...(price === sale && { sale_price: price, filled_price: sale }),
      supplier_id:
        line.supplier_id || line.supplier_new_name ? line.supplier_id : String(product.preferred_supplier_id ?? ''),
    };
  });

const vendorFields = (line: Content) =>
  line.supplier_new_name.trim()
    ? { new_supplier: { name: line.supplier_new_name.trim() } }
    : line.supplier_id
      ? { supplier_id: line.supplier_id }
      : {};
const kept = (line: Content) => line.sale_price.trim() === '' || line.sale_price === line.filled_price;
export const bodyLine = (line: Content) => ({
  qty: parseNum(line.qty),
  purchase_price: parseNum(line.purchase_price),
  ...vendorFields(line),
  ...(line.mode === 'new'
    ? {
        new_product: {
          name_az: line.name.trim(),
          barcode: line.barcode.trim() || null,
          sale_price: parseNum(line.sale_price),
          unit: line.unit || 'pcs',
          vat_rate: parseNum(line.vat_rate),
        },
      }
    : { product_id: line.product_id, sale_price: kept(line) ? null : parseNum(line.sale_price) }),
});
export type BodyLine = ReturnType<typeof bodyLine>;

const goodsOf = (line: BodyLine) =>
  'product_id' in line ? line.product_id : `${line.new_product?.name_az}|${line.new_product?.barcode}`;
/** What is left to buy after a purchase. */
export function stillToBuy<L extends Content>(lines: readonly L[], bought: readonly BodyLine[]): L[] {
  const there = new Map<string | undefined, number>();
  for (const line of bought) there.set(goodsOf(line), (there.get(goodsOf(line)) ?? 0) + line.qty);
  return lines.filter(hasInput).flatMap((line) => {
    const { qty } = bodyLine(line);
    const goods = goodsOf(bodyLine(line));
    const had = there.get(goods) ?? 0;
    if (had <= 0) return line;
    there.set(goods, roundQty(had - qty));
    return qty > had ? { ...line, qty: fmtQty(qty - had) } : [];
  });
}
