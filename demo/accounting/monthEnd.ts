import { isDeepStrictEqual } from 'node:util';
import type { Company } from '../company';
import { body, type Ctx, dec, need, now, past, type Row, refuse, round2, sum } from '../kit';
import { vatOf } from '../tax/entries';
import { periods, since } from './closing';
import { ledgerOf } from './ledger';

const STEPS = [
  ['rates', 'check', []],
  ['documents', 'check', []],
  ['subledgers', 'check', [2]],
  ['vat', 'confirm', [2]],
  ['pnl_close', 'action', [1, 3, 4]],
  ['period_lock', 'action', [5]],
] as const;
const LINKS: Record<string, string> = { rates: '/finance/currency-rates', documents: '/accounting/approvals' };
const FINISHED = ['done', 'waived'];
const BY_HAND = ['manual', 'reversal'];

/** How far the close of a month is, and what its steps find. */
export function closings(company: Company) {
  const { tables } = company;
  const ledger = ledgerOf(company);

  function figures(code: string, month: string, all: readonly Row[]): Row | object {
    const inMonth = (date: string) => date.startsWith(month);
    const lines = all.filter((line) => line.date.slice(0, 7) <= month);
    const balance = (prefix: string, some = lines) =>
      sum(
        some.filter((line) => line.account_code.startsWith(prefix)),
        (line) => Number(line.debit) - Number(line.credit),
      );
    const own = lines.filter((line) => inMonth(line.date));
    const [revenue, expense] = [-balance('6', own), balance('7', own)];
    /** Debts by their documents, and with what was posted to their account by hand. */
    const compare = (account: string, sign: 1 | -1) => {
      const byHand = balance(
        account,
        lines.filter((line) => BY_HAND.includes(line.entry.ref_type)),
      );
      const gl = sign * balance(account);
      return { subledger: dec(gl - sign * byHand), gl: dec(gl), difference: dec(round2(-sign * byHand)) };
    };
    const count = (status: string) =>
      tables.journal.filter((one) => one.status === status && inMonth(one.entry_date)).length;
    if (code === 'rates') return { missing: {} };
    if (code === 'documents')
      return Object.fromEntries(
        ['draft', 'pending_approval', 'posting_error'].map((status) => [status, count(status)]),
      );
    if (code === 'subledgers') return { ar: compare('1030', 1), ap: compare('2010', -1) };
    if (code === 'vat') {
      const { output, recoverable, payable } = vatOf(company, month);
      return { output_vat: dec(output), input_recoverable: dec(recoverable), payable: dec(payable) };
    }
    return code === 'pnl_close' ? { revenue: dec(revenue), expense: dec(expense), result: dec(revenue - expense) } : {};
  }
  const isFine = (code: string, found: object) => {
    if (code === 'subledgers') return Object.values(found).every((one) => Number(one.difference) === 0);
    return code !== 'documents' || sum(Object.values(found), Number) === 0;
  };

  return (year: number, month: number) => {
    const period = `${year}-${String(month).padStart(2, '0')}`;
    const old = since(year, month) > 2;
    const base = STEPS.map(([code, kind], i): Row => {
      const id = `${period}-${i + 1}`;
      const known = tables.closingSteps.find((one) => one.id === id);
      const ran = old ? { status: 'done', ran_by: 'Nigar Əliyeva', ran_at: past(-40) } : { status: 'not_started' };
      const none = { note: null, metrics: null, waive_reason: null, ran_by: null, ran_at: null, documents: [] };
      return { id, no: i + 1, code, kind, link: LINKS[code] ?? null, ...none, ...ran, ...known };
    });
    const all = ledger.lines();
    const found = base.map((step) => figures(step.code, period, all));
    // Until the month is locked, what is posted late can change what a step has found.
    const holds = ({ code, kind, metrics }: Row, now: object) =>
      kind === 'confirm' || (kind === 'check' ? isFine(code, now) : isDeepStrictEqual(metrics, now));
    if (base[5].status !== 'done')
      for (const [i, step] of base.entries())
        if (step.status === 'done' && !holds(step, found[i])) step.status = 'warning';
    const isOpen = (no: number) => !FINISHED.includes(base[no - 1].status);
    const steps = base.map((step, i): Row => {
      const metrics = found[i];
      const live = { ok: isFine(step.code, metrics), note: null, metrics };
      return { ...step, blocked_by: STEPS[i][2].filter(isOpen), live: isOpen(i + 1) ? live : null };
    });
    const done = steps.filter((step) => FINISHED.includes(step.status)).length;
    const closed = steps[5].status === 'done';
    return {
      status: closed ? 'closed' : 'open',
      done,
      total: steps.length,
      steps,
      warnings: steps.filter((step) => step.status === 'warning').length,
      completed_at: closed ? steps[5].ran_at : null,
    };
  };
}

/** The steps that close the books of a month, over its periods and locks. */
export function monthEnd(company: Company) {
  const { app, tables } = company;
  const { locksOf, lock } = periods(company);
  const stepsOf = closings(company);
  const closingOf = (year: number, month: number) => ({ ...stepsOf(year, month), locks: [locksOf(year, month)] });
  const monthOf = (c: Ctx) => [Number(c.req.param('year')), Number(c.req.param('month'))] as const;

  app.get('/finance/closing/:year/:month', (c) => {
    need(c, 'accounting.view');
    return c.json(closingOf(...monthOf(c)));
  });
  app.post('/finance/closing/:year/:month/steps/:no/:action', async (c) => {
    const me = need(c, 'accounting.close');
    const [year, month] = monthOf(c);
    const action = c.req.param('action');
    const closing = closingOf(year, month);
    const step = closing.steps[Number(c.req.param('no')) - 1];
    if (closing.status === 'closed') refuse(409, 'month_closed', 'Bu ay artıq bağlanıb.');
    if (FINISHED.includes(step.status) !== (action === 'reset'))
      refuse(409, 'wrong_status', 'Addımın statusu dəyişib.');
    if (['run', 'confirm'].includes(action) && step.blocked_by.length > 0) refuse(409, 'step_blocked');
    const sent = ['confirm', 'waive'].includes(action) ? await body(c) : {};
    const by = { ran_by: me.name, ran_at: now() };
    const metrics = step.live?.metrics ?? null;
    const change = {
      run: { status: step.live?.ok ? 'done' : 'warning', metrics, ...by },
      confirm: { status: 'done', note: sent.note, metrics, ...by },
      waive: { status: 'waived', waive_reason: sent.reason, ...by },
      reset: { status: 'not_started' },
    }[action];
    tables.closingSteps = tables.closingSteps.filter((one) => one.id !== step.id);
    tables.closingSteps.push({ id: step.id, ...change });
    if (step.code === 'period_lock') lock(year, month, me.name);
    return c.json(closingOf(year, month));
  });
}
