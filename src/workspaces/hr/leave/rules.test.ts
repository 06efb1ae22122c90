import { mergeRows } from '@/core/mergeRows';
import type { LeaveType } from '../leaveTypes';
import { bodyOf, daysOf, type RequestForm, START, withHalf, withStart, withType } from './request';
import { bracketAsSent, colorsFor, isUnreadable, newBracket, START as TYPE, toBody, toForm } from './type';

const TODAY = '2025-03-10';
const type = (allow_half_day: boolean) => ({ id: 't', allow_half_day }) as LeaveType;
const whole = { start: '2025-03-12', end: '2025-03-14' };

test.each<[string, Partial<RequestForm>, (form: RequestForm) => Partial<RequestForm>, string, string]>([
  ['untouched', {}, () => ({}), TODAY, TODAY],
  ['a first day after the last', whole, (form) => withStart(form, '2025-03-20', TODAY), '2025-03-20', '2025-03-20'],
  ['a first day before the last', whole, (form) => withStart(form, '2025-03-11', TODAY), '2025-03-11', '2025-03-14'],
  ['half a day', whole, (form) => withHalf(form, true), '2025-03-12', '2025-03-12'],
  [
    'another first day for half a day',
    { ...whole, half: true },
    (form) => withStart(form, '2025-03-05', TODAY),
    ...(['2025-03-05', '2025-03-05'] as const),
  ],
  ['left open over midnight', { end: '2025-03-09' }, () => ({}), TODAY, TODAY],
])('the days of a request: %s', (_, there, change, first, last) => {
  const form = { ...START, ...there };
  expect(daysOf({ ...form, ...change(form) }, TODAY)).toEqual({ first, last });
});

test('a type of whole days only ends half a day; who asks for himself names nobody and no earlier years', () => {
  const half = { ...START, ...whole, employee: 'e', half: true, previous: true, reason: ' x ' };
  expect(withType(half, type(false))).toEqual({ type: 't', half: false });
  expect(withType(half, type(true)).half).toBe(true);
  const sent = { start_date: whole.start, end_date: whole.start, half_day: true, reason: 'x' };
  expect(bodyOf(half, false, TODAY)).toMatchObject({ ...sent, employee_id: 'e', use_previous_periods: true });
  expect(bodyOf(half, true, TODAY)).toMatchObject({ ...sent, employee_id: null, use_previous_periods: false });
});

test.each([
  [
    { name: ' Yeni ' },
    { name: 'Yeni', code: null, category: 'PAID', paid: true, carry_forward_limit_days: '0', seniority_brackets: null },
  ],
  [{ category: 'UNPAID' as const }, { paid: false }],
  [
    { carry_forward_limit_days: '', max_consecutive_days: '0' },
    { carry_forward_limit_days: null, max_consecutive_days: null },
  ],
  [{ accrues_monthly: false, monthly_accrual_days: '1,5' }, { monthly_accrual_days: '1.5' }],
  [{ brackets: [newBracket()] }, { seniority_brackets: [{ min_years: '5', days: '2' }] }],
])('a leave type with %j', (typed, body) => expect(toBody({ ...TYPE, ...typed })).toMatchObject(body));

test("a colleague's change of another bracket stays", () => {
  const form = (...days: string[]) =>
    toForm({ seniority_brackets: days.map((days, i) => ({ min_years: `${5 * (i + 1)}`, days })) } as LeaveType)
      .brackets;
  const [mine] = form('3', '4');
  expect(mergeRows(form('2', '4'), [mine, form('2', '4')[1]], form('2', '6'), bracketAsSent)).toEqual(form('3', '6'));
});

test('a loaded type goes back as it came; what is no number stops it; its own colour comes first', () => {
  const { paid: _, ...sent } = toBody({ ...TYPE, name: 'x', color: '#123456', brackets: [newBracket('7.5', '3')] });
  const there = { id: 't', paid: true, ...sent, annual_entitlement_days: '21.00', carry_forward_limit_days: null };
  expect(toBody(toForm(there))).toEqual({
    ...sent,
    ...{ paid: true, annual_entitlement_days: '21', carry_forward_limit_days: null },
  });
  expect(
    [toForm(there), { ...TYPE, max_negative_days: '1.2.3' }, { ...TYPE, brackets: [newBracket('')] }].map(isUnreadable),
  ).toEqual([false, true, true]);
  expect([colorsFor('#123456')[0], colorsFor('#16A34A').length]).toEqual(['#123456', 8]);
});
