/*
 * Keeps the employees' master records, their logins and their present status, and answers which
 * salary or status holds on a given day. Salaries and statuses are rows with a starting date, and
 * the latest one begun by the day in question is in force. Every employee sent to the client
 * passes through one function that adds the current salary and blanks it for those who may not see
 * amounts. The last function fills employee rows with derived details, looking up departments and
 * positions that must exist by then.
 */
import type { Company } from '../company';
import { body, type Ctx, choose, day, dec, find, may, need, page, type Row, refuse, uuid } from '../kit';
import { sheet } from '../sheet';
import { calendarOf } from './calendar';

/** Who may see the staff's papers: one of these is enough. */
export const SEES = ['hr.read', 'hr.write', 'payroll.run'];
export const AMOUNTS = 'payroll.view_amounts';
/** Amounts that only some may see are left out for the others. */
export const hides = (c: Ctx, fields: readonly string[]) => {
  // The rights are read once and the returned function can then be mapped over many rows. Blanked
  // fields become null and keep their keys, in a copy, so the stored row is untouched. A request
  // without a person counts as one who may not see.
  const person = c.get('person');
  const blind = !person || !may(person, AMOUNTS);
  return (row: Row): Row => (blind ? { ...row, ...Object.fromEntries(fields.map((name) => [name, null])) } : row);
};

/**
 * Rows that start after the day are ignored, and of the rest the latest wins: with starts on 1
 * January and 1 March, a day in February gets the January row. For equal dates the sort keeps
 * table order, so the row added last wins. Before the first row the result is undefined.
 */
const inForce = (rows: Row[], employee: string, on: string): Row | undefined =>
  rows
    .filter((one) => one.employee_id === employee && one.effective_from <= on)
    .sort((a, b) => a.effective_from.localeCompare(b.effective_from))
    .at(-1);
/** The salary that is in force on a day. */
export const salaryOn = ({ tables }: Company, employee: string, on = day()) => inForce(tables.salaries, employee, on);
/** Whether somebody works, is away or has left on a day. */
export const statusOn = ({ tables }: Company, employee: string, on: string): string | undefined =>
  inForce(tables.staffStatuses, employee, on)?.status;

/** A new salary ends the one before it. */
export function setSalary({ tables }: Company, employee: string, amount: number, from: string, reason: string | null) {
  const id = crypto.randomUUID();
  // The older row is not changed. It ends because inForce prefers the later start, and the list of
  // salaries derives its end date from this one.
  tables.salaries.push({ id, employee_id: employee, monthly_base_salary: dec(amount), effective_from: from, reason });
}

