import type { Company } from '../company';
import { type Row, round2 } from '../kit';
import type { Post } from '../tax/entries';

const REFS: Record<string, string | undefined> = { purchase_order: 'po_extra_cost', expense: 'expense_document' };

/** The entries of what is owed apart from trade: costs that suppliers are paid for later, and what exchange rates change. */
export function debtEntries({ tables }: Company, post: Post): Row[] {
  const { payables, suppliers, customers, supplierInvoices, fxDifferences } = tables;
  const find = (rows: Row[], id: string) => rows.find((row) => row.id === id) ?? null;

  /** What of a debt is neither goods nor a service of an order: those are in the books since they came. */
  const costOf = ({ ref_type, ref_id, amount, extra_costs = 0 }: Row): [account: string, amount: number] => {
    if (ref_type === 'purchase_order') return ['205', extra_costs];
    const isOwn = ref_type === 'expense' || (ref_type === 'supplier_invoice' && !find(supplierInvoices, ref_id)?.po_id);
    return ['721.9', isOwn ? Number(amount) : 0];
  };
  const costs = payables.flatMap((debt) => {
    const [account, amount] = costOf(debt);
    if (debt.cancelled || amount === 0) return [];
    const { id, date, created_at = `${date}T08:00:00.000Z`, ref_doc_no: doc_no } = debt;
    const ref = REFS[debt.ref_type] ?? debt.ref_type;
    const entry = { id: `${id}.cost`, memo: 'Malsatan xərci', date, created_at, ref, doc_no };
    return post({ ...entry, party: find(suppliers, debt.supplier_id) }, [
      [account, amount],
      ['2010', -amount],
    ]);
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
  return [...costs, ...rates];
}
