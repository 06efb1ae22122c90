/*
 * Runs the monthly timesheets from entry to locking. A sheet is filled and submitted by the
 * employee or the office, then approved, returned or rejected; approved sheets become LOCKED when
 * the office closes the month. Once a sheet is closed to editing, the employee asks for a
 * correction of a single day, which the office decides. The rules of a sheet, such as whether it
 * is open and what is wrong with it, come from the shared book, while the routes here test rights
 * and move the status.
 */
import { monthOf } from '../books/assets';
import type { Company } from '../company';
import { body, type Ctx, day, find, groups, may, mustBe, need, now, type Row, refuse, uuid } from '../kit';
import { type Entry, sheetsOf } from './monthSheets';

const EDITS = 'hr.write';
const DECIDES = ['timesheet.approve', 'hr.write'];
const UNDECIDED = ['SUBMITTED', 'RETURNED'];
/**
 * The month is padded to two digits, so 2024 and 3 give 2024-03, the form in which months are
 * stored and compared.
 */
const monthIn = (c: Ctx) => `${c.req.param('year')}-${String(c.req.param('month')).padStart(2, '0')}`;

/** Who has worked when: everybody's own month, and what the office decides about it. */
export function timesheets(company: Company) {
  const { app, tables } = company;
  const book = sheetsOf(company);
  // The employee is found through the login, so routes for one's own month need no employee id and
  // cannot reach another's.
  const own = (c: Ctx): Row =>
    tables.employees.find((one) => one.user_id === need(c).id) ??
    refuse(404, 'no_employee_record', 'No employee record');

  // ---------------------------------------------------------------- changes of approved days

  const correctionsOf = (fits: (one: Row) => boolean) =>
    tables.timesheetCorrections
      .filter(fits)
      .map((one) => ({ ...one, employee_name: find(tables.employees, one.employee_id).name }));
  app.get('/hr/timesheet-corrections', (c) => {
    need(c, ...DECIDES);
    const { status = 'PENDING' } = c.req.query();
    return c.json(correctionsOf((one) => one.status === status));
  });
  app.post('/hr/timesheet-corrections/:id/decide', async (c) => {
    need(c, ...DECIDES);
    const one = find(tables.timesheetCorrections, c.req.param('id'));
    const { approve } = await body(c);
    // A request is decided once; a second decision would write the day again.
    if (one.status !== 'PENDING') refuse(409, 'not_pending', 'Already decided');
    const employee = find(tables.employees, one.employee_id);
    const month = monthOf(one.work_date);
    if (approve) {
      // A locked month stops approval alone. A rejection changes no sheet and stays possible.
      if (book.isLocked(month)) refuse(409, 'period_locked', 'The month is locked');
      const { work_type = 'ONSHORE', quantities = {} } = one.requested_entry ?? {};
      // Somebody without a sheet for the month gets one begun here, so that there is a place to
      // put the day.
      const sheet = book.sheetOf(employee, month) ?? book.begin(employee, month);
      const before = sheet.entries[one.work_date];
      // Only the hours are asked for: the rest of the day, such as a meal, stays as it is.
      const {
        ONSHORE_HOURS: _,
        ONSHORE_OVERTIME_MINUTES: __,
        ...rest
      } = before?.work_type === work_type ? before.quantities : {};
      // With the same work type, the old hours and overtime are dropped, the other quantities
      // stay, and the requested ones go on top: 8 hours changed to 10 leave a meal as it was. With
      // another work type, none of the old quantities are kept.
      sheet.entries[one.work_date] = { ...before, work_type, quantities: { ...rest, ...quantities } };
    }
    return c.json(Object.assign(one, { status: approve ? 'APPROVED' : 'REJECTED' }));
  });

  // ---------------------------------------------------------------- everybody's month

  function board(month: string) {
    // The comparison is of texts, so -31 serves as an upper bound in short months too. Whoever is
    // hired later than the month is left out.
    const rows = tables.employees
      .filter((one) => one.active && one.hired_at <= `${month}-31`)
      .map((one) => {
        const { timesheet_id, employee_name, status, totals, findings } = book.shown(one, month, false);
        return {
          ...{ employee_id: one.id, employee_name, employee_no: one.employee_no, status, timesheet_id, totals },
          submitted_at: book.stored(one.id, month)?.submitted_at ?? null,
          warnings: timesheet_id && findings.length > 0 ? findings.map(({ message }) => message).join('; ') : null,
        };
      });
    // SUBMITTED and RETURNED hold up the lock. Drafts do not, so a month can be closed while some
    // people have handed in nothing.
    const undecided = rows.filter((row) => UNDECIDED.includes(row.status)).length;
    const locked = book.isLocked(month);
    // Locking also needs the month to be over: in May, April can be locked but May cannot. The
    // reason is given for undecided sheets alone, so can_lock may be false with no reason.
    return {
      rows,
      counts: Object.fromEntries(groups(rows, (row) => row.status).map(([status, of]) => [status, of.length])),
      period_status: locked ? 'LOCKED' : 'OPEN',
      can_lock: !locked && undecided === 0 && month < monthOf(day()),
      cannot_lock_reason: !locked && undecided > 0 ? `${undecided} timesheets are undecided` : null,
      undecided,
    };
  }
  app.get('/hr/timesheets', (c) => {
    need(c, ...DECIDES);
    const { year, month } = c.req.query();
    return c.json(board(`${year}-${month.padStart(2, '0')}`));
  });
  const approve = (c: Ctx, sheet: Row) => {
    const me = need(c, ...DECIDES);
    if (sheet.status !== 'SUBMITTED') refuse(409, 'wrong_status', 'The timesheet is not submitted');
    // Nobody approves their own timesheet, whatever rights they have.
    if (find(tables.employees, sheet.employee_id).user_id === me.id) refuse(403, 'self_approval', 'Your own timesheet');
    return Object.assign(sheet, { status: 'APPROVED', return_reason: null });
  };
  app.post('/hr/timesheets/bulk-approve', async (c) => {
    need(c, ...DECIDES);
    const { ids, year, month } = await body(c);
    const [approved, skipped]: string[][] = [[], []];
    for (const id of ids)
      try {
        // Each sheet is tried by itself, so one that is missing, not submitted or one's own lands
        // among the skipped and the others still go through.
        approved.push(approve(c, find(tables.timesheets, id)).id);
      } catch {
        skipped.push(id);
      }
    return c.json({ approved, skipped, board: board(`${year}-${String(month).padStart(2, '0')}`) });
  });
  app.post('/hr/timesheet-periods/:year/:month/:action', async (c) => {
    need(c, ...DECIDES);
    const month = monthIn(c);
    // Any action other than lock opens the month.
    const locks = c.req.param('action') === 'lock';
    const { reason } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'A reason is needed');
    if (locks === book.isLocked(month)) refuse(409, 'wrong_status', 'The month is so already');
    const { undecided, can_lock } = board(month);
    // The board is asked again on the server, so a sheet submitted since the page was loaded still
    // stops the lock. Opening a month needs no such test.
    if (locks && !can_lock) refuse(409, 'undecided_timesheets', `${undecided} timesheets are undecided`, { undecided });
    // The old row of the month is replaced, which leaves one row per month with the latest reason.
    tables.timesheetPeriods = [
      ...tables.timesheetPeriods.filter((one) => one.id !== month),
      { id: month, locked: locks, reason },
    ];
    // Locking turns APPROVED into LOCKED and opening turns it back. Sheets in any other status are
    // left as they are, so a draft is still a draft after both.
    const [from, to] = locks ? ['APPROVED', 'LOCKED'] : ['LOCKED', 'APPROVED'];
    for (const one of tables.timesheets) if (one.month === month && one.status === from) one.status = to;
    return c.json({ period_status: locks ? 'LOCKED' : 'OPEN' });
  });

  // ---------------------------------------------------------------- what the reviewer decides about one

  app.post('/hr/timesheets/:id/approve', (c) => c.json(approve(c, find(tables.timesheets, c.req.param('id')))));
  // The three decisions share their tests: a right, a reason and the status the sheet must come
  // from. What to returns is laid over the sheet last and names the new status.
  const decision = (
    name: string,
    from: string,
    perms: string[],
    to: (sheet: Row, sent: Record<string, any>) => object,
  ) =>
    app.post(`/hr/timesheets/:id/${name}`, async (c) => {
      need(c, ...perms);
      const sheet = find(tables.timesheets, c.req.param('id'));
      const sent = await body(c);
      if (!sent.reason) refuse(422, 'reason_required', 'A reason is needed');
      mustBe(sheet, from);
      // The month has to be opened first, or an editable sheet would sit inside a locked month.
      if (book.isLocked(sheet.month) && name === 'reopen') refuse(409, 'period_locked', 'The month is locked');
      return c.json({ id: Object.assign(sheet, { return_reason: sent.reason, ...to(sheet, sent) }).id });
    });
  decision('return', 'SUBMITTED', DECIDES, (sheet, { dates, reason }) => {
    // The named days are marked as well as the sheet, so the employee sees which ones to put
    // right. The marks go away on the next submission.
    for (const date of dates)
      Object.assign(sheet.entries[date] as Entry, { approval_state: 'RETURNED', return_reason: reason });
    return { status: 'RETURNED' };
  });
  decision('reject', 'SUBMITTED', DECIDES, () => ({ status: 'DRAFT' }));
  decision('reopen', 'APPROVED', [EDITS], () => ({ status: 'REOPENED' }));

  // ---------------------------------------------------------------- a month of one's own, or of somebody

  const seen = (c: Ctx): [employee: Row, isOwn: boolean] => {
    const id = c.req.param('employee');
    // The same handlers serve two paths. Without an employee in the path it is one's own month and
    // no office right is asked for; with one, the right to decide is needed.
    if (!id) return [own(c), true];
    need(c, ...DECIDES);
    return [find(tables.employees, id), false];
  };
  const edited = (c: Ctx): Row => {
    const [employee, isOwn] = seen(c);
    // Reading another's month takes a right to decide, but changing it takes the right to edit as
    // well.
    if (!isOwn) need(c, EDITS);
    return employee;
  };
  const answer = (c: Ctx, employee: Row, more: object = {}) => {
    // Tells the client whether to offer editing, by the same rule that edited enforces.
    const mayEdit = !c.req.param('employee') || may(need(c), EDITS);
    return c.json({ ...book.shown(employee, monthIn(c), mayEdit), ...more });
  };
  for (const path of ['/hr/my/timesheet/:year/:month', '/hr/timesheets/:employee/:year/:month']) {
    app.get(path, (c) => answer(c, seen(c)[0]));
    app.put(`${path}/days`, async (c) => {
      const employee = edited(c);
      book.write(employee, monthIn(c), (await body(c)).days);
      return answer(c, employee);
    });
    app.post(`${path}/submit`, async (c) => {
      const employee = edited(c);
      const month = monthIn(c);
      const { confirmed, comment } = await body(c);
      const sheet = book.sheetOf(employee, month);
      if (!sheet || !book.isOpen(sheet, month)) refuse(409, 'timesheet_closed', 'It is submitted already');
      if (!confirmed) refuse(422, 'confirmation_required', 'Confirm the hours');
      // Findings that do not block are let through; the blocking ones are sent back so that the
      // client can point at the days.
      const findings = book.findings(employee, month).filter((one) => one.blocking);
      if (findings.length > 0) refuse(422, 'timesheet_findings', 'Some days are not right', { findings });
      // Marks from an earlier return are cleared, since the reviewer starts afresh.
      for (const entry of Object.values(sheet?.entries ?? {}) as Entry[]) entry.approval_state = null;
      Object.assign(sheet as Row, {
        ...{ status: 'SUBMITTED', return_reason: null, comment: comment ?? null },
        ...{ submitted_at: now(), submitted_by: need(c).id },
      });
      return answer(c, employee);
    });
  }
  app.post('/hr/timesheets/:employee/:year/:month/fill-from-schedule', (c) => {
    const employee = edited(c);
    const month = monthIn(c);
    const sheet = book.sheetOf(employee, month) ?? book.begin(employee, month);
    if (!book.isOpen(sheet, month)) refuse(409, 'timesheet_closed', 'It can no longer be changed');
    // Days that already have an entry are kept, so filling twice adds nothing the second time and
    // never overwrites what was typed.
    const missing = Object.entries(book.filled(employee, month)).filter(([date]) => !sheet.entries[date]);
    Object.assign(sheet.entries, Object.fromEntries(missing));
    return answer(c, employee, { filled: missing.length });
  });
  app.post('/hr/my/timesheet/:year/:month/recall', (c) => {
    const employee = own(c);
    const sheet = book.stored(employee.id, monthIn(c));
    // Taking back works until the office has decided; after that the sheet is no longer SUBMITTED.
    if (sheet?.status !== 'SUBMITTED') refuse(409, 'not_pending', 'It is decided already');
    else Object.assign(sheet, { status: 'DRAFT', submitted_at: null });
    return answer(c, employee);
  });
  app.post('/hr/my/timesheet/:year/:month/corrections', async (c) => {
    const employee = own(c);
    const { date, reason, entry } = await body(c);
    if (!reason) refuse(422, 'reason_required', 'A reason is needed');
    // Corrections are for closed sheets. While the month is open the day is simply edited.
    if (book.isOpen(book.sheetOf(employee, monthIn(c)), monthIn(c)))
      refuse(409, 'timesheet_open', 'The day can still be changed');
    // The date goes into work_date, and the rest waits in requested_entry until approval writes it
    // into the sheet.
    const { date: _, ...requested_entry } = entry;
    const row = { id: uuid(`correction ${tables.timesheetCorrections.length}`), employee_id: employee.id };
    tables.timesheetCorrections.push({ ...row, work_date: date, requested_entry, reason, status: 'PENDING' });
    return c.json(row, 201);
  });
}
