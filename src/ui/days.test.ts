import {
  addDays,
  businessToday,
  daysSince,
  hourOf,
  isoDay,
  isWholeMonth,
  monthLabel,
  monthRange,
  parseIso,
  readClock,
  shiftMonth,
  toLocalDateTime,
} from './days';

beforeEach(() => jest.useFakeTimers({ now: new Date(2026, 4, 17, 12) }));
afterEach(() => jest.useRealTimers());

test.each([
  ['2026-05-01T10:00:00Z', 0],
  ['2026-04-30T11:30:00Z', 0],
  ['2026-04-30T10:30:00Z', 1],
  ['2026-05-02T08:00:00Z', 0],
  [null, 0],
])('days since %s: %i', (at, days) => expect(daysSince(at, Date.parse('2026-05-01T11:00:00Z'))).toBe(days));

test.each([
  ['2026-02-28', true],
  [' 2026-02-28 ', true],
  ['2024-02-29', true],
  ['0050-01-01', true],
  ['2026-02-29', false],
  ['2026-13-01', false],
  ['2026-00-10', false],
  ['2026-04-31', false],
  ['2026-04-00', false],
  ['2026-4-01', false],
  ['', false],
])('%j is a real day: %j', (text, real) => {
  const date = parseIso(text);
  expect(date && isoDay(date)).toBe(real ? text.trim() : null);
});

test.each([
  [new Date(2026, 4, 3), 0, '2026-05-01', '2026-05-17'],
  [new Date(2026, 4, 31), -1, '2026-04-01', '2026-04-30'],
  [new Date(2025, 0, 31), 1, '2025-02-01', '2025-02-28'],
  [new Date(2026, 0, 15), -1, '2025-12-01', '2025-12-31'],
  [new Date(2026, 4, 3), 1, '2026-06-01', '2026-05-17'],
])('the month of %s moved by %i', (date, offset, from, to) => {
  expect(monthRange(date, offset)).toEqual({ from, to });
});

test.each([
  ['2026-04-01', '2026-04-30', true],
  ['2026-05-01', '2026-05-17', true],
  ['2026-05-01', '2026-05-31', false],
  ['2026-04-02', '2026-04-30', false],
  ['2026-04-01', 'soon', false],
])('%s to %s is a whole month: %j', (from, to, whole) => {
  expect(isWholeMonth({ from, to })).toBe(whole);
});

test('days and months move over the ends of months and years', () => {
  expect(addDays('2026-03-01', -1)).toBe('2026-02-28');
  expect(addDays('2026-12-31', 1)).toBe('2027-01-01');
  expect(shiftMonth('2026-01', -1)).toBe('2025-12');
  expect(shiftMonth('2026-11', 14)).toBe('2028-01');
});

test('month captions begin with a capital of their own language', () => {
  expect(monthLabel('2026-06-05', 'az')).toBe('İyun 2026');
  expect(monthLabel('2026-06-05', 'ru')).toBe('Июнь 2026');
  expect(monthLabel('2026-06-05', 'en')).toBe('June 2026');
  expect(monthLabel('soon', 'en')).toBe('May 2026');
});

test('the business day is already the next one when the evening is late in London', () => {
  jest.setSystemTime(new Date('2026-05-17T19:59:00Z'));
  expect(businessToday()).toBe('2026-05-17');
  jest.setSystemTime(new Date('2026-05-17T20:00:00Z'));
  expect(businessToday()).toBe('2026-05-18');
});

test('a server instant becomes a day with a time on the clock of the phone', () => {
  const at = new Date(2026, 4, 1, 9, 5);
  expect(toLocalDateTime(at.toISOString())).toBe('2026-05-01T09:05');
  expect(toLocalDateTime('')).toBe('');
  expect(toLocalDateTime('tomorrow afternoon')).toBe('tomorrow afterno');
});

test.each([
  ['6:00', '06:00'],
  [' 23:59 ', '23:59'],
  ['0930', '09:30'],
  ['24:00', null],
  ['6:0', null],
  ['06:00:00', null],
  ['6.00', null],
])('the time "%s" is %s', (text, time) => expect(readClock(text)).toBe(time));

test('an hour of a day is on the clock of the phone, also over the end of a month', () => {
  expect(new Date(hourOf(addDays('2026-01-31', 1), '09'))).toEqual(new Date(2026, 1, 1, 9));
});
