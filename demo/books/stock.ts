import { now, type Row, uuid } from '../kit';

// Where the company's own goods lie: warehouses, shops and the agents' cars, all of them `tables.locations`.
//
//   stock.move({ product_id, location_id, delta: -2, reason: 'sale', ref_doc_no: sale.doc_no });
//   stock.qty(product_id, location_id)
//
// `tables.stock` has a row for each product in each place. A product's movements are these and, further back, the weeks
// that `inventory/movements.ts` tells of it. `reason` is the end of a text "inventory.tx_…".

export type Stock = ReturnType<typeof makeStock>;

type Move = { product_id: string; location_id: string; delta: number; reason: string } & Record<string, unknown>;

export function makeStock({ stock, stockMoves, locations }: Record<string, Row[]>) {
  const rows = new Map(stock.map((row) => [row.id, row]));
  const idOf = (product: string, location: string) => `${product}.${location}`;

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
  return {
    tell,
    move(one: Move) {
      const { product_id, location_id, delta } = one;
      const id = idOf(product_id, location_id);
      const row = rows.get(id) ?? { id, product_id, location_id, qty_on_hand: 0 };
      if (!rows.has(id)) {
        rows.set(id, row);
        stock.push(row);
      }
      row.qty_on_hand = Math.round((row.qty_on_hand + delta) * 1000) / 1000;
      tell(one);
    },
    qty: (product: string, location: string): number => rows.get(idOf(product, location))?.qty_on_hand ?? 0,
  };
}
