import { left } from '../books/ledger';
import type { Company } from '../company';
import { type Ctx, day, dec, need, type Row, sum } from '../kit';
import { sheet } from '../sheet';

/** Open debts by how long they are overdue, of customers ("ar") and to suppliers ("ap"). */
export function aging({ app, tables, books }: Company) {
  const sideOf = (c: Ctx) => {
    need(c, 'accounting.view', 'ar.read', 'ar.write', 'ap.read', 'ap.write');
    const ap = c.req.query('kind') === 'ap';
    const [parties, ledger] = ap ? [tables.suppliers, books.suppliers] : [tables.customers, books.customers];
    return { parties, ledger };
  };

  function report(c: Ctx) {
    const { parties, ledger } = sideOf(c);
    const { as_of = day(), buckets = '30,60,90', group } = c.req.query();
    const limits = buckets.split(',').map(Number);
    const bucketOf = (debt: Row) => {
      const late = Math.round((Date.parse(as_of) - Date.parse(debt.due_date)) / 86_400_000);
      return late <= 0 ? 0 : 1 + limits.filter((limit) => late > limit).length;
    };
    const labels = limits.map((limit, i) => `${(limits[i - 1] ?? 0) + 1}–${limit}`);
    const bucket_labels = ['current', ...labels, `${limits[limits.length - 1]}+`];
    const split = (debts: readonly Row[]) =>
      bucket_labels.map((_, i) =>
        dec(
          sum(
            debts.filter((debt) => bucketOf(debt) === i),
            left,
          ),
        ),
      );
    const all: Row[] = [];
    const rows = parties.flatMap((party) => {
      const debts = ledger.open(party).filter((debt) => debt.date <= as_of);
      all.push(...debts);
      const owed = sum(debts, left);
      const limit = Number(party.credit_limit ?? 0);
      const contracts = group === 'contract' ? new Set(debts.map((debt) => debt.contract_id ?? null)) : [undefined];
      return [...contracts].flatMap((contract_id) => {
        const own = debts.filter((debt) => contract_id === undefined || (debt.contract_id ?? null) === contract_id);
        if (own.length === 0) return [];
        const contract = tables.contracts.find((one) => one.id === contract_id);
        return {
          party_id: party.id,
          party_name: party.name,
          total: dec(sum(own, left)),
          buckets: split(own),
          contract_id: contract_id ?? null,
          contract_number: contract?.number ?? null,
          credit_limit: limit > 0 ? dec(limit) : null,
          over_limit: limit > 0 && owed > limit,
        };
      });
    });
    rows.sort((a, b) => Number(b.total) - Number(a.total));
    return { as_of, total: dec(sum(all, left)), bucket_labels, totals: split(all), rows };
  }
  app.get('/finance/aging', (c) => c.json(report(c)));
  app.get('/finance/aging.xlsx', (c) => {
    const { bucket_labels, rows } = report(c);
    return sheet(c, [
      ['Kontragent', 'Müqavilə', 'Cəmi', ...bucket_labels],
      ...rows.map((row) => [row.party_name, row.contract_number, row.total, ...row.buckets]),
    ]);
  });
  app.get('/finance/open-items', (c) => {
    const { parties, ledger } = sideOf(c);
    const { party_id, contract_id } = c.req.query();
    const debts = parties.filter((party) => !party_id || party.id === party_id).flatMap(ledger.open);
    return c.json(
      debts
        .filter((debt) => !contract_id || debt.contract_id === contract_id)
        .map((debt) => ({ id: debt.id, doc_no: debt.doc_no, due_date: debt.due_date, remaining: dec(left(debt)) })),
    );
  });
}
