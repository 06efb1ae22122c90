import { keysOf, newKey } from '@/core/mergeRows';
import { dec, isBadNumber, num, sendDec } from '@/ui/numbers';
import type { LeaveType, LeaveTypeInput } from '../leaveTypes';

const DECIMALS = [
  'annual_entitlement_days',
  'monthly_accrual_days',
  'carry_forward_limit_days',
  'max_negative_days',
] as const;
const WHOLE = ['carry_forward_expiry_months', 'max_consecutive_days'] as const;
type Numbers = (typeof DECIMALS | typeof WHOLE)[number];
type Bracket = { key: string; min_years: string; days: string };
/** The record as it is typed: an empty number is no rule. */
export type TypeForm = Omit<LeaveTypeInput, Numbers | 'code' | 'paid' | 'seniority_brackets'> &
  Record<Numbers | 'code', string> & { brackets: Bracket[] };

export const START: TypeForm = {
  ...{ code: '', name: '', category: 'PAID', color: '#2563EB', is_active: true, allow_half_day: true },
  ...{ annual_entitlement_days: '', accrues_monthly: false, monthly_accrual_days: '', keep_balances_by_year: false },
  ...{ carry_forward_limit_days: '0', carry_forward_expiry_months: '', max_consecutive_days: '' },
  ...{ exclude_weekends: false, exclude_holidays: false, negative_balance_allowed: false, max_negative_days: '' },
  brackets: [],
};

export const newBracket = (min_years = '5', days = '2'): Bracket => ({ key: newKey(), min_years, days });

export function toForm({ id: _, paid: __, seniority_brackets, ...own }: LeaveType): TypeForm {
  const numbers = [...DECIMALS, ...WHOLE].map((name) => [name, dec(own[name])]);
  const brackets = seniority_brackets ?? [];
  const keys = keysOf(brackets, (one) => Number(one.min_years));
  return {
    ...own,
    ...(Object.fromEntries(numbers) as Record<Numbers, string>),
    code: own.code ?? '',
    brackets: brackets.map((one, i) => ({ key: keys[i], min_years: dec(one.min_years), days: dec(one.days) })),
  };
}

export const isUnreadable = (form: TypeForm) =>
  isBadNumber(...DECIMALS.map((name) => form[name])) ||
  form.brackets.some(({ min_years, days }) => Number.isNaN(num(min_years) + num(days)));

export const bracketAsSent = ({ min_years, days }: Bracket) => ({ min_years, days });
export function toBody({ brackets, ...form }: TypeForm): LeaveTypeInput {
  const decimals = DECIMALS.map((name) => [name, sendDec(form[name])]);
  const whole = WHOLE.map((name) => [name, Number(form[name]) || null]);
  return {
    ...form,
    ...(Object.fromEntries([...decimals, ...whole]) as Pick<LeaveTypeInput, Numbers>),
    code: form.code.trim() || null,
    name: form.name.trim(),
    paid: form.category !== 'UNPAID',
    seniority_brackets: brackets.length === 0 ? null : brackets.map(bracketAsSent),
  };
}

const COLORS = ['#2563EB', '#16A34A', '#DC2626', '#F59E0B', '#7C3AED', '#DB2777', '#0D9488', '#6B7280'];
/** To choose from; a type's own other colour comes first. */
export const colorsFor = (own: string) => (COLORS.includes(own) ? COLORS : [own, ...COLORS]);
