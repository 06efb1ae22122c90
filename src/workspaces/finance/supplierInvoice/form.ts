import type { Amount } from '@/core/amount';
import { keysOf, newKey } from '@/core/mergeRows';
import type { Chosen } from '@/ui/listField';
import { dec, isBadMoney, isBadNumber, numberOf, roundMoney, sumMoney } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import { type InvoiceFromPo, type InvoiceInput, lineAmounts, type SupplierInvoice } from '../supplierInvoices';

/** An invoice as it is typed; `null` stands for "none". */
export type InvoiceForm = {
  supplier: Chosen | null;
  /** The supplier's own number. */
  no: string;
  /** Empty until somebody picks one: then it is the day on which it is sent. */
  date: string;
  due: string;
  eqaime: string;
  category: string | null;
  /** Null: the category's one. */
  account: string | null;
  memo: string;
};
export type InvoiceLine = {
  key: string;
  po_line_id: string | null;
  product_id: string | null;
  text: string;
  qty: string;
  /** Of one, without VAT. */
  unit_price: string;
  vat_rate: string;
  campaign: string | null;
  ad: string;
  /** What its order still has to be invoiced for: a quantity of goods, an amount of a service. */
  left?: { goods: boolean; value: Amount };
};

const NEW: InvoiceForm = {
  supplier: null,
  no: '',
  date: '',
  due: '',
  eqaime: '',
  category: null,
  account: null,
  memo: '',
};
export function formOf(doc: SupplierInvoice | null, order: InvoiceFromPo | null): InvoiceForm {
  const from = doc ?? order;
  const supplier = from && { id: from.supplier_id, name: from.supplier_name };
  if (!doc) return { ...NEW, supplier };
  return {
    supplier,
    no: doc.invoice_no ?? '',
    date: doc.invoice_date,
    due: doc.due_date ?? '',
    eqaime: doc.eqaime_serial ?? '',
    category: doc.category_id,
    account: doc.account_id,
    memo: doc.memo ?? '',
  };
}

export const newLine = (campaign: string | null): InvoiceLine => ({
  key: newKey(),
  po_line_id: null,
  product_id: null,
  text: '',
  qty: '1',
  unit_price: '',
  vat_rate: '18',
  campaign,
  ad: '',
});

const fromOrder = ({ lines }: InvoiceFromPo): InvoiceLine[] =>
  lines
    .filter(({ left }) => numberOf(left) > 0)
    .map((line) => {
      const goods = line.kind === 'goods';
      const left = { goods, value: goods ? (line.left_qty ?? 0) : line.left };
      return {
        key: line.po_line_id,
        po_line_id: line.po_line_id,
        product_id: line.product_id,
        text: line.description || line.product_name || '',
        qty: goods ? dec(left.value) : '1',
        unit_price: dec(goods ? line.unit_price : line.left),
        vat_rate: dec(line.vat_rate),
        campaign: goods ? null : line.campaign_id,
        ad: '',
        left,
      };
    });
export function linesOf(doc: SupplierInvoice | null, order: InvoiceFromPo | null, campaign: string | null) {
  if (!doc) return order ? fromOrder(order) : [newLine(campaign)];
  const keys = keysOf(doc.lines, (line) => line.po_line_id ?? line.product_id ?? line.description);
  return doc.lines.map(
    ({ po_line_id, product_id, ...line }, i): InvoiceLine => ({
      key: keys[i],
      po_line_id,
      product_id,
      text: line.description ?? '',
      qty: dec(line.qty),
      unit_price: dec(line.unit_price),
      vat_rate: dec(line.vat_rate),
      campaign: line.campaign_id,
      ad: line.crm_ad_id ?? '',
    }),
  );
}

type Figures = Parameters<typeof lineAmounts>[0];
/** One piece is meant where no quantity is typed. */
export const oneAtLeast = (qty: string) => (qty.trim() === '' ? '1' : qty);
export const amountsOf = (line: Figures) => lineAmounts({ ...line, qty: oneAtLeast(String(line.qty)) });

export function totalsOf(lines: readonly Figures[]) {
  const amounts = lines.map(amountsOf);
  const net = sumMoney(amounts.map((one) => one.net));
  const vat = sumMoney(amounts.map((one) => one.vat));
  return { net, vat, total: sumMoney([net, vat]) };
}
/** Whether a line has a figure that can't be read. */
export const hasBadFigure = (lines: readonly InvoiceLine[]) =>
  lines.some(({ qty, unit_price }) => isBadNumber(qty) || isBadMoney(unit_price));

/** Two decimals, or as many as a price of small things has. */
function priceText(typed: string) {
  const price = numberOf(typed);
  return price === roundMoney(price) ? price.toFixed(2) : String(price);
}
export const lineAsSent = ({ po_line_id, product_id, ...line }: InvoiceLine) => ({
  po_line_id,
  product_id,
  account_id: null,
  description: orNull(line.text),
  qty: dec(numberOf(oneAtLeast(line.qty))),
  unit_price: priceText(line.unit_price),
  vat_rate: line.vat_rate || '0',
  campaign_id: line.campaign,
  crm_ad_id: orNull(line.ad),
  cost_center_id: null,
});

type Rest = Pick<InvoiceInput, 'action' | 'contract_id' | 'po_id'> & { supplier: string; today: string };
export function bodyOf(form: InvoiceForm, lines: readonly InvoiceLine[], { supplier, today, ...rest }: Rest) {
  const body: InvoiceInput = {
    ...rest,
    supplier_id: supplier,
    category_id: form.category,
    account_id: form.account,
    invoice_no: orNull(form.no),
    invoice_date: form.date || today,
    eqaime_serial: orNull(form.eqaime),
    due_date: form.due || null,
    memo: orNull(form.memo),
    lines: lines
      .filter(({ unit_price }) => numberOf(unit_price) > 0)
      .map(lineAsSent)
      .filter(({ qty }) => qty !== '0'),
  };
  return body;
}
