/*
 * Fills the leave ledger and the requests with examples by way of the same functions that the real
 * actions use. Personal rights are stored first, because entitle reads them when it counts the
 * days of a year. Then come the yearly entitlements and what was taken of them, a chain of
 * movements for the first employee, and requests in different states. People are picked by their
 * place among the active employees, of whom there must be at least nine.
 */
import type { Company } from '../company';
import { day, type Row } from '../kit';
import { calendarOf } from './calendar';
import { entitle } from './leaveBalances';
import { requestsOf } from './leaveRequests';

/** Two years of leave: what everybody had, took and asked for. The first employee has seen every kind of movement. */
export function tellLeave(company: Company) {
  const { tables, books } = company;
  const { leave } = books;
  const { submit, decide } = requestsOf(company);
  const thisYear = Number(day().slice(0, 4));
  // The cast hides a missing type, so ANNUAL, REST and SICK must already be in the table.
  const typeOf = (code: string) => tables.leaveTypes.find((one) => one.code === code) as Row;
  const [annual, rest] = [typeOf('ANNUAL'), typeOf('REST')];
  const staff = tables.employees.filter((one) => one.active);

  const rights = {
    prior_experience_years: '0',
    leave_single_father: false,
    leave_extra_days: '0',
    leave_extra_reason: null,
  };
  // What is passed as more wins over the defaults. The row has the employee's own id, by which
  // entitlementOf finds it.
  const own = (one: Row, more: object) =>
    tables.leaveRights.push({
      ...{ id: one.id, leave_base_category: null, leave_children_under_14: 0, leave_disabled_child: false },
      ...{ ...rights, ...more },
    });
  // Base 30 days for a SPECIALIST. The two children add 2 more only if the employee is a woman or
  // marked as a single father.
  own(staff[0], { leave_base_category: 'SPECIALIST', prior_experience_years: '7.5', leave_children_under_14: 2 });
  own(staff[1], { leave_base_category: 'WORKER', leave_extra_days: '2', leave_extra_reason: 'Ağır əmək şəraiti' });
  own(staff[5], { leave_children_under_14: 2 });

  for (const [i, one] of staff.entries())
    for (const year of [thisYear - 1, thisYear]) {
      // Nobody gets days for a year before they were hired.
      if (Number(one.hired_at.slice(0, 4)) > year) continue;
      entitle(company, one, year);
      const place = { employee_id: one.id, leave_type_id: annual.id, year };
      // Read after entitle, so that it includes the days just given.
      const total = leave.left(one.id, annual.id, year);
      const taken = { tx_type: 'LEAVE_TAKEN', effective_date: `${year}-07-14`, source_type: 'leave_request' };
      // Last year is used up, except that every fourth person keeps 3 days: of 30 days, i = 0
      // takes 27 and i = 1 takes 30. This year stays untouched.
      if (year < thisYear) leave.write({ ...place, ...taken, amount: -(total - (i % 4 ? 0 : 3)) });
    }

  const [first] = staff;
  const place = {
    employee_id: first.id,
    leave_type_id: rest.id,
    year: thisYear - 1,
    effective_date: `${thisYear - 1}-12-30`,
  };
  // The chain below runs 4, 5.5, 5, 4, 5, 2 and ends at 0; the 3 days carried out come back as the
  // opening movement of this year.
  leave.write({ ...place, tx_type: 'OPENING', amount: 4, notes: 'base 4', effective_date: `${thisYear - 1}-01-01` });
  leave.write({ ...place, tx_type: 'ACCRUAL', amount: 1.5, source_ref: `${thisYear - 1}-11` });
  leave.write({ ...place, tx_type: 'ADJUSTMENT', amount: -0.5, notes: 'set by HR: səhv yazılıb' });
  leave.write({ ...place, tx_type: 'ENCASHMENT', amount: -1, source_type: 'unused_vacation' });
  leave.write({ ...place, tx_type: 'ENCASHMENT_REVERSAL', amount: 1, source_type: 'unused_vacation' });
  leave.write({ ...place, tx_type: 'CARRY_FORWARD', amount: -3 });
  leave.write({ ...place, tx_type: 'EXPIRY', amount: -2 });
  leave.write({ ...place, year: thisYear, tx_type: 'CARRY_FORWARD', amount: 3, effective_date: `${thisYear}-01-01` });
  // Takes 1.5 days of a type for which nothing was given here, as an example of a balance below
  // zero.
  const owes = { employee_id: staff[2].id, leave_type_id: rest.id, year: thisYear };
  leave.write({ ...owes, tx_type: 'LEAVE_TAKEN', amount: -1.5, source_ref: 'M-1998', source_type: 'leave_request' });

  const me = { id: '' };
  // open adds the place of the first working day to from: if day 3 is a Saturday and Monday is
  // worked, it gives 5. It looks 13 days ahead, so a working day must lie within them.
  const { daysOf, works } = calendarOf(company);
  /** The first working day from then on, as days from today. */
  const open = (from: number) => from + daysOf(day(from), day(from + 12)).findIndex(works);
  const ask = (one: Row, type: Row, from: number, until: number, more: object = {}) =>
    submit(
      {
        ...{ employee_id: one.id, leave_type_id: type.id, start_date: day(from), end_date: day(until) },
        ...{ half_day: false, use_previous_periods: false, reason: null, ...more },
      },
      me,
      false,
    );
  decide(ask(staff[1], annual, -25, -19), 'approve');
  decide(ask(first, rest, open(3), open(3)), 'reject', { notes: 'Həmin gün inventarizasiya var' });
  decide(ask(first, annual, 60, 62), 'cancel');
  // Kept in a variable because it is decided twice: only a request that has been approved can go
  // through cancel-approved.
  const given = ask(first, annual, 40, 44, { reason: 'Bakıdan kənara' });
  decide(given, 'approve');
  decide(given, 'cancel-approved', { reason: 'Xəstələnib' });
  ask(staff[6], typeOf('SICK'), -1, 1); // of this year on any day
  // This and the requests after it get no decision here.
  ask(staff[4], annual, 12, 21, { reason: 'Ailə ilə səyahət' });
  ask(staff[8], annual, 14, 27); // from the days of two years
  ask(first, rest, open(20), open(20), { half_day: true, reason: 'Həkimə getmək' });
}
