import type { Company } from '../company';
import { day, dayOf, dec, dice, later, type Row, round2, sum, uuid } from '../kit';
import { newPurchaseOrder } from '../purchasing/orders';
import { monthAt, monthsOf, quarterOf, shiftQuarter } from './periods';

// What the company has bought and sold, document by document, with its VAT: two years of it. The last weeks are told by the
// documents of the other workspaces, the time before by `pastSales` and `pastPurchases`.

export type PaperLine = {
  id: string;
  product_id: string;
  product: string;
  /** In the product's own unit. Less than 0 in a return, as all that follows. */
  qty: number;
  /** With its VAT, which is nothing at a rate of 0. */
  gross: number;
  rate: number;
  vat: number;
  /** What the goods have cost, without VAT; those of a gift too. */
  cost: number;
  is_gift: boolean;
};
export type Paper = {
  id: string;
  kind: 'sale' | 'sale_return' | 'purchase' | 'purchase_return';
  /** The document that opens: of a return what was bought or sold. */
  doc: Row;
  doc_no: string | null;
  date: string;
  created_at: string;
  /** Null is somebody who bought at the till. */
  party: Row | null;
  lines: PaperLine[];
  gross: number;
  vat: number;
  net: number;
  /** Which cash register it went through. */
  location_id: string | null;
};
export const isSale = (paper: Paper) => paper.kind.startsWith('sale');

/** The VAT in an amount. */
export const vatIn = (gross: number, rate: number) => round2((gross * rate) / (100 + rate));

// ---------------------------------------------------------------- how much a month has sold

/** Net, in thousands, the last whole quarter first: a growing company that passes what makes it pay VAT. */
const QUARTERS = [65, 60, 50, 45, 35, 30, 12, 12];
/** The first month that the books tell of. */
export const firstMonth = () => monthsOf(shiftQuarter(quarterOf(monthAt(0)), -QUARTERS.length))[0];
export function turnoverOf(month: string): number {
  const count = (of: string) => Number(of.slice(0, 4)) * 4 + Number(of.slice(6));
  const ago = count(quarterOf(monthAt(0))) - count(quarterOf(month)) - 1;
  return ((QUARTERS[ago] ?? QUARTERS[0]) * 1000) / 3;
}
export function pastMonths(): string[] {
  const months = [monthAt(0)];
  for (let n = -1; months[0] !== firstMonth(); n--) months.unshift(monthAt(n));
  return months;
}
export const ASSORTMENT = 64;
/** What wholesale goods had cost when they were sold, against the card: some earn more than others. */
const DEARER = [0.8, 0.92, 1, 1.04, 1.1, 0.96, 1.18];
const GIFTS = ['Aksiya hədiyyəsi', 'Sadiq müştəri', 'Təqdimat və reklam'];
/** Until then the documents of the last weeks don't tell all. */
const until = () => day(-8);

