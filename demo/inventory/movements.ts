/*
 * Builds the history of goods, newest first, with a balance on each row that is worked back from
 * what is there now. `productMovements` joins the stored moves, invented four-week cycles, the
 * deposits at customers and an opening per place, and `inEachPlace` then writes the balances.
 * Archive papers follow with balances of their own from `oldMovements`. `allMovements` gathers
 * this over many products, and `depositMovements` builds a similar list for one customer. The rows
 * must be sorted before a balance is written, or the sums come out wrong.
 */
import type { Books } from '../books/books';
import { at, dec, may, type Row, sum, uuid } from '../kit';
import type { Person } from '../people';

// How goods moved: in the company's own books since it uses the system, and in the documents from before.

const GONE = ['sale', 'purchase_return', 'stock_writeoff', 'stock_transfer', 'consignment_placement'];
/**
 * These types add to the stock and those in `GONE` take from it; papers of other types are left
 * out of the old history.
 */
const COME = ['sale_return', 'purchase', 'stock_receipt', 'consignment_return'];
/**
 * In days from today. It has to lie before the oldest invented cycle, which begins at -29 - 5 × 28
 * = -169, because the opening must sort below these rows.
 */
const OPENED = -200;

type Tables = Record<string, Row[]>;
/**
 * An empty place means everywhere, and with both fields set the location wins.
 */
type Place = { location_id?: string; customer_id?: string };

/** Writes the balances, from what is there now back to the opening, which brings the rest. */
function balance(rows: Row[], now: number) {
  // With 10 there now and the deltas -3 and +5 from the newest back, the rows show 10 and 13, and
  // the opening gets the remaining 8 as its balance, quantity and delta.
  let left = now;
  for (const row of rows) {
    row.balance = dec(left, 3);
    if (row.source === 'opening') Object.assign(row, { qty: dec(Math.abs(left), 3), delta: left });
    left -= row.delta;
  }
  return rows;
}

/**
 * Expects the papers newest first, since the levels are summed from the end of the list.
 */
function oldMovements(papers: Row[], productId: string): Row[] {
  const rows = papers.flatMap((paper) =>
    paper.lines
      .filter((line: Row) => line.product_id === productId && paper.status === 'posted')
      .filter(() => GONE.includes(paper.doc_type) || COME.includes(paper.doc_type))
      .map((line: Row) => ({
        id: line.id,
        reason: paper.doc_type,
        ref_doc_no: paper.doc_no,
        ts: paper.doc_date,
        source: 'archive',
        delta: COME.includes(paper.doc_type) ? Number(line.quantity) : -Number(line.quantity),
        unit_price: line.price,
        location_id: paper.location_id ?? null,
        location_name: paper.location_name,
        counterparty: paper.counterparty_name,
        from_name: paper.to_location_name && paper.location_name,
        to_name: paper.to_location_name,
        archive_document_id: paper.id,
      })),
  );
  let level = 0;
  // For -5, +8, -6 from the oldest on, the levels are -5, 3, -3. The start is then 5, and the
  // balances read 0, 8, 2, never below zero.
  const levels = [...rows].reverse().map((row) => (level += row.delta));
  const start = Math.max(0, -Math.min(0, ...levels)); // the old books begin with what was there
  return rows.map((row, i) => ({ ...row, balance: dec(start + levels[rows.length - 1 - i], 3) }));
}

/**
 * How a product has moved: what the books have of it, and before that four weeks that repeat. In these it is bought, goes to
 * a shop every Monday and is sold there.
 */
