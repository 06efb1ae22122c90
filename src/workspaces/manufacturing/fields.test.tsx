import { screen } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { useState } from 'react';
import { View } from 'react-native';
import { initI18n } from '@/i18n/i18n';
import { ChoiceField } from './choiceField';
import { ProductChoice, ProductField, type ProductLine, ProductQtyLines, productLine } from './productField';

beforeAll(() => initI18n());

/** Opens a field and finds a product by its name. */
async function choose(field: string, product: string, nth = -1) {
  await pressButton(field, nth);
  await type(/^Axtar/, product);
  await press(product);
}
let lines: ProductLine[] = [];
function Form() {
  const [parts, setParts] = useState([productLine()]);
  const [center, setCenter] = useState<string | null>('gone');
  const [all, setAll] = useState<string | null>(null);
  lines = parts;
  return (
    <ProductChoice>
      <View>
        <ProductQtyLines lines={parts} onChange={setParts} productLabel="Hissə" qtyLabel="Miqdar" addLabel="Əlavə et" />
        <ProductField title="Məhsul" value={all} onChange={setAll} none="Bütün məhsullar" />
        <ChoiceField from="work_centers" title="Mərkəz" value={center} onChange={setCenter} none="—" own="Köhnə soba" />
      </View>
    </ProductChoice>
  );
}

test('one sheet serves all product fields, and a choice that is no longer offered keeps its name', async () => {
  const company = await startAs('planner');
  const [yeast, walnut] = ['Quru maya', 'Qoz ləpəsi'].map((name) =>
    company.tables.products.find((one) => one.name_az === name),
  );
  appOf({ index: Form })('/');
  await screen.findByText('Köhnə soba');
  await press('Əlavə et');
  await choose('Hissə', 'Quru maya', 0);
  await choose('Hissə', 'Qoz ləpəsi');
  await type('Miqdar', '0,0125', 0);
  expect(lines).toMatchObject([{ product_id: yeast?.id, qty: '0,0125' }, { product_id: walnut?.id }]);
  await choose('Məhsul: Bütün məhsullar', 'Quru maya');
  expect(await screen.findByRole('button', { name: 'Məhsul: Quru maya' })).toBeTruthy();
});

test('another user gets no list of the one before; one that did not come is asked for again by a tap', async () => {
  const company = await startAs('inspector');
  company.faults.next({ kind: 'status', status: 500, message: 'Server məşğuldur', match: 'GET /products/picker' });
  appOf({ index: Form })('/');
  await screen.findAllByText(/Server məşğuldur/);
  await pressButton(/^Hissə/, 0);
  await choose('Hissə', 'Quru maya', 0);
  expect(lines[0].product_id).toBe(company.tables.products.find((one) => one.name_az === 'Quru maya')?.id);
});

test('a place that has been closed keeps its name where it was chosen, and is not offered', async () => {
  const company = await startAs('production-head');
  const closed = company.tables.locations.find(({ active }) => !active) as Row;
  const Places = () => (
    <View>
      <ChoiceField from="places" title="Köhnə" value={closed.id} onChange={() => {}} none="—" />
      <ChoiceField from="places" title="Yeni" value={null} onChange={() => {}} none="—" />
    </View>
  );
  appOf({ index: Places })('/');
  expect(await screen.findAllByText(closed.name)).toHaveLength(1);
  await pressButton(/^Yeni/);
  expect(await screen.findByText('Mərkəzi anbar')).toBeTruthy();
  expect(screen.getAllByText(closed.name)).toHaveLength(1);
});
