import { dec, find, now, type Row, sum, uuid } from '../kit';
import { round3 } from './stock';

// Goods that stand in the customers' shops (`tables.stores`) and are paid for once they are sold. They come in lots, one
// for each product of a delivery, and what is sold or taken back leaves the oldest lot first:
//
//   deposits.place(store, product, 12, { placement_id, doc_no, unit_price });
//   deposits.take(store.id, product.id, 3, 'consignment_sale', { doc_no });
//   deposits.shelf({ store_id }); // what stands there: a row for each product, with quantity and value
//   deposits.lines({ customer_id }); // the same by lot, with what became of it
//
// The kinds of movements are ends of the texts "inventory.tx_…". Whoever takes goods back into a warehouse, or sends some
// from there, also moves them in the book of stock.

export type Deposits = ReturnType<typeof makeDeposits>;

type Where = { customer_id?: string; store_id?: string; product_id?: string };
type Paper = { doc_no?: string | null; ts?: string; source?: string };
type Delivery = Paper & { unit_price?: string; placement_id?: string | null; transfer_id?: string | null };

const SOLD = ['consignment_sale'];
const BACK = ['consignment_return'];
const MOVED = ['consignment_transfer_out'];

export function makeDeposits({ depositLots, depositMoves, stores }: Record<string, Row[]>) {
  const fits = (where: Where) => (row: Row) =>
    (Object.keys(where) as (keyof Where)[]).every((name) => !where[name] || row[name] === where[name]);
  let made = depositMoves.length;
  const book = (lot: Row, delta: number, kind: string, { doc_no = null, ts = now(), source = 'live' }: Paper) => {
    const { customer_id, store_id, product_id, product_name } = lot;
    const id = uuid(`deposit move ${made++}`);
    lot.remaining = round3(lot.remaining + delta);
    const what = { id, lot_id: lot.id, customer_id, store_id, product_id, product_name };
    depositMoves.push({ ...what, kind, delta, doc_no, ts, source });
  };
  const lots = (where: Where) => depositLots.filter(fits(where));

  function place(store: Row, product: Row, qty: number, delivery: Delivery = {}, kind = 'consignment_placement'): Row {
    const { doc_no = null, ts = now(), placement_id = null, transfer_id = null, unit_price } = delivery;
    const lot: Row = {
      id: uuid(`deposit lot ${depositLots.length}`),
      customer_id: store.customer_id,
      store_id: store.id,
      product_id: product.id,
      product_name: product.name_az,
      code: product.barcode,
      unit: product.unit,
      unit_price: unit_price ?? dec(Number(product.sale_price)),
      source: transfer_id ? 'transfer' : 'placement',
      placement_id,
      transfer_id,
      doc_no,
      date: ts.slice(0, 10),
      opening: kind === 'consignment_opening',
      remaining: 0,
    };
    depositLots.push(lot);
    book(lot, qty, kind, delivery);
    return lot;
  }

  return {
    place,
    /** Takes goods off a shelf, as far as there are any; gives how many came of which lot. */
    take(storeId: string, productId: string, qty: number, kind: string, paper: Paper = {}) {
      let rest = qty;
      const taken: { lot: Row; qty: number }[] = [];
      for (const lot of depositLots) {
        if (lot.store_id !== storeId || lot.product_id !== productId) continue;
        const part = Math.min(rest, lot.remaining);
        if (part <= 0) continue;
        book(lot, -part, kind, paper);
        taken.push({ lot, qty: part });
        rest = round3(rest - part);
      }
      return taken;
    },
    /** What a document has taken off a shelf stands there again, as if it had never been written; false if it took nothing. */
    undo(doc_no: string): boolean {
      const taken = depositMoves.filter((one) => one.doc_no === doc_no && one.delta < 0);
      for (const move of taken) {
        const lot = find(depositLots, move.lot_id);
        lot.remaining = round3(lot.remaining - move.delta);
        depositMoves.splice(depositMoves.indexOf(move), 1);
      }
      return taken.length > 0;
    },
    shelf(where: Where = {}): Row[] {
      const rows = new Map<string, Row>();
      for (const lot of lots(where)) {
        if (lot.remaining <= 0) continue;
        const { store_id, customer_id, product_id, product_name, unit, unit_price, remaining } = lot;
        const id = `${store_id}.${product_id}`;
        const row = rows.get(id);
        const value = remaining * unit_price;
        if (row)
          Object.assign(row, { on_hand: round3(row.on_hand + remaining), value: dec(Number(row.value) + value) });
        else {
          const store_name = stores.find((store) => store.id === store_id)?.name;
          const what = { id, store_id, store_name, customer_id, product_id, product_name, unit, unit_price };
          rows.set(id, { ...what, on_hand: remaining, value: dec(value) });
        }
      }
      return [...rows.values()];
    },
    value: (where: Where) => sum(lots(where), (lot) => lot.remaining * lot.unit_price),
    lines: (where: Where): Row[] =>
      lots(where)
        .filter((lot) => !lot.opening || lot.remaining > 0)
        .map(({ doc_no, date, opening, remaining, ...lot }) => {
          const moves = depositMoves.filter((move) => move.lot_id === lot.id);
          const gone = (...kinds: string[]) =>
            -sum(
              moves.filter((move) => move.delta < 0 && kinds.includes(move.kind)),
              (move) => move.delta,
            );
          const [sold, returned, moved] = [gone(...SOLD), gone(...BACK), gone(...MOVED)];
          const placed = sum(moves, (move) => Math.max(0, move.delta)) - moved;
          return {
            ...lot,
            placement_doc_no: doc_no,
            placement_date: date,
            placed: String(placed),
            sold: String(sold),
            returned: String(returned),
            written_off: String(placed - sold - returned - remaining),
            remaining: String(remaining),
            value: dec(remaining * lot.unit_price),
          };
        }),
    priceOf: (lotId: string): string | null => depositLots.find((lot) => lot.id === lotId)?.unit_price ?? null,
    moves: (where: Where) => depositMoves.filter(fits(where)),
  };
}