/** Puts the two years into the company's tables: they are made when somebody first reads them. */
export function tradeHistory({ tables, people }: Company) {
  const { customers, suppliers, products, locations } = tables;
  const assortment = Math.min(products.length, ASSORTMENT);
  const cashier = people.find((one) => one.key === 'cashier');

  /** Enough of a product to come to about so much; a few shelves are what wholesale buyers ask for. */
  const lineOf = (key: string, n: number, target: number, price: (product: Row) => number): Row => {
    const product = products[n % assortment];
    const unit = price(product);
    const qty = Math.max(1, Math.round(target / unit));
    return {
      id: uuid(`line ${key}`),
      product_id: product.id,
      product_name: product.name_az,
      qty,
      unit_price: dec(unit),
      line_discount: '0.00',
      line_total: dec(unit * qty),
      vat_rate: Number(product.vat_rate ?? 18),
      is_gift: false,
    };
  };
  const dateIn = (month: string, n: number, of: number) =>
    `${month}-${String(1 + Math.floor((n * 28) / of)).padStart(2, '0')}`;

  later(tables, 'pastSales', () => {
    const buyers = customers.filter((one) => one.vat_code && one.status === 'active');
    const without = customers.filter((one) => !one.vat_code && one.status === 'active');
    if (products.length === 0 || buyers.length === 0) return [];
    const roll = dice(23);
    return pastMonths().flatMap((month, m) => {
      const gross = turnoverOf(month) * 1.18;
      return Array.from({ length: 24 }, (_, n): Row => {
        const invoice = n % 2 === 0;
        const target = (gross * (invoice ? 0.8 : 0.2)) / 12;
        const size = target * (0.7 + roll(60) / 100);
        const key = `${month} ${n}`;
        const lines = [0, 1].map((i): Row => {
          const line = lineOf(`${key}.${i}`, m * 31 + n * 7 + i * 3, size / 2, (one) => Number(one.sale_price));
          const cost = Number(products.find((one) => one.id === line.product_id)?.cost_price ?? 0);
          const dearer = DEARER[Math.round(Number(line.unit_price) * 100) % DEARER.length];
          return Object.assign(line, { unit_cost: dec(cost * dearer, 4) });
        });
        if (n % 8 === 5) {
          const gift = lineOf(`${key}.gift`, m + n, 12, (one) => Number(one.sale_price));
          const free = { unit_price: '0.00', line_total: '0.00', is_gift: true };
          lines.push(Object.assign(gift, free, { gift_reason_name: GIFTS[(m + n) % GIFTS.length] }));
        }
        // What still has to be put right before last month's VAT is filed.
        const open = month === monthAt(-1);
        if (open && n === 4) for (const line of lines) Object.assign(line, { vat_rate: 0, untyped: true });
        // Goods that leave the country.
        if (n === 10 && m % 3 === 0) for (const line of lines) Object.assign(line, { vat_rate: 0, vat_type: 'zero' });
        const buyer = open && n === 2 ? without[m % without.length] : buyers[(m * 5 + n) % buyers.length];
        const customer = invoice ? buyer : null;
        const total = dec(sum(lines, (line) => line.line_total));
        return {
          id: uuid(`past sale ${key}`),
          doc_no: `${invoice ? 'TS' : 'CK'}-${4001 + m * 24 + n}`,
          status: 'completed',
          server_ts: atNoon(dateIn(month, n, 24)),
          cashier_id: cashier?.id ?? null,
          customer_id: customer?.id ?? null,
          customer_name: customer?.name ?? null,
          business: invoice,
          location_id: locations[1 + (Math.floor(n / 2) % 2)].id,
          subtotal: total,
          discount_total: '0.00',
          grand_total: total,
          shift_id: null,
          lines,
          tenders: [{ type: invoice ? 'other' : n % 4 === 1 ? 'card' : 'cash', amount: Number(total) }],
        };
      }).filter((sale) => dayOf(sale.server_ts) < until());
    });
  });

  later(tables, 'pastPurchases', () => {
    if (products.length === 0) return [];
    const roll = dice(29);
    return pastMonths().flatMap((month, m) => {
      const target = (turnoverOf(month) * 1.18 * 0.66) / 5;
      return Array.from({ length: 5 }, (_, n): Row => {
        const key = `${month} ${n}`;
        const created_at = atNoon(dateIn(month, n, 5));
        const size = target * (0.8 + roll(40) / 100);
        const supplier = suppliers[(m + n) % 7];
        const asked = [0, 1].map((i) => {
          const { product_id, qty, unit_price } = lineOf(`${key}.${i}`, m * 17 + n * 5 + i, size / 2, (one) =>
            round2(Number(one.sale_price) * 0.72),
          );
          return { product_id, qty, unit_cost: Number(unit_price) };
        });
        const order = newPurchaseOrder(
          { purchaseOrders: [], products, suppliers, locations },
          { supplier_id: supplier.id, location_id: locations[0].id, lines: asked },
        );
        (order.lines as Row[]).forEach((line, i) => {
          Object.assign(line, {
            id: uuid(`purchase line ${key}.${i}`),
            received_qty: line.qty,
            remaining_qty: '0.000',
          });
        });
        const [received_at, completed_at] = [created_at, created_at];
        Object.assign(order, { received_at, completed_at, created_at, created_by_name: 'Emin Rüstəmov' });
        order.events[0].when = created_at;
        return Object.assign(order, {
          id: uuid(`past purchase ${key}`),
          doc_no: `AS-${2001 + m * 5 + n}`,
          grn_no: `MQ-${3001 + m * 5 + n}`,
          payment_terms: supplier.payment_terms,
          status: 'completed',
          settled: true,
          ...(month === monthAt(-1) && n === 1
            ? {} // the supplier's e-invoice has not come
            : { eqaime_no: `EQ-${uuid(key).slice(0, 7).toUpperCase()}`, eqaime_date: dayOf(created_at) }),
        });
      }).filter((order) => dayOf(order.created_at) < until());
    });
  });
}
/** An instant on a day that has been. */
const atNoon = (date: string) => new Date(`${date}T11:20:00+04:00`).toISOString();

// ---------------------------------------------------------------- the documents

const costs = new WeakMap<Row, number>(); // of what was sold before its product's cost has changed
/** What a piece has cost, without its VAT: what the line says of itself, or the product's card. */
export const costOf = (line: Row, product: Row | undefined): number =>
  Number(line.unit_cost ?? costs.get(line) ?? product?.cost_price ?? 0);
