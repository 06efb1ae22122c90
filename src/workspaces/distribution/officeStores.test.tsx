import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import MoveStockScreen from '@/app/(app)/manage/distribution/move';
import NewStoreScreen from '@/app/(app)/manage/distribution/new-store';
import PlaceStockScreen from '@/app/(app)/manage/distribution/place';
import DistributionStores from '@/app/(app)/manage/distribution/stores';
import { i18n, initI18n } from '@/i18n/i18n';
import { newPhone } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'field-manager');
});

const show = (initialUrl: string) =>
  renderRouter(
    {
      _layout: () => <Stack />,
      'manage/distribution/stores': DistributionStores,
      'manage/distribution/new-store': NewStoreScreen,
      'manage/distribution/place': PlaceStockScreen,
      'manage/distribution/move': MoveStockScreen,
      'manage/distribution/store/[id]': () => <Text>Mağazanın kartı</Text>,
    },
    { initialUrl: `/manage/distribution${initialUrl}` },
  );
const button = (name: string | RegExp) => screen.getAllByRole('button', { name }).at(-1) as never;
const type = (label: string | RegExp, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);
const shelf = (store: Row) => company.books.deposits.shelf({ store_id: store.id });
const onCard = () => screen.findByText('Mağazanın kartı');

describe('goods for a shop', () => {
  const open = async (store: Row) => {
    show(`/place?store=${store.id}`);
    await waitFor(() => expect(button('Sonuncunu təkrarla')).toBeEnabled());
  };
  /** The first shop, with that limit. */
  const sample = (deposit_limit: string | null) => {
    const { placements, stores, locations } = company.tables;
    return { placements, locations, store: Object.assign(stores[0], { deposit_limit }) };
  };

  test('are placed once when the answer is lost', async () => {
    const { placements, store } = sample(null);
    const count = placements.length;
    const last = placements.find((row) => row.location_id === store.id) as Row;
    await open(store);
    await pressButton('Sonuncunu təkrarla');
    company.faults.next({ kind: 'drop', match: 'POST /consignment/placements' });
    await pressButton(/^Yola sal/);
    await onCard();
    expect(placements).toHaveLength(count + 1);
    expect(placements[0]).toMatchObject({ location_id: store.id, status: 'in_transit', total_qty: last.total_qty });
  });

  test('in place of what was sold leave out what the count has already sent', async () => {
    const { placements, store } = sample(null);
    const last = company.tables.settlements.find(
      (row) => row.location_id === store.id && row.status === 'posted',
    ) as Row;
    for (const line of last.lines) Object.assign(line, { sold_qty: '0', extra_qty: '0' });
    Object.assign(last.lines[0], { sold_qty: '4', extra_qty: '3' });
    last.extra_placement_no = placements[0].doc_no;
    await open(store);
    await pressButton('Satılanın yerinə');
    await pressButton(/^Yola sal/);
    await onCard();
    expect(placements[0].lines).toMatchObject([{ product_id: last.lines[0].product_id, qty: '1' }]);
  });

  test('never leave a closed warehouse that the field does not show', async () => {
    const { placements, locations, store } = sample(null);
    for (const row of placements) row.source_location_id = locations[5].id;
    expect(locations[5].active).toBe(false);
    await open(store);
    await pressButton('Sonuncunu təkrarla');
    await pressButton(/^Yola sal/);
    await onCard();
    expect(placements[0].source_location_id).toBe(locations[0].id);
  });

  test('are not sent at a price that nobody can read', async () => {
    const { placements, store } = sample(null);
    const count = placements.length;
    await open(store);
    await pressButton('Sonuncunu təkrarla');
    fireEvent.changeText(screen.getAllByLabelText(/: Qiymət$/)[0], '1.250,50');
    await pressButton(/^Yola sal/);
    expect(await screen.findByRole('alert')).toHaveTextContent(/: Rəqəmi düzgün yazın$/);
    expect(placements).toHaveLength(count);
  });

  test('wait for a scan that is still being looked up', async () => {
    const { placements, store } = sample(null);
    const product = company.tables.products.find(
      (row) => row.barcode && company.books.stock.qty(row.id, company.tables.locations[0].id) > 9,
    ) as Row;
    await open(store);
    await pressButton('Skan');
    company.faults.next({ kind: 'delay', match: 'GET /products', ms: 300 });
    fireEvent.changeText(screen.getByPlaceholderText(i18n.t('mobile.ui.scan_placeholder')), `${product.barcode}\n`);
    await pressButton(/^Yola sal/);
    await onCard();
    expect(placements[0].lines).toMatchObject([{ product_id: product.id, qty: '1' }]);
  });

  test('are not sent without a scan that no product has', async () => {
    const { placements, store } = sample(null);
    const count = placements.length;
    await open(store);
    await pressButton('Sonuncunu təkrarla');
    await pressButton('Skan');
    company.faults.next({ kind: 'delay', match: 'GET /products', ms: 300 });
    fireEvent.changeText(screen.getByPlaceholderText(i18n.t('mobile.ui.scan_placeholder')), '4760000009999\n');
    await pressButton(/^Yola sal/);
    expect(await screen.findByRole('alert')).toHaveTextContent(/4760000009999/);
    await waitFor(() => expect(button(/^Yola sal/)).toBeEnabled());
    expect(placements).toHaveLength(count);
  });

  test('go past the limit only with its right and a reason', async () => {
    const { placements, store } = sample('1.00');
    await open(store);
    await pressButton('Sonuncunu təkrarla');
    expect(button(/^Yola sal/)).toBeDisabled();
    await pressButton('Dərhal yerləşdir');
    expect(await screen.findByRole('alert')).toHaveTextContent(/icazə/);
    fireEvent(screen.getByLabelText('Limiti keçməyə icazə ver'), 'valueChange', true);
    type('Limiti keçməyin səbəbi', ' Bayram satışı ');
    const before = company.books.deposits.value({ store_id: store.id });
    await pressButton('Dərhal yerləşdir');
    await onCard();
    expect(placements[0]).toMatchObject({ override_reason: 'Bayram satışı', status: 'posted' });
    const after = company.books.deposits.value({ store_id: store.id });
    expect(after).toBeCloseTo(before + Number(placements[0].total_value), 2);
  });
});

