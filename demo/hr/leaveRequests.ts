import type { Company } from '../company';
import { body, type Ctx, day, find, may, need, now, type Row, refuse, uuid } from '../kit';
import { calendarOf } from './calendar';
import { SEES } from './staff';

/** What becomes of a request; the company's story uses the same functions. */
export function requestsOf(company: Company) {
  const { tables, books } = company;
  const { leave } = books;
  const { leaveDays } = calendarOf(company);
  const name = (rows: Row[], id: string) => rows.find((one) => one.id === id)?.name ?? null;
  const shown = (one: Row) => ({
    ...one,
    employee_name: name(tables.employees, one.employee_id),
    leave_type_name: name(tables.leaveTypes, one.leave_type_id),
    leave_type_color: tables.leaveTypes.find((type) => type.id === one.leave_type_id)?.color ?? null,
  });

  function priced(sent: Record<string, any>, me: { id: string }) {
    const { leave_type_id, start_date, end_date, half_day, use_previous_periods } = sent;
    const employee = sent.employee_id
      ? find(tables.employees, sent.employee_id)
      : tables.employees.find((one) => one.user_id === me.id);
    const type = find(tables.leaveTypes, leave_type_id);
    const counted = leaveDays(type, start_date, end_date).length;
    const days = half_day ? Math.min(0.5, counted) : counted;
    const keeps = type.annual_entitlement_days !== null || type.accrues_monthly;
    const oldest = use_previous_periods || type.keep_balances_by_year;
    const year = Number(start_date.slice(0, 4));
    const portions = employee && keeps ? leave.portions(employee.id, type.id, days, year, oldest) : [];
    const lowest = Math.min(0, ...portions.map((one) => one.available_after));
    const overlaps = tables.leaveRequests.some(
      (one) =>
        one.employee_id === employee?.id &&
        ['pending', 'approved'].includes(one.status) &&
        one.start_date <= end_date &&
        one.end_date >= start_date,
    );
    const rules: [boolean, code: string, message: string][] = [
      [!employee, 'no_employee_record', 'No employee record'],
      [employee?.active === false, 'employee_terminated', 'The employee has left'],
      [!type.is_active, 'leave_type_inactive', 'The leave type is inactive'],
      [end_date < start_date, 'invalid_dates', 'The end is before the start'],
      [half_day && !type.allow_half_day, 'half_day_not_allowed', 'No half days'],
      [half_day && start_date !== end_date, 'half_day_single_date', 'Half a day is one date'],
      [start_date < day(-30), 'backdated', 'Too far back'],
      [overlaps, 'overlapping_leave', 'Another request covers these dates'],
      [days === 0, 'no_days', 'No day counts'],
      [!!type.max_consecutive_days && days > type.max_consecutive_days, 'too_long', 'Too long'],
      [lowest < 0 && !type.negative_balance_allowed, 'insufficient_balance', 'Not enough days'],
      [
        lowest < -Number(type.max_negative_days ?? 365) && type.negative_balance_allowed,
        ...(['negative_limit', 'Too far below zero'] as const),
      ],
    ];
    const problems = rules.flatMap(([fits, code, message]) => (fits ? [{ code, message }] : []));
    return { employee, type, days, portions, problems };
  }
  /** Moves the days of a request, with a sign. */
  const moves = (one: Row, sign: 1 | -1, ...kinds: string[]) => {
    for (const portion of one.allocations)
      for (const tx_type of kinds)
        leave.write({
          ...{
            employee_id: one.employee_id,
            leave_type_id: one.leave_type_id,
            year: portion.entitlement_year,
            tx_type,
          },
          ...{ amount: sign * portion.days, source_ref: one.request_no, source_type: 'leave_request' },
        });
  };
  function submit(sent: Record<string, any>, me: { id: string }, judges = true): Row {
    const { employee, type, days, portions, problems } = priced(sent, me);
    if (problems[0] && judges) refuse(422, problems[0].code, problems[0].message);
    const request = {
      id: uuid(`leave request ${tables.leaveRequests.length}`),
      request_no: `M-${2001 + tables.leaveRequests.length}`,
      ...{ employee_id: employee?.id, leave_type_id: type.id, start_date: sent.start_date, end_date: sent.end_date },
      ...{ half_day: !!sent.half_day, total_days: String(days), status: 'pending', reason: sent.reason ?? null },
      ...{ reviewer_notes: null, cancel_reason: null, created_at: now() },
      allocations: portions.map((one) => ({ entitlement_year: one.year, days: one.days, status: 'RESERVED' })),
    };
    tables.leaveRequests.unshift(request);
    moves(request, -1, 'RESERVATION');
    return request;
  }
  const settle = (one: Row, status: string, allocated: string, more: object = {}) => {
    for (const portion of one.allocations) portion.status = allocated;
    return Object.assign(one, { status, ...more });
  };
  const ACTS: Record<string, [from: string, (one: Row, sent: Record<string, any>) => Row]> = {
    approve: [
      'pending',
      (one) => {
        moves(one, 1, 'RESERVATION_RELEASE');
        moves(one, -1, 'LEAVE_TAKEN');
        return settle(one, 'approved', 'TAKEN');
      },
    ],
    reject: [
      'pending',
      (one, { notes }) => {
        moves(one, 1, 'RESERVATION_RELEASE');
        return settle(one, 'rejected', 'RELEASED', { reviewer_notes: notes ?? null });
      },
    ],
    cancel: [
      'pending',
      (one) => {
        moves(one, 1, 'RESERVATION_RELEASE');
        return settle(one, 'cancelled', 'RELEASED');
      },
    ],
    'cancel-approved': [
      'approved',
      (one, { reason }) => {
        if (!reason) refuse(422, 'reason_required', 'Səbəbi yazın.');
        moves(one, 1, 'LEAVE_CANCELLED');
        return settle(one, 'cancelled', 'RELEASED', { cancel_reason: reason });
      },
    ],
  };
  const decide = (one: Row, name: string, sent: Record<string, any> = {}) => {
    const [from, act] = ACTS[name];
    if (one.status !== from) refuse(409, from === 'pending' ? 'not_pending' : 'not_approved', 'Status dəyişib.');
    return act(one, sent);
  };

  return { priced, submit, decide, shown, ACTS };
}

