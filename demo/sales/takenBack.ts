import { left } from '../books/ledger';
import type { Company } from '../company';
import { dec, find, nextNo, now, type Row, round2, sum, timeOf } from '../kit';
import type { Person } from '../people';

export type Taken = { line: Row; qty: number };
type How = {
  /** "credit" goes to the customer's account, all else is paid out. */
  refund_method: string;
  /** What is owed for the sale goes down before money is paid out. */
  debt_first?: boolean;
  reason?: string | null;
  doc_date?: string;
};

/** What lowers a customer's debt without a payment is told on a credit note. */
export function noteCredit(
  { tables }: Company,
  customer: Row,
  amount: number,
  reason: { ref_type: string; debt?: Row },
) {
  const { id: customer_id, name: customer_name, phone: customer_phone } = customer;
  tables.creditNotes.unshift({
    ...{ id: crypto.randomUUID(), doc_no: nextNo(tables.creditNotes, 'KN'), created_at: now() },
    ...{ customer_id, customer_name, customer_phone, amount: dec(amount), ref_type: reason.ref_type },
    applied_to_receivable_id: reason.debt?.id ?? null,
  });
}

/** Goods that come back from a customer: the sale's revenue, the stock and what is owed for it change together. */
export function takenBack(company: Company) {
  const { tables, books } = company;
  const { customers: debts, money, stock } = books;

  /** How much of a sale's line has come back. */
  const returned = (line: Row) =>
    sum(
      tables.saleReturns
        .filter((row) => row.status !== 'draft')
        .flatMap((row) => (row.lines as Row[]).filter((one) => one.sale_line_id === line.id)),
      (one) => one.qty,
    );
  /** The debt that a sale on credit has made. */
  const debtOf = (sale: Row): Row | undefined => {
    const order = tables.salesOrders.find((one) => one.completed_sale_id === sale.id);
    return tables.receivables.find(
      (debt) => debt.id === order?.debt_id || (sale.doc_no && debt.doc_no === sale.doc_no),
    );
  };
  /** Puts an amount on the customer's account: the sale's own debt goes down first. Gives what has lowered a debt. */
  function credit(sale: Row, amount: number, others = true): number {
    const debt = debtOf(sale);
    const own = Math.min(amount, debt ? left(debt) : 0);
    const given = others ? amount : own;
    if (given <= 0) return 0;
    const fields = { id: crypto.randomUUID(), method: 'return', status: 'recorded' };
    const row = debts.receive(find(tables.customers, sale.customer_id), given, fields);
    if (debt && own > 0) debts.pay(row, [{ debt_id: debt.id, amount: own }]);
    debts.payOldest(row);
    noteCredit(company, find(tables.customers, sale.customer_id), given, {
      ref_type: 'sale_return',
      debt: own > 0 ? debt : undefined,
    });
    return round2(given - Number(row.available_balance));
  }
  /** What a customer gets for goods of some value: of a sale on credit no more than he has paid himself. */
  function toRefund(sale: Row, value: number): number {
    const tenders = sale.tenders as Row[];
    if (!tenders.some(({ type }) => /^(partner|internal)_credit$/.test(type))) return value;
    const contract = tables.internalCredits.find((row) => row.sale_id === sale.id);
    const own = [...tenders.filter(({ type }) => /^(cash|card)$/.test(type)), ...((contract?.payments as Row[]) ?? [])];
    const paid = round2(sum(own, (one) => one.amount));
    if (contract) return paid; // it ends, with its interest
    const before = tables.saleReturns.filter((row) => row.sale_id === sale.id && row.status !== 'draft');
    return Math.min(value, round2(paid - sum(before, (row) => row.refund_amount)));
  }
  function take(me: Person, sale: Row, taken: readonly Taken[], { doc_date, debt_first, ...how }: How): Row {
    const value = round2(sum(taken, ({ line, qty }) => (qty * Number(line.line_total)) / Number(line.qty)));
    const refund = toRefund(sale, value);
    const row: Row = {
      id: crypto.randomUUID(),
      sale_id: sale.id,
      customer_id: sale.customer_id,
      customer_name: sale.customer_name,
      created_by: me.id,
      doc_no: nextNo(tables.saleReturns, 'QT'),
      created_at: timeOf(doc_date),
      refund_amount: dec(refund),
      ...how,
      lines: taken.map(({ line, qty }) => ({ sale_line_id: line.id, qty: String(qty) })),
    };
    tables.saleReturns.push(row);
    const { doc_no } = row;
    const car = tables.locations.find((place) => place.user_id === me.id); // an agent takes them with him
    const location_id = car?.id ?? sale.location_id ?? tables.locations[1].id;
    for (const { line, qty } of taken)
      stock.move({ product_id: line.product_id, location_id, delta: qty, reason: 'sale_return', ref_doc_no: doc_no });
    sale.status = (sale.lines as Row[]).every((line) => returned(line) > Number(line.qty) - 0.0005)
      ? 'returned'
      : 'partially_returned';

    const onAccount = how.refund_method === 'credit';
    const debt_part = onAccount || debt_first ? credit(sale, refund, onAccount) : 0;
    const paid = onAccount ? 0 : round2(refund - debt_part);
    const cash = money.kassaOf(me)?.id ?? money.drawerOf(location_id); // an agent pays from his own
    const from = how.refund_method === 'cash' ? cash : money.bank();
    money.move({ from, amount: paid, kind: 'refund', doc_no, title: sale.customer_name });
    return Object.assign(row, { debt_part: debt_part > 0 ? dec(debt_part) : null });
  }
  return { returned, debtOf, credit, toRefund, take };
}
