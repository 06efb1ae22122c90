import type { Company } from '../company';
import { day, dec, past, type Row, round2, uuid } from '../kit';

/** What the last sales of the till would not show by themselves: discounts, a loss, and more than one cashier. */
export function exampleFigures({ tables, books, people }: Company) {
  const manager = people.find((one) => one.key === 'manager');
  const change = (i: number, to: (sale: Row, line: Row) => void) => {
    const sale = tables.sales.find((one) => one.id === uuid(`sale ${i}`));
    if (sale) to(sale, sale.lines[0]);
  };
  // What was paid stays as it is: the price on the shelf was higher.
  const discount = (i: number, each: number) =>
    change(i, (sale, line) => {
      const off = dec(round2(each * line.qty));
      Object.assign(line, { unit_price: dec(Number(line.unit_price) + each), line_discount: off });
      Object.assign(sale, { subtotal: dec(Number(sale.grand_total) + Number(off)), discount_total: off });
    });
  for (const [i, each] of [0.4, 1.2, 0.25, 2, 0.8, 0.6].entries()) discount([9, 10, 11, 15, 22, 31][i], each);
  for (const i of [10, 15, 27, 35]) change(i, (sale) => Object.assign(sale, { cashier_id: manager?.id }));
  for (const i of [7, 11, 29])
    change(i, (_, line) => Object.assign(line, { unit_cost: dec((Number(line.line_total) / line.qty) * 1.08, 4) }));

  // One product is new, one gift of a vendor had not been ordered, and one is no stock item.
  change(33, (_, line) => {
    const product = tables.products.find((one) => one.id === line.product_id);
    if (product) product.created_at = past(-20);
  });
  const gifts = tables.purchaseOrders.flatMap((order) => (order.lines as Row[]).filter((line) => line.is_gift));
  if (gifts[0]) gifts[0].not_on_po = true;
  if (gifts[1]) gifts[1].gift_mode = 'none';

  // Of what sells quickly more has to be there: this lasts for 5, 8 and 15 days.
  for (const i of [47, 41, 61]) if (tables.products[i]) tables.products[i].reorder_threshold = '300';

  // Two debts are older than all others.
  const old = { date: day(-150), due_date: day(-120) };
  books.customers.owe(tables.customers[127], { id: uuid('old debt of a customer'), amount: '284.60', ...old });
  books.suppliers.owe(tables.suppliers[4], { id: uuid('old debt to a vendor'), amount: '412.00', ...old });

  // Half of the customers came in the last year, two of them today.
  for (const [i, customer] of tables.customers.entries()) customer.created_at ??= past(-((i * 37) % 700));
}
