/*
 * Serves the dated records kept beside each employee and fills the tables with a starting set of
 * them. One generic pair of list and add routes covers most kinds of record, and small rules per
 * kind say who may write, which fields are blanked, how rows are shown and what is checked or
 * added. Payouts of unused vacation have routes of their own, because they also write to the leave
 * balance and must undo that when replaced or deleted. The starting set reads hire dates and
 * employment statuses from the employee rows, so those must be filled in first.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, done, find, need, type Row, refuse, uuid } from '../kit';
import { earningsOf } from '../payroll/earnings';
import { AMOUNTS, hides, SEES } from './staff';

/**
 * A plain date is parsed as midnight UTC and printed in UTC, so taking off 24 hours lands exactly
 * one calendar day back: 2024-03-01 gives 2024-02-29. A text that is no date makes toISOString
 * throw.
 */
const dayBefore = (date: string) => new Date(Date.parse(date) - 86_400_000).toISOString().slice(0, 10);

/** What is dated of each employee: salary, contracts, bank accounts and so on. */
export function staffRecords(company: Company) {
  const { app, tables, books } = company;
  const { leave } = books;
  const { averageOf } = earningsOf(company);
  const of = (table: string, employee: string) => tables[table].filter((one) => one.employee_id === employee);

  /** Salaries and statuses end when the next one begins. */
  const chained = (rows: Row[]) => {
    // Dates in year-month-day form sort correctly as text. The end of a period is derived on
    // reading and not stored: rows from 2024-01-01 and 2024-03-01 give the first an end of
    // 2024-02-29 and the second null, and the newest comes first in the answer. Deleting a row
    // therefore closes the gap by itself.
    const sorted = [...rows].sort((a, b) => a.effective_from.localeCompare(b.effective_from));
    return sorted
      .map((one, i) => ({ ...one, effective_to: sorted[i + 1] ? dayBefore(sorted[i + 1].effective_from) : null }))
      .reverse();
  };
  // pay asks for the right to see amounts before adding, on top of the right to write. hidden
  // names the fields blanked for those without that right. check may refuse what was sent, change
  // older rows, and returns the fields to store.
  type Rules = {
    pay?: boolean;
    hidden?: string[];
    show?: (rows: Row[]) => Row[];
    check?: (sent: Record<string, any>, employee: Row) => Record<string, any>;
  };
  // Without rules, rows are listed in table order and stored as they were sent.
  function dated(path: string, table: string, { pay, hidden = [], show = (rows) => rows, check }: Rules = {}) {
    const at = `/hr/employees/:id/${path}`;
    app.get(at, (c) => {
      need(c, ...SEES);
      return c.json(show(of(table, find(tables.employees, c.req.param('id')).id)).map(hides(c, hidden)));
    });
    // The history can be read here but not added to, since a new status must also change the
    // employee row; the status route of the employees does both.
    if (path === 'status-history') return;
    app.post(at, async (c) => {
      need(c, 'hr.write');
      if (pay) need(c, AMOUNTS);
      const employee = find(tables.employees, c.req.param('id'));
      const sent = await body(c);
      // Contracts carry start_date where the other records carry effective_from, so either one
      // serves as the beginning.
      const from = sent.effective_from ?? sent.start_date;
      // Compared as text, which is right for year-month-day dates. An end on the same day as the
      // beginning passes.
      if (sent.effective_to && sent.effective_to < from) refuse(422, 'invalid_dates', 'Son tarix əvvəldir.');
      // check runs before the row is pushed, so whatever it looks up or counts in the table does
      // not yet include the new row.
      const row = { id: crypto.randomUUID(), employee_id: employee.id, ...(check?.(sent, employee) ?? sent) };
      tables[table].push(row);
      return c.json(row, 201);
    });
  }
  // Two separate calls ask for both rights; naming both in one call would let either of them do.
  const ofPay = (c: Ctx) => (need(c, 'hr.write'), need(c, AMOUNTS));
  const drops = (path: string, table: string, may: (c: Ctx) => unknown) =>
    app.delete(`/hr/${path}/:id`, (c) => {
      // The permission is tested before the row is looked up, so nothing is removed for somebody
      // who may not.
      may(c);
      tables[table].splice(tables[table].indexOf(find(tables[table], c.req.param('id'))), 1);
      return done(c);
    });
  const ends = (path: string, table: string) =>
    app.post(`/hr/${path}/:id/end`, async (c) => {
      ofPay(c);
      const { effective_to } = await body(c);
      // The stored row itself is changed and returned. Sending null as the end opens the record
      // again.
      return c.json(Object.assign(find(tables[table], c.req.param('id')), { effective_to }));
    });

  dated('compensation', 'salaries', { pay: true, hidden: ['monthly_base_salary'], show: chained });
  drops('compensation', 'salaries', ofPay);

  dated('contracts', 'staffContracts', {
    show: (rows) => [...rows].reverse(),
    // A new contract takes over from the active one, which becomes RENEWED and ends the day before
    // the new start, so at most one stays active through this route. The number comes from the
    // count of all contracts before the push: with 40 rows the next is 1240.
    check: (sent, employee) => {
      const before = of('staffContracts', employee.id).find((one) => one.status === 'ACTIVE');
      if (before) Object.assign(before, { status: 'RENEWED', end_date: dayBefore(sent.start_date) });
      return { ...sent, contract_no: `ƏM-${1200 + tables.staffContracts.length}`, status: 'ACTIVE' };
    },
  });
  app.post('/hr/contracts/:id/terminate', async (c) => {
    need(c, 'hr.write');
    const contract = find(tables.staffContracts, c.req.param('id'));
    const { end_date, reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    // A renewed or already terminated contract keeps its end date and notes.
    if (contract.status !== 'ACTIVE') refuse(409, 'not_active', 'Müqavilə qüvvədə deyil.');
    return c.json(Object.assign(contract, { status: 'TERMINATED', end_date, notes: reason }));
  });

  dated('components', 'staffComponents', {
    pay: true,
    hidden: ['amount', 'percent'],
    // Name, code, kind and method are copied from the salary component at this moment, so the
    // assignment keeps them if the component is changed later. It starts open-ended, whatever end
    // was sent, and is closed by the end route.
    check: ({ component_id, ...sent }) => {
      const { name, code, kind, method } = find(tables.salaryComponents, component_id);
      return { ...sent, component_id, component_name: name, component_code: code, kind, method, effective_to: null };
    },
  });
  ends('component-assignments', 'staffComponents');

  dated('bank-accounts', 'staffAccounts', {
    pay: true,
    check: (sent, employee) => {
      // Two capitals, two digits and 11 to 30 capitals or digits, so 15 to 34 characters in all.
      // Spaces and small letters are refused, and the check digits are not computed.
      if (!/^[A-Z]{2}\d{2}[A-Z0-9]{11,30}$/.test(sent.iban)) refuse(422, 'bad_iban', 'IBAN düzgün deyil.');
      // A new primary account takes the mark from the employee's others. This comes after the IBAN
      // test, so a refused account leaves the old primary in place.
      if (sent.is_primary) for (const one of of('staffAccounts', employee.id)) one.is_primary = false;
      return { ...sent, active: true };
    },
  });
  app.delete('/hr/bank-accounts/:id', (c) => {
    ofPay(c);
    // The account is kept and marked inactive, so it stays in the list.
    find(tables.staffAccounts, c.req.param('id')).active = false;
    return done(c);
  });

  dated('work-schedules', 'schedules', { show: chained });
  drops('work-schedules', 'schedules', (c) => need(c, 'hr.write'));
  dated('reduced-working-time', 'reducedTimes');
  drops('reduced-working-time', 'reducedTimes', (c) => need(c, 'hr.write'));
  dated('alimony', 'alimonies', {
    pay: true,
    hidden: ['fixed_amount'],
    check: (sent) => ({ ...sent, effective_to: null }),
  });
  ends('alimony', 'alimonies');
  dated('status-history', 'staffStatuses', { show: chained });

  // ---------------------------------------------------------------- vacation that is paid out

  const ofMonth = (c: Ctx) => {
    const employee = find(tables.employees, c.req.param('id'));
    const [year, month] = [Number(c.req.param('year')), Number(c.req.param('month'))];
    // Path parts are text while the rows hold numbers, hence the conversion above; the strict
    // comparison would match nothing otherwise.
    const known = of('unusedVacations', employee.id).find(
      (one) => one.period_year === year && one.period_month === month,
    );
    return { employee, year, month, known };
  };
  /** Gives back what a record has taken from the balance. */
  const giveBack = (one: Row) => {
    // Each year gets back exactly the days noted in the allocation: { 2023: '3', 2024: '2' }
    // writes reversals of 3 and 2. A record that took nothing has null here and writes none.
    for (const [year, days] of Object.entries(one.balance_allocation ?? {}))
      leave.write({
        ...{ employee_id: one.employee_id, leave_type_id: one.leave_type_id, year: Number(year) },
        ...{ tx_type: 'ENCASHMENT_REVERSAL', amount: Number(days), source_type: 'unused_vacation' },
      });
    tables.unusedVacations.splice(tables.unusedVacations.indexOf(one), 1);
  };
  const PATH = '/hr/employees/:id/unused-vacation';
  app.get(PATH, (c) => {
    need(c, AMOUNTS);
    return c.json([...of('unusedVacations', c.req.param('id'))].reverse());
  });
  app.put(`${PATH}/:year/:month`, async (c) => {
    ofPay(c);
    const { employee, year, month, known } = ofMonth(c);
    const { days, gross_amount, deduct_balance, leave_type_id, note } = await body(c);
    // Days count first and the amount only when days are missing. Zero, negative and non-numeric
    // values all fail this test, and it comes before the old record is touched.
    if (!(Number(days ?? gross_amount) > 0)) refuse(422, 'no_days', 'Günləri və ya məbləği yazın.');
    // The old record's days must be back in the balance before new portions are worked out, or
    // changing 5 days to 6 would be reckoned as if the 5 were still taken. It also keeps one
    // record per month.
    if (known) giveBack(known);
    const portions = deduct_balance ? leave.portions(employee.id, leave_type_id, Number(days), year, true) : [];
    // Taking from the balance is a negative amount, the opposite of the reversal in giveBack.
    for (const one of portions)
      leave.write({
        ...{ employee_id: employee.id, leave_type_id, year: one.year, tx_type: 'ENCASHMENT', amount: -one.days },
        source_type: 'unused_vacation',
      });
    const average = days ? averageOf(employee.id, `${year}-${String(month).padStart(2, '0')}`).ofCalendar : null;
    // An amount that was sent wins over the computed one; otherwise 10 days at an average of 25
    // give 250. The payroll is marked as paying only if days were sent. The allocation is stored
    // so that giveBack can later return the same days to the same years.
    const row = {
      id: crypto.randomUUID(),
      employee_id: employee.id,
      ...{ period_year: year, period_month: month, leave_type_id, note, days: days ?? null },
      average_daily: average === null ? null : dec(average, 4),
      gross_amount: dec(gross_amount ?? Number(days) * (average ?? 0)),
      paid_by_payroll: days !== undefined,
      balance_allocation: deduct_balance
        ? Object.fromEntries(portions.map((one) => [one.year, String(one.days)]))
        : null,
    };
    tables.unusedVacations.push(row);
    return c.json(row);
  });
  app.delete(`${PATH}/:year/:month`, (c) => {
    ofPay(c);
    const { known } = ofMonth(c);
    if (!known) refuse(404, 'not_found', 'Tapılmadı.');
    else giveBack(known);
    return done(c);
  });
}

/** Everybody's papers. The first two have one of every kind, also such as have ended. */
export function tellRecords({ tables }: Company) {
  const { employees } = tables;
  const row = (key: string, employee: Row, fields: object): Row => ({
    id: uuid(key),
    employee_id: employee.id,
    ...fields,
  });
  const since = (one: Row) => one.hired_at as string;
  employees.forEach((one, i) => {
    // Every thirteenth employee, beginning with index 9, has no salary at all, which shows how the
    // rest copes with a missing one.
    if (i % 13 !== 9) {
      // The first two have fixed salaries. For index 2 the formula gives 274 % 19 = 8, so 600 + 8
      // * 75 = 1200.
      const salary = [3200, 2100][i] ?? 600 + ((i * 137) % 19) * 75;
      const first = { monthly_base_salary: dec(salary), effective_from: since(one), reason: 'Opening salary' };
      tables.salaries.push(row(`salary ${i}`, one, first));
      // A raise 90 days back needs somebody hired more than 120 days back, so that the opening
      // salary comes first.
      if (i % 3 === 0 && since(one) < day(-120)) {
        const raised = {
          monthly_base_salary: dec(salary + 150),
          effective_from: day(-90),
          reason: 'Changed on employee form',
        };
        tables.salaries.push(row(`salary ${i} b`, one, raised));
      }
    }
    tables.staffContracts.push(
      row(`contract ${i}`, one, {
        contract_no: `ƏM-${1100 + i}`,
        ...{ contract_type: one.employment_type, status: one.active ? 'ACTIVE' : 'TERMINATED', start_date: since(one) },
        ...{ end_date: one.active ? null : day(-20), probation_end_date: null, notice_period_days: 30 },
        ...{ signed_at: since(one), notes: null },
      }),
    );
    // Everybody starts as ACTIVE on the hire date; any other present status follows as a second
    // row, so the history agrees with the employee row.
    tables.staffStatuses.push(
      row(`status ${i}`, one, { status: 'ACTIVE', effective_from: since(one), reason: null }),
      ...(one.employment_status === 'ACTIVE'
        ? []
        : [row(`status ${i} b`, one, { status: one.employment_status, effective_from: day(-20), reason: null })]),
    );
  });
  for (const [i, one] of employees.slice(0, 2).entries()) {
    const [fuel, bonus] = [tables.salaryComponents[1], tables.salaryComponents[0]];
    const named = ({ id, name, code, kind, method }: Row) => ({
      ...{ component_id: id, component_name: name, component_code: code, kind, method },
    });
    // The fuel assignment is a fixed amount without an end, the bonus a percentage that ended 60
    // days ago, so both methods and both states are present.
    tables.staffComponents.push(
      row(`fuel ${i}`, one, {
        ...named(fuel),
        amount: '80.00',
        percent: null,
        effective_from: day(-200),
        effective_to: null,
      }),
      row(`bonus ${i}`, one, {
        ...named(bonus),
        amount: null,
        percent: '0.155',
        effective_from: day(-300),
        effective_to: day(-60),
      }),
    );
    const account = { swift_bic: 'XZRBAZ22', split_percent: '100', is_primary: true, active: true };
    tables.staffAccounts.push(
      row(`account ${i}`, one, { ...account, bank_name: 'Xəzər Bank', iban: `AZ21XZRB0000000000137010${1940 + i}` }),
      row(`account ${i} b`, one, {
        ...{ ...account, active: false, is_primary: false, swift_bic: null },
        ...{ bank_name: 'Abşeron Bank', iban: `AZ77ABSR0000000000002010${1120 + i}` },
      }),
    );
    const hours = { work_start: '09:00:00', work_end: '18:00:00', break_minutes: 60, standard_hours_day: '8.00' };
    tables.schedules.push(
      row(`schedule ${i}`, one, {
        ...{ schedule_code: '5x8', name: 'Ofis', schedule_type: 'FIXED', work_days: '1111100', ...hours },
        ...{ standard_hours_month: i ? '150.00' : null, effective_from: day(-400) },
      }),
    );
    tables.reducedTimes.push(
      row(`reduced ${i}`, one, {
        ...{
          category: i ? 'OTHER' : 'CHILD_UNDER_18_MONTHS',
          effective_from: day(-500),
          effective_to: i ? null : day(-130),
        },
        ...{ weekly_hours_limit: '36', feeding_breaks: !i, children_under_18_months: 1, break_minutes_per_3h: 30 },
        ...{ order_no: `Ə-${41 + i}`, order_date: day(-502) },
      }),
    );
    const order = {
      order_date: day(-420),
      issuing_authority: 'Nərimanov rayon məhkəməsi',
      recipient_name: 'S. Əliyeva',
    };
    tables.alimonies.push(
      row(`alimony ${i}`, one, {
        ...{ alimony_type: i ? 'FIXED' : 'PERCENTAGE', rate: i ? null : '0.25', fixed_amount: i ? '180.00' : null },
        ...{
          effective_from: day(-410),
          effective_to: i ? day(-40) : null,
          order_reference: `2-${1204 + i}/2024`,
          ...order,
        },
      }),
    );
  }
  // Split into year, month and day as numbers, because ofMonth compares the period strictly with
  // numbers.
  const month = day(-40).split('-').map(Number);
  tables.unusedVacations.push(
    row('unused vacation', employees[1], {
      ...{ period_year: month[0], period_month: month[1], days: null, average_daily: null, gross_amount: '412.00' },
      ...{ paid_by_payroll: false, balance_allocation: null, leave_type_id: null, note: 'Köhnə sistemdən' },
    }),
  );
}
