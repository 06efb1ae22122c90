import type { Company } from '../company';
import { at, day, dec, past, uuid } from '../kit';
import { fillLines, newOrder } from '../story/orders';

/**
 * The first five customers show what a card can hold:
 *
 * - M-1001 has goods on deposit in two shops, some on their way, and a payment that waits for the office;
 * - M-1002 belongs to the other agent;
 * - M-1003 is a business with three branches;
 * - M-1004 is in the archive;
 * - M-1005 owes money, has paid some ahead, and orders a lot.
 */
export function exampleCards({ tables, books }: Company) {
  const { customers, payments, products, salesOrders } = tables;
  const [deposit, , , archived, debtor] = customers;
  archived.status = 'archived';
  payments.push({
    id: uuid('payment to approve'),
    customer_id: deposit.id,
    customer_name: deposit.name,
    doc_no: 'OD-1990',
    kind: 'request',
    status: 'pending',
    collector_id: deposit.expeditor_id,
    created_at: past(0, '10:40'),
    method: 'cash',
    amount: '150.00',
    available_balance: '0.00',
    shares: [],
    taken_by_name: deposit.expeditor_name,
    confirm_status: 'pending',
    customer_confirmed_at: null,
  });

  const ledger = books.customers;
  for (const [age, amount] of [
    [61, 212.4],
    [31, 96.75],
    [30, 148],
  ]) {
    const dates = { date: day(-age), due_date: day(30 - age) };
    ledger.owe(debtor, { id: uuid(`debt of ${age} days`), ...dates, amount: dec(amount) });
  }
  for (const [n, amount] of [60, 25.5, 40].entries()) {
    ledger.receive(debtor, amount, {
      id: uuid(`paid ahead ${n}`),
      created_at: at(-20 + n * 6, '12:30'),
      method: 'cash',
    });
  }
  for (let n = 0; n < 12; n++) {
    const lines = [0, 1, 2].map((i) => ({
      id: uuid(`line of the debtor ${n}.${i}`),
      product_id: products[(n * 13 + i * 7) % products.length].id,
      qty: 6 + i * 2,
    }));
    salesOrders.push(
      newOrder(debtor, {
        id: uuid(`order of the debtor ${n}`),
        doc_no: `SF-${2190 - n}`,
        status: n === 0 ? 'confirmed' : 'completed',
        source: 'office',
        expeditor_type: n % 4 === 2 ? 'van_sale' : 'pre_order',
        entry_date: day(-n * 6),
        created_at: past(-n * 6, '10:15'),
        ...fillLines(products, lines),
      }),
    );
  }
}