export function productMovements(
  tables: Tables,
  { deposits }: Books,
  product: Row,
  withArchive: boolean,
  place: Place,
): Row[] {
  const { locations, stock, stockMoves, customers, suppliers, archiveDocuments } = tables;
  const held = stock.filter((row) => row.product_id === product.id);
  const [main, shop] = held.map((row) => locations.find((one) => one.id === row.location_id) as Row);
  // Copies, because the balances are written into the rows and must not reach the stored moves.
  const rows = stockMoves.filter((row) => row.product_id === product.id).map((row) => ({ ...row }));
  // The id is made from the number of rows so far, so a change in the order of the calls gives
  // other ids. `more` is spread last and may replace any field, the time and the location
  // included.
  const move = (age: number, time: string, reason: string, where: Row, delta: number, more: object = {}) =>
    rows.push({
      id: uuid(`movement ${product.id} ${rows.length}`),
      reason,
      ref_doc_no: null,
      ts: at(age, time),
      source: 'live',
      delta,
      unit_price: null,
      location_id: where.id,
      location_name: where.name,
      ...more,
    });
  // The first two places that hold the product play these parts; with fewer there are no cycles.
  if (main && shop) {
    // The shop gets 14 a week and sells 14, so a cycle leaves it unchanged. The main place gets 50
    // and passes on 4 × 14 = 56, so its balance is 6 higher for each cycle further back.
    for (let cycle = 0; cycle < 6; cycle++) {
      const start = -29 - cycle * 28;
      // A step of four keeps the transfer numbers apart: 1100 to 1103 in the newest cycle, 1096 to
      // 1099 in the one before.
      const no = 1100 - cycle * 4;
      for (let week = 3; week >= 0; week--) {
        const between = { ref_doc_no: `KC-${no + week}`, from_name: main.name, to_name: shop.name };
        const sold = { ref_doc_no: `Ç-${no * 7 + week}`, unit_price: product.sale_price, counterparty: null };
        move(start + week * 7 + 5, '18:20', 'sale', shop, -14, sold);
        move(start + week * 7 + 1, '10:05', 'transfer_in', shop, 14, between);
        move(start + week * 7 + 1, '10:00', 'transfer_out', main, -14, between);
      }
      const supplier = suppliers[cycle % suppliers.length].name;
      const bought = { ref_doc_no: `AS-${no}`, unit_price: product.cost_price, counterparty: supplier };
      move(start, '09:30', 'receipt', main, 50, bought);
      if (cycle === 1) move(start - 1, '20:00', 'unexplained', main, -3, { source: 'unexplained' });
    }
  }
  const placed = deposits.moves({ product_id: product.id });
  for (const { kind, doc_no, ts, source, delta, lot_id, customer_id } of placed) {
    const customer = customers.find((one) => one.id === customer_id) as Row;
    const there = { location_id: null, location_name: customer.name, is_deposit: true, customer_id };
    const unit_price = kind === 'consignment_sale' ? deposits.priceOf(lot_id) : null;
    // The day and time given here are placeholders that `ts` replaces. The null `location_id` also
    // replaces the customer's id, so that `inEachPlace` groups the row by `customer_id`.
    move(0, '00:00', kind, customer, delta, { ...there, ts, source, ref_doc_no: doc_no, unit_price });
  }
  for (const row of held) {
    const where = locations.find((one) => one.id === row.location_id) as Row;
    // The delta of 0 is provisional; `balance` puts in what is left once all later moves are taken
    // back.
    move(OPENED, '08:00', 'opening', where, 0, { source: 'opening' });
  }
  rows.sort((a, b) => b.ts.localeCompare(a.ts));

  const there = (row: Record<string, any>) =>
    place.location_id
      ? row.location_id === place.location_id
      : !place.customer_id || row.customer_id === place.customer_id;
  // What each place holds now, the starting point of the balances. Shops and stores have a stock
  // row; for a customer it is the sum of the deposit moves.
  const have: Record<string, any>[] = [
    ...held.map((row) => ({ ...row, now: row.qty_on_hand })),
    ...[...new Set(placed.map((row) => row.customer_id))].map((customer_id) => {
      const there = placed.filter((row) => row.customer_id === customer_id);
      return { customer_id, location_id: null, now: sum(there, (row) => row.delta) };
    }),
  ];
  const old = withArchive ? oldMovements(archiveDocuments, product.id).filter(there) : [];
  // The sign of the delta turns into `direction`, so `qty` has none. An opening already has its
  // quantity from `balance`.
  return [...inEachPlace(rows.filter(there), have.filter(there)), ...old].map(({ delta, ...row }) => ({
    ...row,
    direction: delta < 0 ? 'out' : 'in',
    qty: row.qty ?? dec(Math.abs(delta), 3),
  }));
}

/**
 * The price of these is a selling price, which anyone may see; for other reasons it needs the
 * right to see costs.
 */
const SOLD = ['sale', 'sale_return', 'sale_return_damaged', 'consignment_sale', 'delivery', 'order_handover'];

