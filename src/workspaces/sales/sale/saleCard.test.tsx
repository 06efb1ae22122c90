import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import SaleDetailScreen from '@/app/(app)/manage/sales/[id]';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import type { Sale, SaleReturn } from '@/workspaces/pos/till';
import { figuresOf } from './figures';

beforeAll(() => initI18n());

const line = { unit_price: '3.50', unit_cost: '2', line_discount: '0' };
const sale = {
  grand_total: '13.50',
  tenders: [
    { type: 'cash', amount: '10.1' },
    { type: 'card', amount: 3.4 },
  ],
  lines: [
    { ...line, id: 'a', qty: '3', line_discount: '0.50' },
    { ...line, id: 'b', qty: '1', unit_cost: '4.00' },
    { ...line, id: 'c', qty: '0' },
  ],
} as Sale;
const back = (refund_amount: string, lines: [string, string][], status?: string) =>
  ({ refund_amount, status, lines: lines.map(([sale_line_id, qty]) => ({ sale_line_id, qty })) }) as SaleReturn;

test.each<[string, SaleReturn[], number, number]>([
  ['nothing', [], 13.5, 3.5],
  ['a part of a line', [back('3.33', [['a', '1']])], 10.17, 2.17],
  ['a line sold at a loss', [back('3.50', [['b', '1']], 'completed')], 10, 4],
  [
    'goods that the sale did not hold',
    [
      back('1', [
        ['x', '1'],
        ['c', '2'],
      ]),
    ],
    12.5,
    3.5,
  ],
  ['what is not completed yet', [back('5', [['a', '3']], 'draft')], 13.5, 3.5],
])('after %s has come back', (_, returns, net, netProfit) => {
  expect(figuresOf(sale, returns)).toEqual({ tendered: 13.5, profit: 3.5, net, netProfit });
});

describe('the card', () => {
  let company: Company;
  const open = async (one: Row, as = 'owner') => {
    await signInAs(company, as);
    await settleScope();
    renderRouter({ 'manage/sales/[id]': SaleDetailScreen }, { initialUrl: `/manage/sales/${one.id}` });
    await screen.findAllByText(one.doc_no);
  };
  const lastEvent = (saleId: string, status: string) =>
    company.tables.fiscalEvents.filter((event) => event.sale_id === saleId).at(-1)?.status === status;
  beforeEach(() => {
    company = startCompany();
  });

  test('costs are for those who may see them', async () => {
    const [one] = company.tables.sales;
    await open(one, 'secured');
    expect(screen.queryByText(/Mənfəət|Maya dəyəri/)).toBeNull();
    screen.unmount();
    await open(one);
    expect((await screen.findAllByText(/Mənfəət/)).length).toBeGreaterThan(1);
  });

  test('a receipt that failed is asked for once, also when the answer is lost', async () => {
    const one = company.tables.sales.find(({ id }) => lastEvent(id, 'failed')) as Row;
    const before = company.tables.fiscalEvents.length;
    await open(one);
    company.faults.next({ kind: 'drop', match: `POST /sales/${one.id}/fiscal/retry` });
    await press('Yenidən göndər');
    await waitFor(() => expect(screen.queryByText('Yenidən göndər')).toBeNull());
    expect(company.tables.fiscalEvents.length).toBe(before + 1);
  });

  test('a receipt goes to a proper address only', async () => {
    await open(company.tables.sales[0]);
    await press('E-poçta');
    const field = screen.getByPlaceholderText('ad@example.com');
    for (const wrong of ['a b@c.az', 'a@b@c.az', 'a@caz']) {
      fireEvent.changeText(field, wrong);
      await press('Göndər');
      expect(phone.alerts.at(-1)?.title).toBe('E-poçt ünvanı düzgün deyil.');
    }
    fireEvent.changeText(field, ' a@c.az ');
    await press('Göndər');
    await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Çek göndərildi: a@c.az'));
  });
});
