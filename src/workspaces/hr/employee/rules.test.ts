import { i18n, initI18n } from '@/i18n/i18n';
import { formatBasis } from '../leave/basis';
import type { SalaryComponent } from '../organisation';
import { bodyOf, FORMS, isReady, isUnreadable, type Section, type Side, sectionOf, startOf } from './forms';

beforeAll(() => initI18n());

const component = (id: string, method: string) => ({ id, name: id, method, active: true }) as SalaryComponent;
const side = {
  employee: { id: 'e', name: 'E', employment_status: 'ACTIVE', active: true },
  components: [component('fuel', 'FIXED_AMOUNT'), component('bonus', 'PERCENT_OF_BASE')],
  leaveTypes: [
    { id: 'sick', code: 'SICK', is_active: true, annual_entitlement_days: '0', accrues_monthly: false },
    { id: 'year', code: 'ANNUAL', is_active: true, annual_entitlement_days: '21', accrues_monthly: false },
  ],
} as unknown as Side;
const sent = (section: Section, typed: object) => bodyOf(FORMS[section], { ...startOf(section, side), ...typed });

test.each<[Section, object, object]>([
  ['components', { component_id: 'bonus', amount: '80', percent: '10' }, { amount: '80', percent: '0.1' }],
  [
    'bank',
    { bank_name: ' X ', iban: 'AZ12 3456' },
    { bank_name: ' X ', iban: 'AZ123456', swift_bic: null, is_primary: false },
  ],
  ['alimony', { rate: '' }, { rate: '0', fixed_amount: null }],
  ['alimony', { alimony_type: 'FIXED', fixed_amount: '180,5' }, { rate: null, fixed_amount: '180.5' }],
  ['reduced', { category: 'PREGNANCY' }, { feeding_breaks: false, children_under_18_months: 1, daily_norm_mon: null }],
  [
    'reduced',
    { break_minutes_per_3h: '', children_under_18_months: '0' },
    { break_minutes_per_3h: null, children_under_18_months: 0 },
  ],
  [
    'schedule',
    { work_start: '' },
    { work_start: null, break_minutes: 60, work_days: '1111100', standard_hours_day: '8' },
  ],
  ['contracts', { notice_period_days: '' }, { notice_period_days: 0, end_date: null, notes: null }],
  ['unused-vacation', { days: '3' }, { days: '3', leave_type_id: 'year', deduct_balance: true }],
  ['unused-vacation', { days: '3', deduct_balance: '' }, { leave_type_id: null, deduct_balance: false }],
])('what is sent of the form "%s" with %j', (section, typed, body) => expect(sent(section, typed)).toMatchObject(body));

test('a form is ready once it has what it needs; what is no number stops it', () => {
  const values = startOf('status', side);
  expect(values.status).toBe('ON_LEAVE');
  expect(isReady(FORMS.status, values)).toBe(true);
  expect(isReady(FORMS.status, { ...values, status: 'TERMINATED', reason: ' ' })).toBe(false);
  const salary = startOf('compensation', side);
  expect(isReady(FORMS.compensation, salary)).toBe(false);
  expect(isUnreadable(FORMS.compensation, { ...salary, monthly_base_salary: '12.3.4' }, side)).toBe(true);
  expect([undefined, 'x', 'constructor', 'bank'].map(sectionOf)).toEqual([
    ...['unused-vacation', 'unused-vacation', 'unused-vacation', 'bank'],
  ]);
});

test('a figure out of sight neither stops the form nor goes out when it is no number', () => {
  const values = { ...startOf('components', side), component_id: 'fuel', percent: '1..2', amount: '80' };
  expect(isUnreadable(FORMS.components, values, side)).toBe(false);
  expect(sent('components', values)).toMatchObject({ amount: '80', percent: null });
  expect(isUnreadable(FORMS.components, { ...values, component_id: 'bonus' }, side)).toBe(true);
});

test('how a number of days came about, in the coded form and in older words', () => {
  const { t } = i18n;
  const parts = `+2 ${t('mobile.hr2.w.elig.basis.seniority', { years: '7,5' })} × 6/12 (${t('mobile.hr2.w.elig.basis.hired', { date: '01.07.2025' })})`;
  expect(formatBasis('base:21:WORKER|seniority:2:7.5|prorate:6:2025-07-01')).toBe(
    `${t('mobile.hr2.w.elig.cat_short.WORKER')}: 21 ${parts}`,
  );
  expect(formatBasis('base 21 + seniority +2 (7.5 yrs) × 6/12 (hired 2025-07-01)')).toBe(
    `${t('mobile.hr2.w.elig.basis.base')}: 21 ${parts}`,
  );
  expect(formatBasis('set by HR: a:b|c')).toBe(t('mobile.hr2.w.elig.basis.hr', { reason: 'a:b|c' }));
  expect(formatBasis('accrues monthly')).toBe(t('mobile.hr2.w.elig.basis.accrues'));
  expect([formatBasis('something new'), formatBasis(null)]).toEqual(['something new', '']);
});