/** A movement as a person may see it: what goods have cost is not for everybody. */
export function shownMovement(row: Row, { id, name_az, sale_price, cost_price, unit }: Row, person: Person) {
  const sold = SOLD.includes(row.reason);
  const seen = sold || may(person, 'inventory.cost.view');
  // The product's price stands in for a missing one in the total only: 14 sold without a price at
  // a `sale_price` of 2 show a null `unit_price` and a total of 28.
  const price = row.unit_price ?? (sold ? sale_price : cost_price);
  return {
    ...row,
    product_id: id,
    product_name: name_az,
    unit,
    unit_price: seen ? row.unit_price : null,
    line_total: seen && price !== null && row.source !== 'unexplained' ? dec(Number(price) * Number(row.qty)) : null,
  };
}

/** The newest movements of all goods: what the books have, and the last weeks of the goods on the first shelves. */
export function allMovements(tables: Tables, books: Books, person: Person): Row[] {
  const { products, stockMoves } = tables;
  const moved = new Set(stockMoves.map((row) => row.product_id));
  // The first twenty products are included even without stored moves, as their cycles are
  // invented. The limit of 100 rows below holds for each product, not for the whole list.
  const told = products.filter((product, i) => i < 20 || moved.has(product.id));
  return told
    .flatMap((product) =>
      productMovements(tables, books, product, false, {})
        .filter((row) => row.location_id)
        .slice(0, 100)
        .map((row) => shownMovement(row, product, person)),
    )
    .sort((a: Row, b: Row) => b.ts.localeCompare(a.ts));
}

/** Each place opened with its own share; the balance is that of all the places shown. */
function inEachPlace(rows: Row[], have: Record<string, any>[]): Row[] {
  const keyOf = (row: Record<string, any>) => row.location_id ?? row.customer_id;
  for (const one of have)
    balance(
      rows.filter((row) => keyOf(row) === keyOf(one)),
      one.now,
    );
  // This second pass needs the first, which gives the openings their delta. It replaces the
  // balance per place with the common one: 30 in one place and 5 in another start at 35, and a
  // transfer between them changes nothing once both its rows are passed.
  let left = have.reduce((sum, one) => sum + one.now, 0);
  for (const row of rows) {
    row.balance = dec(left, 3);
    left -= row.delta;
  }
  return rows;
}

/** What came to and went from the goods that stand with a customer. */
export function depositMovements(
  { archiveDocuments }: Tables,
  { deposits }: Books,
  customer_id: string,
  withArchive: boolean,
) {
  const papers = archiveDocuments.filter((one) => one.customer_id === customer_id && one.status === 'posted');
  const moves = deposits.moves({ customer_id });
  // The products come from the deposit moves, so `live` below has at least one row to take the
  // name from. Balances are worked out per product, before the final sort mixes the products.
  return [...new Set(moves.map((one) => one.product_id as string))]
    .flatMap((product_id) => {
      const old = papers.flatMap((paper) =>
        paper.doc_type.startsWith('consignment') && paper.doc_type !== 'consignment_return'
          ? paper.lines
              .filter((line: Row) => line.product_id === product_id)
              .map((line: Row) => ({
                kind: paper.doc_type,
                delta: (paper.doc_type === 'consignment_placement' ? 1 : -1) * Number(line.quantity),
                doc_no: paper.doc_no,
                ts: paper.doc_date,
                source: 'archive',
                archive_document_id: paper.id,
              }))
          : [],
      );
      const told = withArchive && old.length > 0; // then the old papers stand for what was there at the opening
      // A placement of 10 and a sale of 4 in the old papers make 6.
      const archive_sum = dec(
        sum(old, (one) => one.delta),
        3,
      );
      const live = moves
        .filter((one) => one.product_id === product_id)
        .sort((a, b) => b.ts.localeCompare(a.ts))
        .map(({ id, lot_id, ...one }) =>
          told && one.source === 'opening' ? { ...one, in_balance: false, archive_sum } : one,
        );
      const { product_name } = live[0] as Row;
      let left = sum(live, (one) => one.delta);
      // An opening replaced by old papers gets no balance and leaves `left` alone, so the papers
      // go on from there. With an opening of 6, a later sale of 2 and the papers above, the
      // balances read 4, null, 6 and 10.
      return [...live, ...(told ? old : [])].map((one: Record<string, any>): Record<string, any> => {
        const { in_balance = true, delta } = one;
        const what = { product_id, product_name, archive_document_id: null, ...one, in_balance };
        const shown = { ...what, delta: dec(delta, 3), balance: in_balance ? dec(left, 3) : null };
        if (in_balance) left -= delta;
        return shown;
      });
    })
    .sort((a, b) => b.ts.localeCompare(a.ts));
}
