import { Stack } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { manageStackOptions } from '@/ui/header';

/** What each screen is called until it knows better. */
const TITLES: Record<string, ParseKeys> = {
  index: 'nav.hr_group',
  'employees/index': 'nav.employees',
  'employees/new': 'mobile.employees_form.new_title',
  'employees/edit': 'mobile.employees_form.edit_title',
  'employees/[id]': 'mobile.hr2.w.hr_record',
  'employees/record': 'mobile.hr2.w.hr_record',
  attendance: 'mobile.hr2.x.att.title',
  'calendar/index': 'mobile.hr2.w.nav.calendar',
  'calendar/day': 'mobile.hr2.w.day_kind',
  'calendar/holiday': 'mobile.hr2.w.new_holiday',
  'calendar/norm': 'mobile.hr2.w.norm_hours',
  'leave/index': 'mobile.hr2.leave.title',
  'leave/new': 'mobile.hr2.leave.new_title',
  'leave/types': 'mobile.hr2.w.leave_types',
  'leave/type': 'mobile.hr2.w.new_leave_type',
  'leave/balances': 'mobile.hr2.w.balances',
  'leave/balance': 'mobile.hr2.w.adjust_balance',
  'leave/jobs': 'mobile.hr2.w.accrual_year_end',
  'my/index': 'mobile.hr2.my.title',
  'my/new-leave': 'mobile.hr2.leave.new_title',
  'my/new-trip': 'mobile.hr2.w.new_trip',
  'my/timesheet': 'mobile.hr2.w.nav.my_timesheet',
  'my/correction': 'mobile.hr2.w.ts.request_change',
  'timesheets/index': 'mobile.hr2.w.nav.timesheets',
  'timesheets/[employee]': 'mobile.hr2.w.nav.timesheets',
  'org/index': 'mobile.hr2.w.nav.organization',
  'org/department': 'mobile.hr2.w.new_department',
  'org/position': 'mobile.hr2.w.new_position',
  'org/component': 'mobile.hr2.w.new_component',
  'trips/index': 'mobile.hr2.w.nav.trips',
  'trips/new': 'mobile.hr2.w.new_trip',
  'trips/pay': 'mobile.hr2.w.pay',
  'payroll/index': 'mobile.hr2.w.nav.payroll',
  'payroll/new': 'mobile.hr2.w.pr.new_run',
  'payroll/[id]': 'mobile.hr2.w.pr.run_no',
  'payroll/result': 'mobile.hr2.w.pr.how_calculated',
  'payroll/bank': 'mobile.hr2.w.pr.bank_file',
  'payroll/mark-paid': 'mobile.hr2.w.pr.mark_paid',
  'payroll/inputs': 'mobile.hr2.w.pr.inputs_loans_retro',
  'payroll/reports': 'mobile.hr2.w.pr.reports',
  'tax-payroll': 'mobile.hr2.x.tax.title',
  'advances/index': 'mobile.hr2.adv.title',
  'advances/new': 'mobile.hr2.adv.new_title',
  'salary/index': 'nav.salary_payments',
  'salary/new': 'mobile.hr2.pay.title',
  'salary-dashboard': 'mobile.hr2.x.sd.title',
  settings: 'mobile.hr2.w.nav.settings',
  'pay-rule': 'mobile.hr2.w.pr.pay_rules',
  payslips: 'mobile.hr2.x.ps.title',
  'earnings/index': 'mobile.hr2.w.nav.earnings',
  'earnings/import': 'mobile.hr2.w.import_paste',
};

export default function HrLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route: { name } }) => ({ ...manageStackOptions, title: TITLES[name] && t(TITLES[name]) })}
    />
  );
}
