import type { Company } from '../company';
import { dayOf, type Row, round2, sum } from '../kit';
import type { Post, Side } from '../tax/entries';

const REFS: Record<string, string | undefined> = { purchase_order: 'po_extra_cost', expense: 'expense_document' };

/** The entries of what is owed apart from trade: costs that suppliers are paid for later, and what exchange rates change. */
export function debtEntries({ tables }: Company, post: Post): Row[] {
  const { payables, suppliers, customers, supplierInvoices, fxDifferences } = tables;
  const find = (rows: Row[], id: string) => rows.find((row) => row.id === id) ?? null;

  /** What of a debt is neither goods nor a service of an order: those are in the books since they came. */
  const costOf = ({ ref_type, ref_id, amount, extra_costs = 0, extra_sold = 0, extra_vat = 0 }: Row): Side[] => {
    if (ref_type === 'purchase_order') {
      return [
        ['205', round2(extra_costs - extra_sold)],
        ['701', extra_sold],
        ['1060', extra_vat],
      ];
    }
    const isOwn = ref_type === 'expense' || (ref_type === 'supplier_invoice' && !find(supplierInvoices, ref_id)?.po_id);
    return [['721.9', isOwn ? Number(amount) : 0]];
  };
  const costs = payables.flatMap((debt) => {
    const sides = costOf(debt);
    const amount = sum(sides, ([, part]) => part);
    if (debt.cancelled || amount === 0) return [];
    const { id, date, created_at = `${date}T08:00:00.000Z`, ref_doc_no: doc_no } = debt;
    const ref = REFS[debt.ref_type] ?? debt.ref_type;
    const entry = { id: `${id}.cost`, memo: 'Malsatan xərci', date, created_at, ref, doc_no };
    return post({ ...entry, party: find(suppliers, debt.supplier_id) }, [...sides, ['2010', -amount]]);
  });

  const AGAINST: Record<string, string> = { customer: '1030', supplier: '2010' };
  const rates = fxDifferences.map(({ id, kind, date, side, party_name, debt_doc_no: doc_no, diff_azn }) => {
    const diff = round2(Number(diff_azn));
    // Until it is paid, a debt stays in the books at its own rate.
    const account = kind === 'realized' ? AGAINST[side] : '1095';
    const party = [...customers, ...suppliers].find((one) => one.name === party_name);
    const what = {
      id,
      memo: 'Məzənnə fərqi',
      date,
      created_at: `${date}T08:00:00.000Z`,
      ref: 'fx_revaluation',
      doc_no,
    };
    return post({ ...what, party }, [
      [account, diff],
      [diff > 0 ? '611.1' : '731.1', -diff],
    ]);
  });
  return [...costs, ...rates, ...openingEntries(tables, post), ...advanceEntries(tables, post)];
}

/** What customers owed, and had paid ahead, before the books were kept here. */
function openingEntries({ customers, receivables, payments, openingAdvances }: Company['tables'], post: Post): Row[] {
  const parties = new Map(customers.map((one) => [one.id, one]));
  const opened = (id: string, of: Row, date: string, account: string, amount: number) => {
    const what = { id, memo: 'Müştərinin ilkin qalığı', date, created_at: `${date}T08:00:00.000Z` };
    return post({ ...what, ref: 'opening_receivable', doc_no: of.doc_no, party: parties.get(of.customer_id) }, [
      [account, amount],
      ['3030', -amount],
    ]);
  };
  const debts = receivables.filter((one) => one.opening);
  const paid = payments.filter((one) => one.method === 'opening' && !one.opening_advance_id);
  return [
    ...debts.map((one) => opened(one.id, one, one.date, '1030', Number(one.amount))),
    ...paid.map((one) => opened(one.id, one, dayOf(one.created_at), '1030', -one.amount)),
    ...openingAdvances.flatMap((one) =>
      (one.journals as Row[]).map(({ id, date }, i) =>
        opened(id, one, date, '2050', i ? Number(one.amount) : -one.amount),
      ),
    ),
  ];
}

/** What no debt has taken of a payment is an advance. An opening one is booked as such, until debts take of it. */
function advanceEntries(tables: Company['tables'], post: Post): Row[] {
  const { customers, suppliers, payments, supplierPayments } = tables;
  const parties = new Map([...customers, ...suppliers].map((one) => [one.id, one]));
  const of = (side: string, rows: readonly Row[], account: string, advances: string, sign: 1 | -1) =>
    rows.flatMap((one) => {
      const ahead = round2((one.available_balance ?? 0) - (one.opening_advance_id ? one.amount : 0));
      if (ahead === 0) return [];
      const { id, doc_no, created_at } = one;
      const what = { id: `${id}.advance`, memo: 'Avans', date: dayOf(created_at), created_at, doc_no };
      const [ref, party] = [`${side}_payment`, parties.get(one[`${side}_id`])];
      return post({ ...what, ref, party }, [
        [account, sign * ahead],
        [advances, -sign * ahead],
      ]);
    });
  return [...of('customer', payments, '1030', '2050', 1), ...of('supplier', supplierPayments, '2010', '1097', -1)];
}
