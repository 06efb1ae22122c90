import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import { madeId } from 'demo/manufacturing/goods';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import ManufacturingLayout from '@/app/(app)/manufacturing/_layout';
import Disassemblies from '@/app/(app)/manufacturing/disassembly/index';
import NewDisassembly from '@/app/(app)/manufacturing/disassembly/new';
import Repackings from '@/app/(app)/manufacturing/repacking/index';
import NewRepacking from '@/app/(app)/manufacturing/repacking/new';
import { initI18n } from '@/i18n/i18n';
import { emptyOutput, filledOutputs, isBadOutput, outputsOf } from './convert/outputs';
import { repackingCost } from './convert/rules';

beforeAll(() => initI18n());

const open = appOf(
  {
    'manufacturing/_layout': ManufacturingLayout,
    'manufacturing/disassembly/index': Disassemblies,
    'manufacturing/disassembly/new': NewDisassembly,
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
  await type('Çıxış miqdarı', '12345670'); // scanned
  await pressButton('Qablaşdır');
  expect(await screen.findByText('Miqdar düzgün deyil.')).toBeTruthy();
  await type('Çıxış miqdarı', '');
  faults.next({ kind: 'drop', match: 'POST /manufacturing/repacking' });
  await pressButton('Qablaşdır');
  await waitFor(() => expect(there('sugar')).toBe(sugar - 2.5));
  expect(await screen.findByText('1 × Karton qutu 1 kq')).toBeTruthy();
  expect(there('box')).toBe(boxes + 1);
  expect(tables.repackings).toHaveLength(2);
});

test('outputs are sent as waste or with their product, and lines left empty are not', () => {
  const line = (change: object) => ({ ...emptyOutput(), ...change });
  const lines = [
    line({ qty: '7' }),
    line({ product: 'a', qty: '', share: '2,5' }),
    line({ product: 'b', waste: true }),
  ];
  expect(outputsOf('market', filledOutputs(lines))).toEqual([
    { output_product_id: 'a', qty: '0', cost_share: '2.5', is_waste: false },
    { output_product_id: null, qty: '1', cost_share: '0', is_waste: true },
  ]);
  const slip = line({ product: 'a', share: '2..' });
  expect([isBadOutput('percentage', slip), isBadOutput('quantity', slip)]).toEqual([true, false]);
  expect(outputsOf('quantity', [slip])[0].cost_share).toBe('0');
});

test('a product is taken apart by shares that add up, and waste gets into no warehouse', async () => {
  const { books, tables, faults } = await startAs('production-head');
  const there = (key: 'gift' | 'basket') => books.stock.qty(madeId(key), tables.locations[0].id);
  const [gifts, baskets] = [there('gift'), there('basket')];
  open('/disassembly/new');
  await pick(/^Mənbə məhsul/, 'Novruz xonçası «Xəzər»');
  await press('Faizə görə');
  await pressButton(/^Çıxış məhsul/, 0);
  await type('Axtar', 'Toxunma');
  await press('Toxunma xonça');
  fireEvent(screen.getAllByLabelText('Tullantı')[1], 'valueChange', true);
  await type('Pay %', '60', 0);
  await type('Pay %', '30', 1);
  await pressButton('Ayır');
  expect(await screen.findByText('Payların cəmi 100% olmalıdır.')).toBeTruthy();
  await type('Pay %', '40', 1);
  faults.next({ kind: 'drop', match: 'POST /manufacturing/disassembly' });
  await pressButton('Ayır');
  expect(await screen.findByText(/1 × Toxunma xonça 14,70.+1 × Tullantı 9,80/)).toBeTruthy();
  expect([there('gift'), there('basket')]).toEqual([gifts - 1, baskets + 1]);
});
