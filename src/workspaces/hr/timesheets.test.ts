import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { shiftMonth } from '@/ui/days';
import { fromDay, toInput, withType } from './timesheet/day';
import {
  approveTimesheets,
  decideTimesheet,
  fetchTimesheet,
  fetchTimesheetBoard,
  saveDays,
  submitTimesheet,
} from './timesheets';
import { fetchOwnTrips, fetchTrips, reviewTrip, submitTrip } from './trips';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('clerk');
});
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const month = shiftMonth(day().slice(0, 7), -2); // the earliest one that is open
const own = { employee: null, month };
const employeeOf = (key: string): Row => {
  const person = company.people.find((one) => one.key === key);
  return company.tables.employees.find((one) => one.user_id === person?.id) as Row;
};

test('a day says what was typed, and one without work keeps its note alone', () => {
  const typed = {
    work_type: 'ONSHORE',
    hours: '8,5',
    night: '',
    ot: '90',
    meal: true,
    transport: false,
    note: '',
  } as const;
  const worked = { date: '2026-03-02', work_type: 'ONSHORE', note: null };
  const quantities = { ONSHORE_HOURS: '8.5', ONSHORE_OVERTIME_MINUTES: '90', MEAL_ALLOWANCE_DAYS: '1' };
  expect(toInput('2026-03-02', typed)).toEqual({ ...worked, quantities });
  expect(toInput('2026-03-02', withType({ ...typed, note: 'Xəstə' }, 'NON_WORKING'))).toEqual({
    ...worked,
    ...{ work_type: 'NON_WORKING', quantities: {}, note: 'Xəstə' },
  });
  expect(toInput('2026-03-02', withType(typed, ''))).toEqual({ date: '2026-03-02', clear: true });
  expect(['2', '2..'].map((night) => withType({ ...typed, night }, 'BUSINESS_TRIP').night)).toEqual(['2', '']);
});

test('a month is filled in, submitted and approved by somebody else, each step once though its answer is lost', async () => {
  const sheet = await fetchTimesheet(own);
  const open = sheet.days.filter((one) => one.editable && one.scheduled);
  const row = { ...fromDay(open[0]), work_type: 'REMOTE', hours: '7', night: '', ot: '', note: 'Evdən' } as const;
  await saveDays(own, [toInput(open[0].date, row)]);
  const saved = (await fetchTimesheet(own)).days.find((one) => one.date === open[0].date);
  expect(fromDay(saved as never)).toEqual(row);

  loses(`POST /hr/my/timesheet`);
  expect((await submitTimesheet(own, ' Tamamdır '))?.status).toBe('SUBMITTED');
  const me = employeeOf('clerk').id;
  const { timesheet_id } = await fetchTimesheet(own);

  await signInAs(company, 'timekeeper');
  const back = { action: 'return', dates: [open[0].date], reason: 'Saatları yoxlayın' } as const;
  loses('POST /hr/timesheets');
  await decideTimesheet(timesheet_id as string, me, month, back);
  const returned = await fetchTimesheet({ employee: me, month });
  expect([returned.status, returned.return_reason]).toEqual(['RETURNED', back.reason]);

  await signInAs(company, 'clerk');
  await submitTimesheet(own);
  await signInAs(company, 'timekeeper');
  loses('POST /hr/timesheets/bulk-approve');
  expect((await approveTimesheets([timesheet_id as string], month)).approved).toHaveLength(1);
  expect((await fetchTimesheetBoard(month)).rows.find((one) => one.employee_id === me)?.status).toBe('APPROVED');
});

test('nobody approves the own month', async () => {
  const { id } = employeeOf('timekeeper');
  await signInAs(company, 'timekeeper');
  await submitTimesheet(own);
  const { timesheet_id } = await fetchTimesheet(own);
  const approval = decideTimesheet(timesheet_id as string, id, month, { action: 'approve' });
  await expect(approval).rejects.toMatchObject({ code: 'self_approval' });
});

test('a trip is asked for once and approved once', async () => {
  const before = (await fetchOwnTrips()).length;
  const [start_date, end_date] = [day(40), day(42)];
  loses('POST /hr/business-trips');
  await submitTrip({ destination: 'Şəki', trip_type: 'DOMESTIC', start_date, end_date, purpose: null });
  const trips = await fetchOwnTrips();
  expect(trips).toHaveLength(before + 1);
  const asked = trips.find((one) => one.destination === 'Şəki');

  await signInAs(company, 'hr-head');
  loses('POST /hr/business-trips');
  await reviewTrip(asked as never, 'approve');
  expect((await fetchTrips({ status: 'approved' })).map((one) => one.id)).toContain(asked?.id);
});
