import { day, dec, find, nextNo, now, type Row, round2, sum } from '../kit';

// Who owes whom: customers the company, and the company its suppliers. Both sides keep the same book:
//
//   const { customers } = books;
//   const debt = customers.owe(customer, { id, doc_no, date, due_date, amount: dec(total) });
//   const payment = customers.receive(customer, 50, { id, method: 'cash' });
//   customers.pay(payment, [{ debt_id: debt.id, amount: 50 }]); // or payOldest(payment)
//
// What no debt has taken of a payment is the party's advance. Lists, cards and reports read the sums that stand on the
// customer or supplier itself (`debt_amount`, `advance_amount`, `overdue_days`…), or `open` and `left`.

export type Share = { debt_id: string; amount: number };
export type Ledger = ReturnType<typeof makeLedger>;

type Side = {
  /** What their ids are called in debts and payments. */
  party: 'customer' | 'supplier';
  parties: Row[];
  debts: Row[];
  payments: Row[];
  /** The beginnings of the numbers that debts and payments get. */
  numbers: [debt: string, payment: string];
};

/** What is still to be paid of a debt. */
export const left = (debt: Row): number => round2(debt.amount - debt.paid_amount);
/** Not what was paid before the books were kept here, goods that came back, or what was forgiven. */
export const isMoney = ({ method }: Row): boolean => !['opening', 'return', 'credit_note'].includes(method);

export function makeLedger({ party, parties, debts, payments, numbers }: Side) {
  const key = `${party}_id`;
  const of = (one: Row) => (row: Row) => row[key] === one.id;
  const partyOf = (row: Row) => find(parties, row[key]);
  /** The debts still to be paid, the one due first in front. */
  const open = (one: Row) =>
    debts.filter((row) => row[key] === one.id && left(row) > 0).sort((a, b) => (a.due_date < b.due_date ? -1 : 1));

  /** Writes the sums of an account as they are today. */
  function settled(one: Row) {
    const due = open(one);
    const late = due.filter((debt) => debt.due_date < day());
    const debt = sum(due, left);
    const advance = sum(payments.filter(of(one)), (payment) => payment.available_balance ?? 0);
    const balance = debt - advance;
    return Object.assign(one, {
      current_balance: dec(balance),
      debt_amount: dec(debt),
      advance_amount: dec(advance),
      old_debt_amount: dec(
        sum(
          due.filter((row) => row.date < day(-30)),
          left,
        ),
      ),
      overdue_amount: dec(sum(late, left)),
      overdue_days: late[0] ? Math.round((Date.parse(day()) - Date.parse(late[0].due_date)) / 86_400_000) : 0,
      available_credit: one.credit_limit == null ? null : dec(Math.max(0, one.credit_limit - balance)),
    });
  }
  function take(payment: Row, { debt_id, amount }: Share) {
    const debt = find(debts, debt_id);
    debt.paid_amount = dec(Number(debt.paid_amount) + amount);
    debt.status = left(debt) <= 0 ? 'paid' : Number(debt.paid_amount) > 0 ? 'partially_paid' : 'open';
    payment.available_balance = dec(payment.available_balance - amount);
  }
  /** Pays debts with what is left of a payment. */
  function pay(payment: Row, shares: readonly Share[]) {
    for (const share of shares) take(payment, share);
    payment.shares.push(...shares);
    settled(partyOf(payment));
  }

  return {
    settled,
    open,
    owe(one: Row, fields: Row): Row {
      const debt = {
        [key]: one.id,
        doc_no: nextNo(debts, numbers[0]),
        date: day(),
        due_date: day(),
        currency_code: 'AZN',
        paid_amount: '0.00',
        status: 'open',
        ...fields,
      };
      debts.push(debt);
      settled(one);
      return debt;
    },
    receive(one: Row, amount: number, fields: Row): Row {
      const payment = {
        [key]: one.id,
        [`${party}_name`]: one.name,
        doc_no: nextNo(payments, numbers[1]),
        created_at: now(),
        amount: dec(amount),
        available_balance: dec(amount),
        confirm_status: 'confirmed',
        shares: [],
        ...fields,
      };
      payments.push(payment);
      settled(one);
      return payment;
    },
    pay,
    /** Pays what is due first, of one contract or of all, as far as the payment reaches. */
    payOldest(payment: Row, contract?: string | null) {
      let rest = Number(payment.available_balance);
      const shares: Share[] = [];
      for (const debt of open(partyOf(payment))) {
        if (contract && debt.contract_id !== contract) continue;
        const amount = Math.min(rest, left(debt));
        if (amount > 0) shares.push({ debt_id: debt.id, amount });
        rest = round2(rest - amount);
      }
      pay(payment, shares);
    },
    /** Takes a payment back: what it had paid is owed again. */
    undo(payment: Row) {
      for (const { debt_id, amount } of payment.shares) take(payment, { debt_id, amount: -amount });
      payments.splice(payments.indexOf(payment), 1);
      settled(partyOf(payment));
    },
  };
}
