/*
 * Serves the business trips of the staff: asking for one, recording one, moving it from state to
 * state and quoting its pay. The routes go through `create` and `quote`, which need no request and
 * work on the tables alone. `create` checks nothing itself, so both posting routes run `check`
 * before it. From then on `ACTIONS` decides which state may follow which, and trips leave through
 * `shown`, which handles the money fields by who is asking.
 */
import type { Company } from '../company';
import { body, type Ctx, dec, find, may, need, now, type Row, refuse, sum, uuid } from '../kit';
import { earningsOf } from '../payroll/earnings';
import { calendarOf } from './calendar';
import { hides, SEES } from './staff';

/** The trips of the staff, and what the payroll pays for them. */
export function tripsOf(company: Company) {
  const { tables } = company;
  const { daysOf, works } = calendarOf(company);
  const { averageOf } = earningsOf(company);

  // The defaults stand before the spread of `sent`, so a purpose that was sent replaces the null.
  // `status` and `total_days` stand after it and win over anything sent under these names. The
  // number follows the row count: with 3 trips in the table the next is EZ-1004.
  function create(sent: Record<string, any>, status: string): Row {
    const trip = {
      id: uuid(`business trip ${tables.businessTrips.length}`),
      trip_no: `EZ-${1001 + tables.businessTrips.length}`,
      ...{ purpose: null, daily_allowance: null, advance_amount: null, review_notes: null, created_at: now() },
      ...{ ...sent, status, total_days: daysOf(sent.start_date, sent.end_date).length },
    } as unknown as Row;
    tables.businessTrips.unshift(trip);
    return trip;
  }
  /** By the average earnings of a day; twice that for a rest day. `within` counts the days of a month alone. */
  function quote(trip: Row, within = '') {
    // Dates are compared as text, so `within` is a prefix such as 2024-05. A trip from 30 April to
    // 2 May then counts 2 days, and the empty default matches every date.
    const days = daysOf(trip.start_date, trip.end_date).filter(({ date }) => date.startsWith(within));
    const working = days.filter(works).length;
    const rest = days.length - working;
    // The average is asked for the month in which the trip starts, even when `within` names a
    // later one, so a trip across two months has a single rate.
    const { daily, blockers, months } = averageOf(trip.employee_id, trip.start_date.slice(0, 7));
    // With a daily average of 50, three working days give 150 and two rest days 2 × 100 = 200, so
    // 350 in all. A line without days is dropped, and one blocker drops both.
    const lines = [
      { code: 'BUSINESS_TRIP_WORKING', label: 'Business trip, working days', quantity: working, rate: daily },
      { code: 'BUSINESS_TRIP_REST', label: 'Business trip, rest days', quantity: rest, rate: daily * 2 },
    ].flatMap((line) =>
      line.quantity > 0 && blockers.length === 0
        ? [
            {
              ...line,
              quantity: String(line.quantity),
              rate: dec(line.rate, 4),
              amount: dec(line.quantity * line.rate),
            },
          ]
        : [],
    );
    return {
      id: trip.id,
      ok: blockers.length === 0,
      amount: dec(sum(lines, (line) => line.amount)),
      daily_rate: dec(daily, 4),
      basis: { rule: 'AVERAGE', months, working_days: working, rest_days: rest },
      blockers,
      warnings: [] as string[],
      lines,
    };
  }
  return { create, quote };
}

/**
 * Nothing leads out of rejected, completed or cancelled.
 */
const ACTIONS: Record<string, [from: string[], to: string]> = {
  approve: [['pending'], 'approved'],
  reject: [['pending'], 'rejected'],
  complete: [['approved'], 'completed'],
  cancel: [['pending', 'approved'], 'cancelled'],
};

