import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { losesAnswer, signInAs, startCompany } from 'demo/testing';
import { pressButton } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { withPicked } from '../pickedLines';
import { copyName } from './files';
import { bodyOf, EMPTY, isSavable, lineOf, type WriteOffFormLine } from './form';
import { WriteoffForm } from './writeoffForm';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
});

const line = (qty: string, more: Partial<WriteOffFormLine> = {}): WriteOffFormLine => ({
  key: qty,
  product_id: qty,
  name: qty,
  sub: '',
  unit: 'pcs',
  cost: null,
  inStock: null,
  qty,
  ...more,
});
const filled = (...lines: WriteOffFormLine[]) => ({ ...EMPTY, place: 'a', purpose: 'b', lines });

test.each([
  ['1,5', [{ product_id: '1,5', qty: '1.5' }], true],
  ['2.', [{ product_id: '2.', qty: '2' }], true],
  ['0', [], false],
  ['', [], false],
  [',', [], false],
  ['12,,5', [], true], // the save then says that it can't be read
])('the quantity "%s" is sent as %j', (typed, sent, savable) => {
  expect(bodyOf(filled(line(typed))).lines).toEqual(sent);
  expect(isSavable(filled(line(typed)))).toBe(savable);
});

test('somebody has to be chosen once it is for somebody', () => {
  const kinds = [{ kind: 'employee' }, { kind: 'employee', person: 'x' }, { kind: 'nobody', person: 'x' }] as const;
  const forms = kinds.map((kind) => ({ ...filled(line('1')), ...kind }));
  expect(forms.map(isSavable)).toEqual([false, true, true]);
  expect(forms.map((form) => bodyOf(form).person_id)).toEqual([null, 'x', null]);
});

test('a product that is there already gets one more', () => {
  const product = { id: 'x', name_az: 'Çay', barcode: null, unit: null, cost_price: '2.5' };
  const lines = withPicked(
    withPicked([line('1,2', { product_id: 'y' })], lineOf(product)),
    lineOf({ ...product, id: 'y' }),
  );
  expect(lines.map(({ qty, cost }) => [qty, cost])).toEqual([
    ['2.2', null],
    ['1', 2.5],
  ]);
});

test.each([
  ['Акт о списании.jpg', '_.jpg'],
  ['', 'file'],
  [`${'a'.repeat(96)}.jpg`, `${'a'.repeat(76)}.jpg`],
])('the copy of "%s" is called "%s"', (name, copy) => expect(copyName(name)).toBe(copy));

describe('the document', () => {
  const show = (id?: string) => {
    const routes = {
      screen: () => <WriteoffForm id={id} />,
      'manage/inventory/write-offs/[id]': () => <Text>Sənəd</Text>,
      'manage/inventory/write-offs/index': () => <Text>Siyahı</Text>,
    };
    renderRouter({ _layout: () => <Stack />, ...routes }, { initialUrl: '/screen' });
  };
  const answer = (text: string) => act(async () => pressAlert(text));

  /** Writes two pieces off on a new document, and gives the product. */
  const fillNew = async (): Promise<Row> => {
    const { products, locations } = company.tables;
    const [main] = locations;
    const goods = products.find((one) => one.cost_price && company.books.stock.qty(one.id, main.id) > 20) as Row;
    show();
    await screen.findByText('Heç kim');
    await waitFor(() => expect(screen.queryByRole('progressbar')).toBeNull());
    await pressButton('Anbar');
    await pressButton(main.name);
    await pressButton('Məqsəd');
    await pressButton('Daxili istifadə');
    fireEvent.changeText(screen.getByLabelText('Ad və ya barkod'), goods.barcode);
    await screen.findByText(goods.name_az);
    await pressButton(new RegExp(goods.barcode));
    fireEvent.changeText(screen.getByLabelText(goods.name_az), '2');
    return goods;
  };
  const inStock = ({ id }: Row) => company.books.stock.qty(id, company.tables.locations[0].id);

  test('a new one whose posting gets lost leaves the stock once', async () => {
    const { writeOffs } = company.tables;
    const goods = await fillNew();
    const before = [writeOffs.length, inStock(goods)];
    company.faults.next({ kind: 'dead', match: 'POST /inventory/write-offs/' });
    await pressButton('Keçir');
    await answer('Keçir');
    await waitFor(() => expect(writeOffs.length).toBe(before[0] + 1));
    await screen.findByRole('alert');
    expect(writeOffs[0].status).toBe('draft');

    company.faults.next({ kind: 'drop', match: 'POST /inventory/write-offs/' });
    await pressButton('Keçir');
    await answer('Keçir');
    await screen.findByText('Sənəd');
    expect(writeOffs[0].status).toBe('posted');
    expect([writeOffs.length, inStock(goods)]).toEqual([before[0] + 1, before[1] - 2]);
  });

  test('a new one that is corrected after a lost answer stays one, and is posted as it is then', async () => {
    const { writeOffs } = company.tables;
    const goods = await fillNew();
    const before = [writeOffs.length, inStock(goods)];
    losesAnswer(company, '/inventory/write-offs', 'GET /inventory/write-offs');
    await pressButton('Keçir');
    await answer('Keçir');
    await screen.findByText(/^Cavab gəlmədi/);
    company.faults.clear();
    fireEvent.changeText(screen.getByLabelText(goods.name_az), '3');
    await pressButton('Keçir');
    await answer('Keçir');
    await screen.findByText('Sənəd');
    expect([writeOffs.length, inStock(goods)]).toEqual([before[0] + 1, before[1] - 3]);
  });

  test('takes codes that a scanner types into its search one after another', async () => {
    const first = await fillNew();
    const second = company.tables.products.find((one) => one.id !== first.id && one.barcode) as Row;
    const box = screen.getByLabelText('Ad və ya barkod');
    for (const text of [first.barcode, second.barcode]) {
      fireEvent.changeText(box, text);
      fireEvent(box, 'submitEditing', { nativeEvent: { text } });
      expect(box).toHaveDisplayValue('');
    }
    await screen.findByLabelText(second.name_az);
    expect(screen.getByLabelText(first.name_az)).toHaveDisplayValue('3');
  });

  test('keeps what is typed when a photo is added', async () => {
    const doc = company.tables.writeOffs.find((one) => one.status === 'draft') as Row;
    show(doc.id);
    await screen.findByText(doc.doc_no);
    fireEvent.changeText(screen.getByLabelText('Qeyd'), 'Yeni qeyd');
    phone.picture = { uri: 'act', width: 100, height: 100 };
    phone.files['act.jpg'] = 'picture';
    const files = doc.attachments.length;
    await pressButton('Aktın şəklini əlavə et');
    await answer('Qalereya');
    await screen.findByText('Fayl əlavə edildi');
    expect(doc.attachments).toHaveLength(files + 1);
    expect(screen.getByLabelText('Qeyd').props.value).toBe('Yeni qeyd');
  });

  test('shows what a colleague has made of it', async () => {
    const doc = company.tables.writeOffs.find((one) => one.status === 'draft') as Row;
    show(doc.id);
    await screen.findByText(doc.doc_no);
    doc.status = 'cancelled';
    await pressButton('Saxla');
    await screen.findByText('Ləğv edilib');
    expect(screen.queryByRole('button', { name: 'Keçir' })).toBeNull();
  });
});
