import { initI18n } from '@/i18n/i18n';
import type { GanttBlock } from './board';
import type { MpsRow, MpsWeek } from './mps';
import { blockTone, daysOf, isMovable, rangeFor, rangeLabel, step } from './plan/board';
import { changesOf, hasBadQty, withoutSaved } from './plan/forecasts';
import { evalOk, hintOf, specLimit } from './quality/specs';
import { isDue, pmLabel } from './service/texts';

beforeAll(() => initI18n());

test.each([
  ['5', null, '5', true],
  ['5', null, '4,99', false],
  [null, '12,5', '12.6', false],
  ['0', null, '-1', false],
  ['', '', '7', true],
  ['5', '6', '', null],
  ['5', '6', 'çox', null],
])('within %s and %s, "%s" is %s', (min, max, typed, ok) => expect(evalOk({ min, max }, typed)).toBe(ok));

test.each([
  ['1', '2.50', 'kg', '1 - 2.5 kg'],
  ['0', null, 'kg', '≥ 0 kg'],
  [null, '2', null, '≤ 2'],
  [null, '', 'kg', 'kg'],
  [null, null, null, ''],
])('the limits %s and %s in %s are written "%s"', (min, max, unit, text) =>
  expect(specLimit({ min, max, unit })).toBe(text),
);

test('one measurement outside its limits speaks against the whole check', () => {
  expect(
    [
      [true, null, false],
      [true, null],
      [true, true],
    ].map(hintOf),
  ).toEqual(['fail', 'fill', 'pass']);
});

test.each([
  ['250.000', 30, 'hər 250 saatdan bir'],
  [null, 27, 'hər 27 gündən bir'],
  ['0', 28, 'ayda bir'],
  [null, 31, 'ayda bir'],
  [null, 0, ''],
])('a service after %s hours or %s days is called "%s"', (pm_interval_hours, pm_interval_days, text) =>
  expect(pmLabel({ pm_interval_hours, pm_interval_days })).toBe(text),
);
test.each([
  ['250', '250.0', true],
  ['250', '249.9', false],
  [null, '9000', false],
])('of every %s hours, %s have passed', (pm_interval_hours, hours_since_service, due) =>
  expect(isDue({ pm_interval_hours, hours_since_service })).toBe(due),
);

describe('forecasts', () => {
  const week = (week_start: string, forecast: string, forecast_manual: boolean) =>
    ({ week_start, forecast, forecast_manual }) as MpsWeek;
  const rows = [{ product_id: 'p', weeks: [week('w1', '14.000', false), week('w2', '12.500', true)] }] as MpsRow[];
  test.each([
    ['a number for the own one of the server', { w1: '10,5' }, [['w1', '10.5']]],
    ['what is there already', { w1: '', w2: '12,5' }, []],
    ['a cleared one', { w2: ' ' }, [['w2', null]]],
  ])('%s', (_, typed, sent) =>
    expect(changesOf(rows, { p: typed }).map(({ week_start, qty }) => [week_start, qty])).toEqual(sent),
  );
  test('one that is no quantity is found, and what was typed during a save is kept', () => {
    const changes = changesOf(rows, { p: { w1: '3', w2: '' } });
    expect(hasBadQty(changes)).toBe(false);
    expect(hasBadQty(changesOf(rows, { p: { w1: '3..' } }))).toBe(true);
    expect(withoutSaved({ p: { w1: '35', w2: '' } }, changes)).toEqual({ p: { w1: '35' } });
  });
});

describe('the board', () => {
  const day = (date: number, month = 1, hour = 0) => new Date(2027, month - 1, date, hour);
  test('a week begins on Monday, and the month after the 31st is the next one', () => {
    const sunday = rangeFor('week', day(31, 1, 15));
    expect(sunday).toEqual({ start: day(25), end: day(1, 2) });
    expect(rangeLabel('week', sunday)).toBe('25.01 – 31.01.2027');
    expect(rangeFor('month', step('month', day(31), 1))).toEqual({ start: day(1, 2), end: day(1, 3) });
  });

  const block = (id: string, start: Date, end: Date, more: Partial<GanttBlock> = {}): GanttBlock => ({
    ...{ id, kind: 'operation', work_center_id: 'a', name: id, status: 'pending', late: false },
    ...{ start: start.toISOString(), end: end.toISOString(), ...more },
  });
  test('work over midnight stands under both days, and what ends at midnight under one', () => {
    const blocks = [
      block('night', day(26, 1, 22), day(27, 1, 2)),
      block('evening', day(26, 1, 20), day(27)),
      block('elsewhere', day(26, 1, 9), day(26, 1, 10), { work_center_id: 'gone' }),
      block('other', day(28, 1, 9), day(28, 1, 10), { work_center_id: 'b' }),
    ];
    const work_centers = ['b', 'a'].map((id) => ({ id, name: id, code: id }));
    const shown = (center: string | null) =>
      daysOf({ blocks, work_centers }, rangeFor('week', day(26)), center).map((one) => [
        one.day.slice(8),
        ...one.centers.flatMap((at) => at.blocks.map(({ id }) => id)),
      ]);
    expect(shown(null)).toEqual([
      ['26', 'evening', 'night'],
      ['27', 'night'],
      ['28', 'other'],
    ]);
    expect(shown('b')).toEqual([['28', 'other']]);
  });
  test.each([
    [{ kind: 'maintenance', late: true }, 'grey', false],
    [{ status: 'in_progress', late: true }, 'red', true],
    [{ status: 'done', late: true }, 'green', false],
    [{ status: 'cancelled' }, 'blue', false],
  ])('%j is %s', (more, tone, movable) => {
    const one = block('x', day(1), day(2), more);
    expect([blockTone(one), isMovable(one)]).toEqual([tone, movable]);
  });
});
