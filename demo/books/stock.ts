import { now, type Row, refuse, uuid } from '../kit';

// Where the company's own goods lie: warehouses, shops and the agents' cars, all of them `tables.locations`.
//
//   stock.mustHave(location_id, lines);   // refuses with "insufficient_stock" and what is short
//   stock.move({ product_id, location_id, delta: -2, reason: 'sale', ref_doc_no: sale.doc_no });
//   stock.qty(product_id, location_id)
//
// `tables.stock` has a row for each product in each place. A product's movements are these and, further back, the weeks
// that `inventory/movements.ts` tells of it. `reason` is the end of a text "inventory.tx_…". Goods with a date are lots, too
// (`tables.lots`): what leaves a place is taken from those that end first.

export type Stock = ReturnType<typeof makeStock>;

type Move = { product_id: string; location_id: string; delta: number; reason: string } & Record<string, unknown>;
type Wanted = { product_id: string; qty: number | string };

export const round3 = (n: number) => Math.round(n * 1000) / 1000;

export function makeStock(tables: Record<string, Row[]>) {
  const { stock, stockMoves, locations, products, settings } = tables;
  const rows = new Map(stock.map((row) => [row.id, row]));
  const idOf = (product: string, location: string) => `${product}.${location}`;
  const qty = (product: string, location: string): number => rows.get(idOf(product, location))?.qty_on_hand ?? 0;

  /** Writes down what has moved before the stock of today was taken: it changes no quantity. */
  function tell({ delta, ...more }: Move) {
    stockMoves.push({
      id: uuid(`stock move ${stockMoves.length}`),
      ref_doc_no: null,
      ts: now(),
      source: 'live',
      delta,
      unit_price: null,
      location_name: locations.find((one) => one.id === more.location_id)?.name ?? null,
      ...more,
    });
  }
  function takeFromLots(product: string, location: string, much: number) {
    let left = much;
    const there = (tables.lots ?? []).filter((lot) => lot.product_id === product && lot.location_id === location);
    for (const lot of there.sort((a, b) => a.expiry_date.localeCompare(b.expiry_date))) {
      const taken = Math.min(left, lot.remaining_qty);
      lot.remaining_qty = round3(lot.remaining_qty - taken);
      left -= taken;
    }
  }
  function move(one: Move) {
    const { product_id, location_id, delta } = one;
    const id = idOf(product_id, location_id);
    const row = rows.get(id) ?? { id, product_id, location_id, qty_on_hand: 0 };
    if (!rows.has(id)) {
      rows.set(id, row);
      stock.push(row);
    }
    row.qty_on_hand = round3(row.qty_on_hand + delta);
    if (delta < 0) takeFromLots(product_id, location_id, -delta);
    tell(one);
  }
  return {
    tell,
    move,
    qty,
    /** Refuses what the place does not hold, unless the company sells into the minus. */
    mustHave(location: string, lines: readonly Wanted[]) {
      if (settings[0].allow_negative_stock) return;
      const wanted = new Map<string, number>();
      for (const line of lines) {
        wanted.set(line.product_id, round3((wanted.get(line.product_id) ?? 0) + Number(line.qty)));
      }
      const short = [...wanted]
        .filter(([product, need]) => qty(product, location) < need)
        .map(([product_id, need]) => ({
          product_id,
          name: products.find((one) => one.id === product_id)?.name_az ?? '—',
          have: String(qty(product_id, location)),
          need: String(need),
        }));
      if (short.length > 0) refuse(409, 'insufficient_stock', 'Anbarda mal çatmır.', { items: short, lines: short });
    },
    /** A place is given up: what lay there goes to another one. */
    clear(location: string, into: string, ref_doc_no: string) {
      for (const row of stock.filter((one) => one.location_id === location)) {
        const { product_id, qty_on_hand } = row;
        const one = { product_id, ref_doc_no };
        if (qty_on_hand !== 0) {
          move({ ...one, location_id: location, delta: -qty_on_hand, reason: 'transfer_out' });
          move({ ...one, location_id: into, delta: qty_on_hand, reason: 'transfer_in' });
        }
        rows.delete(row.id);
      }
      stock.splice(0, stock.length, ...stock.filter((one) => one.location_id !== location));
    },
  };
}
