import { dayTitle, groupByDay } from './dayGroups';
import { periodRange } from './periods';

test.each([
  ['today', '2026-03-01', '2026-03-01', '2026-03-01'],
  ['yesterday', '2026-03-01', '2026-02-28', '2026-02-28'],
  ['week', '2026-12-21', '2026-12-21', '2026-12-21'], // a Monday
  ['week', '2026-12-27', '2026-12-21', '2026-12-27'], // a Sunday
  ['month', '2026-12-23', '2026-12-01', '2026-12-23'],
  ['last_month', '2026-01-31', '2025-12-01', '2025-12-31'],
  ['last_month', '2028-03-31', '2028-02-01', '2028-02-29'],
  ['year', '2026-12-23', '2026-01-01', '2026-12-23'],
  ['decade', '2026-12-23', '2026-12-23', '2026-12-23'],
])('%s on %s is from %s to %s', (period, today, from, to) => {
  expect(periodRange(period, today)).toEqual({ from, to });
});

test('days are those of Baku, each once, in the order in which they come', () => {
  const times = ['2026-12-22T22:30:00Z', '2026-12-22T10:00:00Z', '2026-12-23T05:00:00Z'];
  expect(groupByDay(times, (at) => at)).toEqual([
    { day: '2026-12-23', rows: [times[0], times[2]] },
    { day: '2026-12-22', rows: [times[1]] },
  ]);
  expect(dayTitle('2026-12-01', '2026-12-23', 'cəmi')).toBe('01.12.2026 · CƏMİ');
});
