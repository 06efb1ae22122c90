/*
 * Sets up the staff part of a company: empty tables first, then the routes and settings, then the
 * example data on top. The order carries meaning, since the later steps read what the earlier ones
 * have put into the tables.
 */
import type { Company } from '../company';
import { attendance } from './attendance';
import { workingCalendar } from './calendar';
import { tellLeave } from './exampleLeave';
import { tellWork } from './exampleWork';
import { entitle, leaveBalances } from './leaveBalances';
import { leaveRequests } from './leaveRequests';
import { leaveTypes } from './leaveTypes';
import { organisation } from './organisation';
import { payQuotes } from './payQuotes';
import { staffRecords, tellRecords } from './records';
import { fillStaff, staff } from './staff';
import { timesheets } from './timesheets';
import { trips } from './trips';

const TABLES = ['salaries', 'staffContracts', 'staffComponents', 'staffAccounts', 'schedules', 'reducedTimes'].concat(
  ...['alimonies', 'staffStatuses', 'unusedVacations', 'leaveRights', 'leaveRequests', 'businessTrips'],
);

/** The staff: who they are, their papers, their days. */
export function employees(company: Company) {
  // The parts push to and search these tables without checking that they exist.
  for (const name of TABLES) company.tables[name] = [];
  workingCalendar(company);
  organisation(company);
  leaveTypes(company);
  // A newly hired person gets annual days through entitle, which writes nothing unless an active
  // ANNUAL leave type is there.
  staff(company, (hired) => entitle(company, hired));
  staffRecords(company);
  payQuotes(company);
  leaveBalances(company);
  leaveRequests(company);
  attendance(company);
  timesheets(company);
  trips(company);
  // The examples come last: tellLeave picks employees by position and leave types by code, and
  // tellWork adds to the calendar days.
  fillStaff(company);
  tellRecords(company);
  tellLeave(company);
  tellWork(company);
}
