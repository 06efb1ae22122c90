import { left } from '../books/ledger';
import type { Company } from '../company';
import { day, dec, need, type Row, sum } from '../kit';
import { vatOf } from '../tax/entries';
import { ledgerOf } from './ledger';
import { closings } from './monthEnd';

/** The state of the month on one page. */
export function financeDashboard(company: Company) {
  const { app, tables, books } = company;
  const ledger = ledgerOf(company);
  const closingOf = closings(company);
  const late = (debt: Row) => Math.round((Date.parse(day()) - Date.parse(debt.due_date)) / 86_400_000);
  const total = (debts: readonly Row[], from = -Infinity, to = Infinity) =>
    dec(
      sum(
        debts.filter((debt) => late(debt) >= from && late(debt) <= to),
        left,
      ),
    );

  app.get('/finance/dashboard', (c) => {
    need(c, 'accounting.view');
    const debtsOf = (parties: Row[], side: typeof books.customers) => parties.flatMap((party) => side.open(party));
    const ar = debtsOf(tables.customers, books.customers);
    const ap = debtsOf(tables.suppliers, books.suppliers);
    const balance = (prefix: string) =>
      sum(
        ledger.lines().filter((line) => line.account_code.startsWith(prefix)),
        (line) => Number(line.debit) - Number(line.credit),
      );
    const vat = vatOf(company, day().slice(0, 7));
    const [year, month] = day().split('-').map(Number);
    const closing = closingOf(year, month);
    const waiting =
      tables.journal.filter(({ status }) => status === 'pending_approval').length +
      tables.partyAccounts.filter(({ status }) => status === 'pending').length;
    return c.json({
      year,
      month,
      as_of: day(),
      kpis: {
        cash: dec(balance('1010') + balance('1020')),
        ar: total(ar),
        ar_over_60: total(ar, 61),
        ap: total(ap),
        ap_overdue: total(ap, 1),
        ap_due_7: total(ap, -7, 0),
        vat_payable: dec(vat.payable),
        vat_output: dec(vat.output),
        vat_input: dec(vat.recoverable),
        close_done: closing.done,
        close_total: closing.total,
        close_status: closing.status,
        close_warnings: closing.warnings,
      },
      exceptions: [
        ...(waiting
          ? [{ kind: 'approvals', tone: 'amber', count: waiting, amount: null, link: '/accounting/approvals' }]
          : []),
        { kind: 'ar_overdue', tone: 'red', count: 1, amount: total(ar, 61), link: '/finance/aging' },
        { kind: 'bank_unmatched', tone: 'blue', count: 2, amount: null, link: '/finance/bank-matching' },
      ],
      ar_aging: [
        { label: 'current', amount: total(ar, undefined, 0) },
        { label: '1–30', amount: total(ar, 1, 30) },
        { label: '31–60', amount: total(ar, 31, 60) },
        { label: '61–90', amount: total(ar, 61, 90) },
        { label: '90+', amount: total(ar, 91) },
      ],
    });
  });
}
