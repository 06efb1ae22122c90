import { ApiError } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import { findingText, hrErr, payDetail, payMessage, ruleErr, timesheetErr } from './errors';

beforeAll(() => initI18n());

const refusal = (detail: unknown, message = 'from the server') => new ApiError(422, message, '', detail as never);

test('why a call of staff has failed', () => {
  const overlaps = refusal({ code: 'overlapping_leave' });
  expect(hrErr(overlaps)).toBe(i18n.t('mobile.hr2.err.overlapping_leave'));
  expect(hrErr(refusal('…', 'Insufficient Funds on 1010'))).toBe(i18n.t('mobile.hr2.err.insufficient_funds'));
  expect(hrErr(refusal({ code: 'self_approval' }, 'insufficient funds'))).toBe(i18n.t('mobile.hr2.err.self_approval'));
  expect(hrErr(new Error('x'), 'save')).toBe(i18n.t('mobile.mgmt.save_failed'));
  const taken = refusal({ code: 'duplicate_code' }, 'ANNUAL');
  expect(hrErr(taken)).toBe(i18n.t('mobile.hr2.err.duplicate_code'));
  expect(ruleErr(taken)).toBe(i18n.t('mobile.hr4.err.duplicate_code', { message: 'ANNUAL' }));
  expect(ruleErr(overlaps)).toBe(hrErr(overlaps));
});

test('a timesheet is refused for its findings, or for a day', () => {
  const found = { code: 'MISSING_REQUIRED_DAY', params: { n: 9 }, dates: ['a', 'b', 'c'], message: 'm' };
  expect(findingText(found)).toBe(i18n.t('mobile.hr2.w.ts.findings.MISSING_REQUIRED_DAY', { n: 3 }));
  expect(findingText({ code: 'NEW_ONE', message: 'said by the server' })).toBe('said by the server');
  expect(timesheetErr(refusal({ findings: [found], date: '2026-03-02' }))).toBe(findingText(found));
  expect(timesheetErr(refusal({ date: '2026-03-02', message: 'too long' }))).toBe('2026-03-02: too long');
  expect(timesheetErr(refusal({ code: 'self_approval' }))).toBe(i18n.t('mobile.hr2.err.self_approval'));
});

test.each([
  ['3 business-trip day(s) paid at average earnings, not as hours', 'trip_days', { n: 3 }],
  ['earnings history missing for 2026-01, 2026-02', 'history_missing', { months: '2026-01, 2026-02' }],
  ['Bonus: 12.50 deferred — net pay would go below zero', 'deferred', { what: 'Bonus', amount: '12.50' }],
  ['Earnings history missing for 2026-01', null, {}],
  ['three business-trip day(s) paid at average earnings, not as hours', null, {}],
])('the sentence "%s" is translated as a whole or not at all', (text, key, values) =>
  expect(payMessage(text)).toBe(key ? i18n.t(`mobile.hr2.w.msg.${key}` as never, values) : text),
);

test('a detail names what each of its sentences is about', () => {
  const { t } = i18n;
  expect(payDetail('sick pay X-17: employee is suspended; not employed in the month; odd: thing')).toBe(
    `${t('mobile.hr2.w.msg.source.sick', { no: 'X-17' })}: ${t('mobile.hr2.w.msg.suspended')}; ${t('mobile.hr2.w.msg.not_employed')}; odd: thing`,
  );
  expect(payDetail(null)).toBe('');
});
