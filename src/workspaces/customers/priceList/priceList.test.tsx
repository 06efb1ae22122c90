import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import PriceListScreen from '@/app/(app)/manage/customers/price-lists/[id]';
import { initI18n } from '@/i18n/i18n';
import { phone } from '@/platform/twins/phone';
import { fetchPriceLists } from '../priceLists';
import { CustomersTab } from './customersTab';
import { createPriceEdits } from './edits';
import { ProductsTab } from './productsTab';
import { ListSettingsSheet } from './settingsSheet';

let company: ReturnType<typeof startCompany>;
const done = jest.fn();

beforeAll(() => initI18n());
beforeEach(async () => {
  company = startCompany();
  await signInAs(company, 'owner');
});

/** The products that a price list begins with: those further down are drawn when the finger gets there. */
const firstOf = (list: { id: string }) => {
  const listed = company.tables.priceListItems.filter(({ id }) => id.startsWith(list.id));
  return listed.flatMap(({ id }) => company.tables.products.filter((product) => id.endsWith(product.id)));
};

test('a price typed while the others are being saved is kept', async () => {
  const [list] = company.tables.priceLists;
  const priceOf = (product: { id: string }) =>
    company.tables.priceListItems.find((item) => item.id === `${list.id}.${product.id}`)?.price;
  const [milk, yoghurt] = firstOf(list);
  const edits = createPriceEdits();
  renderRouter({ index: () => <ProductsTab listId={list.id} editable edits={edits} reloadLists={done} /> });
  const field = await screen.findByLabelText(milk.name_az);
  expect(field).toHaveDisplayValue(priceOf(milk));
  fireEvent.changeText(field, '1,2,3');
  expect(screen.getByRole('button', { name: 'Qiymətləri yadda saxla (1)' })).toBeDisabled();
  fireEvent.changeText(field, '1,9');
  fireEvent.changeText(screen.getByLabelText(yoghurt.name_az), '');
  company.faults.next({ kind: 'delay', ms: 30, match: 'PUT /price-lists' });
  fireEvent.press(screen.getByText('Qiymətləri yadda saxla (2)'));
  fireEvent.changeText(field, '1,95');
  await screen.findByText('Qiymətləri yadda saxla (1)');
  expect([priceOf(milk), priceOf(yoghurt)]).toEqual(['1.90', undefined]);
  expect(screen.getByLabelText(milk.name_az)).toHaveDisplayValue('1,95');
  expect(screen.queryByLabelText(yoghurt.name_az)).toBeNull();
});

test('a price that a colleague has changed meanwhile shows before it is replaced', async () => {
  const [list] = company.tables.priceLists;
  const [milk, yoghurt] = firstOf(list);
  const [item, other] = [milk, yoghurt].map(
    (product) => company.tables.priceListItems.find(({ id }) => id === `${list.id}.${product.id}`) as Row,
  );
  const edits = createPriceEdits();
  renderRouter({ index: () => <ProductsTab listId={list.id} editable edits={edits} reloadLists={done} /> });
  const field = await screen.findByLabelText(milk.name_az);
  fireEvent.changeText(field, '1,9');
  fireEvent.changeText(screen.getByLabelText(yoghurt.name_az), '3');
  item.price = '2.50';
  await press('Qiymətləri yadda saxla (2)');
  await screen.findByText(/^Bu arada dəyişib/);
  expect(field).toHaveDisplayValue('2.50');
  await press('Mənim yazdığımı göstər');
  await press('Qiymətləri yadda saxla (2)');
  await waitFor(() => expect([item.price, other.price]).toEqual(['1.90', '3.00']));
});

test('a customer moves here from his other list', async () => {
  const lists = await fetchPriceLists();
  const { customers } = company.tables;
  renderRouter({
    index: () => <CustomersTab listId={lists[3].id} lists={lists} editable reloadLists={done} />,
  });
  await screen.findByText('Bu siyahıda hələ müştəri yoxdur');
  fireEvent.changeText(screen.getByPlaceholderText(/müştəri axtarın/), customers[4].phone);
  await screen.findByText(`İndiki siyahısı: ${lists[2].name}`);
  fireEvent.press(screen.getByText('Bura keçir'));
  await screen.findByText('Bu siyahıdadır');
  expect(customers[4].price_list_id).toBe(lists[3].id);
  fireEvent.press(await screen.findByText('Çıxar'));
  await act(async () => phone.alerts.at(-1)?.buttons?.[1].onPress?.());
  await screen.findByText('Əsas qiymətləri ödəyir');
  expect(customers[4].price_list_id).toBeNull();
});

