/*
 * Makes up the archive's starting documents from the company's own customers, suppliers, products
 * and places, together with the batches they came in. makeOldPapers builds each paper from blank,
 * fills its lines and lets total work out the sums, then adds consignment papers for opening
 * deposits, sorts everything and has tellEverything enrich a few. Papers and batches are tied by
 * uuid of the same batch name, so a name changed in one place must be changed in the other. The
 * import uses blank and WITH_SUPPLIER too, so its documents have the same shape.
 */
import { at, dec, dice, type Row, round2, sum, uuid } from '../kit';
import { someone } from '../story/names';

// What the company brought over from the system it used until half a year ago.

const PREFIX: Record<string, string> = {
  sale: 'ST',
  sale_return: 'SQ',
  sales_order: 'SS',
  payment_in: 'OD',
  payment_out: 'OX',
  purchase: 'AL',
  purchase_return: 'AQ',
  stock_receipt: 'AM',
  stock_writeoff: 'SL',
  stock_transfer: 'KC',
  consignment_placement: 'KY',
  consignment_return: 'KQ',
  consignment_settlement: 'KS',
};
/**
 * Read in a circle by i % 20, so 620 papers go round it 31 times. Nine of the twenty are sales.
 * Consignment placements and settlements are absent because they are made from the opening
 * deposits instead.
 */
const USUAL =
  'sale sale payment_in sale purchase sales_order sale payment_in stock_transfer sale sale_return sale payment_out sale stock_writeoff sale purchase_return stock_receipt sale consignment_return'.split(
    ' ',
  );
/**
 * Decides whether a document's party goes into supplier_id or customer_id, here and in the import.
 */
export const WITH_SUPPLIER = ['purchase', 'purchase_return', 'payment_out'];
const INSIDE = ['stock_receipt', 'stock_writeoff', 'stock_transfer'];
const PAYMENTS = ['payment_in', 'payment_out'];
const EXPENSES = ['İcarə', 'Yanacaq', 'Kommunal xərclər'];

type Story = Record<'customers' | 'suppliers' | 'products' | 'locations' | 'depositMoves', Row[]>;

/** A line of a document, with the names and codes of that time. */
const line = (name: string, product: Row, quantity: number, more: object = {}): Row => {
  // The old price is nine tenths of today's: a product at 10.00 gets 9.00, a cost of 7.02 and, for
  // 3 pieces, a line total of 27.00.
  const price = round2(Number(product.sale_price) * 0.9);
  // The id is derived from the name passed in, so that name must differ between lines. "more" is
  // spread last so that it can replace the product id and name.
  return {
    id: uuid(`old line ${name}`),
    product_id: product.id,
    name: product.name_az,
    sku: null,
    barcode: product.barcode,
    quantity: dec(quantity, 3),
    uom: product.unit,
    price: dec(price),
    discount: null,
    cost_price: dec(price * 0.78),
    line_total: dec(price * quantity),
    ...more,
  };
};

/** Takes something off a line. */
const cheaper = (line: Row, discount: number): Row => ({
  ...line,
  discount: dec(discount),
  line_total: dec(Number(line.line_total) - discount),
});

/** The sums of a document, from its lines and what is paid of it. */
function total(doc: Row, paid: number | null, is_paid: boolean | null): Row {
  const lines: Row[] = doc.lines;
  // The discount of the document comes off after those of its lines, which are already within
  // line_total.
  const all = sum(lines, (l) => l.line_total) - Number(doc.discount ?? 0);
  const cost = sum(lines, (l) => Number(l.cost_price) * Number(l.quantity));
  // Changes the document itself as well as returning it. "paid" is a share: 0.4 of 100.00 gives
  // 40.00 paid and 60.00 owed, and null leaves both null. The tax is contained in the total, so
  // 118.00 holds 18.00. Without lines there is no cost to know, so cost and profit are null.
  return Object.assign(doc, {
    total: dec(all),
    is_paid,
    paid: paid === null ? null : dec(all * paid),
    debt: paid === null ? null : dec(all * (1 - paid)),
    vat_total: dec((all * 18) / 118),
    cost_total: lines.length ? dec(cost) : null,
    profit: lines.length ? dec(all - cost) : null,
  });
}

/**
 * Gives a document its lists and empty fields, so that readers can call versions.some or
 * linked_ids.includes without checking first. The lists are new at each call, so a version pushed
 * to one document doesn't show up in another. "fields" comes last and may replace the random id.
 */
export const blank = (doc_type: string, fields: object): Row => ({
  id: crypto.randomUUID(),
  doc_type,
  doc_no: null,
  status: 'posted',
  counterparty_name: null,
  location_name: null,
  customer_id: null,
  supplier_id: null,
  discount: null,
  lines: [],
  links: [],
  linked_ids: [],
  linked_ref: null,
  versions: [],
  extra: {},
  ...fields,
});