test('a new shop is made once when the answer is lost', async () => {
  const { stores, customers } = company.tables;
  const count = stores.length;
  show('/new-store');
  await pressButton('Mağaza yarat');
  expect(await screen.findByRole('alert')).toHaveTextContent('Mağazanın adını yazın.');
  type('Mağazanın adı', ' Bazar ');
  type('Kod', 'ab-12 cd/ə');
  await pressButton(/^Müştəri$/);
  await pressButton(customers[0].name);
  company.faults.next({ kind: 'drop', match: 'POST /consignment/stores' });
  await pressButton('Mağaza yarat');
  await onCard();
  expect(stores).toHaveLength(count + 1);
  expect(stores.at(-1)).toMatchObject({ name: 'Bazar', code: 'AB-12CD', customer_id: customers[0].id });
});

test('goods leave a shelf once, as many as stand there, also those that the search hides', async () => {
  const { stores, locations, consignmentTransfers } = company.tables;
  const count = consignmentTransfers.length;
  const [a, b] = shelf(stores[0]);
  show(`/move?store=${stores[0].id}`);
  type(await screen.findByLabelText(a.product_name).then(() => a.product_name), String(a.on_hand + 1));
  type(b.product_name, '1,5');
  await pressButton(/^Hara$/);
  await pressButton(new RegExp(`^${locations[0].name}`));
  await pressButton('Köçür · 2 mövqe');
  expect(await screen.findByRole('alert')).toHaveTextContent(`${a.product_name}: yalnız ${a.on_hand} var`);
  type(a.product_name, String(a.on_hand));
  company.faults.next({ kind: 'drop', match: 'POST /consignment/transfers' });
  await pressButton('Köçür · 2 mövqe');
  await onCard();
  expect(consignmentTransfers).toHaveLength(count + 1);
  const left = shelf(stores[0]);
  expect(left.find((row) => row.product_id === a.product_id)).toBeUndefined();
  expect(left.find((row) => row.product_id === b.product_id)?.on_hand).toBe(b.on_hand - 1.5);
});

test.each([
  ['/new-store', 'Mağaza yarat'],
  ['/place', 'Yola sal'],
  ['/move', 'Köçür'],
])('an agent who opens %s by a link changes nothing', async (path, name) => {
  await signInAs(company, 'agent');
  show(path);
  await waitFor(() => expect(button(name)).toBeDisabled());
});

test('the longest overdue shops stand on top, and the chip counts the inactive ones, too', async () => {
  const { stores, settlements } = company.tables;
  for (const store of stores) store.next_reconcile_date = '2999-01-01';
  Object.assign(stores[2], { next_reconcile_date: settlements[0].settlement_date.replace(/^\d+/, '2020') });
  Object.assign(stores[3], {
    next_reconcile_date: settlements[0].settlement_date.replace(/^\d+/, '2019'),
    active: false,
  });
  show('/stores?filter=overdue');
  await screen.findByText('Gecikir · 2');
  const rows = screen.getAllByRole('button', { name: new RegExp(`${stores[2].name}|${stores[3].name}`) });
  expect(rows[0]).toHaveTextContent(/Aktiv deyil/);
  expect(rows[1]).toHaveTextContent(/gün gecikib/);
});
