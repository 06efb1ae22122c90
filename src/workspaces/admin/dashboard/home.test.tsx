import { screen } from '@testing-library/react-native';
import { appOf, press, pressButton, startAs } from 'demo/user';
import Dashboard from '@/app/(app)/manage/index';
import { initI18n } from '@/i18n/i18n';

beforeAll(() => initI18n());

const open = appOf({ 'manage/index': Dashboard, 'manage/sales/index': () => null });

test('figures that fail show none, and the others stand', async () => {
  const company = await startAs('owner');
  company.faults.next({ kind: 'status', match: 'GET /inventory/summary' });
  company.faults.next({ kind: 'status', match: 'GET /reports/pos-summary' });
  const app = open('/manage');
  await screen.findByLabelText('Malın dəyəri: —');
  expect(screen.getByLabelText(/^Kassada: /)).not.toHaveAccessibleName('Kassada: —');
  expect(screen.getByLabelText(/^Azalan mal: /)).toHaveAccessibleName(/\d$/);
  await press('Həftə');
  await screen.findByText(/^7 gündə [1-9]\d* satış/);
  await pressButton('Satış');
  expect(app.getPathname()).toBe('/manage/sales');
});
