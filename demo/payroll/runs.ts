import { lastDay } from '../books/assets';
import type { Company } from '../company';
import { AMOUNTS, hides } from '../hr/staff';
import {
  body,
  type Ctx,
  day,
  dec,
  find,
  may,
  need,
  now,
  Refusal,
  type Row,
  refuse,
  round2,
  sum,
  timeOf,
  uuid,
} from '../kit';
import { pdf } from '../pdf';
import type { Person } from '../people';
import { sheet } from '../sheet';
import { COUNTED, monthOfRun } from './earnings';
import { instalmentsIn, type Priced, pricingOf } from './pricing';

export const SEES = ['payroll.run', 'payroll.approve', AMOUNTS];
const FIGURES = [
  'base_salary',
  'gross',
  'income_tax',
  'spf_employee',
  'medical_employee',
  'unemployment_employee',
].concat(...['alimony', 'other', 'net_pay', 'employer_cost']);
const TOTALS = ['total_gross', 'total_net', 'total_employer_cost', 'total_employee_statutory'];
const TAXES = ['income_tax', 'spf_employee', 'medical_employee', 'unemployment_employee'] as const;

/** The money that a salary, an advance or a whole run is paid from. */
export function payingOf({ books }: Company) {
  const { money } = books;
  const placesOf = (account: string) =>
    money
      .places()
      .filter((place) => money.accountOf(place) === account)
      .sort((a, b) => money.balance(b) - money.balance(a));
  return (account: string, amount: number, told: { title: string; doc_no?: string; date: string; by: Person }) => {
    const places = placesOf(account);
    if (sum(places, money.balance) < amount) throw new Refusal(422, `Insufficient funds in the account ${account}`);
    const { date, by, ...more } = told;
    money.move({ from: places[0], amount, kind: 'salary', created_at: timeOf(date), by: by.name, ...more });
  };
}

/** A month's pay, from its calculation to the payment. */
export function runsOf(company: Company) {
  const { tables } = company;
  const { price } = pricingOf(company);
  const staffOf = (run: Row): Row[] => (run.employee_id ? [find(tables.employees, run.employee_id)] : tables.employees);

  function calculate(run: Row) {
    const month = monthOfRun(run);
    const all = staffOf(run).map((one) => price(one, month, !!run.employee_id));
    return {
      results: all.flatMap(({ priced }) => (priced ? [priced] : [])),
      exclusions: all.flatMap(({ excluded }) => (excluded ? [excluded] : [])),
    };
  }
  /** An earlier run is calculated when somebody first asks for it. */
  function create(fields: Record<string, any>): Row {
    const run = {
      id: uuid(`payroll run ${tables.payrollRuns.length}`),
      run_no: `ƏH-${1001 + tables.payrollRuns.length}`,
      ...{
        run_type: 'REGULAR',
        employee_id: null,
        status: 'DRAFT',
        reopen_reason: null,
        calculated_by: null,
        ...fields,
      },
    } as unknown as Row;
    let made: ReturnType<typeof calculate> | null = null;
    const done = () => {
      if (['DRAFT', 'CANCELLED'].includes(run.status)) return { results: [], exclusions: [] };
      made ??= calculate(run);
      return made;
    };
    Object.defineProperties(run, {
      results: { get: () => done().results },
      exclusions: { get: () => done().exclusions },
      calculate: {
        value: () => {
          made = null;
        },
      },
    });
    tables.payrollRuns.unshift(run);
    return run;
  }
  /** The advances and instalments that a run has taken, or gives back. */
  function settle(run: Row, taken: boolean) {
    const month = monthOfRun(run);
    for (const { employee_id, lines } of run.results as Priced[]) {
      const has = (code: string, formula?: string) =>
        lines.some((line) => line.code === code && (!formula || line.formula === formula));
      for (const one of tables.salaryAdvances.filter((row) => row.employee_id === employee_id)) {
        if (taken && one.status === 'outstanding' && has('ADVANCE', one.advance_date))
          Object.assign(one, { status: 'settled', settled_month: month, run_id: run.id });
        else if (!taken && one.run_id === run.id)
          Object.assign(one, { status: 'outstanding', settled_month: null, run_id: null });
      }
      for (const loan of tables.payrollLoans.filter((row) => row.employee_id === employee_id && has('LOAN'))) {
        for (const part of instalmentsIn(loan, month, !!run.employee_id))
          Object.assign(part, {
            ...{ paid_amount: taken ? part.amount : '0.00', paid_in: taken ? month : undefined },
            status: taken ? 'PAID' : 'PENDING',
          });
        const isPaid = loan.installments.every((row: Row) => row.status === 'PAID');
        if (['ACTIVE', 'FULLY_REPAID'].includes(loan.status)) loan.status = isPaid ? 'FULLY_REPAID' : 'ACTIVE';
      }
    }
  }
  return { create, settle, price };
}