test('an import names the codes it does not know, and a list in use is only made inactive', async () => {
  const [list] = await fetchPriceLists();
  const [milk] = company.tables.products;
  const codes = Array.from({ length: 12 }, (_, i) => `yox-${i}`);
  phone.files['file:///prices.csv'] = ['kod,qiymət', `${milk.barcode},2.05`, ...codes.map((c) => `${c},1`)].join('\n');
  phone.picked = { uri: 'file:///prices.csv', name: 'prices.csv', mimeType: 'text/csv' };
  const then = { onClose: done, onChanged: done, onImported: done, onUnsure: done, onDeleted: jest.fn() };
  renderRouter({ index: () => <ListSettingsSheet visible list={list} {...then} /> });
  fireEvent.press(await screen.findByText('Qiymətləri Excel-dən yüklə'));
  await screen.findByText(`Yazılan qiymətlər: 1. Bu kodlarla məhsul tapılmadı: ${codes.slice(0, 10).join(', ')}`);

  fireEvent.press(screen.getByText('Sil'));
  await act(async () => phone.alerts.at(-1)?.buttons?.[1].onPress?.());
  await screen.findByText(/ona görə silinmədi/);
  expect(screen.getByLabelText('Siyahı aktivdir')).toHaveProp('on', false);
  expect(company.tables.priceLists[0].active).toBe(false);
  expect(then.onDeleted).not.toHaveBeenCalled();
});

test('a price typed while a workbook is still on its way is kept', async () => {
  const [list] = await fetchPriceLists();
  const [milk, yoghurt] = firstOf(list);
  phone.files['file:///prices.csv'] = `kod,qiymət\n${milk.barcode},2.05`;
  phone.picked = { uri: 'file:///prices.csv', name: 'prices.csv', mimeType: 'text/csv' };
  renderRouter({ _layout: () => <Stack />, '[id]': PriceListScreen }, { initialUrl: `/${list.id}` });
  fireEvent.changeText(await screen.findByLabelText(milk.name_az), '9');
  fireEvent.press(await screen.findByLabelText('Ayarlar'));
  company.faults.next({ kind: 'delay', ms: 50, match: `POST /price-lists/${list.id}/import` });
  const load = await screen.findByText('Qiymətləri Excel-dən yüklə');
  await act(async () => void fireEvent.press(load));
  fireEvent.press(screen.getByLabelText('Bağla'));
  fireEvent.changeText(screen.getByLabelText(yoghurt.name_az), '7');
  await waitFor(() => expect(screen.getByLabelText(milk.name_az)).toHaveDisplayValue('2.05'));
  expect(screen.getByLabelText(yoghurt.name_az)).toHaveDisplayValue('7');
});

test('prices from a workbook show though no answer came, and what was typed before stays', async () => {
  const [list] = await fetchPriceLists();
  const [milk, yoghurt] = firstOf(list);
  phone.files['file:///prices.csv'] = `kod,qiymət\n${milk.barcode},2.05`;
  phone.picked = { uri: 'file:///prices.csv', name: 'prices.csv', mimeType: 'text/csv' };
  renderRouter({ _layout: () => <Stack />, '[id]': PriceListScreen }, { initialUrl: `/${list.id}` });
  fireEvent.changeText(await screen.findByLabelText(yoghurt.name_az), '7');
  await press('Ayarlar');
  company.faults.next({ kind: 'drop', match: `POST /price-lists/${list.id}/import` });
  await press('Qiymətləri Excel-dən yüklə');
  await screen.findByText(/^Cavab gəlmədi/);
  await waitFor(() => expect(screen.getByLabelText(milk.name_az)).toHaveDisplayValue('2.05'));
  expect(screen.getByLabelText(yoghurt.name_az)).toHaveDisplayValue('7');
});