/** A year and a half of trade, the newest document first. */
export function makeOldPapers({ customers, suppliers, products, locations, depositMoves }: Story): Row[] {
  // Chance picks parties, places, goods and amounts. Types, statuses and sources follow from i, so
  // their pattern holds whatever is rolled.
  const roll = dice(23);
  const papers = Array.from({ length: 620 }, (_, i): Row => {
    const type = USUAL[i % USUAL.length];
    // Every third paper goes to the first customer, which gives that one the long history
    // tellEverything needs. The others draw from the first forty, so the list has to be that long.
    const customer = customers[i % 3 ? roll(40) : 0];
    const supplier = suppliers[roll(3) ? 0 : roll(suppliers.length)];
    const party = INSIDE.includes(type) ? null : WITH_SUPPLIER.includes(type) ? supplier : customer;
    // A party that is known by name but has no record here: both ids stay null.
    const stranger = party && i % 31 === 7;
    // An outgoing payment for a cost of the company, with neither supplier nor name. Paper 12 is
    // one: its type is payment_out and 12 divides by 3.
    const expense = type === 'payment_out' && i % 3 === 0;
    const place = locations[roll(3)];
    // Dates go back as i grows: paper 100 is 210 + 90 = 300 days old, at 14:20. Numbers fall along
    // with them, from 9000 to 8381.
    const doc = blank(type, {
      id: uuid(`old paper ${i}`),
      doc_no: `${PREFIX[type]}-${9000 - i}`,
      doc_date: at(-210 - Math.floor(i * 0.9), `1${i % 8}:${10 + (i % 45)}`),
      status: i % 29 === 11 ? 'draft' : 'posted',
      counterparty_name: stranger ? `${someone(i)} (köhnə müştəri)` : expense ? null : (party?.name ?? null),
      counterparty_phone: party?.phone ?? null,
      customer_id: party === customer && !stranger ? customer.id : null,
      supplier_id: party === supplier && !stranger && !expense ? supplier.id : null,
      location_id: place.id,
      location_name: place.name,
      to_location_name: type === 'stock_transfer' ? locations[place === locations[0] ? 1 : 0].name : null,
      user_name: someone(i % 7),
      payment_method: PAYMENTS.includes(type) || i % 4 === 0 ? ['cash', 'card', 'transfer'][i % 3] : null,
      cash_account: PAYMENTS.includes(type) ? 'Köhnə mağaza kassası' : null,
      expense_category: expense ? EXPENSES[i % EXPENSES.length] : null,
      currency: 'AZN',
      source: i % 6 ? 'legacy-pos' : 'anbar-2023',
      external_ref: `${type}/${20_000 - i}`,
      note: i % 37 === 0 ? 'Mal axşam saatlarında təhvil verilib, müştəri qutuları geri qaytaracaq.' : null,
      batch_id: uuid(`old batch ${i % 6 ? 0 : 1}`),
    });
    // Payments have no lines, so they leave before total, which would work their amount out as
    // zero.
    if (PAYMENTS.includes(type)) {
      const amount = dec(20 + roll(90_000) / 100);
      return Object.assign(doc, { total: amount, is_paid: null, paid: null, debt: null });
    }
    doc.lines = Array.from({ length: 1 + roll(5) }, (_, n) => {
      // The first line of every third paper is the first product, so that its archive has
      // something to show. The minimum keeps the draw within a short product list.
      const product = products[n === 0 && i % 3 === 0 ? 0 : roll(Math.min(products.length, 80))];
      // Some lines name goods that are no longer in the catalogue; such a line has a name but no
      // product.
      const gone = (i + n) % 41 === 5 ? { product_id: null, name: `${product.name_az} (köhnə qablaşdırma)` } : {};
      // Goods come in by larger amounts than they go out: a draw of 3 becomes 24 on a purchase.
      const quantity = (1 + roll(24)) * (type === 'purchase' || type === 'stock_receipt' ? 8 : 1);
      const full = line(`${i}.${n}`, product, quantity, gone);
      // The test for more than 10 keeps the line total above zero after the discount.
      return (i + n) % 13 === 2 && full.line_total > 10 ? cheaper(full, 1.5) : full;
    });
    // Set before total runs, since total subtracts it.
    if (i % 9 === 4 && sum(doc.lines as Row[], (l) => l.line_total) > 50) doc.discount = '5.00';
    const counts = type === 'sale' || type === 'purchase';
    // The remainder of i by 4 gives the state: 0 and 1 are paid in full, 2 is unpaid, and 3 is
    // paid at 40%, for which is_paid is null as neither answer fits. Types other than sale and
    // purchase get null throughout.
    return total(doc, counts ? [1, 1, 0, 0.4][i % 4] : null, counts && i % 4 !== 3 ? i % 4 !== 2 : null);
  });

  // What stood with the customers when the new system took over came with these.
  const opened = depositMoves.filter((one) => one.source === 'opening');
  for (const id of new Set(opened.map((one) => one.customer_id))) {
    const goods = opened.filter((one) => one.customer_id === id);
    const customer = customers.find((one) => one.id === id) as Row;
    const paper = (type: string, age: number, quantity: (good: Row) => number) => {
      const lines = goods.map((good) => {
        const product = products.find((p) => p.id === good.product_id) as Row;
        return line(`${type} ${good.id}`, product, quantity(good));
      });
      // Both papers of one customer share this number, and the prefix tells them apart, as in
      // KY-8003 and KS-8003.
      const number = 8000 + customers.indexOf(customer);
      papers.push(
        total(
          blank(type, {
            id: uuid(`old ${type} ${id}`),
            doc_no: `${PREFIX[type]}-${number}`,
            doc_date: at(-age, '11:20'),
            counterparty_name: customer.name,
            customer_id: id,
            location_name: customer.name,
            currency: 'AZN',
            source: 'legacy-pos',
            external_ref: `${type}/${number}`,
            batch_id: uuid('old batch 0'),
            lines,
          }),
          null,
          null,
        ),
      );
    };
    // Three more are placed than the opening balance and the next paper settles those three. With
    // an opening of 5, 8 are placed, 3 settled, and 5 remain, which agrees with the deposit.
    paper('consignment_placement', 290, (good) => good.delta + 3);
    paper('consignment_settlement', 240, () => 3);
  }

  // Sorting has to come first: tellEverything takes the first match of a type as the newest and
  // moves a sale to the front, which a later sort could undo.
  papers.sort((a, b) => b.doc_date.localeCompare(a.doc_date));
  tellEverything(papers, customers[0].id);
  return papers;
}