type Step = { from: string[]; to: string; perm: string; check?: (run: Row, me: Person) => void };

export function payrollRuns(company: Company) {
  const { app, tables } = company;
  const { create, settle } = runsOf(company);
  const pay = payingOf(company);
  const one = (c: Ctx) => find(tables.payrollRuns, c.req.param('id'));
  const blocked = (run: Row) => (run.results as Priced[]).some(({ blockers }) => blockers.length > 0);
  const pays = (run: Row, employee: string) => (run.results as Priced[]).some((row) => row.employee_id === employee);
  /** Whether somebody of a month's run has a final settlement for it, which pays that month, too. */
  const settlesApart = (run: Row) =>
    tables.payrollRuns.some(
      (other) =>
        other.employee_id &&
        other.id !== run.id &&
        other.status !== 'CANCELLED' &&
        monthOfRun(other) === monthOfRun(run) &&
        pays(run, other.employee_id),
    );

  const shownRun = (c: Ctx, run: Row) => {
    const results: Priced[] = run.results;
    const all = (name: keyof Priced) => dec(sum(results, (row) => row[name]));
    const { id, run_no, run_type, period_year, period_month, status, reopen_reason } = run;
    return hides(
      c,
      TOTALS,
    )({
      ...{ id, run_no, run_type, period_year, period_month, status, reopen_reason },
      ...{ employee_count: results.length, excluded_count: run.exclusions.length, has_blockers: blocked(run) },
      ...{ total_gross: all('gross'), total_net: all('net_pay'), total_employer_cost: all('employer_cost') },
      total_employee_statutory: dec(sum(TAXES, (name) => all(name))),
    });
  };
  const shownResult = (c: Ctx, { lines: _, trace: __, days_worked: ___, ...row }: Priced) =>
    hides(
      c,
      FIGURES,
    )({ ...row, ...Object.fromEntries(FIGURES.map((name) => [name, dec(row[name as 'gross'])])) } as Row);

  app.get('/hr/payroll/runs', (c) => c.json((need(c, ...SEES), tables.payrollRuns.map((run) => shownRun(c, run)))));
  app.post('/hr/payroll/runs', async (c) => {
    need(c, 'payroll.run');
    const { year, month, run_type, employee_id } = await body(c);
    const final = run_type === 'FINAL_SETTLEMENT';
    if (final && !employee_id) refuse(422, 'employee_required', 'Whose settlement is it?');
    const same = tables.payrollRuns.find(
      (run) =>
        run.status !== 'CANCELLED' &&
        run.period_year === year &&
        run.period_month === month &&
        run.employee_id === (final ? employee_id : null),
    );
    if (same) refuse(409, 'run_exists', `${same.run_no} is there already`);
    const fields = { period_year: year, period_month: month, run_type, employee_id: final ? employee_id : null };
    const paid = tables.payrollRuns.find(
      (run) =>
        final &&
        !run.employee_id &&
        ['UNDER_REVIEW', ...COUNTED].includes(run.status) &&
        monthOfRun(run) === monthOfRun(fields as unknown as Row) &&
        pays(run, employee_id),
    );
    if (paid) refuse(409, 'salary_already_paid', `${paid.run_no} pays this month already`);
    return c.json(shownRun(c, create(fields)), 201);
  });
  app.get('/hr/payroll/runs/:id', (c) => {
    need(c, ...SEES);
    const run = one(c);
    const results = (run.results as Priced[]).map((row) => shownResult(c, row));
    return c.json({ run: shownRun(c, run), results, exclusions: run.exclusions });
  });
  const resultOf = (c: Ctx, run = one(c)): Priced =>
    find(run.results as Priced[], c.req.param('employee')?.replace(/\.pdf$/, ''));
  app.get('/hr/payroll/runs/:id/results/:employee', (c) => {
    need(c, ...SEES);
    const { lines, trace, ...row } = resultOf(c);
    const salary = dec(trace.base_salary);
    return c.json({
      ...shownResult(c, { ...row, lines, trace }),
      trace: hides(c, ['base_salary', 'hourly_rate'])({ ...trace, base_salary: salary } as never),
      lines: lines.map((line) => hides(c, ['amount', 'formula'])({ ...line, amount: dec(line.amount) } as never)),
    });
  });

  const STEPS: Record<string, Step> = {
    calculate: { from: ['DRAFT', 'CALCULATED', 'REOPENED'], to: 'CALCULATED', perm: 'payroll.run' },
    submit: {
      ...{ from: ['CALCULATED'], to: 'UNDER_REVIEW', perm: 'payroll.run' },
      check: (run) =>
        (blocked(run) || settlesApart(run)) && refuse(422, 'run_has_blockers', 'Some pay has problems that block it'),
    },
    cancel: { from: ['DRAFT', 'CALCULATED'], to: 'CANCELLED', perm: 'payroll.run' },
    approve: {
      ...{ from: ['UNDER_REVIEW'], to: 'APPROVED', perm: 'payroll.approve' },
      check: (run, me) =>
        tables.hrSettings[0].approver_must_differ &&
        run.calculated_by === me.id &&
        refuse(403, 'approver_must_differ', 'Somebody else must approve it'),
    },
    close: { from: ['PAID'], to: 'CLOSED', perm: 'payroll.approve' },
  };
  const mustBe = (run: Row, from: readonly string[]) => {
    if (!from.includes(run.status)) refuse(409, 'wrong_status', `The run is ${run.status}`);
  };
  for (const [name, { from, to, perm, check }] of Object.entries(STEPS))
    app.post(`/hr/payroll/runs/:id/${name}`, (c) => {
      const me = need(c, perm);
      const run = one(c);
      mustBe(run, from);
      check?.(run, me);
      if (name === 'approve') settle(run, true);
      Object.assign(run, { status: to, ...(name === 'calculate' && { calculated_by: me.id, reopen_reason: null }) });
      if (name === 'calculate') run.calculate();
      return c.json(shownRun(c, run));
    });
  app.post('/hr/payroll/runs/:id/reopen', async (c) => {
    need(c, 'payroll.approve');
    const run = one(c);
    const { reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'A reason is needed');
    mustBe(run, ['APPROVED']);
    settle(run, false);
    return c.json(shownRun(c, Object.assign(run, { status: 'REOPENED', reopen_reason: reason })));
  });

  // ---------------------------------------------------------------- the payment

  const paidTo = (employee: string, period: string) =>
    tables.salaryPayments.filter((row) => row.employee_id === employee && row.period === period);
  /** What a run is to pay: nobody gets again what he has got by hand. */
  const dueOf = (run: Row): Priced[] =>
    (run.results as Priced[])
      .map((row) => {
        const byHand = paidTo(row.employee_id, monthOfRun(run)).filter((one) => !isOfRun(one));
        return { ...row, net_pay: round2(row.net_pay - sum(byHand, (one) => one.amount)) };
      })
      .filter((row) => row.net_pay > 0);
  app.post('/hr/payroll/runs/:id/mark-paid', async (c) => {
    const me = need(c, 'payroll.approve');
    const run = one(c);
    const { paid_from, paid_on } = await body(c);
    const date = paid_on ?? day();
    if (date > day()) refuse(422, 'future_date', 'The day is still to come');
    if (date < day() && !may(me, 'backdate.salary_payment')) refuse(403, 'backdate_forbidden', 'No earlier day');
    mustBe(run, ['APPROVED']);
    const period = monthOfRun(run);
    const results = dueOf(run);
    const twice = results.find((row) => paidTo(row.employee_id, period).some(isOfRun));
    if (twice) refuse(409, 'salary_already_paid', `${twice.employee_name} is paid already`);
    const account = paid_from === 'bank' ? 'transfer' : 'cash';
    const amount = round2(sum(results, (row) => row.net_pay));
    if (amount > 0) pay(account, amount, { title: `Əmək haqqı ${period}`, doc_no: run.run_no, date, by: me });
    tables.salaryPayments.unshift(...results.map((row) => paymentOf(run, row, account, date)));
    return c.json(shownRun(c, Object.assign(run, { status: 'PAID', paid_from, paid_on: date })));
  });

  // ---------------------------------------------------------------- its files

  const accountOf = (employee: string) =>
    tables.staffAccounts.find((row) => row.employee_id === employee && row.active)?.iban;
  app.get('/hr/payroll/runs/:id/bank-file/preview', (c) => {
    need(c, 'payroll.approve');
    const results = dueOf(one(c));
    const hide = (row: object) => hides(c, ['total', 'net_pay'])(row as Row);
    const rows = results.filter((row) => accountOf(row.employee_id));
    const missing = results.filter((row) => !accountOf(row.employee_id));
    return c.json({
      ...hide({ rows: rows.length, total: dec(sum(rows, (row) => row.net_pay)) }),
      missing: missing.map((row) => hide({ name: row.employee_name, net_pay: dec(row.net_pay) })),
      formats: ['ABB', 'KAPITAL', 'PASHA', 'RESPUBLIKA', 'CSV'],
    });
  });
  app.get('/hr/payroll/runs/:id/bank-file', (c) => {
    need(c, 'payroll.approve');
    const rows = dueOf(one(c)).filter((row) => accountOf(row.employee_id));
    const lines = rows.map((row) => [accountOf(row.employee_id), row.employee_name, dec(row.net_pay)].join(';'));
    return c.text(lines.join('\r\n'));
  });
  app.get('/hr/payroll/runs/:id/register.xlsx', (c) => {
    need(c, ...SEES);
    const rows = (one(c).results as Priced[]).map((row) => shownResult(c, row));
    return sheet(c, [
      ['Nömrə', 'Ad', 'Hesablanıb', 'Əlinə'],
      ...rows.map((row) => [row.employee_no, row.employee_name, row.gross ?? '****', row.net_pay ?? '****']),
    ]);
  });
  app.get('/hr/payroll/runs/:id/payslips/:employee{.+\\.pdf}', (c) => {
    need(c, ...SEES);
    const run = one(c);
    return pdf(c, payslipText(run, resultOf(c, run), may(need(c), AMOUNTS)));
  });

  // ---------------------------------------------------------------- one's own payslips

  const own = (c: Ctx) => {
    const employee = tables.employees.find((row) => row.user_id === need(c).id);
    if (!employee) refuse(404, 'no_employee_record', 'No employee record');
    return tables.payrollRuns
      .filter((run) => COUNTED.includes(run.status))
      .flatMap((run) => {
        const result = (run.results as Priced[]).find((row) => row.employee_id === employee?.id);
        return result ? [{ run, result }] : [];
      });
  };
  app.get('/hr/my/payslips', (c) =>
    c.json(
      own(c).map(({ run, result }) => ({
        ...{ run_id: run.id, period: monthOfRun(run), run_type: run.run_type, status: run.status },
        ...{ gross: dec(result.gross), net_pay: dec(result.net_pay) },
        total_deductions: dec(result.gross - result.net_pay),
      })),
    ),
  );
  app.get('/hr/my/payslips/:run{.+\\.pdf}', (c) => {
    const found = own(c).find(({ run }) => `${run.id}.pdf` === c.req.param('run'));
    if (!found) return refuse(404, 'not_found', 'There is no such payslip');
    return pdf(c, payslipText(found.run, found.result));
  });
}

