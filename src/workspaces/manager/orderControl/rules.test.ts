import { renderHook } from '@testing-library/react-native';
import { useFeaturesStore } from '@/core/features';
import { telUrl } from '@/core/phone';
import { initI18n } from '@/i18n/i18n';
import type { AlertLogEntry, ReorderCustomer, ReorderSettings } from '../orderControl';
import {
  alertDays,
  type IntervalForm,
  intervalChanges,
  intervalForm,
  isTime,
  orderRouteFor,
  tidyTime,
  useAlertLogText,
  useReorderLabel,
} from './rules';

beforeAll(() => initI18n());

test('a due order is told by its day', () => {
  const label = renderHook(useReorderLabel).result.current;
  const due = (expected_date: string | null) =>
    label({ status: 'due', days_late: 0, expected_date } as ReorderCustomer, '2026-12-31');
  expect(['2026-12-31', '2027-01-01', '2026-12-30', null].map(due)).toEqual([
    'Bu gün gözlənilir',
    'Sabah gözlənilir',
    'Gözlənilən gün keçib',
    'Gözlənilən gün keçib',
  ]);
});

test.each<[Partial<AlertLogEntry>, string, string | null]>([
  [{ kind: 'snooze', until: '2026-05-02', days_late: 3 }, 'Təxirə salınıb', '02.05.2026 tarixinədək'],
  [{ kind: 'snooze', days_late: 2, by_name: 'Elçin' }, 'Təxirə salınıb', '2 gün · Elçin'],
  [{ kind: 'snooze', days_late: 0, reason: 'təmir' }, 'Təxirə salınıb', '«təmir»'],
  [{ kind: 'single', days_late: 4 }, 'Gecikmə xəbərdarlığı', '4 gün gecikib'],
  [{ kind: 'order_arrived', days_late: 4, reason: 'SF-1' }, 'Sifariş gəlib', 'SF-1'],
  [{ kind: 'fax' }, 'Bildiriş', null],
])('%j in the history of alerts', (entry, title, detail) => {
  const inWords = renderHook(useAlertLogText).result.current;
  expect(inWords({ sent_at: '', ...entry } as AlertLogEntry)).toMatchObject({ title, detail });
});

test('a phone number is dialled without what people write into it', () => {
  expect(telUrl('+994 (50) 123-45-67')).toBe('tel:+994501234567');
  expect(telUrl('+994 050 123 45 67')).toBe('tel:+994501234567');
  expect(telUrl('50 123 45 67')).toBe('tel:0501234567');
  expect(telUrl('050 123 45 6')).toBe('tel:050123456'); // another 0 would call abroad
});

test('an order begins in the field only for those who work there', () => {
  const from = (moduleRoutes: string[]) => {
    useFeaturesStore.setState({ moduleRoutes });
    return orderRouteFor('c', 'A & B');
  };
  expect(from(['/field'])).toEqual({ pathname: '/field/order', params: { customer: 'c', name: 'A & B' } });
  expect(from(['/manager'])).toEqual({ pathname: '/manage/customers/[id]', params: { id: 'c' } });
});

const settings: ReorderSettings = {
  interval_days: 10,
  interval_source: 'suggested',
  tolerance_days: 1,
  alert_enabled: true,
  notify_manager: false,
  notify_expeditor: false,
  repeat_every_days: 7,
};
const form = (change: Partial<IntervalForm> = {}) => ({ ...intervalForm({ settings }), ...change });

test('the recipients of a customer without an interval are both, whatever is stored', () => {
  expect(form()).toMatchObject({ manager: false, expeditor: false, repeat: 'once' });
  expect(intervalForm({ settings: { ...settings, interval_days: null } })).toMatchObject({
    interval: '',
    manager: true,
    expeditor: true,
  });
});

test.each<[Partial<IntervalForm>, object | null]>([
  [{}, { interval_days: 10, interval_source: 'suggested', tolerance_days: 1, repeat_every_days: null }],
  [
    { interval: '90', grace: '10', repeat: '3' },
    { interval_days: 90, tolerance_days: 10, repeat_every_days: 3 },
  ],
  [{ interval: '' }, { interval_days: null, tolerance_days: 1 }],
  [{ interval: '0' }, null],
  [{ interval: '91' }, null],
  [{ grace: '11' }, null],
  [{ grace: '' }, null],
])('with %j the interval is saved as %j', (change, saved) => {
  const changes = intervalChanges(form(change));
  if (saved) expect(changes).toMatchObject(saved);
  else expect(changes).toBeNull();
  if (change.interval === '') expect(changes).not.toHaveProperty('interval_source');
});

test('the days of the alerts follow from the last order', () => {
  const typed = form({ interval: '2', grace: '1', repeat: '2' });
  expect(alertDays('2024-01-30', typed)).toMatchObject({
    expected: '2024-02-01',
    alert: '2024-02-03',
    repeats: ['2024-02-05', '2024-02-07', '2024-02-09'],
  });
  expect(alertDays(null, typed)).toBeNull();
  expect(alertDays('2024-01-30', form({ interval: '' }))).toBeNull();
});

test.each([
  ['930', '09:30', true],
  [' 0930 ', '09:30', true],
  ['9.30', '09:30', true],
  ['24:00', '24:00', false],
  ['9:7', '9:7', false],
  ['', '', false],
])('the time "%s" is read as "%s"', (typed, tidied, valid) => {
  expect(tidyTime(typed)).toBe(tidied);
  expect(isTime(tidyTime(typed))).toBe(valid);
});
