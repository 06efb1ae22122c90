import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { press, pressButton } from 'demo/user';
import { router, Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import StockCountListScreen from '@/app/(app)/manage/inventory/count';
import { replaceProducts, toProduct } from '@/core/catalog';
import { settleScope } from '@/core/scope';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert, setOnline } from '@/platform/twins/phone';
import { createCount } from '../counts';
import { CountScreen } from './countScreen';
import { keptCounts } from './kept';

let company: Company;
let id: string;

beforeAll(() => initI18n());
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
  await settleScope();
  await replaceProducts(company.tables.products.slice(0, 20).map((row) => toProduct(row as never)));
  ({ id } = await createCount(company.tables.locations[0].id, 'Rəf'));
  renderRouter({
    _layout: () => <Stack />, // the count stays open below the new product
    index: () => <CountScreen id={id} />,
    'manage/inventory/catalog/new': () => null,
  });
  await screen.findByText(/Hələ heç nə sayılmayıb/);
});

const scan = (code: string) =>
  fireEvent(screen.getByLabelText('Skan edin'), 'submitEditing', { nativeEvent: { text: code } });
/** The same code sooner is the same scan. */
const nextScan = () => act(() => jest.advanceTimersByTime(130));
const units = (text: string) => screen.findByText(text);
const withCode = (code: string) => company.tables.products.filter((product: Row) => product.barcode === code);

test('quick scans of one unknown code make one product and count each piece', async () => {
  const [tea] = company.tables.products;
  scan('7770001');
  await screen.findByText('7770001 barkodlu məhsul kataloqda yoxdur.');
  await pressButton('Naməlum məhsul kimi say');
  await units('1 MÖVQE · 1 ƏDƏD');
  await waitFor(() => expect(screen.queryByText('Naməlum məhsul kimi say')).toBeNull());
  nextScan();
  scan('7770001');
  scan('7770002');
  scan(tea.barcode);
  await units('1 MÖVQE · 2 ƏDƏD');
  await screen.findByText('7770002 barkodlu məhsul kataloqda yoxdur.');
  expect(screen.queryByText(tea.name_az)).toBeNull(); // it waits for the answer
  await pressButton('Sayma');
  await units('2 MÖVQE · 3 ƏDƏD');
  expect([withCode('7770001').length, withCode('7770002').length]).toEqual([1, 0]);
});

test('scans go on while an unknown code is asked about, and one closed without an answer is not lost', async () => {
  const [tea] = company.tables.products;
  scan('7770001');
  const inSheet = await screen.findByPlaceholderText('Skan edin');
  fireEvent(inSheet, 'submitEditing', { nativeEvent: { text: tea.barcode } });
  await pressButton('Bağla');
  await units('1 MÖVQE · 1 ƏDƏD');
  expect(screen.getByRole('button', { name: '7770001' })).toBeTruthy();
});

test('a code that is scanned into the quantity of the last piece is counted after it', async () => {
  const [tea, milk] = company.tables.products;
  await press('Miqdarı soruş');
  scan(tea.barcode);
  const much = await screen.findByLabelText('Əlavə olunan miqdar');
  fireEvent.changeText(much, '2');
  act(() => jest.advanceTimersByTime(500));
  fireEvent.changeText(much, `2${milk.barcode}`);
  fireEvent(much, 'submitEditing');
  await pressButton('Əlavə et');
  await units('1 MÖVQE · 2 ƏDƏD');
  await screen.findByRole('header', { name: milk.name_az });
});

test('a code that is scanned into the reason of a difference is counted', async () => {
  const [tea, milk] = company.tables.products;
  scan(tea.barcode);
  const reason = await screen.findByLabelText('Səbəb');
  fireEvent.changeText(reason, milk.barcode);
  fireEvent(reason, 'submitEditing');
  await units('2 MÖVQE · 2 ƏDƏD');
  expect(reason.props.value).toBe('');
});

test.each([
  ['the list', () => pressButton('Yenidən cəhd et')],
  ['another scan', () => scan('7770001')],
])('a code is listed while its product is being made, and then counted once by %s', async (_, count) => {
  scan('7770001');
  await pressButton('Məhsulu kataloqa əlavə et');
  company.tables.products.push({ ...company.tables.products[0], id: 'new', barcode: '7770001' });
  act(() => router.back());
  await screen.findByRole('button', { name: '7770001' });
  nextScan();
  await count();
  await units('1 MÖVQE · 1 ƏDƏD');
  await waitFor(() => expect(screen.queryByRole('button', { name: '7770001' })).toBeNull());
});

