/*
 * Fills business trips, timesheets and correction requests with examples covering this month and
 * the two before. Locked periods and special days are set first, then trips, then the timesheets,
 * which are built around both. An employee's place in the whole staff list, inactive people
 * included, decides which status and which oddities their sheets get. These places therefore
 * differ from those in the leave examples, which count active employees only.
 */
import { monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { day, later, past, type Row, uuid } from '../kit';
import { type Entry, sheetsOf } from './monthSheets';
import { tripsOf } from './trips';

/**
 * Picked by place modulo 8, so places 0 and 8 are both APPROVED and place 5 has no sheet for the
 * open month. Place 1 is made a DRAFT further down.
 */
const STATUSES = ['APPROVED', 'SUBMITTED', 'RETURNED', 'DRAFT', 'REOPENED', 'NOT_STARTED', 'APPROVED', 'APPROVED'];

/**
 * Who has worked when: the last month is decided and locked, the one before is still open with a timesheet in each status,
 * and in this month some have begun.
 */
export function tellWork(company: Company) {
  const { tables } = company;
  const { filled, rowOf, daysOf } = sheetsOf(company);
  const { create } = tripsOf(company);
  const month = (n: number) => shift(monthOf(day()), n);
  // In a month of March these are March, February and January.
  const [now, last, open] = [month(0), month(-1), month(-2)];
  const staff = tables.employees;
  // Finds an employee through the id of their user, so the key must be the one the person was
  // created with. The cast hides a missing match.
  const byUser = (key: string) => staff.find((one) => one.user_id === uuid(`person ${key}`)) as Row;

  tables.timesheetPeriods = [{ id: last, locked: true, reason: 'Əmək haqqı üçün' }];
  // Days set by hand override weekends and weekdays alike, so the 14th and 15th are rest days
  // wherever they fall.
  tables.calendarDays.push(
    { id: `${open}-14`, kind: 'PUBLIC_HOLIDAY', note: 'Seçki günü' },
    { id: `${open}-15`, kind: 'TRANSFERRED_REST', note: 'Nazirlər Kabinetinin qərarı' },
  );

  // What is in more comes last and replaces the defaults, such as a null allowance or another trip
  // type.
  const trip = (one: Row, from: string, until: string, destination: string, status: string, more: object = {}) =>
    create(
      {
        ...{ employee_id: one.id, trip_type: 'DOMESTIC', destination, purpose: 'Müştərilərlə görüş' },
        ...{ start_date: from, end_date: until, daily_allowance: '90.00', advance_amount: null, ...more },
      },
      status,
    );
  // The same person gets a worked day on the 7th in everything, so that work and an approved trip
  // meet on one date.
  trip(staff[1], `${open}-06`, `${open}-08`, 'Gəncə', 'approved');
  trip(staff[13], `${last}-10`, `${last}-11`, 'Şəki', 'completed', { purpose: null }); // a month of his earnings is missing
  trip(staff[17], `${last}-16`, `${last}-19`, 'Tbilisi', 'approved', {
    trip_type: 'INTERNATIONAL',
    advance_amount: '300.00',
  });
  trip(staff[3], day(-40), day(-39), 'Quba', 'rejected', { review_notes: 'Büdcədə yoxdur' });
  trip(staff[2], day(9), day(10), 'Lənkəran', 'cancelled');
  trip(byUser('cashier'), day(12), day(13), 'Sumqayıt', 'pending', { daily_allowance: null });
  trip(staff[8], day(6), day(8), 'Naxçıvan', 'pending');

  /** A month in which all that the checks look for has happened. */
  function everything(one: Row): Record<string, Entry> {
    const entries: Record<string, Entry> = filled(one, open);
    // Taken before any change, so the places below count the filled days only and not the weekend
    // day added later.
    const dates = Object.keys(entries);
    const weekend = daysOf(one, open).find(({ kind }) => kind === 'WEEKEND')?.date as string;
    // Seven days with 3 hours of overtime each, 21 hours in all.
    for (const date of dates.slice(6, 13))
      entries[date] = { ...entries[date], quantities: { ONSHORE_HOURS: '8', ONSHORE_OVERTIME_MINUTES: '180' } };
    // Leaves the last filled day without an entry.
    delete entries[dates.at(-1) as string];
    entries[weekend] = { work_type: 'ONSHORE', quantities: { ONSHORE_HOURS: '5' }, note: 'İnventarizasiya' };
    // Comes after the overtime loop, so the 7th keeps these plain 8 hours even if the loop has
    // touched it.
    entries[`${open}-07`] = { work_type: 'ONSHORE', quantities: { ONSHORE_HOURS: '8' }, note: null };
    return entries;
  }
  later(tables, 'timesheets', () =>
    staff.flatMap((one, i) => {
      // Inactive people get no sheets but still use up a place, so the numbering stays that of the
      // staff list.
      if (!one.active) return [];
      const rows: Row[] = [];
      // Compared as text, so "-31" stands for the end of any month, also a shorter one. Place 12
      // is left without a sheet for this month.
      if (one.hired_at <= `${last}-31` && i !== 12) {
        const entries = filled(one, last);
        const some = Object.keys(entries)[4];
        // Places 1, 5, 9 and so on get 2 hours of overtime and 2 night hours on their fifth filled
        // day, if they have one.
        if (some && i % 4 === 1)
          entries[some].quantities = {
            ...entries[some].quantities,
            ONSHORE_OVERTIME_MINUTES: '120',
            ONSHORE_NIGHT_HOURS: '2',
          };
        rows.push(rowOf(one, last, { status: 'LOCKED', entries, submitted_at: past(-20) }));
      }
      const status = i === 1 ? 'DRAFT' : STATUSES[i % STATUSES.length];
      if (one.hired_at <= `${open}-31` && status !== 'NOT_STARTED') {
        const entries: Record<string, Entry> = i === 1 ? everything(one) : filled(one, open);
        const [returned] = Object.keys(entries);
        const reason =
          { RETURNED: 'Həmin gün növbədə deyildiniz', REOPENED: 'Gecə saatları yazılmayıb' }[status] ?? null;
        // RETURNED also marks the first entry as the one sent back; REOPENED has its reason on the
        // sheet only.
        if (status === 'RETURNED' && returned)
          Object.assign(entries[returned], { approval_state: 'RETURNED', return_reason: reason });
        // A draft has not been handed in, so it has no time of submission.
        const submitted_at = status === 'DRAFT' ? null : past(-30);
        rows.push(rowOf(one, open, { status, entries, submitted_at, return_reason: reason }));
      }
      if (one.id === byUser('cashier').id) rows.push(rowOf(one, now, { entries: filled(one, now, day(-2)) }));
      if (one.id === byUser('agent').id)
        rows.push(rowOf(one, now, { status: 'SUBMITTED', entries: filled(one, now), submitted_at: past(-1) }));
      return rows;
    }),
  );

  // One correction falls in the locked month, two in the open one, where places 6 and 7 have
  // APPROVED sheets. Their position in this list makes the id.
  tables.timesheetCorrections = [
    [byUser('cashier'), `${last}-05`, { work_type: 'ONSHORE', quantities: { ONSHORE_HOURS: '10' } }, 'Növbə uzandı'],
    [staff[6], `${open}-03`, { work_type: 'REMOTE', quantities: { ONSHORE_HOURS: '8' } }, 'Evdən işləmişəm'],
    [staff[7], `${open}-10`, { work_type: 'NON_WORKING' }, 'Xəstə idim'],
  ].map(([one, work_date, requested_entry, reason], i) => ({
    ...{ id: uuid(`correction ${i}`), employee_id: (one as Row).id, work_date, requested_entry, reason },
    status: 'PENDING',
  }));
}
