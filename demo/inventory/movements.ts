import { at, dec, type Row, uuid } from '../kit';

// How goods moved: in the company's own books since it uses the system, and in the documents from before.

const GONE = ['sale', 'purchase_return', 'stock_writeoff', 'stock_transfer', 'consignment_placement'];
const COME = ['sale_return', 'purchase', 'stock_receipt', 'consignment_return'];
const OPENED = -200;

type Tables = Record<string, Row[]>;
type Place = { location_id?: string; customer_id?: string };

/** Writes the balances, from what is there now back to the opening, which brings the rest. */
function balance(rows: Row[], now: number) {
  let left = now;
  for (const row of rows) {
    row.balance = dec(left, 3);
    if (row.source === 'opening') Object.assign(row, { qty: dec(Math.abs(left), 3), delta: left });
    left -= row.delta;
  }
  return rows;
}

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
  const levels = rows.toReversed().map((row) => (level += row.delta));
  const start = Math.max(0, -Math.min(0, ...levels)); // the old books begin with what was there
  return rows.map((row, i) => ({ ...row, balance: dec(start + levels[rows.length - 1 - i], 3) }));
}

/** Four weeks repeat: goods are bought, go to a shop every Monday and are sold there. */
export function productMovements(tables: Tables, product: Row, withArchive: boolean, place: Place): Row[] {
  const { locations, stock, deposits, customers, suppliers, archiveDocuments } = tables;
  const held = stock.filter((row) => row.product_id === product.id);
  const [main, shop] = held.map((row) => locations.find((one) => one.id === row.location_id) as Row);
  const rows: Row[] = [];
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
  if (main && shop) {
    for (let cycle = 0; cycle < 6; cycle++) {
      const start = -29 - cycle * 28;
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
  const placed = deposits.filter((row) => row.product_id === product.id);
  for (const row of placed) {
    const customer = customers.find((one) => one.id === row.customer_id) as Row;
    const there = { location_id: null, location_name: customer.name, is_deposit: true, customer_id: customer.id };
    move(-20, '15:00', 'consignment_sale', customer, -2, { ...there, unit_price: row.unit_price });
    move(-60, '12:10', 'consignment_placement', customer, 4, { ...there, ref_doc_no: 'KY-1207' });
    move(OPENED, '08:00', 'consignment_opening', customer, 0, { ...there, source: 'opening' });
    if (main) move(-60, '12:10', 'consignment_out', main, -4, { ref_doc_no: 'KY-1207', counterparty: customer.name });
  }
  for (const row of held) {
    const where = locations.find((one) => one.id === row.location_id) as Row;
    move(OPENED, '08:00', 'opening', where, 0, { source: 'opening' });
  }
  rows.sort((a, b) => b.ts.localeCompare(a.ts));

  const there = (row: Row) =>
    place.location_id
      ? row.location_id === place.location_id
      : !place.customer_id || row.customer_id === place.customer_id;
  const have = [
    ...held.map((row) => ({ ...row, now: row.qty_on_hand })),
    ...placed.map((row) => ({ ...row, now: row.on_hand, location_id: null })),
  ];
  const old = withArchive ? oldMovements(archiveDocuments, product.id).filter(there) : [];
  return [...inEachPlace(rows.filter(there), have.filter(there)), ...old].map(({ delta, ...row }) => ({
    ...row,
    direction: delta < 0 ? 'out' : 'in',
    qty: row.qty ?? dec(Math.abs(delta), 3),
  }));
}

/** Each place opened with its own share; the balance is that of all the places shown. */
function inEachPlace(rows: Row[], have: Row[]): Row[] {
  const keyOf = (row: Row) => row.location_id ?? row.customer_id;
  for (const one of have)
    balance(
      rows.filter((row) => keyOf(row) === keyOf(one)),
      one.now,
    );
  let left = have.reduce((sum, one) => sum + one.now, 0);
  for (const row of rows) {
    row.balance = dec(left, 3);
    left -= row.delta;
  }
  return rows;
}

/** What came to and went from the goods that stand with a customer. */
export function depositMovements({ deposits, archiveDocuments }: Tables, customerId: string, withArchive: boolean) {
  const papers = archiveDocuments.filter((one) => one.customer_id === customerId && one.status === 'posted');
  return deposits
    .filter((row) => row.customer_id === customerId)
    .flatMap((row, i) => {
      const { product_id, product_name } = row;
      const move = (kind: string, age: number, delta: number, more: object = {}): Record<string, any> => ({
        ...{ product_id, product_name, kind, delta, doc_no: null, ts: at(age, '12:10'), source: 'live' },
        ...{ in_balance: true, archive_document_id: null, ...more },
      });
      const lost = i === 1 ? [move('unexplained', -30, -1, { source: 'unexplained' })] : [];
      const live = [
        move('consignment_sale', -20 - i, -2),
        ...lost,
        move('consignment_placement', -60 - i, 4, { doc_no: 'KY-1207' }),
      ];
      const opening = live.reduce((left, one) => left - one.delta, row.on_hand);
      const old = papers.flatMap((paper) =>
        paper.doc_type.startsWith('consignment') && paper.doc_type !== 'consignment_return'
          ? paper.lines
              .filter((line: Row) => line.product_id === product_id)
              .map((line: Row) =>
                move(paper.doc_type, 0, (paper.doc_type === 'consignment_placement' ? 1 : -1) * Number(line.quantity), {
                  ...{ doc_no: paper.doc_no, ts: paper.doc_date, source: 'archive', archive_document_id: paper.id },
                }),
              )
          : [],
      );
      const archive_sum = dec(
        old.reduce((all, one) => all + one.delta, 0),
        3,
      );
      const told = withArchive && old.length > 0;
      live.push(
        move('consignment_opening', OPENED, opening, {
          source: 'opening',
          ...(told && { in_balance: false, archive_sum }),
        }),
      );
      const rows = told ? [...live, ...old] : live;
      let left = row.on_hand;
      return rows.map((one) => {
        const shown = { ...one, delta: dec(one.delta, 3), balance: one.in_balance ? dec(left, 3) : null };
        if (one.in_balance) left -= one.delta;
        return shown;
      });
    })
    .sort((a, b) => b.ts.localeCompare(a.ts));
}
