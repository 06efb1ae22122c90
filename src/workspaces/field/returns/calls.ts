import type { Amount } from '@/core/amount';
import { changesTotals } from '@/core/booked';
import { pathId } from '@/core/paths';
import { numberOf } from '@/ui/numbers';
import { cardApi } from '../customerCard';

export type ReturnableSale = {
  doc_no?: string | null;
  date: string;
  lines: {
    sale_line_id: string;
    product_id: string;
    product_name?: string | null;
    sold_qty: Amount;
    returnable_qty: Amount;
    unit_net: Amount;
  }[];
};
export type SoldReturn = {
  customer: string;
  sale: string;
  lines: { sale_line_id: string; qty: string; condition: 'sellable' | 'damaged' }[];
  reason: string | null;
};

const paths = (customer: string, sale: string, end = '') =>
  [
    `/customer-card/${pathId(customer)}/sales/${pathId(sale)}${end}`,
    `/field/customers/${pathId(customer)}/sales/${pathId(sale)}${end}`,
  ] as const;

export const fetchReturnableSale = (customer: string, sale: string, signal?: AbortSignal) =>
  cardApi<ReturnableSale>(...paths(customer, sale), { signal });

/** Gives back the refund; after a lost answer, what can still be returned of the sale tells whether it is booked. */
export const returnSoldGoods = changesTotals({
  kind: 'field_sale_return',
  of: ({ customer, sale }: SoldReturn) => ({ id: sale, customer }),
  read: ({ id, customer }, signal) => fetchReturnableSale(customer, id, signal),
  totals: ({ lines }) => Object.fromEntries(lines.map((line) => [line.sale_line_id, numberOf(line.returnable_qty)])),
  change: ({ lines }) => Object.fromEntries(lines.map((line) => [line.sale_line_id, -Number(line.qty)])),
  send: ({ customer, sale, lines, reason }, signal) =>
    cardApi<{ refund_amount: Amount }>(...paths(customer, sale, '/return'), {
      method: 'POST',
      body: JSON.stringify({ lines, reason }),
      signal,
    }),
});
