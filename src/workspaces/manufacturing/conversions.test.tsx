import { screen, waitFor } from '@testing-library/react-native';
import { madeId } from 'demo/manufacturing/goods';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import Repackings from '@/app/(app)/manufacturing/repacking/index';
import NewRepacking from '@/app/(app)/manufacturing/repacking/new';
import { initI18n } from '@/i18n/i18n';
import { repackingCost } from './convert/rules';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/repacking/index': Repackings,
    'manufacturing/repacking/new': NewRepacking,
  },
  '/manufacturing',
);
const pick = async (field: RegExp, product: string) => {
  await pressButton(field);
  await type('Axtar', product);
  await press(product);
};

test.each([
  [{}, '2', { total: 5, unit: 2.5 }],
  [{ sourceQty: '' }, '2', { total: 3, unit: 1.5 }],
  [{ outputQty: '0' }, '2', { total: 5, unit: 0 }],
  [{ outputQty: 'x' }, null, { total: 1, unit: 0 }],
])('a repacking with %j of goods at %s costs %j', (change, price, cost) =>
  expect(repackingCost({ sourceQty: '2', outputQty: '2', packaging: '0,5', labor: '0,5', ...change }, price)).toEqual(
    cost,
  ),
);

test('goods are repacked once though the answer is lost, and only what is there', async () => {
  const { books, tables, faults } = await startAs('production-head');
  const there = (key: 'sugar' | 'box') => books.stock.qty(madeId(key), tables.locations[0].id);
  const [sugar, boxes] = [there('sugar'), there('box')];
  open('/repacking/new');
  await pressButton('Qablaşdır');
  expect(await screen.findByText('Mənbə və çıxış məhsullarını seçin.')).toBeTruthy();
  await pick(/^Mənbə məhsul/, 'Şəkər tozu, sex üçün');
  await pick(/^Çıxış məhsul/, 'Karton qutu 1 kq');
  await type('Mənbə miqdarı', '5000');
  await pressButton('Qablaşdır');
  expect(await screen.findByText(/^Şəkər tozu, sex üçün: anbarda/)).toBeTruthy();
  await type('Mənbə miqdarı', '2,5');
  await type('Çıxış miqdarı', '');
  faults.next({ kind: 'drop', match: 'POST /manufacturing/repacking' });
  await pressButton('Qablaşdır');
  await waitFor(() => expect(there('sugar')).toBe(sugar - 2.5));
  expect(await screen.findByText('1 × Karton qutu 1 kq')).toBeTruthy();
  expect(there('box')).toBe(boxes + 1);
  expect(tables.repackings).toHaveLength(2);
});