function payslipText(run: Row, { employee_name, lines, net_pay }: Priced, seen = true) {
  const amount = (n: number) => (seen ? dec(n) : '****');
  return [
    `${run.run_no} · ${monthOfRun(run)}`,
    employee_name,
    ...lines.filter((line) => line.kind !== 'EMPLOYER').map((line) => `${line.label}: ${amount(line.amount)}`),
    `Net: ${amount(net_pay)}`,
  ];
}

/** Whether a run has made a payment, and nobody by hand. */
export const isOfRun = ({ note }: Row) => String(note).startsWith('ƏH-');
const paymentOf = (run: Row, { employee_id, net_pay }: Priced, account: string, date: string): Row => ({
  id: uuid(`salary payment ${run.id} ${employee_id}`),
  ...{ employee_id, period: monthOfRun(run), amount: dec(net_pay), account, note: run.run_no, doc_date: date },
  created_at: date === day() ? now() : timeOf(date),
});
/** The payments of the runs that were paid before today. */
export const earlierPayments = ({ tables }: Company) =>
  tables.payrollRuns
    .filter((run) => ['PAID', 'CLOSED'].includes(run.status))
    .flatMap((run) =>
      (run.results as Priced[])
        .filter((row) => row.net_pay > 0)
        .map((row) => paymentOf(run, row, 'transfer', [lastDay(monthOfRun(run)), day(-1)].sort()[0])),
    );