/** The newest sale shows all that a document can carry. */
function tellEverything(papers: Row[], customerId: string) {
  const own = papers.filter((one) => one.customer_id === customerId);
  // Needs two lines because the second one is changed below.
  const first = own.find((one) => one.doc_type === 'sale' && one.lines.length > 1) as Row;
  papers.splice(papers.indexOf(first), 1);
  papers.unshift(first);
  const order = own.find((one) => one.doc_type === 'sales_order') as Row;
  const payment = own.find((one) => one.doc_type === 'payment_in') as Row;
  first.lines[1] = { ...cheaper(first.lines[1], 2), product_id: null };
  // Run again because a line and the discount have changed, and before the version below copies
  // first.total as its new total.
  total(Object.assign(first, { discount: '5.00' }), 1, true);
  // The sale came with batch 0 and its version belongs to batch 1, so a rollback of batch 0 is
  // refused until batch 1 has been undone.
  Object.assign(first, {
    source: 'legacy-pos',
    batch_id: uuid('old batch 0'), // and changed by the next one
    note: 'Mal axşam saatlarında təhvil verilib.',
    links: [
      { direction: 'to', doc_type: order.doc_type, doc_no: order.doc_no },
      { direction: 'from', doc_type: payment.doc_type, doc_no: payment.doc_no },
    ],
    linked_ids: [order.id, payment.id],
    extra: { növbə: '3', kassa: { nömrə: 2, model: 'KT-100' }, çap_olunub: true },
    versions: [
      {
        version_no: 1,
        batch_id: uuid('old batch 1'),
        changed_at: at(-203, '17:05'),
        changed_by_name: 'Leyla Məmmədova',
        changed_fields: ['total', 'status', 'lines'],
        old_total: '118.40',
        new_total: first.total,
        old_status: 'draft',
        new_status: 'posted',
        old_lines: first.lines.slice(0, 2).map((l: Row) => ({ name: l.name, quantity: '1.000', price: l.price })),
      },
    ],
  });
  const back = papers.find((one) => one.doc_type === 'sale_return') as Row;
  // The generated references end at 19381, so this one leads to no document in the list.
  back.linked_ref = 'sale/11873';
}

/**
 * Listed newest first, as the import adds its batches at the front. No paper carries the id of the
 * failed one.
 */
export const makeOldBatches = (): Row[] =>
  [
    ['old batch 1', 'anbar-2023', -203, 'done', 6],
    ['old batch 3', null, -204, 'failed', 0],
    ['old batch 0', 'legacy-pos', -205, 'done', 0],
  ].map(([name, source, age, status, updated]) => ({
    id: uuid(name as string),
    source,
    created_at: at(age as number, '16:40'),
    status,
    updated,
  }));
