import { lastDay, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { day, dec, type Row, refuse, round2, sum, uuid } from '../kit';
import { calendarOf } from './calendar';
import { statusOn } from './staff';

// One month of work: what each employee has entered for each day, and what that comes to. The timesheets, their board and
// the payroll read it here. A month is a text YYYY-MM.

/** What is entered for a day. */
export type Entry = {
  work_type: string;
  quantities: Record<string, string>;
  note: string | null;
  approval_state?: string | null;
  return_reason?: string | null;
};
const OPEN = ['NOT_STARTED', 'DRAFT', 'RETURNED', 'REOPENED'];

export function sheetsOf(company: Company) {
  const { tables } = company;
  const { monthDays } = calendarOf(company);
  const settings = () => tables.hrSettings[0];
  const firstOpen = () => shift(monthOf(day()), -2);

  const isLocked = (month: string): boolean =>
    tables.timesheetPeriods.find((one) => one.id === month)?.locked ?? month < firstOpen();
  const inForce = (rows: Row[], employee: string, date: string) =>
    rows.find(
      (one) =>
        one.employee_id === employee && one.effective_from <= date && (!one.effective_to || one.effective_to >= date),
    );
  const within = (rows: Row[], employee: string, date: string, ...statuses: string[]) =>
    rows.find(
      (one) =>
        one.employee_id === employee && statuses.includes(one.status) && one.start_date <= date && one.end_date >= date,
    );

  /** The days of a month as they lie before an employee. */
  function daysOf(employee: Row, month: string) {
    const [year, number] = month.split('-').map(Number);
    return monthDays(year, number).map(({ date, kind }) => {
      const norm = kind === 'WORKING' ? 8 : kind === 'PRE_HOLIDAY_SHORT' ? 7 : 0;
      const schedule = inForce(tables.schedules, employee.id, date);
      const weekday = (new Date(date).getUTCDay() + 6) % 7;
      const employed = date >= employee.hired_at && statusOn(company, employee.id, date) !== 'TERMINATED';
      const scheduled = employed && norm > 0 && (!schedule || schedule.work_days[weekday] === '1');
      const reduced = inForce(tables.reducedTimes, employee.id, date);
      const leave = within(tables.leaveRequests, employee.id, date, 'approved');
      const full = Math.min(norm, reduced ? Number(reduced.weekly_hours_limit) / 5 : norm);
      return {
        ...{ date, kind, employed, scheduled, norm },
        expected: scheduled ? (full * (employee.fte_percent ?? 100)) / 100 : 0,
        reduced: reduced ?? null,
        leave: leave ?? null,
        trip: within(tables.businessTrips, employee.id, date, 'approved', 'completed') ?? null,
      };
    });
  }
  type Day = ReturnType<typeof daysOf>[number];

  /** What an entry comes to, by the kind of its day. */
  function derived(
    { kind, norm, expected, reduced, trip }: Day,
    { work_type, quantities }: Entry,
  ): Record<string, number> {
    const n = (code: string) => Number(quantities[code] ?? 0);
    const step = Number(settings().overtime_rounding_minutes) || 1;
    const hours = n('ONSHORE_HOURS');
    const rest = ['WEEKEND', 'TRANSFERRED_REST'].includes(kind);
    const off = kind === 'PUBLIC_HOLIDAY' || rest;
    if (trip || work_type === 'BUSINESS_TRIP') return {}; // paid by the average earnings
    return {
      ONSHORE_HOURS: off ? 0 : hours,
      ONSHORE_HOLIDAY_HOURS: kind === 'PUBLIC_HOLIDAY' ? hours : 0,
      ONSHORE_REST_DAY_HOURS: rest ? hours : 0,
      ONSHORE_OVERTIME_HOURS: round2((Math.floor(n('ONSHORE_OVERTIME_MINUTES') / step) * step) / 60),
      ONSHORE_NIGHT_HOURS: n('ONSHORE_NIGHT_HOURS'),
      FEEDING_BREAK_HOURS: reduced?.feeding_breaks && hours > 0 ? 1 : 0,
      REDUCED_TIME_HOURS: reduced && hours > 0 && !off ? round2(norm - expected) : 0,
      MEAL_ALLOWANCE_DAYS: n('MEAL_ALLOWANCE_DAYS'),
      TRANSPORT_ALLOWANCE_DAYS: n('TRANSPORT_ALLOWANCE_DAYS'),
    };
  }

  /** A day as the schedule has it. */
  const usual = ({ expected, trip }: Day, i = 1): Entry => ({
    work_type: trip ? 'BUSINESS_TRIP' : i % 11 === 6 ? 'REMOTE' : 'ONSHORE',
    quantities: { ONSHORE_HOURS: String(expected), ...(i % 11 !== 6 && !trip && { MEAL_ALLOWANCE_DAYS: '1' }) },
    note: null,
  });
  const isDue = (one: Day) => one.scheduled && (!one.leave || one.leave.half_day) && one.date <= day();
  const filled = (employee: Row, month: string, until = day()) =>
    Object.fromEntries(
      daysOf(employee, month)
        .filter((one) => isDue(one) && one.date <= until)
        .map((one, i) => [one.date, usual(one, i)]),
    );

  /** The hours that the schedule expects, without leave and trips. */
  const expected = (employee: Row, month: string): number =>
    sum(daysOf(employee, month), (one) => (one.trip || (one.leave && !one.leave.half_day) ? 0 : one.expected));

  const stored = (employee: string, month: string): Row | undefined =>
    tables.timesheets.find((one) => one.employee_id === employee && one.month === month);
  const rowOf = (employee: Row, month: string, fields: object = {}): Row => ({
    id: uuid(`timesheet ${employee.id} ${month}`),
    ...{ employee_id: employee.id, month, status: 'DRAFT', return_reason: null, comment: null },
    ...{ submitted_at: null, submitted_by: null, entries: {} as Record<string, Entry>, ...fields },
  });
  function begin(employee: Row, month: string, fields: object = {}): Row {
    const row = rowOf(employee, month, fields);
    tables.timesheets.push(row);
    return row;
  }
  /** Somebody's month. What lies before the open months was approved long ago, as the schedule had it. */
  function sheetOf(employee: Row, month: string): Row | undefined {
    const known = stored(employee.id, month);
    if (known || month >= firstOpen() || employee.hired_at > lastDay(month)) return known;
    return begin(employee, month, { status: 'LOCKED', entries: filled(employee, month) });
  }

  /** Nothing is worked on leave or after somebody has left, whatever was entered before that was known. */
  const entryOf = (sheet: Row | undefined, { date, employed, leave }: Day): Entry | undefined =>
    employed && (!leave || leave.half_day) ? sheet?.entries[date] : undefined;
  function totals(employee: Row, month: string): Record<string, number> {
    const sheet = sheetOf(employee, month);
    const all: Record<string, number> = {};
    for (const one of sheet ? daysOf(employee, month) : []) {
      const entry = entryOf(sheet, one);
      for (const [code, n] of Object.entries(entry ? derived(one, entry) : {}))
        all[code] = round2((all[code] ?? 0) + n);
    }
    return all;
  }

  /** What the checks find; a blocking one keeps the month from being submitted. */
  function findings(employee: Row, month: string) {
    const entries: Record<string, Entry> = sheetOf(employee, month)?.entries ?? {};
    const days = daysOf(employee, month);
    const dates = (fits: (one: Day, entry: Entry | undefined) => unknown) =>
      days.filter((one) => fits(one, entries[one.date])).map((one) => one.date);
    const minutes = (entry?: Entry) => Number(entry?.quantities.ONSHORE_OVERTIME_MINUTES ?? 0);
    const overtime = round2(sum(Object.values(entries), minutes) / 60);
    const limit = Number(settings().max_monthly_overtime_hours);
    const rules: [code: string, blocking: boolean, dates: string[], message: string, params?: object][] = [
      ['MISSING_REQUIRED_DAY', true, dates((one, entry) => isDue(one) && !entry), 'Working days are not filled in'],
      [
        ...(['TRIP_DAY_WORK_TYPE', true] as const),
        dates((one, entry) => one.trip && entry && entry.work_type !== 'BUSINESS_TRIP'),
        'Trip days must have the work type business trip',
      ],
      [
        ...(['WEEKEND_WORK', false] as const),
        dates((one, entry) => !one.norm && Number(entry?.quantities.ONSHORE_HOURS ?? 0) > 0),
        'Hours on rest days',
      ],
      [
        ...(['REDUCED_TIME_OVERTIME', false] as const),
        dates((one, entry) => one.reduced && minutes(entry) > 0),
        'Overtime in reduced working time',
      ],
      [
        ...(['OVERTIME_ABOVE_THRESHOLD', false] as const),
        overtime > limit ? dates((_, entry) => minutes(entry) > 0) : [],
        'Overtime above the monthly limit',
        { hours: overtime, limit },
      ],
    ];
    return rules.flatMap(([code, blocking, found, message, params = {}]) =>
      found.length > 0 ? [{ code, blocking, params, dates: found, message }] : [],
    );
  }

  const isOpen = (sheet: Row | undefined, month: string) =>
    !isLocked(month) && OPEN.includes(sheet?.status ?? 'NOT_STARTED');
  /** The month as the screens get it. */
  function shown(employee: Row, month: string, mayEdit: boolean) {
    const sheet = sheetOf(employee, month);
    const open = mayEdit && isOpen(sheet, month);
    const quantity = (all: Record<string, string | number>) =>
      Object.fromEntries(Object.entries(all).flatMap(([code, n]) => (Number(n) ? [[code, { quantity: dec(n) }]] : [])));
    return {
      timesheet_id: sheet?.id ?? null,
      employee_name: employee.name,
      status: sheet?.status ?? 'NOT_STARTED',
      period_status: isLocked(month) ? 'LOCKED' : 'OPEN',
      return_reason: sheet?.return_reason ?? null,
      overtime_rounding_minutes: Number(settings().overtime_rounding_minutes),
      totals: Object.fromEntries(
        Object.entries(totals(employee, month)).flatMap(([code, n]) => (n ? [[code, dec(n)]] : [])),
      ),
      findings: findings(employee, month),
      days: daysOf(employee, month).map((one) => {
        const entry = entryOf(sheet, one);
        const off = !!one.leave && !one.leave.half_day;
        const { ONSHORE_HOURS: _, ...made } = entry ? derived(one, entry) : ({} as Record<string, number>);
        return {
          ...{ date: one.date, kind: one.kind, scheduled: one.scheduled },
          ...{ expected_hours: dec(one.expected), calendar_norm: dec(one.norm) },
          leave: one.leave && {
            type: tables.leaveTypes.find((type) => type.id === one.leave?.leave_type_id)?.name ?? '',
            half_day: one.leave.half_day,
          },
          trip_no: one.trip?.trip_no ?? null,
          editable: open && !off && one.date <= day() && one.employed,
          entry: entry ? { ...entry, quantities: { ...quantity(made), ...quantity(entry.quantities) } } : null,
        };
      }),
    };
  }

  /** Writes days into a month that is open. */
  function write(employee: Row, month: string, days: Record<string, any>[]) {
    const sheet = sheetOf(employee, month) ?? begin(employee, month);
    if (!isOpen(sheet, month)) refuse(409, 'timesheet_closed', 'The timesheet can no longer be changed');
    const most = Number(settings().max_daily_hours);
    for (const { date, clear, ...entry } of days) {
      const at = { date, code: 'bad_day' };
      const hours = Number(entry.quantities?.ONSHORE_HOURS ?? 0);
      if (monthOf(date) !== month || date > day()) refuse(422, 'bad_day', 'Bu günə hələ yazılmır', at);
      if (!clear && !(hours >= 0 && hours <= most)) refuse(422, 'bad_hours', `Gündə ən çox ${most} saat yazılır`, at);
      if (clear) delete sheet.entries[date];
      else sheet.entries[date] = { note: null, ...entry };
    }
    return sheet;
  }

  return { isLocked, isOpen, daysOf, expected, filled, rowOf, begin, stored, sheetOf, totals, findings, shown, write };
}
