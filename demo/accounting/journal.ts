import type { Company } from '../company';
import {
  body,
  type Ctx,
  choose,
  day,
  dec,
  find,
  later,
  may,
  need,
  nextNo,
  now,
  type Row,
  refuse,
  slice,
  sum,
} from '../kit';
import type { Person } from '../people';
import { sheet } from '../sheet';
import { mustBeUnlocked } from '../tax/lock';
import { mustBeOpen } from './closing';
import { exampleEntries, newEntry } from './exampleEntries';
import { ledgerOf } from './ledger';

/** The journal: every posted document's entry, and those that accountants write by hand. */
export function journal(company: Company) {
  const { app, tables } = company;
  const ledger = ledgerOf(company);
  later(tables, 'journal', () => exampleEntries(company));
  const accountOf = (code: string) => tables.accounts.find((one) => one.code === code) as Row;
  const make = (fields: Row): Row => ({ ...newEntry(fields), doc_no: nextNo(tables.journal, 'MJ') });

  const see = (c: Ctx) => need(c, 'accounting.view');
  const writes = (c: Ctx) => need(c, 'accounting.post');
  const asked = (c: Ctx) => {
    see(c);
    const { account_id } = c.req.query();
    return choose(c, ledger.entries(), {
      search: ['doc_no', 'memo', 'ref_doc_no'],
      filters: ['status'],
      date: 'entry_date',
    }).filter((entry) => !account_id || (entry.lines as Row[]).some((line) => line.account_id === account_id));
  };
  app.get('/accounting/journal', (c) => {
    const rows = asked(c);
    return c.json({ items: slice(c, rows), total: rows.length });
  });
  app.get('/accounting/journal/export.xlsx', (c) =>
    sheet(c, [
      ['Sənəd', 'Tarix', 'Məzmun', 'Hesab', 'Debet', 'Kredit'],
      ...asked(c).flatMap((entry) =>
        (entry.lines as Row[]).map((line) => [
          entry.doc_no,
          entry.entry_date,
          entry.memo,
          line.account_code,
          line.debit,
          line.credit,
        ]),
      ),
    ]),
  );
  app.get('/accounting/journal/:id', (c) => {
    see(c);
    return c.json(find(ledger.entries(), c.req.param('id')));
  });

  /** What the server checks before it books an entry. */
  function settle(entry: Row, action: string, me: Person) {
    const lines = entry.lines as Row[];
    if (action === 'draft') return Object.assign(entry, { status: 'draft', errors: [] });
    const [debit, credit] = (['debit', 'credit'] as const).map((side) => sum(lines, (line) => line[side]));
    if (lines.length < 2 || dec(debit) !== dec(credit)) refuse(422, 'unbalanced', 'Debet və kredit bərabər deyil.');
    mustBeOpen(tables, 'gl', entry.entry_date);
    if (entry.entry_date < day(-60) && !entry.reason)
      refuse(422, 'period_soft_closed_reason_required', 'Bu ay bağlanır: səbəb yazın.');
    if (lines.some((line) => ['1060', '2060'].includes(line.account_code))) mustBeUnlocked(company, entry.entry_date);
    const empty = lines.findIndex(
      (line) => accountOf(line.account_code).dimensions.length > (line.dims as Row[]).length,
    );
    if (empty >= 0) {
      const error = { code: 'dimension_required', message: 'Analitika seçilməyib.', line: empty + 1 };
      return Object.assign(entry, { status: 'posting_error', errors: [error] });
    }
    const control = lines.filter((line) => accountOf(line.account_code).manual_posting === false);
    if (control.length > 0 && !entry.reason)
      refuse(422, 'reason_required', 'Nəzarət hesabı üçün səbəb yazın.', { account_code: control[0].account_code });
    const waits = control.length > 0 && !may(me, 'accounting.approve');
    if (waits) return Object.assign(entry, { status: 'pending_approval', errors: [] });
    return Object.assign(entry, { status: 'posted', errors: [], posted_by_name: me.name, posted_at: now() });
  }
  const labelOf = (value: string | null): string | null => {
    const { costCenters, dimensionValues, customers, suppliers } = tables;
    const row = [costCenters, dimensionValues, customers, suppliers].flat().find((one) => one.id === value);
    return row ? (row.label ?? row.name) : null;
  };
  const fill = (sent: Row): Row => {
    const id = sent.id as string;
    return {
      ...sent,
      lines: (sent.lines as Row[]).map((line, i) => {
        const { code, name, dimensions } = find(tables.accounts, line.account_id);
        const dims = (line.dims as (string | null)[]).flatMap((value_id, slot) =>
          value_id
            ? [{ slot: slot + 1, value_id, type_name: dimensions[slot].dimension_name, label: labelOf(value_id) }]
            : [],
        );
        return {
          ...line,
          debit: dec(line.debit),
          credit: dec(line.credit),
          dims,
          id: `${id}.${i}`,
          account_code: code,
          account_name: name,
          cost_center_label: labelOf(line.cost_center_id),
          project_label: labelOf(line.project_id),
        };
      }),
    };
  };
  app.post('/accounting/journal', async (c) => {
    const me = writes(c);
    const { action, ...sent } = await body(c);
    const entry = settle(make({ ...fill({ id: crypto.randomUUID(), ...sent }), created_by_name: me.name }), action, me);
    tables.journal.unshift(entry);
    return c.json(entry, 201);
  });
  const byHand = (c: Ctx, ...states: string[]) => {
    const entry = find(ledger.entries(), c.req.param('id'));
    if (!states.includes(entry.status)) refuse(409, 'wrong_status', 'Yazılışın statusu dəyişib.');
    return tables.journal.find((one) => one.id === entry.id) ?? entry;
  };
  app.put('/accounting/journal/:id', async (c) => {
    const me = writes(c);
    const entry = byHand(c, 'draft', 'posting_error');
    const { action, ...sent } = await body(c);
    return c.json(settle(Object.assign(entry, fill({ ...sent, id: entry.id })), action, me));
  });
  app.post('/accounting/journal/:id/:action', async (c) => {
    const action = c.req.param('action');
    const decides = ['approve', 'reject'].includes(action);
    const me = decides ? need(c, 'accounting.approve') : writes(c);
    const sent = c.req.header('Content-Length') === '0' ? {} : await body(c).catch(() => ({}) as Row);
    const by = { posted_by_name: me.name, posted_at: now() };
    const open = (entry: Row) => {
      mustBeOpen(tables, 'gl', entry.entry_date);
      return entry;
    };
    if (action === 'approve') {
      const entry = open(byHand(c, 'pending_approval'));
      return c.json(Object.assign(entry, { status: 'posted', approved_by_name: me.name, ...by }));
    }
    if (action === 'reject')
      return c.json(Object.assign(byHand(c, 'pending_approval'), { status: 'draft', rejection_reason: sent.reason }));
    if (action === 'cancel') return c.json(Object.assign(byHand(c, 'draft', 'posting_error'), { status: 'cancelled' }));
    const entry = byHand(c, 'posted');
    if (action === 'unpost') return c.json(Object.assign(open(entry), { status: 'draft', posted_at: null }));
    mustBeOpen(tables, 'gl', sent.entry_date ?? day());
    const turned = (entry.lines as Row[]).map((line) => ({ ...line, debit: line.credit, credit: line.debit }));
    const reversal = make({
      id: crypto.randomUUID(),
      entry_date: sent.entry_date ?? day(),
      reason: sent.reason ?? null,
      lines: turned,
      status: 'posted',
      ref_type: 'reversal',
      ref_doc_no: entry.doc_no,
      reversal_of_id: entry.id,
      ...by,
    });
    tables.journal.unshift(reversal);
    Object.assign(entry, { status: 'reversed', reversed_by_id: reversal.id });
    return c.json(reversal);
  });

  app.get('/accounting/approvals', (c) => {
    see(c);
    const of = (status: string) => tables.journal.filter((entry) => entry.status === status);
    return c.json({ pending: of('pending_approval'), errors: of('posting_error'), drafts: of('draft').length });
  });
  for (const [action, right, from] of [
    ['approve', 'accounting.approve', 'pending_approval'],
    ['retry', 'accounting.post', 'posting_error'],
  ])
    app.post(`/accounting/approvals/${action}`, async (c) => {
      const me = need(c, right);
      const { ids } = await body(c);
      const rows = (ids as string[]).map((id) => find(tables.journal, id)).filter((row) => row.status === from);
      for (const row of rows) mustBeOpen(tables, 'gl', row.entry_date);
      const approved = action === 'approve' && may(me, right) ? { approved_by_name: me.name } : {};
      for (const row of rows) Object.assign(row, { status: 'posted', errors: [], posted_at: now(), ...approved });
      return c.json(rows);
    });
}
