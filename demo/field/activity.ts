import { left } from '../books/ledger';
import type { Company } from '../company';
import { dec, need, type Row, search, sum } from '../kit';
import type { Person } from '../people';
import { takenBack } from '../sales/takenBack';

const BAKU = 4 * 3_600_000;
/** The day in Baku of an instant. */
export const dayOf = (instant: string) => new Date(Date.parse(instant) + BAKU).toISOString().slice(0, 10);

const ORDERS: Record<string, string> = {
  draft: 'draft',
  submitted: 'pending',
  completed: 'delivered',
  rejected: 'rejected',
  cancelled: 'cancelled',
};
const DECIDED: Record<string, string> = { pending: 'pending', rejected: 'rejected', cancelled: 'cancelled' };
const METHODS = ['cash', 'card', 'transfer'];

/** What an agent has done in a period, with its sums. */
export function fieldActivity(company: Company) {
  const { app, tables, people } = company;
  const { customers, receivables, payments, salesOrders } = tables;
  const agent = people.find((person) => person.key === 'agent') as Person;
  const isOwn = (sale: Row) => customers.find((row) => row.id === sale.customer_id)?.expeditor_id === agent.id;
  const sale = tables.sales.find((one) => one.status === 'completed' && isOwn(one));
  if (sale) takenBack(company).take(agent, sale, [{ line: sale.lines[0], qty: 1 }], { refund_method: 'credit' });

  /** How a delivered order was paid: by the debt that it became. Those of the days before take turns. */
  function splitOf(order: Row) {
    const debt = receivables.find((row) => row.doc_no === order.doc_no);
    const total = Number(order.total);
    if (!debt) {
      const key = [...METHODS, 'open'][Math.floor(Number(String(order.doc_no).slice(3)) / 10) % 4];
      return { cash: '0.00', card: '0.00', transfer: '0.00', open: '0.00', [key]: dec(total) };
    }
    const paidBy = (method: string) =>
      sum(
        payments.filter((row) => row.method === method).flatMap((row) => row.shares ?? []),
        (share: Row) => (share.debt_id === debt.id ? share.amount : 0),
      );
    return { ...Object.fromEntries(METHODS.map((method) => [method, dec(paidBy(method))])), open: dec(left(debt)) };
  }

  /** What of a payment went to debts from before its day. */
  const oldPart = (payment: Row) => {
    if (!payment.shares?.length) return Number(payment.available_balance ?? 0) > 0 ? 0 : payment.amount;
    return sum(payment.shares, (share: Row) => {
      const debt = receivables.find((row) => row.id === share.debt_id);
      return debt && debt.date < dayOf(payment.created_at) ? share.amount : 0;
    });
  };

  function eventsOf(me: Person): Row[] {
    const mine = (row: Row) => row.created_by === me.id;
    const event = (kind: string, row: Row, status: string, more: object = {}) => ({
      kind,
      id: row.id,
      at: row.created_at,
      status,
      doc_no: row.doc_no ?? null,
      amount: row.amount ?? null,
      customer_id: row.customer_id ?? null,
      customer_name: row.customer_name ?? null,
      reason: row.reject_reason ?? null,
      ...more,
    });
    const asked = (kind: string, rows: Row[], amountOf?: (row: Row) => unknown) =>
      rows.filter(mine).map((row) =>
        event(kind, row, DECIDED[row.status.replace('_approval', '')] ?? 'accepted', {
          amount: amountOf?.(row) ?? null,
        }),
      );
    const rows = [
      ...salesOrders.filter(mine).map((order) => {
        const { status, total: amount, not_delivered } = order;
        const moved = not_delivered && status !== 'cancelled' && status !== 'completed';
        const split = status === 'completed' ? splitOf(order) : null;
        return event('order', order, moved ? 'moved' : (ORDERS[status] ?? 'to_deliver'), {
          amount,
          split,
          method: split && (Number(split.open) > 0 ? 'credit' : 'cash'),
          reason: not_delivered?.reason ?? order.reject_reason,
        });
      }),
      ...payments
        .filter((row) => row.collector_id === me.id)
        .map((row) => {
          const { method, edited = false, kind: pay_kind = 'payment' } = row;
          return event('payment', row, DECIDED[row.status] ?? 'accepted', {
            method,
            edited,
            pay_kind,
            old_part: dec(DECIDED[row.status] ? 0 : oldPart(row)),
          });
        }),
      ...tables.saleReturns.filter(mine).map((row) => event('return', row, 'accepted', { amount: row.refund_amount })),
      ...asked('deposit_return', tables.depositReturns),
      ...asked('count', tables.settlements, (row) => row.billed_total),
      ...asked('customer', tables.customerRequests),
    ];
    return rows.sort((a, b) => (a.at < b.at ? 1 : -1));
  }

  app.get('/field/activity', (c) => {
    const me = need(c, 'field.use', 'sales_orders.write');
    const { date_from = '', date_to = '9', type = 'all', q } = c.req.query();
    const events = eventsOf(me).filter((row) => dayOf(row.at) >= date_from && dayOf(row.at) <= date_to);
    const found = search(events, q, ['doc_no', 'customer_name']);
    const of = (kind: string, ...statuses: string[]) =>
      found.filter((row) => row.kind === kind && (statuses.length === 0 || statuses.includes(row.status)));
    const total = (rows: Row[], key = 'amount') => dec(sum(rows, (row) => row[key] ?? 0));
    const orders = of('order', 'pending', 'to_deliver', 'moved', 'delivered');
    const [delivered, waiting] = [of('order', 'delivered'), of('order', 'to_deliver', 'moved')];
    const [paid, pending, returned] = [of('payment', 'accepted'), of('payment', 'pending'), of('return')];
    const payers = [...new Set(paid.map((row) => row.customer_id))].map((id) => {
      const rows = paid.filter((row) => row.customer_id === id);
      const { customer_name, at: last_at } = rows[0];
      return { customer_id: id, customer_name, count: rows.length, last_at, total: total(rows) };
    });
    return c.json({
      items: found.filter(
        (row) => type === 'all' || row.kind === type || (type === 'return' && row.kind === 'deposit_return'),
      ),
      totals: {
        sales: total(orders),
        sales_count: orders.length,
        delivered: total(delivered),
        delivered_count: delivered.length,
        to_deliver: total(waiting),
        to_deliver_count: waiting.length,
        collected: total(paid),
        pay_count: paid.length,
        pay_customers: payers.length,
        pending: total(pending),
        pending_count: pending.length,
        returns: total(returned),
        return_count: returned.length,
        rejected_count: found.filter((row) => row.status === 'rejected').length,
        split: {
          ...Object.fromEntries(
            [...METHODS, 'open'].map((key) => [key, dec(sum(delivered, (row) => row.split?.[key] ?? 0))]),
          ),
          undelivered: total(of('order', 'pending', 'to_deliver', 'moved')),
          old_debt: total(paid, 'old_part'),
        },
      },
      by_customer: payers,
    });
  });
}
