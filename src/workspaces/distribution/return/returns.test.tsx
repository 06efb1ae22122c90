import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { press, startAs } from 'demo/user';
import { renderRouter } from 'expo-router/testing-library';
import DepositReturnRequestScreen from '@/app/(app)/field/deposit-return';
import ReturnRequests from '@/app/(app)/manage/distribution/return-requests';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { checkReturn, EMPTY, goodsOf, startOf } from './form';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});

const asked = () => company.tables.depositReturns.filter((row) => row.reason === 'Satılmır');

test('goods are asked back once though the answer is lost, and leave the shop when that is approved', async () => {
  const { stores, customers } = company.tables;
  const store = stores.find((one) => stores.filter((other) => other.customer_id === one.customer_id).length === 1)!;
  const customer = customers.find((one) => one.id === store.customer_id)!;
  const [goods] = company.books.deposits.shelf({ store_id: store.id });
  company.tables.depositReturns.length = 0;
  renderRouter(
    { 'field/index': () => null, 'field/deposit-return': DepositReturnRequestScreen },
    {
      initialUrl: `/field/deposit-return?customer=${customer.id}`,
    },
  );
  const field = await screen.findByLabelText(goods.product_name);
  await act(async () => void fireEvent.changeText(field, '2'));
  await act(async () => void fireEvent.changeText(screen.getByLabelText('Səbəb'), ' Satılmır '));
  company.faults.next({ kind: 'drop', match: `POST /field/customers/${customer.id}/deposit-return-requests` });
  await press('Sorğu göndər');
  await waitFor(() => expect(phone.alerts.at(-1)?.title).toBe('Sorğu göndərildi'));
  expect(asked()).toHaveLength(1);
  expect(asked()[0].lines).toMatchObject([{ product_id: goods.product_id, qty: '2' }]);

  screen.unmount();
  renderRouter(
    { 'manage/distribution/return-requests': ReturnRequests },
    {
      initialUrl: '/manage/distribution/return-requests',
    },
  );
  await press('Təsdiqlə');
  await act(async () => phone.alerts.at(-1)?.buttons?.at(-1)?.onPress?.());
  await screen.findByText('Sorğu yoxdur');
  const left = company.books.deposits.shelf({ store_id: store.id }).find((row) => row.product_id === goods.product_id);
  expect(left?.on_hand).toBe(goods.on_hand - 2);
});

test.each([
  ['1.2', [{ product_id: 'p', qty: '1.2' }]],
  ['1,25', { over: expect.objectContaining({ free: 1.2 }) }],
  ['1..2', { unreadable: expect.objectContaining({ product_id: 'p' }) }],
  ['', 'nothing'],
])('of 2.3 kg with 1.1 asked for, "%s"', (text, expected) => {
  const row = { store_id: 's', store_name: 'S', product_id: 'p', on_hand: '2.3', value: '1' };
  const request = {
    id: 'r',
    status: 'pending',
    store_id: 's',
    warehouse_id: 'w',
    lines: [{ product_id: 'p', qty: '1.1' }],
  };
  const goods = goodsOf({ goods: [row], warehouses: [], lines: [], requests: [request] }, 's');
  expect(checkReturn(goods, { ...EMPTY, warehouse: 'w', reason: 'x', qty: { p: text } })).toEqual(expected);
});

test('a request sent again goes only where goods are still taken', () => {
  const request = { id: 'r', status: 'rejected', store_id: 's', warehouse_id: 'old', placement_id: 'gone', lines: [] };
  const source = { goods: [], lines: [], requests: [request], warehouses: [{ id: 'new', name: 'N' }] as never };
  expect(startOf(source, 'r')).toMatchObject({ store: 's', warehouse: null, placement: null });
});
