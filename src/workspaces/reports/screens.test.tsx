import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, scrollToEnd, startAs } from 'demo/user';
import { useState } from 'react';
import { Text } from 'react-native';
import ConsignmentReports from '@/app/(app)/manage/reports/consignment';
import ReportsHub from '@/app/(app)/manage/reports/index';
import MonthEndReport from '@/app/(app)/manage/reports/month-end';
import ProfitReport from '@/app/(app)/manage/reports/profit';
import SalesReport from '@/app/(app)/manage/reports/sales';
import { initI18n } from '@/i18n/i18n';
import type { ReportDays } from './days';
import { useReport } from './report/useReport';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});
const open = appOf(
  {
    index: ReportsHub,
    sales: SalesReport,
    profit: ProfitReport,
    'month-end': MonthEndReport,
    consignment: ConsignmentReports,
    'manage/sales/[id]': () => null,
    days: Days,
  },
  '/',
);

const DAYS: Record<string, ReportDays> = {
  May: { date_from: '2026-05-01', date_to: '2026-05-31' },
  backwards: { date_from: '2026-06-09', date_to: '2026-06-01' },
  June: { date_from: '2026-06-01', date_to: '2026-06-09' },
};
const load = jest.fn(async ({ date_from }: ReportDays) => `figures from ${date_from}`);
function Days() {
  const [name, setName] = useState('May');
  const { data, asked } = useReport(DAYS[name], load);
  return (
    <>
      {Object.keys(DAYS).map((one) => (
        <Text key={one} onPress={() => setName(one)}>
          {one}
        </Text>
      ))}
      <Text>{`${data} until ${asked.date_to}`}</Text>
    </>
  );
}

test('days in the wrong order ask for nothing, and the figures keep the days that they are for', async () => {
  open('days');
  await screen.findByText('figures from 2026-05-01 until 2026-05-31');
  await press('backwards');
  expect(screen.getByText('figures from 2026-05-01 until 2026-05-31')).toBeTruthy();
  expect(load).toHaveBeenCalledTimes(1);
  await press('June');
  await screen.findByText('figures from 2026-06-01 until 2026-06-09');
});

test('the sales of a report grow by twenty; a list that did not come says so and is asked for again', async () => {
  company.faults.next({ kind: 'status', match: 'GET /sales' });
  open('sales');
  await scrollToEnd();
  await press('Yenidən cəhd et');
  await press('Son 30 gün');
  const rows = async () => {
    await scrollToEnd();
    return screen.getAllByText(/^\d\d\.\d\d\.\d{4} \d\d:\d\d/).length;
  };
  const left = async () => Number(/\d+/.exec((await screen.findByText(/^Daha \d+ göstər$/)).props.children));
  await waitFor(async () => expect(await rows()).toBe(20));
  const first = await left();
  await press(/^Daha/);
  await waitFor(() => expect(screen.getByText(`Daha ${first - 20} göstər`)).toBeTruthy());
  expect(await rows()).toBe(40);
});

test('one line of the profit is open at a time, and another question closes it', async () => {
  open('profit');
  await press('Son 30 gün');
  const openExpenses = async () => {
    await press('Digər xərclər');
    await scrollToEnd();
    await screen.findAllByText('Xərc');
  };
  await openExpenses();
  await press('Qaytarmalar');
  await screen.findAllByText(/^QT-/);
  expect(screen.queryByText('Xərc')).toBeNull();
  await press('Son 90 gün');
  await waitFor(() => expect(screen.queryByText(/^QT-/)).toBeNull());

  await openExpenses();
  await act(async () => void fireEvent(screen.getByLabelText('ƏDV ilə'), 'valueChange', false));
  await screen.findByText('Ümumi satış');
  expect(screen.queryByText('Xərc')).toBeNull();
});

test('the hub offers what its reader may open, and debts by branch where there are branches', async () => {
  open('');
  await screen.findByText('Filial üzrə borc');
  expect(screen.getByText('Pul axını')).toBeTruthy();
  screen.unmount();

  company = await startAs('category-manager');
  company.tables.settings[0].customer_branches_enabled = false;
  open('');
  await screen.findByText('Məhsul üzrə satış və marja');
  expect(screen.getAllByRole('button')).toHaveLength(1);
});

test('a table never stands under another tab; cancelled receipts are no money received', async () => {
  open('consignment');
  await screen.findAllByText(/^Ayın əvvəlində depozit/);
  company.faults.next({ kind: 'dead', match: 'GET /ar/receipts' });
  await press('Alınan pul');
  await screen.findByText('Yenidən cəhd et');
  expect(screen.queryByText(/^Ayın əvvəlində depozit/)).toBeNull();
  await press('Yenidən cəhd et');
  await screen.findAllByText(/^Qəbul edib/);
  for (const payment of company.tables.payments) payment.status = 'cancelled';
  await press('Depozit hərəkəti', 0);
  await press('Alınan pul');
  await screen.findByText('Bu dövr üçün məlumat yoxdur');
});

test('a source of sales that was chosen can be taken back though its figures do not come', async () => {
  open('month-end');
  await screen.findByText('Müştəri portalı');
  company.faults.next({ kind: 'dead', match: 'GET /reports/month-end' });
  await press('Müştəri portalı');
  await screen.findByText('Yenidən cəhd et');
  expect(screen.getAllByText('…')).toHaveLength(3);
  await press('Müştəri portalı');
  await screen.findByText('Satılıb və çatdırılıb');
  expect(screen.queryByText('…')).toBeNull();
});