/** The people who work here: their master records and logins. */
export function staff(company: Company, welcome: (hired: Row) => void) {
  const { app, tables } = company;
  const WRITES = ['hr.write', 'payroll.run'];
  // The salary is not a field of the employee row but is looked up for today, with '0.00' when
  // none is in force.
  const salary = (one: Row) => salaryOn(company, one.id)?.monthly_base_salary ?? '0.00';
  const shown = (c: Ctx, one: Row) => hides(c, ['monthly_salary'])({ ...one, monthly_salary: salary(one) });

  app.get('/employees', (c) => {
    need(c);
    const rows = choose(c, tables.employees, { search: ['name', 'phone', 'employee_no'], activeOnly: true });
    return page(c, rows, {}, (one) => shown(c, one));
  });
  app.get('/employees/export.xlsx', (c) => {
    need(c, ...WRITES);
    const rows = tables.employees.map((one) => shown(c, one));
    const names = ['Nömrə', 'Ad', 'Vəzifə', 'Telefon', 'Maaş'];
    // A blanked salary arrives as null and is printed as asterisks, which sets it apart from the
    // '0.00' of somebody without a salary.
    return sheet(c, [
      names,
      ...rows.map((one) => [one.employee_no, one.name, one.role_title, one.phone, one.monthly_salary ?? '****']),
    ]);
  });
  app.get('/employees/:id', (c) => {
    need(c, ...SEES);
    return c.json(shown(c, find(tables.employees, c.req.param('id'))));
  });

  /** What is saved of a form; a salary of who may not see it is no salary. */
  const take = (c: Ctx, one: Row, { monthly_salary, ...sent }: Record<string, any>, isNew: boolean) => {
    if (!String(sent.name ?? '').trim()) refuse(422, 'name_required', 'Adı yazın.');
    // The row itself is left out of the search, so saving a form again with its own login is no
    // conflict.
    if (sent.user_id && tables.employees.some((other) => other !== one && other.user_id === sent.user_id))
      refuse(409, 'user_linked', 'Bu giriş başqa işçiyə bağlıdır.');
    Object.assign(one, sent);
    // A missing hire date becomes today. It must be set before the salary below, because an
    // opening salary starts on that date.
    one.hired_at ??= day();
    const known = Number(salary(one));
    // Sending the unchanged number adds no row, so saving a form for another reason leaves the
    // salary history alone. A new employee counts as having 0.
    if (may(need(c), AMOUNTS) && monthly_salary !== undefined && monthly_salary !== known) {
      // An opening salary runs from the hire date, a later change from today, so past months keep
      // the old salary.
      const [from, reason] = isNew ? [one.hired_at, 'Opening salary'] : [day(), 'Changed on employee form'];
      setSalary(company, one.id, monthly_salary, from, reason);
    }
    return shown(c, one);
  };
  app.post('/employees', async (c) => {
    need(c, ...WRITES);
    const sent = await body(c);
    const id = crypto.randomUUID();
    // One above the highest number in use; a number that is not numeric counts as 0.
    const employee_no = String(1 + Math.max(...tables.employees.map((one) => Number(one.employee_no) || 0)));
    const one: Row = { id, employee_no, employment_status: 'ACTIVE', active: true, user_id: null };
    // The form is checked before the employee is pushed, so a refused one leaves no row behind. It
    // also settles hired_at, which the first status below needs.
    const answer = take(c, one, sent, true);
    tables.employees.push(one);
    const since = { status: 'ACTIVE', effective_from: one.hired_at, reason: null };
    tables.staffStatuses.push({ id: crypto.randomUUID(), employee_id: id, ...since });
    welcome(one);
    return c.json(answer, 201);
  });
  app.put('/employees/:id', async (c) => {
    need(c, ...WRITES);
    return c.json(take(c, find(tables.employees, c.req.param('id')), await body(c), false));
  });
  app.delete('/employees/:id', (c) => {
    need(c, ...WRITES);
    const one = find(tables.employees, c.req.param('id'));
    tables.employees.splice(tables.employees.indexOf(one), 1);
    return c.body(null, 204);
  });

  app.post('/employees/:id/user', async (c) => {
    need(c, 'admin.users.manage');
    const one = find(tables.employees, c.req.param('id'));
    const { role, email, password, pin } = await body(c);
    if (one.user_id) refuse(409, 'user_exists', 'İşçinin girişi artıq var.');
    if (String(password ?? '').length < 12) refuse(422, 'weak_password', 'Şifrə ən azı 12 simvol olmalıdır.');
    const id = crypto.randomUUID();
    const { name, phone } = one;
    tables.users.push({
      id,
      role,
      email: email ?? one.email,
      name,
      phone,
      is_active: true,
      role_ids: [],
      has_pin: !!pin,
      overrides: [],
    });
    // The link on the employee row is what lets the login find its own timesheets, and it makes a
    // second attempt fail above.
    one.user_id = id;
    return c.json({ id }, 201);
  });

  app.post('/employees/:id/status', async (c) => {
    need(c, 'hr.write');
    const one = find(tables.employees, c.req.param('id'));
    const { status, effective_from, reason } = await body(c);
    if (status === 'TERMINATED' && !reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
    tables.staffStatuses.push({ id: crypto.randomUUID(), employee_id: one.id, status, effective_from, reason });
    // The status is kept twice: as a dated row for questions about a day, and on the employee for
    // lists. TERMINATED is the one status that makes somebody inactive.
    Object.assign(one, { employment_status: status, active: status !== 'TERMINATED' });
    return c.json(shown(c, one));
  });

  app.get('/hr/employees/:id/summary', (c) => {
    need(c, ...SEES);
    const one = find(tables.employees, c.req.param('id'));
    const now = salaryOn(company, one.id);
    const [year, month] = day().split('-').map(Number);
    const norm = calendarOf(company).normOf(year, month);
    // A schedule without monthly hours is passed over, and the calendar's norm for the current
    // month is used instead.
    const own = tables.schedules.find((row) => row.employee_id === one.id && row.standard_hours_month);
    const hours = own?.standard_hours_month ?? norm.norm_hours;
    const nameOf = (rows: Row[], id: string | null) => {
      const row = rows.find((found) => found.id === id);
      // Employees and departments can be found by name and positions by title, so one helper does
      // for all three; a missing link gives null.
      return row?.name ?? row?.title ?? null;
    };
    // A salary of 1500 over 150 hours gives an hourly rate of 10. Both are blanked together, since
    // with the hours shown either one would reveal the other.
    return c.json(
      hides(c, ['current_salary', 'hourly_rate'])({
        id: one.id,
        department: nameOf(tables.departments, one.department_id),
        position: nameOf(tables.positions, one.position_id),
        manager: nameOf(tables.employees, one.manager_id),
        contract_no:
          tables.staffContracts.find((row) => row.employee_id === one.id && row.status === 'ACTIVE')?.contract_no ??
          null,
        has_salary: !!now,
        current_salary: now?.monthly_base_salary ?? null,
        hourly_rate: now ? dec(now.monthly_base_salary / Number(hours)) : null,
        norm_hours_this_month: hours,
        norm_source: own ? 'SCHEDULE' : norm.source,
      }),
    );
  });
}

const STATUSES = ['ACTIVE', 'ON_PROBATION', 'ON_LEAVE', 'ON_BUSINESS_TRIP', 'SUSPENDED', 'MATERNITY_LEAVE'];

/** What is known of each employee besides the name. */
export function fillStaff({ tables }: Company) {
  const { employees, departments, positions } = tables;
  employees.forEach((one, i) => {
    // A job title that matches a position decides. Otherwise three of four rows get a position by
    // index, and every fourth has none and takes its department by index below.
    const position = positions.find(({ title }) => title === one.role_title) ?? (i % 4 ? positions[i % 7] : null);
    const known = one.first_name?.endsWith('a') || one.last_name?.endsWith('a');
    // Values follow from the row index, so the mix stays the same between runs while hire dates
    // move with today: index 7 is hired 77 days ago, index 1 is hired 641 days ago. Days of birth
    // run from 1 to 28, which exist in every month.
    Object.assign(one, {
      // A few have just begun.
      hired_at: i % 9 === 7 ? day(-70 - i) : day(-430 - ((i * 211) % 3600)),
      middle_name: null,
      gender: i % 8 === 3 ? null : known ? 'FEMALE' : 'MALE',
      birth_date: `${1966 + ((i * 7) % 36)}-${String(1 + (i % 12)).padStart(2, '0')}-${String(1 + ((i * 5) % 28)).padStart(2, '0')}`,
      fin_code: uuid(`fin ${i}`).replaceAll('-', '').slice(0, 7).toUpperCase(),
      tax_id: i % 5 ? String(2_000_411_002 + i * 331) : null,
      ssn: i % 6 ? `19${String(10_452_000 + i * 977)}` : null,
      email: null,
      department_id: position?.department_id ?? departments[i % 5].id,
      position_id: position?.id ?? null,
      manager_id: i > 1 ? employees[1].id : null,
      fte_percent: i % 11 === 6 ? 50 : 100,
      hard_conditions_allowance: i % 10 === 4,
      notes: null,
    });
    // Those with a login keep their status, and so do the inactive; the others go through the list
    // in turn.
    if (!one.user_id && one.active) one.employment_status = STATUSES[i % STATUSES.length];
  });
}