/** Who asks for leave, what that costs, and what becomes of it. */
export function leaveRequests(company: Company) {
  const { app, tables } = company;
  const { priced, submit, decide, shown, ACTS } = requestsOf(company);
  const ownOf = (c: Ctx) => tables.employees.find((one) => one.user_id === need(c).id)?.id;
  app.get('/hr/leave-requests', (c) => {
    const me = need(c);
    const { status, year, employee_id } = c.req.query();
    const asked = may(me, ...SEES) ? employee_id : (ownOf(c) ?? 'nobody');
    return c.json(
      tables.leaveRequests
        .filter((one) => !asked || one.employee_id === asked)
        .filter((one) => !status || one.status === status)
        .filter((one) => !year || one.start_date.startsWith(year) || one.end_date.startsWith(year))
        .map(shown),
    );
  });
  app.post('/hr/leave-requests/preview', async (c) => {
    const { days, portions, problems } = priced(await body(c), need(c));
    return c.json({ days, portions, problems });
  });
  app.post('/hr/leave-requests', async (c) => {
    const me = need(c);
    const sent = await body(c);
    if (sent.employee_id) need(c, ...SEES);
    return c.json(shown(submit(sent, me)), 201);
  });
  for (const name of Object.keys(ACTS))
    app.post(`/hr/leave-requests/:id/${name}`, async (c) => {
      const one = find(tables.leaveRequests, c.req.param('id'));
      if (name !== 'cancel' || one.employee_id !== ownOf(c)) need(c, 'hr.write');
      return c.json(shown(decide(one, name, await body(c))));
    });
}