export function trips(company: Company) {
  const { app, tables } = company;
  const { create, quote } = tripsOf(company);
  const ownOf = (c: Ctx) => tables.employees.find((one) => one.user_id === need(c).id)?.id;
  const shown = (c: Ctx, trip: Row) =>
    hides(
      c,
      ownOf(c) === trip.employee_id ? [] : ['daily_allowance', 'advance_amount'],
    )({
      ...trip,
      employee_name: find(tables.employees, trip.employee_id).name,
    });

  app.get('/hr/business-trips', (c) => {
    const { employee_id, status } = c.req.query();
    // Whoever lacks the wider right gets their own trips, whatever `employee_id` they ask for. The
    // word 'nobody' keeps the filter on for a user without an employee record; undefined would
    // switch it off and list all trips.
    const asked = may(need(c), ...SEES) ? employee_id : (ownOf(c) ?? 'nobody');
    return c.json(
      tables.businessTrips
        .filter((one) => (!asked || one.employee_id === asked) && (!status || one.status === status))
        .map((one) => shown(c, one)),
    );
  });
  const check = ({ destination, start_date, end_date, employee_id }: Record<string, any>, status: string[]) => {
    if (!String(destination ?? '').trim()) refuse(422, 'destination_required', 'Where to?');
    if (end_date < start_date) refuse(422, 'invalid_dates', 'The end is before the start');
    // Both ends count as taken: a trip from the 3rd to the 5th clashes with one starting on the
    // 5th, but not with one starting on the 6th.
    const other = tables.businessTrips.find(
      (one) =>
        one.employee_id === employee_id &&
        status.includes(one.status) &&
        one.start_date <= end_date &&
        one.end_date >= start_date,
    );
    if (other) refuse(409, 'overlapping_trip', `${other.trip_no} is on these days`);
  };
  app.post('/hr/business-trips', async (c) => {
    const sent = await body(c);
    // The presence of the key decides, not its value: an `employee_id` of null is refused below
    // and does not fall back to the sender's own record.
    const office = 'employee_id' in sent;
    if (office) need(c, ...SEES);
    const employee_id = office
      ? (sent.employee_id ?? refuse(422, 'employee_required', 'Whose trip is it?'))
      : (ownOf(c) ?? refuse(404, 'no_employee_record', 'No employee record'));
    check({ ...sent, employee_id }, ['pending', 'approved']);
    return c.json(shown(c, create({ ...sent, employee_id }, 'pending')), 201);
  });
  app.post('/hr/business-trips/record', async (c) => {
    need(c, 'hr.write');
    const sent = await body(c);
    if (!sent.employee_id) refuse(422, 'employee_required', 'Whose trip is it?');
    // Completed trips block the days here too, unlike in a request, and the new trip skips the
    // pending state.
    check(sent, ['pending', 'approved', 'completed']);
    return c.json(shown(c, create(sent, 'approved')), 201);
  });
  app.post('/hr/business-trips/:id/action', async (c) => {
    const trip = find(tables.businessTrips, c.req.param('id'));
    const { action, notes } = await body(c);
    const [from, to] = ACTIONS[action];
    // Only the cancelling of a pending trip goes without 'hr.write': the traveller may do it, and
    // others need one of the `SEES` rights.
    if (action !== 'cancel' || trip.status !== 'pending') need(c, 'hr.write');
    else if (ownOf(c) !== trip.employee_id) need(c, ...SEES);
    if (!from.includes(trip.status))
      refuse(409, from[0] === 'pending' ? 'not_pending' : 'wrong_status', 'Changed since');
    return c.json(shown(c, Object.assign(trip, { status: to, review_notes: notes ?? trip.review_notes })));
  });
  app.get('/hr/business-trips/:id/pay-quote', (c) => {
    need(c, ...SEES, 'payroll.view_amounts');
    const answer = quote(find(tables.businessTrips, c.req.param('id')));
    return c.json({
      ...hides(c, ['amount'])(answer),
      lines: answer.lines.map((line) => hides(c, ['amount'])(line as never)),
    });
  });
}
