import { left } from '../books/ledger';
import type { Company } from '../company';
import { body, dec, find, need, type Row, refuse, sum } from '../kit';

const READS = ['accounting.view', 'ar.read', 'ar.write', 'ap.read', 'ap.write', 'accounting.post'];
const WRITES = ['accounting.post', 'ar.write', 'ap.write'];

const debtsOf = ({ tables }: Company, { id, party_type }: Row) =>
  tables[party_type === 'customer' ? 'receivables' : 'payables'].filter(
    (debt) => debt.contract_id === id && left(debt) > 0,
  );

/** A contract with what is owed under it. */
function show(company: Company, contract: Row) {
  const used = sum(debtsOf(company, contract), left);
  const limit = Number(contract.amount_limit ?? 0);
  const pct = limit > 0 ? Math.round((used / limit) * 100) : 0;
  const limit_state = pct > 100 ? 'exceeded' : pct >= 80 ? 'warning' : 'ok';
  return { ...contract, used: dec(used), debt: dec(used), limit_state, usage_pct: String(pct) };
}
export const contractsOf = (company: Company, party_type: string, party_id: string) =>
  company.tables.contracts
    .filter((one) => one.party_type === party_type && one.party_id === party_id)
    .map((one) => show(company, one));

export function contracts(company: Company) {
  const { app, tables } = company;
  tables.contracts = [];
  const rows = tables.contracts;
  const checked = (sent: Record<string, any>, old?: Row) => {
    if (rows.some((one) => one !== old && one.number === sent.number)) {
      refuse(409, 'duplicate_code', 'Bu nömrə artıq var.');
    }
    if (!old) return sent;
    if (sent.party_id !== old.party_id || sent.party_type !== old.party_type) {
      refuse(409, 'party_fixed', 'Müqavilə başqa kontragentə keçirilmir.');
    }
    if (sent.currency_code !== old.currency_code && debtsOf(company, old).length > 0) {
      refuse(409, 'currency_in_use', 'Müqavilə üzrə açıq sənədlər var.');
    }
    return sent;
  };

  app.get('/finance/contracts', (c) => {
    need(c, ...READS);
    const { party_type = '', party_id = '', active_only } = c.req.query();
    const found = contractsOf(company, party_type, party_id) as unknown as Row[];
    return c.json(found.filter((one) => !active_only || one.status === 'active'));
  });
  app.get('/finance/contracts/:id', (c) => {
    need(c, ...READS);
    const row = rows.find((one) => one.id === c.req.param('id'));
    return c.json(show(company, row ?? refuse(404, 'not_found', 'Müqavilə tapılmadı.')));
  });
  app.post('/finance/contracts', async (c) => {
    need(c, ...WRITES);
    const row = { ...checked(await body(c)), id: crypto.randomUUID() };
    rows.push(row);
    return c.json(show(company, row), 201);
  });
  app.put('/finance/contracts/:id', async (c) => {
    need(c, ...WRITES);
    const row = find(rows, c.req.param('id'));
    return c.json(show(company, Object.assign(row, checked(await body(c), row), { id: row.id })));
  });
}
