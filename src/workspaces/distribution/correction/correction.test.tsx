import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressButton, type } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import OpeningCorrectionScreen from '@/app/(app)/manage/distribution/opening-corrections/[id]';
import { ApiError } from '@/core/api';
import { upsertProducts } from '@/core/catalog';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { dadErr } from '../errors';
import { type CorrectionDraft, correctionBody, isComplete, newCorrection, withProduct } from './rules';

beforeAll(() => initI18n());

const draft = (more: Partial<CorrectionDraft>): CorrectionDraft => ({ ...newCorrection('c'), reason: 'r', ...more });
const line = (quantity: string, price = '') => ({ id: quantity, name: quantity, quantity, price });

test.each<[string, Partial<CorrectionDraft>, boolean, number]>([
  ['one unit off the shelf', { lines: [line('-1')] }, true, 1],
  ['only the debt', { debt: '-12.5' }, true, 0],
  ['a sign alone', { lines: [line('-')] }, false, 0],
  ['a sign alone beside goods', { lines: [line('-'), line('2')] }, true, 1],
  ['a quantity that is no number', { lines: [line('2'), line('4..5')] }, false, 1],
  ['a price that is no number', { lines: [line('2', '1.2.3')] }, false, 1],
  ['a debt that may be thousands', { debt: '12.000' }, false, 0],
  ['a debt of nothing', { debt: '0.00' }, false, 0],
  ['no reason', { reason: ' ', lines: [line('2')] }, false, 1],
  ['no customer', { customer: null, lines: [line('2')] }, false, 1],
])('%s: whether it can be sent, and with how many lines', (_, more, complete, lines) => {
  expect(isComplete(draft(more))).toBe(complete);
  expect(correctionBody(draft(more)).lines).toHaveLength(lines);
});

test('a product that is there already stays as it is', () => {
  const first = withProduct([], { id: 'a', name: 'A' });
  expect(first).toEqual([{ id: 'a', name: 'A', quantity: '-1', price: '' }]);
  expect(withProduct(first, { id: 'a', name: 'A' })).toBe(first);
});

test.each([
  [
    { code: 'insufficient_shelf', products: [{ on_shelf: '2.0', change: '-3' }], errors: [{ code: 'no_store' }] },
    'Rəfdə bu qədər mal yoxdur: —: rəfdə 2, dəyişiklik -3',
  ],
  [
    { code: 'validation_failed', errors: [{ code: 'no_store' }, { code: 'new_one', message: 'Başqa' }] },
    'Sənəddə səhv var, heç nə saxlanılmadı: Müştərinin depozit mağazası yoxdur.; Başqa',
  ],
  [{ code: 'unheard_of' }, 'Alınmadı'],
])('the refusal %j is told as "%s"', (detail, text) =>
  expect(dadErr(new ApiError(409, 'Alınmadı', '', detail))).toBe(text),
);

