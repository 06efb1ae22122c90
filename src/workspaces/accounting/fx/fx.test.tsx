import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { appOf, pressButton, startAs, told } from 'demo/user';
import FxOpenItemsScreen from '@/app/(app)/manage/finance/fx/open-items';
import FxRevaluationScreen from '@/app/(app)/manage/finance/fx/revaluation/index';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { addDays, dmy, today } from '@/ui/days';
import type { FxOpenItem } from '../revaluation';
import { netByCurrency } from './items';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

const open = appOf(
  { 'manage/finance/fx/open-items': FxOpenItemsScreen, 'manage/finance/fx/revaluation/index': FxRevaluationScreen },
  '/manage/finance/fx/',
);
const monthEnd = () => addDays(`${today().slice(0, 7)}-01`, -1);
const postLabel = () => `${dmy(monthEnd())} qiymətləndirməsini keçir`;
const postButton = () => screen.findByRole('button', { name: postLabel() });

test('what is open in a currency is what customers owe less what suppliers get', () => {
  const item = (item_type: FxOpenItem['item_type'], open_fc: string, booked_azn: string, currency_code = 'USD') =>
    ({ item_type, open_fc, booked_azn, currency_code }) as FxOpenItem;
  const items = [
    item('receivable', '100.10', '170.17'),
    item('cash', '5', '8.5', 'RUB'),
    item('payable', '7', '13', 'EUR'),
    item('payable', '40.00', '68.00'),
  ];
  expect(netByCurrency(items)).toEqual([
    { currency: 'USD', foreign: 60.1, manats: 102.17 },
    { currency: 'EUR', foreign: -7, manats: -13 },
  ]);
});

test('a revaluation whose answer is lost is posted once, for the end of last month', async () => {
  const before = company.tables.fxRuns.length;
  open('revaluation');
  await waitFor(async () => expect(await postButton()).toBeEnabled());
  company.faults.next({ kind: 'drop', match: 'POST /fx/revaluations' });
  await pressButton(postLabel());
  await act(async () => pressAlert('Keçir'));
  await told(/^MF-1002 keçirildi/);
  await screen.findByText('Seçilən gün üçün qiymətləndirmə artıq keçirilib');
  expect(await postButton()).toBeDisabled();
  expect(company.tables.fxRuns).toHaveLength(before + 1);
  expect(company.tables.fxRuns[0].run_date).toBe(monthEnd());
});

test('balances that did not load are not told to be missing', async () => {
  company.faults.next({ kind: 'status', status: 500, match: 'GET /fx/cash-balances' });
  open('open-items?type=payable');
  await screen.findByText('Yenidən cəhd et');
  expect(screen.queryByText(/Öz mühasibat hesabı olan/)).toBeNull();
  await screen.findByText(/Təchizatçıya borc · /);
  expect(screen.queryByText(/Müştəri borcu · /)).toBeNull();
});
