import { dec, find, nextNo, now, type Row, round2, sum } from '../kit';
import { settle } from '../story/story';

export type Share = { receivable_id: string; amount: number };
export type Ledger = ReturnType<typeof makeLedger>;

/** What is still to be paid of a debt. */
export const left = (debt: Row): number => round2(debt.amount - debt.paid_amount);

/** What customers owe and have paid. What no debt has taken of a payment is the customer's advance. */
export function makeLedger({ customers, receivables, payments }: Record<string, Row[]>) {
  const settled = (customer: Row) => {
    const own = payments.filter((one) => one.customer_id === customer.id);
    customer.advance_amount = dec(sum(own, (one) => one.available_balance ?? 0));
    return settle(customer, receivables);
  };
  const take = (payment: Row, { receivable_id, amount }: Share) => {
    const debt = find(receivables, receivable_id);
    debt.paid_amount = dec(Number(debt.paid_amount) + amount);
    debt.status = left(debt) <= 0 ? 'paid' : Number(debt.paid_amount) > 0 ? 'partially_paid' : 'open';
    payment.available_balance = dec(payment.available_balance - amount);
  };
  const payerOf = (payment: Row) => find(customers, payment.customer_id);

  return {
    settled,
    /** The debts still to be paid, the one due first in front. */
    open: (customer: Row) =>
      receivables
        .filter((one) => one.customer_id === customer.id && left(one) > 0)
        .sort((a, b) => (a.due_date < b.due_date ? -1 : 1)),
    owe(customer: Row, fields: Row): Row {
      const debt = {
        customer_id: customer.id,
        doc_no: nextNo(receivables, 'QF'),
        currency_code: 'AZN',
        paid_amount: '0.00',
        status: 'open',
        ...fields,
      };
      receivables.push(debt);
      settled(customer);
      return debt;
    },
    receive(customer: Row, amount: number, fields: Row): Row {
      const payment = {
        customer_id: customer.id,
        customer_name: customer.name,
        doc_no: nextNo(payments, 'OD'),
        created_at: now(),
        amount: dec(amount),
        available_balance: dec(amount),
        confirm_status: 'confirmed',
        shares: [],
        ...fields,
      };
      payments.push(payment);
      settled(customer);
      return payment;
    },
    /** Pays debts with what is left of a payment. */
    pay(payment: Row, shares: readonly Share[]) {
      for (const share of shares) take(payment, share);
      payment.shares.push(...shares);
      settled(payerOf(payment));
    },
    /** Takes a payment back: what it had paid is owed again. */
    undo(payment: Row) {
      for (const { receivable_id, amount } of payment.shares) take(payment, { receivable_id, amount: -amount });
      payments.splice(payments.indexOf(payment), 1);
      settled(payerOf(payment));
    },
  };
}
