import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import OpeningImport from '@/app/(app)/manage/distribution/opening';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
});

const show = () => renderRouter({ _layout: () => <Stack />, index: OpeningImport });
const isOff = (name: string) => screen.getByRole('button', { name }).props.accessibilityState.disabled === true;
const pick = async (name: string, lines: object[]) => {
  phone.files['file:///picked'] = JSON.stringify(lines);
  phone.picked = { uri: 'file:///picked', name, mimeType: 'application/json' };
  await pressButton('Fayl seçin');
  await screen.findByText(name);
};
const goods = () => {
  const { customers, products } = company.tables;
  const customer = customers[40];
  const line = { customer: customer.name, store: 'Yeni mağaza', barcode: products[7].barcode, quantity: 3, price: 2.5 };
  return { customer, line };
};

test('a file with errors tells each of them by its row, and cannot be imported', async () => {
  const { line } = goods();
  show();
  await pick('Old.JSON', [
    { ...line, external_ref: 'R-1', quantity: 0 },
    { ...line, customer: 'Heç kim' },
    { ...line, barcode: '1' },
  ]);
  expect(screen.getByText(/^Yükləmək üçün əvvəlcə faylı yoxlayın/)).toBeTruthy();
  await pressButton('Yoxla');
  expect(await screen.findByText('Yoxlandı, səhv: 3')).toBeTruthy();
  expect(screen.getByText('Sətir 2 / 1 · R-1 · quantity: Say sıfırdan böyük olmalıdır')).toBeTruthy();
  expect(isOff('Yüklə')).toBe(true);
});

test('what was checked is imported once though the answer is lost, and can be rolled back', async () => {
  const { customer, line } = goods();
  const { openingBatches: batches, stores } = company.tables;
  const debt = () => Number(company.books.customers.settled(customer).current_balance);
  const [before, imports] = [debt(), batches.length];
  show();
  await pick('old.json', [line]);
  await pressButton('Yoxla');
  expect(await screen.findByText('Yeni mağaza (yeni)')).toBeTruthy();
  company.faults.next({ kind: 'drop', match: 'POST /consignment/opening/import' });
  await pressButton('Yüklə');
  await act(async () => pressAlert('Yüklə'));
  expect(await screen.findByText(`Yükləndi: ${batches[0].batch_no}`)).toBeTruthy();
  expect(batches).toHaveLength(imports + 1);
  expect(debt()).toBeCloseTo(before - 7.5);
  expect(isOff('Yüklə')).toBe(true);

  await waitFor(() => expect(screen.getAllByText('Geri qaytar')).toHaveLength(3));
  const rollBack = async (n: number) => {
    fireEvent.press(screen.getAllByText('Geri qaytar')[n]);
    await act(async () => pressAlert('Geri qaytar'));
  };
  await rollBack(2);
  expect(await screen.findByText(/^Bu mallarla artıq başqa sənədlər yazılıb/)).toBeTruthy();
  await rollBack(0);
  await waitFor(() => expect(batches[0].status).toBe('rolled_back'));
  expect(debt()).toBeCloseTo(before);
  expect(stores.some((store) => store.name === 'Yeni mağaza')).toBe(false);
});

test('an import of which nothing was heard is shown as done once its batch can be seen', async () => {
  const { line } = goods();
  const { openingBatches: batches } = company.tables;
  const imports = batches.length;
  show();
  await pick('old.json', [line]);
  await pressButton('Yoxla');
  await waitFor(() => expect(isOff('Yüklə')).toBe(false));
  company.faults.next({ kind: 'drop', match: 'POST /consignment/opening/import' });
  const send = globalThis.fetch;
  globalThis.fetch = (input, init) => {
    const imports = String(input).includes('dry_run=false');
    if (imports) company.faults.next({ kind: 'dead', match: 'GET /consignment/opening/batches' });
    return send(input, init);
  };
  await pressButton('Yüklə');
  await act(async () => pressAlert('Yüklə'));
  expect(await screen.findByText(`Yükləndi: ${batches[0].batch_no}`)).toBeTruthy();
  expect(batches).toHaveLength(imports + 1);
});

test('says why the next press sends nothing, when the list of imports could not be read again', async () => {
  const { line } = goods();
  const imports = company.tables.openingBatches.length;
  show();
  await pick('old.json', [line]);
  const check = async () => {
    await waitFor(() => expect(isOff('Yoxla')).toBe(false));
    await pressButton('Yoxla');
    await waitFor(() => expect(isOff('Yüklə')).toBe(false));
  };
  const upload = async () => {
    await pressButton('Yüklə');
    await act(async () => pressAlert('Yüklə'));
  };
  await check();
  company.faults.next({ kind: 'dead', match: 'GET /consignment/opening/batches', times: 9 });
  await upload();
  await check();
  await upload();
  expect(await screen.findByText('Yadda saxlanmadı')).toBeTruthy();
  await waitFor(() => expect(isOff('Yüklə')).toBe(false));
  expect(company.tables.openingBatches).toHaveLength(imports);
});

test('another day or file has to be checked anew', async () => {
  const { line } = goods();
  show();
  await pick('old.json', [line]);
  await pressButton('Yoxla');
  await waitFor(() => expect(isOff('Yüklə')).toBe(false));
  await pressButton('Qalıqların tarixi');
  fireEvent.press(screen.getByText('15'));
  await waitFor(() => expect(isOff('Yüklə')).toBe(true));
});

test('only the owner and an admin import', async () => {
  await signInAs(company, 'manager');
  show();
  expect(await screen.findByText(/^İlkin qalıqları yalnız/)).toBeTruthy();
});
