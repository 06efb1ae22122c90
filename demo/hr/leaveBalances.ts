/*
 * Works out how many annual leave days an employee has in a year, and moves leave balances through
 * the company's leave ledger. entitlementOf only calculates; entitle and the routes write the
 * results as ledger entries. Balances are changed by adding signed entries rather than by
 * overwriting a number, so a correction is entered as a difference. The monthly accrual and the
 * year-end closing do this for the active employees and can be tried without writing.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, find, need, type Row, refuse, round2 } from '../kit';
import { SEES } from './staff';

/**
 * A function and not a constant, so a process that runs past New Year moves on to the new year.
 */
const thisYear = () => Number(day().slice(0, 4));

const BASE: Record<string, number> = {
  WORKER: 21,
  SPECIALIST: 30,
  PEDAGOGICAL_42: 42,
  PEDAGOGICAL_56: 56,
  DISABLED: 42,
};
/**
 * The only fields that the eligibility route takes from a request body.
 */
const EDITABLE = [
  'leave_base_category',
  'prior_experience_years',
  'leave_children_under_14',
  'leave_disabled_child',
].concat('leave_single_father', 'leave_extra_days', 'leave_extra_reason');

/** What an employee's days of a year are made up of. */
export function entitlementOf({ tables }: Company, employee: Row, year: number) {
  const annual = tables.leaveTypes.find((one) => one.code === 'ANNUAL' && one.is_active);
  // An employee without a row in leaveRights gets these defaults; a stored row wins over them.
  const own = {
    ...{ leave_base_category: null, prior_experience_years: '0', leave_children_under_14: 0 },
    ...{ leave_disabled_child: false, leave_single_father: false, leave_extra_days: '0', leave_extra_reason: null },
    ...tables.leaveRights.find((one) => one.id === employee.id),
  } as Record<string, any>;
  // Years from hiring to the end of the asked year, at 365.25 days each. With 7.5 years of earlier
  // work and hiring on 1 July of that year, it is 7.5 + 0.5 = 8.
  const worked = (Date.parse(`${year}-12-31`) - Date.parse(employee.hired_at)) / 31_557_600_000;
  const experience = Math.round((Number(own.prior_experience_years) + Math.max(0, worked)) * 10) / 10;
  const parts: { code: string; days: number; detail: string }[] = [];
  // A part of 0 days is left out, so parts names only what really adds something.
  const add = (code: string, days: number, detail: unknown) =>
    days && parts.push({ code, days, detail: String(detail) });
  // The person's category decides; without a known one the leave type's own number of days is
  // used.
  const base = BASE[own.leave_base_category] ?? Number(annual?.annual_entitlement_days ?? 0);
  add('base', base, own.leave_base_category ?? '');
  const brackets = (annual?.seniority_brackets ?? []) as Row[];
  const reached = brackets.filter((one) => experience >= Number(one.min_years)).map((one) => Number(one.days));
  // The brackets do not add up: the largest number of days among those reached counts, and 0 if
  // none is.
  add('seniority', Math.max(0, ...reached), experience);
  const raises = employee.gender === 'FEMALE' || own.leave_single_father;
  const children = own.leave_children_under_14;
  // A disabled child or three children give 5 days, two children 2, and a single child none.
  if (raises)
    add(
      'children',
      own.leave_disabled_child || children >= 3 ? 5 : children === 2 ? 2 : 0,
      own.leave_disabled_child ? 'disabled' : children,
    );
  add('extra', Number(own.leave_extra_days), own.leave_extra_reason ?? '');
  // Summed before the prorate part is added, because that part holds months and not days.
  const whole = parts.reduce((all, one) => all + one.days, 0);
  // The month of hiring counts in full: hired in April gives 13 - 4 = 9 months, so 30 days become
  // 30 * 9 / 12 = 22.5. Hired in January gives the full 12.
  const first = employee.hired_at.startsWith(`${year}-`) ? 13 - Number(employee.hired_at.slice(5, 7)) : 12;
  if (first < 12) parts.push({ code: 'prorate', days: first, detail: employee.hired_at });
  return {
    ...own,
    gender: employee.gender ?? null,
    leave_type_id: annual?.id ?? null,
    leave_type_name: annual?.name ?? null,
    year,
    total: round2((whole * first) / 12),
    parts,
    experience_years: experience,
    first_leave_from: new Date(Date.parse(employee.hired_at) + 183 * 86_400_000).toISOString().slice(0, 10),
  };
}

