import type { Company } from '../company';
import { body, type Ctx, dec, done, find, fold, need, notFound, now, type Row, refuse, search } from '../kit';
import { contractsOf } from './contracts';
import { isIban } from './iban';

const READS = ['accounting.view', 'ar.read', 'ar.write', 'ap.read', 'ap.write', 'accounting.post'];
const WRITES = ['accounting.post', 'ar.write', 'ap.write'];
/** What an action on a bank account needs, and what it leads to. */
const ACTIONS: Record<string, [from: string, to: string]> = {
  approve: ['pending', 'active'],
  reject: ['pending', 'rejected'],
  deactivate: ['active', 'inactive'],
  'make-default': ['active', 'active'],
};

/** Customers and suppliers as the ledger sees them: their legal names, limits and bank accounts. */
export function parties(company: Company) {
  const { app, tables } = company;
  const { customers, suppliers } = tables;
  tables.partyAccounts = [];
  const accounts = tables.partyAccounts;
  const sides: Record<string, Row[]> = { customer: customers, supplier: suppliers };
  const voenOf = (party: Row): string | null => party.voen ?? party.vat_code ?? null;

  app.get('/finance/counterparties', (c) => {
    need(c);
    const { type, q, limit = '100' } = c.req.query();
    const rows = Object.entries(sides).flatMap(([party_type, parties]) =>
      type && type !== party_type
        ? []
        : parties
            .filter((party) => party.status !== 'archived')
            .map((party): Row => {
              const { id, name, phone = null, debt_amount = '0.00' } = party;
              return { party_type, id, name, voen: voenOf(party), phone, open_balance: debt_amount };
            }),
    );
    const letters = new Map(rows.map((row) => [row, fold(row.name).replace(/[^a-z]/g, '')]));
    const found = search(rows, q, ['name', 'voen', 'phone']);
    found.sort((a, b) => ((letters.get(a) ?? '') < (letters.get(b) ?? '') ? -1 : 1));
    return c.json(found.slice(0, Number(limit)));
  });

  const asked = (c: Ctx) => {
    const party_type = c.req.param('type') ?? '';
    const party = find(sides[party_type] ?? notFound(), c.req.param('id'));
    return { party_type, party };
  };
  const accountsOf = (party: Row) => accounts.filter((one) => one.party_id === party.id);

  app.get('/finance/counterparties/:type/:id', (c) => {
    need(c, ...READS);
    const { party_type, party } = asked(c);
    const twinOf = (side: string) =>
      (party_type !== side && voenOf(party) && sides[side].find((one) => voenOf(one) === voenOf(party))?.id) || null;
    const { id, name, address = null, phone = null, payment_terms = null, credit_limit = null } = party;
    return c.json({
      id,
      party_type,
      name,
      also_supplier_id: twinOf('supplier'),
      also_customer_id: twinOf('customer'),
      legal_name: party.legal_name ?? null,
      legal_form: party.legal_form ?? null,
      voen: voenOf(party),
      vat_payer: party.vat_payer ?? false,
      vat_registered_on: party.vat_registered_on ?? null,
      legal_address: party.legal_address ?? null,
      address,
      phone,
      payment_terms,
      credit_limit: credit_limit === null ? null : dec(credit_limit),
      open_balance: party.debt_amount ?? '0.00',
      advance_balance: party.advance_amount ?? '0.00',
      bank_accounts: accountsOf(party),
      contracts: contractsOf(company, party_type, id),
    });
  });
  app.put('/finance/counterparties/:type/:id/requisites', async (c) => {
    need(c, ...WRITES);
    const { party_type, party } = asked(c);
    const { voen, credit_limit, ...sent } = await body(c);
    if (voen && !/^\d{10}$/.test(voen)) refuse(422, 'invalid_voen', 'VÖEN 10 rəqəmdən ibarətdir.');
    if (voen && sides[party_type].some((one) => one !== party && voenOf(one) === voen)) {
      refuse(409, 'duplicate_voen', 'Bu VÖEN başqa kontragentindir.');
    }
    const names = ['legal_name', 'legal_form', 'vat_payer', 'vat_registered_on', 'legal_address'];
    for (const name of names) party[name] = sent[name] ?? null;
    Object.assign(party, { [party_type === 'customer' ? 'vat_code' : 'voen']: voen ?? null });
    party.credit_limit = credit_limit ? Number(credit_limit) : null;
    company.books[party_type === 'customer' ? 'customers' : 'suppliers'].settled(party);
    return done(c);
  });

  app.post('/finance/counterparties/:type/:id/bank-accounts', async (c) => {
    need(c, ...WRITES);
    const { party_type, party } = asked(c);
    const sent = await body(c);
    if (!isIban(sent.iban ?? '')) refuse(422, 'invalid_iban', 'IBAN yanlışdır.');
    if (accountsOf(party).some((one) => one.iban === sent.iban)) refuse(409, 'duplicate_iban', 'Bu IBAN artıq var.');
    const row = {
      ...sent,
      id: crypto.randomUUID(),
      party_type,
      party_id: party.id,
      status: 'pending',
      created_at: now(),
    };
    accounts.push(row);
    return c.json(row, 201);
  });
  app.get('/finance/bank-accounts/pending', (c) => {
    need(c, ...READS);
    const waiting = accounts.filter((one) => one.status === 'pending');
    return c.json(waiting.map((one): Row => ({ ...one, party_name: find(sides[one.party_type], one.party_id).name })));
  });
  app.post('/finance/bank-accounts/:id/:action', (c) => {
    need(c, 'accounting.approve');
    const account = find(accounts, c.req.param('id'));
    const action = c.req.param('action');
    const [from, to] = ACTIONS[action] ?? notFound();
    if (account.status !== from) refuse(409, 'invalid_status', 'Bu statusda mümkün deyil.');
    const others = accounts.filter((one) => one !== account && one.party_id === account.party_id);
    if (action === 'make-default' || (action === 'approve' && account.is_default)) {
      for (const one of others) one.is_default = false;
      account.is_default = true;
    }
    return c.json(Object.assign(account, { status: to }));
  });
}