test('an unknown code is asked about once the next one is typed to its end', async () => {
  const { barcode } = company.tables.products[0];
  scan('7770001');
  for (let keys = 1; keys <= barcode.length; keys++) {
    fireEvent.changeText(screen.getByLabelText('Skan edin'), barcode.slice(0, keys));
    await act(() => jest.advanceTimersByTimeAsync(20));
  }
  scan(barcode);
  await pressButton('Sayma');
  await units('1 MÖVQE · 1 ƏDƏD');
});

test('a count is not posted before the last scan has got into it', async () => {
  const [tea] = company.tables.products;
  scan(tea.barcode);
  await units('1 MÖVQE · 1 ƏDƏD');
  scan('7770003');
  await pressButton('Sayımı keçir');
  await screen.findByText('7770003 barkodlu məhsul kataloqda yoxdur.');
  expect(phone.alerts).toEqual([]);
  await pressButton('Naməlum məhsul kimi say');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  await act(async () => pressAlert('Keçir'));
  await waitFor(() => expect(company.tables.stockCounts.find((one) => one.id === id)?.status).toBe('posted'));
  expect(company.tables.stockCounts.find((one) => one.id === id)?.lines).toHaveLength(2);
});

test('in a dead spot the list has the count that lies on the phone', async () => {
  await waitFor(async () => expect(await keptCounts()).toHaveLength(1));
  screen.unmount();
  setOnline(false);
  renderRouter({ index: StockCountListScreen });
  await screen.findByText('Serverə qoşulmaq olmadı. İnterneti yoxlayın.');
  expect(screen.getByText(company.tables.locations[0].name)).toBeTruthy();
});

test('in a dead spot the phone knows its own products, and lists what it does not know until it does', async () => {
  const [tea, , , , , ...others] = company.tables.products;
  const far = others.find((product: Row) => company.tables.products.indexOf(product) > 20 && product.barcode)!;
  act(() => setOnline(false));
  scan(far.barcode);
  scan(tea.barcode);
  await units('1 MÖVQE · 1 ƏDƏD');
  await screen.findByText(far.barcode);
  await pressButton('Sayımı keçir');
  await screen.findByText(/sayıma düşməyən barkodlar var/);
  act(() => setOnline(true));
  await pressButton('Yenidən cəhd et');
  await units('2 MÖVQE · 2 ƏDƏD');
  expect(screen.queryByText('Skan edilib, amma sayıma düşməyib:')).toBeNull();
  await waitFor(() => expect(screen.queryByText(/sayıma düşməyən barkodlar var/)).toBeNull());
});

test('nothing is added to a quantity that nobody can read, and it is not posted', async () => {
  const [tea] = company.tables.products;
  scan(tea.barcode);
  const field = await screen.findByLabelText(`${tea.name_az}: Sayılıb`);
  fireEvent.changeText(field, '12,,5');
  nextScan();
  scan(tea.barcode);
  await screen.findByText(/sayılan miqdar oxunmur/);
  expect(field.props.value).toBe('12,,5');
  await pressButton(tea.barcode); // taken off the list
  await pressButton('Sayımı keçir');
  await screen.findByText(`Sayılan miqdarı yazın: ${tea.name_az}`);
  fireEvent.changeText(field, '12,5');
  await pressButton('Sayımı keçir');
  await waitFor(() => expect(screen.queryByText(/Sayılan miqdarı yazın/)).toBeNull());
});

test('a count stays open until it has told what gave way to a colleague', async () => {
  const [tea] = company.tables.products;
  const count = company.tables.stockCounts.find((one) => one.id === id)!;
  scan(tea.barcode);
  await pressButton('Yadda saxla');
  await waitFor(() => expect(phone.alerts).toHaveLength(1));
  act(() => setOnline(false));
  fireEvent.changeText(screen.getByLabelText(`${tea.name_az}: Sayılıb`), '11');
  count.lines[0].counted_qty = 12;
  act(() => setOnline(true));
  await pressButton('Yadda saxla');
  await waitFor(() => expect(phone.alerts).toHaveLength(2));
  expect(phone.alerts[1].message).toMatch(`${tea.name_az}: 11`);
  expect(count.lines).toMatchObject([{ counted_qty: expect.anything() }]);
  await pressButton('Yadda saxla');
  await waitFor(() => expect(phone.alerts).toHaveLength(3));
  expect(phone.alerts[2].message).toBe(phone.alerts[0].message);
});
