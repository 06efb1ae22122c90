/*
 * Sets up goods that stand in customers' own shops: the shops, a history of deliveries, sales and
 * transfers, and the papers for counts and for deliveries under way. makeStores goes first,
 * because the other two work from its rows. fillShelves returns nothing and writes through the
 * deposits and stock books it is given, while makeStoreWork only returns rows.
 */
import type { Books } from '../books/books';
import { at, day, dec, type Row, uuid } from '../kit';
import { PEOPLE } from '../people';

/** The customers' shops in which goods stand on deposit; every fourth customer has a second one. */
export const makeStores = (customers: Row[]): Row[] =>
  customers
    .filter((customer) => customer.works_with_deposit)
    .flatMap(({ id: customer_id, name }, i) => [
      { id: uuid(`store ${i}`), name, customer_id },
      ...(i % 4 ? [] : [{ id: uuid(`store ${i}.2`), name: `${name} (anbar)`, customer_id }]),
    ]);

/** Six products in each customer's shop, sixty in the last one, and one that has run out. One moved on to the second shop. */
export function fillShelves(
  { deposits, stock }: Books,
  { customers, locations, products, stores }: Record<string, Row[]>,
) {
  const doc_no = 'KY-1207';
  // A delivery is entered twice with the same quantity, number and time: out of the first
  // location's stock and onto the shop's shelf. Entering just one side would make goods vanish or
  // appear. Calls for one store share a placement id, so they count as one delivery.
  const send = (store: Row, product: Row, qty: number, age: number) => {
    const ts = at(-age, '12:10');
    const counterparty = customers.find((one) => one.id === store.customer_id)?.name;
    const [product_id, location_id] = [product.id, locations[0].id];
    stock.tell({
      product_id,
      location_id,
      delta: -qty,
      reason: 'consignment_out',
      ref_doc_no: doc_no,
      ts,
      counterparty,
    });
    deposits.place(store, product, qty, { placement_id: uuid(`placement ${store.id}`), doc_no, ts });
  };
  const keepers = customers.filter((one) => one.works_with_deposit);
  for (const [i, customer] of keepers.entries()) {
    // The first match is taken as the main shop and the next as the second, which rests on the
    // order in which makeStores lists them.
    const [store, second] = stores.filter((one) => one.customer_id === customer.id);
    // Windows of six start three apart, so neighbours share three products: customer 0 has
    // products 0 to 5 and customer 1 has 3 to 8.
    products.slice(i * 3, i * 3 + (customer === keepers.at(-1) ? 60 : 6)).forEach((product, n) => {
      const take = (qty: number, kind: string, age: number, more: object = {}) =>
        deposits.take(store.id, product.id, qty, `consignment_${kind}`, { ts: at(-age, '15:00'), ...more });
      deposits.place(store, product, 4, { ts: at(-200, '08:00'), source: 'opening' }, 'consignment_opening');
      // Uses up the opening four. Where n is 1 three are sold, and the fourth goes as unexplained
      // below.
      take(n === 1 ? 3 : 4, 'sale', 100 + n);
      const lost = { ts: at(-90, '20:00'), source: 'unexplained' };
      if (n === 1) deposits.take(store.id, product.id, 1, 'unexplained', lost);
      const [sold, left] = [2 + n, 4 + ((i + n * 3) % 9)];
      // The delivery is worked out backwards from what is to remain. For i = 0 and n = 2, sold is
      // 4 and left is 10, so 15 are sent: 4 are sold, 1 is returned and 10 stay.
      send(store, product, left + sold + (n === 2 || n === 4 ? 1 : 0), 60);
      take(sold, 'sale', 20 + n);
      if (n === 2) take(1, 'return', 18);
      if (n === 4) take(1, 'damaged', 18);
      // Just the second product moves on, and only if the customer has a second shop. Two leave at
      // 15:00 and arrive at 15:20, so the customer's total on deposit stays the same.
      if (n !== 1 || !second) return;
      take(2, 'transfer_out', 12);
      const moved = { transfer_id: uuid(`store transfer ${customer.id}`), ts: at(-12, '15:20') };
      deposits.place(second, product, 2, moved, 'consignment_transfer_in');
    });
    if (i === 0 && products.length > 21)
      for (const [n, qty] of [12, 7].entries()) send(second, products[20 + n], qty, 30);
    // Five in and five sold leave the last product at zero but with a history. An empty product
    // list has no last one.
    const gone = products.at(-1);
    if (!gone) continue;
    send(store, gone, 5, 60);
    deposits.take(store.id, gone.id, 5, 'consignment_sale', { ts: at(-23, '15:00') });
  }
}

/** Every shop is counted each fortnight; something is on its way to every other one. */
export function makeStoreWork(stores: Row[], customers: Row[]) {
  const agent = PEOPLE.find((one) => one.key === 'agent');
  const created_by = agent?.id;
  const LATEST = ['pending_approval', 'pending_approval', 'pending_approval', 'rejected', 'draft'];
  // n = 0 is the newest count and each further n lies 14 days back. Numbers drop by 5 per shop and
  // 1 per count, so four counts to a shop never collide. The third count of shop 1 is rejected
  // KS-1393 and points to KS-1394, a fortnight later; a rejected newest count has no successor to
  // name.
  const settlements = stores.flatMap((store, i) =>
    [LATEST[i] ?? 'posted', 'posted', i === 1 ? 'rejected' : i % 4 === 2 ? 'cancelled' : 'posted', 'posted'].map(
      (status, n): Row => ({
        id: uuid(`store count ${i}.${n}`),
        doc_no: `KS-${1400 - i * 5 - n}`,
        status,
        settlement_date: day(-1 - i - n * 14),
        location_id: store.id,
        location_name: store.name,
        customer_id: store.customer_id,
        customer_name: customers.find((one) => one.id === store.customer_id)?.name,
        created_at: at(-1 - i - n * 14, '11:40'),
        created_by,
        ...(status !== 'draft' && {
          submitted_by_name: agent?.name,
          submitted_at: at(-1 - i - n * 14, '11:55'),
          counted_at: at(-1 - i - n * 14, '11:40'),
          // One was counted without a position.
          latitude: i === 1 ? null : customers.find((one) => one.id === store.customer_id)?.latitude,
          longitude: i === 1 ? null : customers.find((one) => one.id === store.customer_id)?.longitude,
        }),
        reject_reason: status === 'rejected' ? 'Say uyğun gəlmir' : null,
        cancel_reason: status === 'cancelled' ? 'Səhv mağaza seçilib' : null,
        // The next count has replaced it.
        ...(n > 0 &&
          status === 'rejected' && {
            resubmitted_by_id: uuid(`store count ${i}.${n - 1}`),
            resubmitted_by_doc_no: `KS-${1400 - i * 5 - n + 1}`,
          }),
      }),
    ),
  );
  // The map counts only the stores that were kept, so the store at index 2 becomes i = 1: KY-1289,
  // with a quantity of 30.
  const placements = stores
    .filter((_, i) => i % 2 === 0)
    .map(
      (store, i): Row => ({
        id: uuid(`placement on the way ${i}`),
        doc_no: `KY-${1290 - i}`,
        status: 'in_transit',
        placement_date: day(-1 - (i % 3)),
        location_id: store.id,
        location_name: store.name,
        total_qty: String(24 + i * 6),
        total_value: dec(186.4 + i * 31),
      }),
    );
  return { settlements, placements };
}