/**
 * Gives text such as "base:30:SPECIALIST|children:2:2", kept as the notes of the ledger entry to
 * show how the total came about.
 */
export const basisOf = (parts: readonly { code: string; days: number; detail: string }[]) =>
  parts.map(({ code, days, detail }) => `${code}:${days}:${detail}`).join('|');

/** Gives an employee the days of a year. */
export function entitle(company: Company, employee: Row, year = thisYear()) {
  const { leave_type_id, total, parts } = entitlementOf(company, employee, year);
  if (!leave_type_id) return;
  // The later of the two dates, so the days of someone hired during the year count from the
  // hiring. Nothing here looks for an earlier ENTITLEMENT of the same year.
  const effective_date = employee.hired_at > `${year}-01-01` ? employee.hired_at : `${year}-01-01`;
  const place = { employee_id: employee.id, leave_type_id, year, effective_date };
  company.books.leave.write({ ...place, tx_type: 'ENTITLEMENT', amount: total, notes: basisOf(parts) });
}

/** Balances, what moves them, and the jobs that do so for everybody. */
export function leaveBalances(company: Company) {
  const { app, tables, books } = company;
  const { leave } = books;
  // Another person's data needs one of the staff rights; without employee_id the caller gets their
  // own record.
  const employeeOf = (c: Ctx) => {
    const me = need(c);
    const asked = c.req.query('employee_id');
    if (asked) return find(tables.employees, (need(c, ...SEES), asked));
    const own = tables.employees.find((one) => one.user_id === me.id);
    return own ?? refuse(422, 'no_employee_record', 'İşçi kartı yoxdur.');
  };
  app.get('/hr/leave-balances', (c) =>
    c.json(leave.balances(employeeOf(c).id, Number(c.req.query('year')) || thisYear())),
  );
  app.get('/hr/leave-balances/by-year', (c) => {
    const kept = new Set(tables.leaveTypes.filter((one) => one.keep_balances_by_year).map((one) => one.id));
    return c.json(leave.balances(employeeOf(c).id).filter((one) => kept.has(one.leave_type_id)));
  });
  // Copied before it is reversed, since reverse would otherwise turn round the array that the
  // ledger handed out.
  app.get('/hr/leave-ledger', (c) => c.json([...leave.of(employeeOf(c).id, c.req.query('leave_type_id'))].reverse()));
  // The shared start of both manual corrections: it checks the right and the reason, and leaves in
  // sent what differs between them, days or available.
  const correct = async (c: Ctx) => {
    need(c, 'hr.write');
    const { employee_id, leave_type_id, year, reason, ...sent } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    find(tables.employees, employee_id);
    find(tables.leaveTypes, leave_type_id);
    return { place: { employee_id, leave_type_id, year }, reason: `set by HR: ${reason}`, sent };
  };
  app.post('/hr/leave-balances/adjust', async (c) => {
    const { place, reason, sent } = await correct(c);
    leave.write({ ...place, tx_type: 'ADJUSTMENT', amount: Number(sent.days), notes: reason });
    return c.json({});
  });
  app.put('/hr/leave-balances/set-available', async (c) => {
    const { place, reason, sent } = await correct(c);
    const { employee_id, leave_type_id, year } = place;
    const isNew = leave.of(employee_id, leave_type_id, year).length === 0;
    // Turns the wanted balance into a movement: 5 days left and 8 wanted gives 3. The first
    // movement for that type and year is booked as OPENING, a later one as ADJUSTMENT.
    const amount = round2(Number(sent.available) - leave.left(employee_id, leave_type_id, year));
    leave.write({ ...place, tx_type: isNew ? 'OPENING' : 'ADJUSTMENT', amount, notes: reason });
    return c.json({});
  });

  const eligibility = (c: Ctx) => entitlementOf(company, find(tables.employees, c.req.param('id')), thisYear());
  app.get('/hr/employees/:id/leave-eligibility', (c) => c.json((need(c, ...SEES), eligibility(c))));
  app.put('/hr/employees/:id/leave-eligibility', async (c) => {
    need(c, 'hr.write');
    const employee = find(tables.employees, c.req.param('id'));
    // Has to be taken before the rights are replaced, as the difference between before and after
    // is what gets booked.
    const before = eligibility(c);
    const sent = await body(c);
    const id = employee.id;
    const own = { id, ...Object.fromEntries(EDITABLE.map((name) => [name, sent[name]])) };
    // The stored row is replaced as a whole and not merged with the old one.
    tables.leaveRights = [...tables.leaveRights.filter((one) => one.id !== id), own];
    const after = eligibility(c);
    if (after.leave_type_id) {
      const place = { employee_id: id, leave_type_id: after.leave_type_id, year: thisYear() };
      const notes = basisOf(after.parts);
      // Going from 30 to 32 days books 2 more. The first ENTITLEMENT entry found is then given the
      // new notes as well, so it names the current parts.
      leave.write({ ...place, tx_type: 'ENTITLEMENT', amount: round2(after.total - before.total), notes });
      const first = leave.of(id, after.leave_type_id, thisYear()).find((one) => one.tx_type === 'ENTITLEMENT');
      if (first) first.notes = notes;
    }
    return c.json(after);
  });

  // ---------------------------------------------------------------- for everybody

  const working = () => tables.employees.filter((one) => one.active);
  app.post('/hr/leave/accrual', (c) => {
    need(c, 'hr.settings');
    const { year, month, dry_run } = c.req.query();
    // Month 3 becomes "03", so the reference is the same however the month was sent.
    const source_ref = `${year}-${month.padStart(2, '0')}`;
    const rows = tables.leaveTypes
      .filter((type) => type.is_active && type.accrues_monthly)
      .flatMap((type) =>
        working().flatMap((one) => {
          const known = leave.of(one.id, type.id, Number(year));
          // Someone who already has this month's accrual is passed over, so a repeated run adds
          // only what is lacking.
          if (known.some((row) => row.tx_type === 'ACCRUAL' && row.source_ref === source_ref)) return [];
          const amount = Number(type.monthly_accrual_days);
          const place = { employee_id: one.id, leave_type_id: type.id, year: Number(year) };
          // Worked out before writing, so a trial and a real run report the same number and the
          // amount is not counted twice.
          const available = dec(leave.left(one.id, type.id, Number(year)) + amount);
          // Only the exact text "true" makes it a trial; anything else writes.
          if (dry_run !== 'true') leave.write({ ...place, tx_type: 'ACCRUAL', amount, source_ref });
          return [{ employee_id: one.id, employee: one.name, leave_type: type.name, days: dec(amount), available }];
        }),
      );
    return c.json({ dry_run: dry_run === 'true', rows });
  });
  app.post('/hr/leave/year-end', (c) => {
    need(c, 'hr.settings');
    const { closing_year, dry_run } = c.req.query();
    const year = Number(closing_year);
    const rows = tables.leaveTypes
      .filter((type) => !type.keep_balances_by_year)
      .flatMap((type) =>
        working().flatMap((one) => {
          const left = leave.left(one.id, type.id, year);
          // Balances of zero or below are not closed and do not appear in the result.
          if (left <= 0) return [];
          // Without a limit everything is carried over. With 5 days left and a limit of 3, 3 are
          // carried and 2 expire.
          const carried = Math.min(left, Number(type.carry_forward_limit_days ?? left));
          const place = { employee_id: one.id, leave_type_id: type.id };
          if (dry_run !== 'true') {
            // The first two entries take the closing year from 5 to 0 (-3 and -2), and the third
            // opens the next year with 3. With nothing left over, a second run finds no balance to
            // close.
            leave.write({ ...place, year, tx_type: 'CARRY_FORWARD', amount: -carried });
            leave.write({ ...place, year, tx_type: 'EXPIRY', amount: carried - left });
            leave.write({ ...place, year: year + 1, tx_type: 'CARRY_FORWARD', amount: carried });
          }
          const sums = { carried: dec(carried), expired: dec(left - carried) };
          return [{ employee_id: one.id, employee: one.name, leave_type: type.name, ...sums }];
        }),
      );
    return c.json({ dry_run: dry_run === 'true', rows });
  });
}
