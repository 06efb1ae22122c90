import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import TransferScreen from '@/app/(app)/manage/inventory/transfers/[id]';
import EditTransferScreen from '@/app/(app)/manage/inventory/transfers/edit';
import { i18n, initI18n } from '@/i18n/i18n';
import { newPhone, pressAlert } from '@/platform/twins/phone';
import { EMPTY, isSavable } from './form';
import { TransferForm } from './transferForm';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
});

test.each([
  [{}, ['1', '2,5'], true],
  [{}, [], false],
  [{}, ['1', '0'], false],
  [{}, ['1', ''], false],
  [{}, ['1', ','], false],
  [{}, ['12,,5'], false],
  [{ to: 'a' }, ['1'], false],
  [{ to: null }, ['1'], false],
])('with %j and the quantities %j it can be saved: %s', (place, typed, savable) => {
  const lines = typed.map((qty, i) => ({ product_id: `${i}`, name: 'Çay', unit: 'pcs', qty }));
  expect(isSavable({ ...EMPTY, from: 'a', to: 'b', ...place, lines })).toBe(savable);
});

const show = (initialUrl: string) =>
  renderRouter(
    {
      _layout: () => <Stack />,
      'manage/inventory/transfers/index': () => <Text>Siyahı</Text>,
      'manage/inventory/transfers/new': () => <TransferForm />,
      'manage/inventory/transfers/edit': EditTransferScreen,
      'manage/inventory/transfers/[id]': TransferScreen,
    },
    { initialUrl: `/manage/inventory/transfers${initialUrl}` },
  );
const answer = (text: string) => act(async () => pressAlert(text));
const pick = async ({ barcode, name_az }: Row) => {
  fireEvent.changeText(screen.getByLabelText('Ad və ya barkod'), barcode);
  await screen.findByRole('button', { name: new RegExp(barcode) });
  await pressButton(new RegExp(barcode));
  return name_az;
};
const qty = (id: string, place: string) => company.books.stock.qty(id, place);
const sample = () => {
  const { products, locations } = company.tables;
  const [main, shop] = locations;
  const goods = products.filter((one) => one.barcode && qty(one.id, main.id) > 20);
  return { main, shop, goods, transfers: company.tables.stockTransfers };
};

