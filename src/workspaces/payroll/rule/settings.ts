import { dotted, isBadNumber } from '@/ui/numbers';
import type { HrSettings } from '../rules';

// What the form of the payroll's settings holds, and what is sent of it.

const WHOLE = ['overtime_rounding_minutes', 'vacation_reference_months'] as const;
const DECIMAL = [
  'standard_daily_hours',
  'max_daily_hours',
  'max_monthly_overtime_hours',
  'vacation_days_per_month',
  'sick_pay_percent',
  'hard_conditions_rate',
  'life_insurance_max_share',
] as const;
const TIMES = ['night_start', 'night_end'] as const;
export type Figure = (typeof WHOLE)[number] | (typeof DECIMAL)[number];
type Typed = Figure | (typeof TIMES)[number];

type SettingsForm = Pick<HrSettings, 'payroll_basis' | 'approver_must_differ' | 'allow_backdated_leave'> &
  Record<Typed, string>;

const TYPED: readonly Typed[] = [...WHOLE, ...DECIMAL, ...TIMES];
/** "22:00:00" shows as 22:00. */
const shown = (settings: Partial<HrSettings>, name: Typed) =>
  String(settings[name] ?? '').slice(0, TIMES.includes(name as never) ? 5 : undefined);
const texts = (settings: Partial<HrSettings>) =>
  Object.fromEntries(TYPED.map((name) => [name, shown(settings, name)])) as Record<Typed, string>;

export const START: SettingsForm = {
  ...texts({}),
  ...{ payroll_basis: 'TIMESHEET', approver_must_differ: true, allow_backdated_leave: false },
};
export const toForm = (now: HrSettings): SettingsForm => ({
  ...texts(now),
  payroll_basis: now.payroll_basis,
  approver_must_differ: now.approver_must_differ,
  allow_backdated_leave: now.allow_backdated_leave,
});

export const isWhole = (name: Figure) => WHOLE.includes(name as never);
export const isUnreadable = (form: SettingsForm) => isBadNumber(...DECIMAL.map((name) => form[name]));

/** What nobody has touched goes back as it came, and so does what the form doesn't show. */
export function toBody(form: SettingsForm, now: HrSettings): HrSettings {
  const changed = TYPED.filter((name) => form[name] !== shown(now, name));
  return {
    ...now,
    payroll_basis: form.payroll_basis,
    approver_must_differ: form.approver_must_differ,
    allow_backdated_leave: form.allow_backdated_leave,
    ...Object.fromEntries(changed.map((name) => [name, dotted(form[name])])),
  };
}
