import { act, fireEvent, screen } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import { useAuthStore } from '@/core/session';
import { i18n, initI18n } from '@/i18n/i18n';
import { DocDateField } from './docDate';

beforeAll(() => initI18n());
beforeEach(() => jest.useFakeTimers({ now: new Date('2026-05-17T20:30:00Z') })); // already the 18th in Baku
afterEach(() => jest.useRealTimers());

function show(perms: string[], value = '') {
  useAuthStore.setState({ claims: { sub: 'u', tid: 't', role: 'cashier', perms } });
  const picked = jest.fn();
  renderRouter({ index: () => <DocDateField doc="cash_entry" value={value} onChange={picked} /> });
  return picked;
}

test('without the permission the date stands at the business day', () => {
  show(['backdate.sales_order']);
  fireEvent.press(screen.getByLabelText(/18.05.2026/));
  expect(screen.queryByLabelText('2026-05-17')).toBeNull();
  expect(screen.getByText(i18n.t('bd.no_perm_hint'))).toBeTruthy();
});

test('with it an earlier day can be picked, a later one not', () => {
  const picked = show(['backdate.cash_entry']);
  expect(screen.queryByText(i18n.t('bd.backdated_hint'))).toBeNull();
  fireEvent.press(screen.getByLabelText(/18.05.2026/));
  fireEvent.press(screen.getByLabelText('19.05.2026'));
  fireEvent.press(screen.getByLabelText('11.05.2026'));
  expect(picked.mock.calls).toEqual([['2026-05-11']]);
});

test('an earlier day is pointed out', () => {
  show(['*'], '2026-05-11');
  expect(screen.getByText(i18n.t('bd.backdated_hint'))).toBeTruthy();
});

test('a form that stays open over midnight shows the new day', () => {
  show(['*']);
  act(() => jest.advanceTimersByTime(24 * 60 * 60 * 1000));
  expect(screen.getByLabelText(/19.05.2026/)).toBeTruthy();
});