describe('a new form', () => {
  const open = async () => {
    const { main, shop } = sample();
    show('/new');
    await waitFor(() => expect(screen.queryByRole('progressbar')).toBeNull());
    await pressButton(/^Haradan/);
    await pressButton(main.name);
    await pressButton(/^Hara$/);
    await pressButton(shop.name);
    await screen.findByLabelText('Ad və ya barkod');
  };

  test('sends on only what was not saved before a refusal', async () => {
    const { shop, goods, transfers } = sample();
    const [a, b, c] = goods;
    const before = [a, b, c].map(({ id }) => qty(id, shop.id));
    const count = transfers.length;
    await open();
    for (const one of [a, b, c]) await pick(one);
    fireEvent.changeText(screen.getByLabelText(b.name_az), '99999');
    await pressButton('Təsdiqlə');
    const error = await screen.findByRole('alert');
    expect(error).toHaveTextContent(new RegExp(`^${b.name_az}: .* · 2 sətir yazıldı, 1 təsdiqləndi$`));
    expect([a, b, c].map(({ name_az }) => !!screen.queryByLabelText(name_az))).toEqual([false, false, true]);

    await pressButton('Təsdiqlə');
    await answer('Bağla');
    await screen.findByText('Siyahı');
    expect([a, b, c].map(({ id }, i) => qty(id, shop.id) - before[i])).toEqual([1, 0, 1]);
    expect(transfers.slice(0, transfers.length - count).map((row) => row.status)).toEqual([
      'confirmed',
      'draft',
      'confirmed',
    ]);
  });

  test('takes codes that are scanned into the search, also after a product was picked by its name', async () => {
    const [a, b, c] = sample().goods;
    await open();
    const scan = async ({ barcode, name_az }: Row, field: string | RegExp) => {
      fireEvent.changeText(screen.getByPlaceholderText(field), barcode);
      fireEvent(screen.getByPlaceholderText(field), 'submitEditing', { nativeEvent: { text: barcode } });
      await screen.findByLabelText(name_az);
    };
    await scan(a, 'Ad və ya barkod');
    await pick(b);
    await scan(c, /^Barkodu skan/);
  });

  test('makes one transfer when the answer is lost', async () => {
    const { goods, transfers } = sample();
    const count = transfers.length;
    await open();
    await pick(goods[0]);
    company.faults.next({ kind: 'drop', match: 'POST /stock-transfers' });
    company.faults.next({ kind: 'drop', match: 'POST /stock-transfers/' });
    await pressButton('Təsdiqlə');
    await answer('Bağla');
    await screen.findByText('Siyahı');
    expect(transfers).toHaveLength(count + 1);
    expect(transfers[0].status).toBe('confirmed');
  });

  test('makes one transfer when its quantity is corrected after a lost answer', async () => {
    const { shop, goods, transfers } = sample();
    const [{ id, name_az }] = goods;
    const before = [transfers.length, qty(id, shop.id)];
    await open();
    await pick(goods[0]);
    losesAnswer(company, '/stock-transfers', 'GET /stock-transfers');
    company.faults.next({ kind: 'status', match: 'GET /inventory/stock' });
    await pressButton('Təsdiqlə');
    await screen.findByText(/Cavab gəlmədi/);
    company.faults.clear();
    expect(screen.queryByText(i18n.t('mobile.inv2.tr.no_stock_at_source'))).toBeNull(); // it was looked up before
    fireEvent.changeText(screen.getByLabelText(name_az), '3');
    await pressButton('Təsdiqlə');
    await answer('Bağla');
    expect([transfers.length, qty(id, shop.id)]).toEqual([before[0] + 1, before[1] + 3]);
  });

  test('moves nothing twice when a colleague has confirmed it after a lost answer', async () => {
    const { goods, transfers } = sample();
    const count = transfers.length;
    await open();
    await pick(goods[0]);
    losesAnswer(company, '/stock-transfers', 'GET /stock-transfers');
    await pressButton('Təsdiqlə');
    await screen.findByText(/Cavab gəlmədi/);
    company.faults.clear();
    transfers[0].status = 'confirmed';
    fireEvent.changeText(screen.getByLabelText(goods[0].name_az), '3');
    await pressButton('Təsdiqlə');
    await screen.findByText(new RegExp(transfers[0].doc_no));
    expect(transfers).toHaveLength(count + 1);
  });

  test('waits for a scan that is still being looked up', async () => {
    const { shop, goods } = sample();
    const [{ id, barcode, name_az }] = goods;
    const before = qty(id, shop.id);
    await open();
    await pick(goods[0]);
    await pressButton('Skan et');
    company.faults.next({ kind: 'delay', match: 'GET /products', ms: 300 });
    fireEvent.changeText(screen.getByPlaceholderText(i18n.t('mobile.ui.scan_placeholder')), `${barcode}\n`);
    await pressButton('Təsdiqlə'); // off
    await waitFor(() => expect(screen.getByLabelText(name_az).props.value).toBe('2'));
    await pressButton('Təsdiqlə');
    await answer('Bağla');
    expect(qty(id, shop.id) - before).toBe(2);
  });

  test('keeps a scan listed that its source doesn’t have, also after the next one', async () => {
    const { main, goods } = sample();
    const none = company.tables.products.find((one) => one.barcode && qty(one.id, main.id) <= 0) as Row;
    await open();
    await pressButton('Skan et');
    for (const { barcode } of [none, goods[0]]) {
      fireEvent.changeText(screen.getByPlaceholderText(i18n.t('mobile.ui.scan_placeholder')), `${barcode}\n`);
    }
    await screen.findByLabelText(goods[0].name_az);
    expect(screen.getByRole('button', { name: none.barcode })).toBeTruthy();
  });

  test('looks again when its source could not be looked up', async () => {
    const { goods } = sample();
    company.faults.next({ kind: 'status', match: 'GET /inventory/stock' });
    await open();
    await screen.findByText(i18n.t('mobile.inv2.tr.no_stock_at_source'));
    await pick(goods[0]);
    await waitFor(() => expect(screen.queryByText(i18n.t('mobile.inv2.tr.no_stock_at_source'))).toBeNull());
    await screen.findByLabelText(await pick(goods[0]));
  });

  test('takes only what its source has, and forgets the goods with the source', async () => {
    const { main, shop, goods } = sample();
    const none = company.tables.products.find((one) => one.barcode && qty(one.id, main.id) <= 0) as Row;
    await open();
    await screen.findByLabelText(await pick(goods[0]));
    await pick(none);
    await screen.findByText(`${none.name_az}: bu məkanda yoxdur`);
    expect(screen.queryByLabelText(none.name_az)).toBeNull();

    await pressButton(/^Haradan/);
    await pressButton(main.name);
    expect(screen.getByLabelText(goods[0].name_az)).toBeTruthy();
    await pressButton(/^Haradan/);
    await pressButton(shop.name, 0); // the other place shows it, too
    expect(screen.queryByLabelText(goods[0].name_az)).toBeNull();
  });
});

