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
};

export default function HrLayout() {
  const { t } = useTranslation();
  return (
    <Stack
      screenOptions={({ route: { name } }) => ({ ...manageStackOptions, title: TITLES[name] && t(TITLES[name]) })}
    />
  );
}
