import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { renderRouter } from 'expo-router/testing-library';
import type { Company } from '@/../demo/company';
import { signInAs, startCompany } from '@/../demo/testing';
import FxOpenItemsScreen from '@/app/(app)/manage/finance/fx/open-items';
import FxRevaluationScreen from '@/app/(app)/manage/finance/fx/revaluation/index';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { addDays, dmy, today } from '@/ui/days';
import type { FxOpenItem } from '@/workspaces/finance/revaluation';
import { netByCurrency } from './items';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = startCompany();
  await signInAs(company, 'accountant');
  await settleScope();
});

const open = (path: string) =>
  renderRouter(
    { 'manage/finance/fx/open-items': FxOpenItemsScreen, 'manage/finance/fx/revaluation/index': FxRevaluationScreen },
    { initialUrl: `/manage/finance/fx/${path}` },
  );
const monthEnd = () => addDays(`${today().slice(0, 7)}-01`, -1);
const postButton = () => screen.findByRole('button', { name: `${dmy(monthEnd())} qiymətləndirməsini keçir` });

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
  const button = await postButton();
  await waitFor(() => expect(button).toBeEnabled());
  company.faults.next({ kind: 'drop', match: 'POST /fx/revaluations' });
  await act(async () => void fireEvent.press(button));
  await act(async () => phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toMatch(/^MF-1002 keçirildi/));
  await screen.findByText('Bu gün üçün qiymətləndirmə artıq keçirilib');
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