describe('the document', () => {
  let company: ReturnType<typeof startCompany>;
  beforeEach(async () => {
    newPhone();
    company = startCompany();
    await signInAs(company, 'field-manager');
  });
  const open = (id: string) =>
    renderRouter(
      {
        _layout: () => <Stack />,
        'manage/distribution/opening-corrections/index': () => <Text>the list</Text>,
        'manage/distribution/opening-corrections/[id]': OpeningCorrectionScreen,
      },
      { initialUrl: `/manage/distribution/opening-corrections/${id}` },
    );
  /** A draft that takes one unit of a product that stands on the shelf. */
  const aDraft = () => {
    const { openingCorrections, customers } = company.tables;
    const doc = openingCorrections.find((one) => one.status === 'draft' && one.lines.length === 1)!;
    const customer = customers.find((one) => one.id === doc.customer_id)!;
    const units = () =>
      company.books.deposits.shelf({ store_id: doc.store_id }).find((row) => row.product_id === doc.lines[0].product_id)
        ?.on_hand ?? 0;
    const debt = () => Number(company.books.customers.settled(customer).current_balance);
    return { doc, customer, units, debt };
  };

  test('is made and posted once though the answer is lost', async () => {
    const { doc, customer, debt } = aDraft();
    const { openingCorrections: all } = company.tables;
    const [documents, before] = [all.length, debt()];
    open(`new?customer=${doc.customer_id}`);
    await type('Borcun dəyişməsi, ₼', '-12,50');
    await type('Səbəb', 'Üzləşmə');
    company.faults.next({ kind: 'drop', match: 'POST /consignment/opening-corrections' });
    await pressButton('Saxla və keçir');
    await act(async () => pressAlert('Saxla və keçir'));
    expect(await screen.findByText(`Düzəliş ${all[0].doc_no}`)).toBeTruthy();
    expect(all).toHaveLength(documents + 1);
    expect(all[0]).toMatchObject({ status: 'posted', customer_name: customer.name });
    expect(debt()).toBeCloseTo(before - 12.5);
  });

  test('stays one document when it is corrected after a lost answer', async () => {
    const { doc } = aDraft();
    const { openingCorrections: all } = company.tables;
    const documents = all.length;
    open(`new?customer=${doc.customer_id}`);
    await type('Borcun dəyişməsi, ₼', '-12,50');
    await type('Səbəb', 'Üzləşmə');
    losesAnswer(company, '?post=false', 'GET /consignment/opening-corrections', 'POST /consignment');
    await pressButton('Qaralama');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    await type('Borcun dəyişməsi, ₼', '-7');
    await pressButton('Qaralama');
    expect(await screen.findByText(`Düzəliş ${all[0].doc_no}`)).toBeTruthy();
    expect([all.length, Number(all[0].receivable_delta)]).toEqual([documents + 1, -7]);
  });

  test('is not sent for a customer who is not on the screen; the shops can be asked for again', async () => {
    const { doc, customer } = aDraft();
    company.faults.next({ kind: 'status', status: 500, match: 'GET /consignment/stores' });
    open(`new?customer=${doc.customer_id}`);
    await type('Borcun dəyişməsi, ₼', '-5');
    await type('Səbəb', 'Üzləşmə');
    const isOff = () => screen.getByRole('button', { name: 'Saxla və keçir' }).props.accessibilityState.disabled;
    expect(isOff()).toBe(true);
    await pressButton('Yenidən cəhd et');
    expect(await screen.findByText(new RegExp(customer.name))).toBeTruthy();
    expect(isOff()).toBe(false);
  });

  test('is posted with the quantities typed before a photo came, and a lost answer is no failure', async () => {
    const { doc, units } = aDraft();
    const before = units();
    open(doc.id);
    await type('Say', '5');
    phone.picture = { uri: 'shelf', width: 100, height: 100 };
    phone.files['shelf.jpg'] = 'picture';
    await pressButton('Şəkil çək');
    await waitFor(() => expect(doc.attachments).toHaveLength(1));
    expect(screen.getByLabelText('Say').props.value).toBe('5');
    company.faults.next({ kind: 'drop', match: `POST /consignment/opening-corrections/${doc.id}/post` });
    await pressButton('Saxla və keçir');
    await act(async () => pressAlert('Saxla və keçir'));
    expect(await screen.findByText('Düzəliş keçirildi.')).toBeTruthy();
    expect(units()).toBe(before + 5);

    await pressButton('Düzəlişi ləğv et');
    fireEvent.changeText(await screen.findByPlaceholderText('Nəyə görə ləğv edilir'), 'Səhv müştəri');
    await act(async () => void fireEvent.press(screen.getAllByRole('button', { name: 'Düzəlişi ləğv et' }).at(-1)!));
    await act(async () => pressAlert('Düzəlişi ləğv et'));
    expect(await screen.findByText('Düzəliş ləğv edildi.')).toBeTruthy();
    expect(units()).toBe(before);
  });

  test('is left once it is deleted', async () => {
    const { doc } = aDraft();
    open(doc.id);
    await pressButton('Qaralamanı sil');
    await act(async () => pressAlert('Qaralamanı sil'));
    expect(await screen.findByText('the list')).toBeTruthy();
    expect(company.tables.openingCorrections).not.toContain(doc);
  });

  test('gets the products that are typed or scanned, and lists the codes that nobody knows', async () => {
    const { products } = company.tables;
    const [known, other] = products;
    await upsertProducts([{ ...known, is_favorite: false, active: true } as never]);
    open('new');
    await type('Ad və ya barkod', known.name_az);
    const row = await screen.findByText(known.name_az);
    await act(async () => void fireEvent.press(row));
    await pressButton('Skan');
    const scan = async (code: string) => {
      const field = await screen.findByPlaceholderText('Barkodu skan edin və ya yazın');
      await act(async () => void fireEvent(field, 'submitEditing', { nativeEvent: { text: code } }));
    };
    await scan('000');
    await scan(other.barcode);
    expect(await screen.findByText('MALLAR · 2')).toBeTruthy();
    expect(await screen.findByRole('button', { name: '000' })).toBeTruthy();
  });
});