test('a draft gets another product and is confirmed, though the answers are lost', async () => {
  const { goods, transfers } = sample();
  const draft = transfers.find((row) => row.status === 'draft') as Row;
  const other = goods.find(({ id }) => id !== draft.product_id) as Row;
  show(`/edit?id=${draft.id}`);
  await screen.findByLabelText('Ad və ya barkod');
  await screen.findByLabelText(await pick(other));
  company.faults.next({ kind: 'drop', match: `POST /stock-transfers/${draft.id}` });
  company.faults.next({ kind: 'dead', match: `GET /stock-transfers/${draft.id}` });
  await pressButton('Təsdiqlə');
  await screen.findByRole('alert');
  await pressButton('Təsdiqlə');
  await screen.findByText('Siyahı');
  expect(draft).toMatchObject({ status: 'confirmed', product_id: other.id, qty: '1.000' });
});

test('who corrects a draft whose confirmation had no answer learns what was moved', async () => {
  const draft = sample().transfers.find((row) => row.status === 'draft') as Row;
  show(`/edit?id=${draft.id}`);
  await screen.findByLabelText('Ad və ya barkod');
  const { name_az } = company.tables.products.find(({ id }) => id === draft.product_id) as Row;
  await screen.findByLabelText(name_az);
  losesAnswer(company, '/confirm', 'GET /stock-transfers/', 'POST /stock-transfers/');
  await pressButton('Təsdiqlə');
  await screen.findByText(/Cavab gəlmədi/);
  company.faults.clear();
  fireEvent.changeText(screen.getByLabelText(name_az), '7');
  await pressButton('Təsdiqlə');
  await screen.findByText(new RegExp(`^Artıq yazılıb: ${name_az} · ${Number(draft.qty)} `));
});

describe('the card', () => {
  test('shows what a confirmation has done to both places', async () => {
    const draft = sample().transfers.find((row) => row.status === 'draft') as Row;
    show(`/${draft.id}`);
    await screen.findByText(draft.doc_no);
    await pressButton('Təsdiqlə');
    await answer('Təsdiqlə');
    await screen.findByText(`+${Number(draft.qty)}`);
    expect(screen.getByText(`-${Number(draft.qty)}`)).toBeTruthy();
    expect(screen.queryByRole('button', { name: 'Dəyiş' })).toBeNull();
  });

  test('shows what a colleague has made of a draft', async () => {
    const draft = sample().transfers.find((row) => row.status === 'draft') as Row;
    show(`/${draft.id}`);
    await screen.findByText(draft.doc_no);
    draft.status = 'confirmed';
    await pressButton('Köçürməni ləğv et');
    await answer('Köçürməni ləğv et');
    await screen.findByText(/^Təsdiqlənmiş köçürmə ləğv olunmur/);
    expect(screen.queryByRole('button', { name: 'Köçürməni ləğv et' })).toBeNull();
  });
});