/** How much there is of a product, in all places. */
export const lying = ({ stock }: Company['tables'], product: Row) =>
  sum(
    stock.filter((row) => row.product_id === product.id),
    (row) => row.qty_on_hand,
  );
/** So many have come at another cost: all that lie there take the average, what was sold before keeps the old one. */
export function setCost(tables: Company['tables'], product: Row, cost: number, came: number) {
  const { sales } = tables;
  const before = Math.max(0, lying(tables, product) - came);
  for (const line of sales.flatMap((sale) => sale.lines as Row[]))
    if (line.product_id === product.id && !costs.has(line)) costs.set(line, Number(product.cost_price ?? 0));
  product.cost_price = dec((before * Number(product.cost_price ?? cost) + came * cost) / (before + came), 4);
}

const CAME = ['received', 'partially_paid', 'paid', 'completed'];
const known = new WeakMap<Row, Paper>(); // those of the past don't change any more

/** Every sale, purchase and return that is in the books. */
export function papersOf({ tables }: Company): Paper[] {
  /** A line, or the part of it that came or went back. */
  const lineOf = (line: Row, part = 1): PaperLine => {
    const product = tables.products.find((one) => one.id === line.product_id);
    const rate = Number(line.vat_rate ?? product?.vat_rate ?? 18);
    const gross = part === 1 ? Number(line.line_total) : round2(Number(line.line_total) * part);
    const qty = Number(line.base_qty ?? line.qty) * part;
    const each = costOf(line, product);
    return {
      id: line.id,
      product_id: line.product_id,
      product: line.product_name,
      qty,
      gross,
      rate,
      vat: vatIn(gross, rate),
      cost: round2(qty * each),
      is_gift: Boolean(line.is_gift),
    };
  };
  const paper = (fields: Omit<Paper, 'gross' | 'vat' | 'net' | 'date'>): Paper => {
    const gross = round2(sum(fields.lines, (line) => line.gross));
    const vat = round2(sum(fields.lines, (line) => line.vat));
    return { ...fields, date: dayOf(fields.created_at), gross, vat, net: round2(gross - vat) };
  };
  const partyOf = (parties: Row[], id: string | null) => parties.find((one) => one.id === id) ?? null;

  const ofSale = (sale: Row) =>
    paper({
      id: sale.id,
      kind: 'sale',
      doc: sale,
      doc_no: sale.doc_no,
      created_at: sale.server_ts,
      party: partyOf(tables.customers, sale.customer_id),
      lines: (sale.lines as Row[]).map((line) => lineOf(line)),
      location_id: sale.location_id ?? null,
    });
  const ofOrder = (order: Row) =>
    paper({
      id: order.id,
      kind: 'purchase',
      doc: order,
      doc_no: order.doc_no,
      created_at: order.received_at,
      party: partyOf(tables.suppliers, order.supplier_id),
      lines: (order.lines as Row[]).map((line) => lineOf(line, Number(line.received_qty) / Number(line.qty))),
      location_id: null,
    });
  const once = (of: (doc: Row) => Paper) => (doc: Row) => {
    const there = known.get(doc) ?? of(doc);
    known.set(doc, there);
    return there;
  };
  const soldBack = tables.saleReturns.flatMap((row) => {
    const sale = [tables.sales, tables.pastSales].flat().find((one) => one.id === row.sale_id);
    if (!sale || row.status === 'draft') return [];
    const lines = (row.lines as Row[]).flatMap(({ sale_line_id, qty }) => {
      const line = (sale.lines as Row[]).find((one) => one.id === sale_line_id);
      return line ? [lineOf(line, -Number(qty) / Number(line.qty))] : [];
    });
    return [
      paper({
        ...ofSale(sale),
        id: row.id,
        kind: 'sale_return',
        doc_no: row.doc_no,
        created_at: row.created_at,
        lines,
      }),
    ];
  });
  const boughtBack = tables.purchaseReturns.flatMap((row) => {
    const order = tables.purchaseOrders.find((one) => one.id === row.po_id);
    const line = (order?.lines as Row[] | undefined)?.find((one) => one.id === row.po_line_id);
    if (!order || !line || row.status !== 'confirmed') return [];
    const lines = [lineOf(line, -Number(row.return_value) / (Number(line.line_total) || 1))];
    return [
      paper({
        ...ofOrder(order),
        id: row.id,
        kind: 'purchase_return',
        doc_no: row.doc_no,
        created_at: row.confirmed_at,
        lines,
      }),
    ];
  });
  return [
    ...tables.pastSales.map(once(ofSale)),
    ...tables.sales.map(ofSale),
    ...soldBack,
    ...tables.pastPurchases.map(once(ofOrder)),
    ...tables.purchaseOrders.filter((order) => order.received_at && CAME.includes(order.status)).map(ofOrder),
    ...boughtBack,
  ];
}
