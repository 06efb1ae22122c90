import { screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import SalesHistory from '@/app/(app)/manage/sales/history';
import SalesOrders from '@/app/(app)/manage/sales/orders/index';
import { initI18n } from '@/i18n/i18n';
import { presetRange } from './periods';

beforeAll(() => initI18n());

test.each([
  ['any', '2026-05-17', '', ''],
  ['today', '2026-05-17', '2026-05-17', '2026-05-17'],
  ['week', '2026-05-17', '2026-05-11', '2026-05-17'], // a Sunday
  ['month', '2026-05-01', '2026-05-01', '2026-05-01'],
])('the period "%s" on %s', (period, today, from, to) => expect(presetRange(period, today)).toEqual([from, to]));

describe('a list', () => {
  let company: Company;
  let asked: string[];
  const calls = (path: string) => asked.filter((url) => new URL(url).pathname.endsWith(path));
  beforeEach(async () => {
    company = await startAs('owner');
    const send = globalThis.fetch;
    asked = [];
    globalThis.fetch = (input, init) => {
      asked.push(String(input));
      return send(input, init);
    };
  });

  test('of orders counts anew for another status, not for another source', async () => {
    renderRouter({ 'manage/sales/orders': SalesOrders }, { initialUrl: '/manage/sales/orders?status=submitted' });
    await screen.findByText('Status: Təsdiq gözləyir');
    await press(/^Portal \d/);
    await waitFor(() => expect(calls('/sales-orders').at(-1)).toContain('source=portal'));
    expect(calls('/sales-orders/counts')).toHaveLength(1);
    await press('Sıfırla');
    await waitFor(() => expect(calls('/sales-orders/counts')).toHaveLength(2));
    expect(calls('/sales-orders').at(-1)).toMatch(/source=portal$/);
  });

  test('of sales shows no totals of an earlier filter', async () => {
    renderRouter({ 'manage/sales/history': SalesHistory }, { initialUrl: '/manage/sales/history' });
    const { sales, pastSales, archivedSales } = company.tables;
    await screen.findByText(String(sales.length + pastSales.length + archivedSales.length));
    company.faults.next({ kind: 'status', match: 'GET /sales/totals' });
    await press('Ödəniş');
    await press('Nağd');
    await waitFor(() => expect(calls('/sales/totals').at(-1)).toContain('payment_method=cash'));
    expect(screen.getAllByText('—')).toHaveLength(3);
  });
});
