import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, press, startAs } from 'demo/user';
import { FlatList } from 'react-native';
import ManagerDrill from '@/app/(app)/manager/[kind]';
import ManagerHome from '@/app/(app)/manager/index';
import { useFeaturesStore } from '@/core/features';
import { initI18n } from '@/i18n/i18n';
import { money } from '@/ui/format';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('manager');
});
const open = appOf({
  'manager/index': ManagerHome,
  'manager/[kind]': ManagerDrill,
  'manage/sales/[id]': () => null,
});

test('a debt leads to its customer, whose figures are his alone and stay so', async () => {
  open('/manager');
  await press('Müştərilərin borcu');
  const [first] = await screen.findAllByText(/«.+» .*arket/);
  const name = first.props.children as string;
  await press(name, 0);
  await screen.findByText(`Müştəri: ${name}`);
  const { debt_amount } = company.tables.customers.find((one) => one.name === name)!;
  await screen.findAllByText(money(debt_amount));
  expect(screen.queryByText('Təsdiqlər')).toBeNull();
});

test('a payment taken while the list is read shifts the next page, and still each shows once', async () => {
  const { payments } = company.tables;
  const take = (id: string) => payments.push({ ...payments.at(-1)!, id, created_at: new Date().toISOString() });
  for (let n = 0; n < 60; n++) take(`paid ${n}`); // early in a month the list would have a single page
  open('/manager/payments');
  const rows = () => screen.UNSAFE_getByType(FlatList).props.data as { source_id: string }[];
  await waitFor(() => expect(rows()).toHaveLength(50));
  take('new');
  await act(async () => void fireEvent(screen.UNSAFE_getByType(FlatList), 'endReached'));
  await waitFor(() => expect(rows().length).toBeGreaterThan(50));
  expect(new Set(rows().map((row) => row.source_id)).size).toBe(rows().length);
});

test('a sale opens only for those who may see it', async () => {
  const tap = async (moduleRoutes: string[]) => {
    useFeaturesStore.setState({ moduleRoutes });
    const app = open('/manager/sales');
    await press(/^Satış /, 0);
    const path = app.getPathname();
    screen.unmount();
    return path;
  };
  expect(await tap(['/manager'])).toBe('/manager/sales');
  expect(await tap(['/manager', '/manage/sales'])).toMatch(/^\/manage\/sales\//);
});
