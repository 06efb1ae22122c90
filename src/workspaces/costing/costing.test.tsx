import { act, fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import NewMethodChange from '@/app/(app)/manage/inventory/costing/changes/new';
import CostSettingsScreen from '@/app/(app)/manage/inventory/costing/settings';
import ValuationScreen from '@/app/(app)/manage/inventory/costing/valuation';
import { ApiError } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { categoryPaths } from './categories';
import { type CostDoc, createCostDoc, fetchCostDocs, fetchValuation } from './costing';
import { CostDocView, docFileName } from './doc/docView';
import { lineDiff, makePrices } from './doc/prices';
import { cfmt, costErr, cqty, nextPeriodStart } from './format';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
let asked: string[];
beforeEach(async () => {
  newPhone();
  company = startCompany({ products: 200 });
  await signInAs(company, 'cost-accountant');
  const { fetch } = globalThis;
  asked = [];
  globalThis.fetch = (url, init) => {
    asked.push(`${init?.method ?? 'GET'} ${String(url).replace('http://company.test/api', '')}`);
    return fetch(url, init);
  };
});

const show = (page: ReactElement) => {
  const routes = {
    screen: () => page,
    'manage/inventory/costing/changes/index': () => <Text>Siyahı</Text>,
    'manage/inventory/costing/changes/new': NewMethodChange,
  };
  renderRouter({ _layout: () => <Stack />, ...routes }, { initialUrl: '/screen' });
};
/** Presses the last one of the name, which lies on top. */
const press = (name: string | RegExp, role = 'button') =>
  act(async () => {
    fireEvent.press(screen.getAllByRole(role as 'button', { name }).at(-1) as never);
  });

describe('figures', () => {
  test.each([
    [1_234_567.891, 2, '1 234 567,89'],
    [-1234.5, 2, '−1 234,50'],
    [null, 2, '0,00'],
    ['12.3', 4, '12,3000'],
    [1234.5, 0, '1 235'],
    ['1,5', 2, '0,00'],
    [0.125, 2, '0,13'],
    [1.005, 2, '1,00'],
    [-0.001, 2, '−0,00'],
  ])('the cost %s with %d decimals is written "%s"', (value, decimals, text) => {
    expect(cfmt(value, decimals)).toBe(text);
  });

  test.each([
    [1200, '1 200'],
    [2.5, '2,5'],
    [1234.5678, '1 234,568'],
    [3.0004, '3'],
    [10.0004, '10'],
    [-1.5, '−1,5'],
    [null, '0'],
  ])('the quantity %s is written "%s"', (value, text) => expect(cqty(value)).toBe(text));

  test.each([
    ['2026-01-31', '2026-02-01'],
    ['2026-12-15', '2027-01-01'],
  ])('the period after %s begins on %s', (day, first) => expect(nextPeriodStart(day)).toBe(first));

  test('negative stock is not revalued', () => {
    expect([-3, 4].map((qty) => lineDiff({ qty, old_cost: '10.0000' }, 12.5))).toEqual([0, 10]);
  });

  test.each([
    [null, 'standart-qiymet'],
    ['SQ 7/2026', 'SQ_7_2026'],
  ])('the workbook of the document %s is called "%s"', (no, name) => expect(docFileName(no)).toBe(name));

  test('why a call was refused', () => {
    const refusal = (detail: object) => new ApiError(409, 'server', '', detail as never);
    expect(costErr(refusal({ code: 'later_documents_exist', count: 4 }))).toMatch(/ 4 anbar sənədi/);
    expect(costErr(refusal({ code: 'brand_new', message: 'Yeni' }))).toBe('server');
    expect(costErr(new Error('offline'), 'post')).toBe('Yadda saxlanmadı');
  });

  test('a path holds a category and the nine above it', () => {
    const tree = Array.from({ length: 12 }, (_, i) => ({ id: `${i}`, name: `${i}`, parent_id: i ? `${i - 1}` : null }));
    expect(categoryPaths(tree as never).get('11')).toBe('2 › 3 › 4 › 5 › 6 › 7 › 8 › 9 › 10 › 11');
  });
});

test('typed prices change the total, are sent with a point, and outlive a second reading', () => {
  const line = (id: string, qty: number) => ({
    id,
    product_id: id,
    product: id,
    qty,
    old_cost: '1.1',
    new_cost: '1.10',
  });
  const doc = { lines: [line('a', 3), line('b', -2), line('c', 1)] } as unknown as CostDoc;
  const prices = makePrices();
  prices.fill(doc);
  prices.type('a', '1,3');
  prices.type('b', '9');
  prices.type('c', '');
  expect(prices.store.getState().total).toBe(-0.5);
  expect(prices.linesBody().lines.map(({ new_cost }) => new_cost)).toEqual(['1.3', '9', '0']);
  prices.fill(doc, true);
  expect(prices.textOf('a')).toBe('1,3');
  prices.type('b', '12,,5');
  expect(prices.unreadable()?.product_id).toBe('b');
  prices.fill(doc);
  expect([prices.textOf('a'), prices.store.getState().total]).toEqual(['1.1', 0]);
  prices.type('a', '1.3');
  expect(prices.isTyped()).toBe(true);
  prices.type('a', '1.1'); // taken back
  expect(prices.isTyped()).toBe(false);
});

test('the valuation is asked for by what is chosen only', async () => {
  const [{ id }] = company.tables.categories;
  await fetchValuation({ on: '2026-05-01' });
  await fetchValuation({ category_id: id, method: 'avco', location_id: 'x', on: '2026-05-01' });
  const report = 'GET /costing/reports/valuation?on=2026-05-01';
  expect(asked).toEqual([report, `${report}&location_id=x&method=avco&category_id=${id}`]);
});

test('a document whose answer is lost is made once', async () => {
  const { id, name } = company.tables.categories.find((one) => one.name === 'Pendir') as Row;
  const body = { kind: 'method', scope: 'category', category_id: id, new_method: 'fifo', doc_date: nextPeriodStart() };
  const before = (await fetchCostDocs('method')).length;
  company.faults.next({ kind: 'drop', match: 'POST /costing/docs' });
  const made = await createCostDoc(body as never, name);
  const [newest, ...others] = await fetchCostDocs('method');
  expect([newest.id, others.length]).toEqual([made.id, before]);
});

describe('a draft', () => {
  const open = async (category = 'Pendir', new_method = 'standard') => {
    const { id, name } = company.tables.categories.find((one) => one.name === category) as Row;
    const body = { kind: 'method', scope: 'category', category_id: id, new_method, doc_date: nextPeriodStart() };
    const made = await createCostDoc(body as never, name);
    show(<CostDocView id={made.id} kind="method" />);
    await screen.findByText(/^Baxış: /);
    return company.tables.costDocs.find((doc) => doc.id === made.id) as Row;
  };

  test('is approved with the prices typed, also when the answer is lost', async () => {
    const doc = await open();
    const [field] = screen.getAllByLabelText(/: Standart qiymət$/);
    fireEvent.changeText(field, '12,,5');
    await press('Metodu təsdiqlə');
    expect(phone.alerts).toEqual([]);
    screen.getByText(/^Ağ pendir .*: Rəqəmi düzgün yazın$/);

    fireEvent.changeText(field, '12,5 ₼');
    await press('Metodu təsdiqlə');
    company.faults.next({ kind: 'drop', match: `POST /costing/docs/${doc.id}/post` });
    await act(async () => pressAlert('Təsdiqlə'));
    await screen.findByText('Gözləyir');
    expect([doc.status, doc.lines[0].new_cost]).toEqual(['scheduled', '12.5000']);
    expect(screen.queryByRole('button', { name: 'Metodu təsdiqlə' })).toBeNull();
  });

  test('keeps the prices typed while its method changes, and those that a colleague has saved meanwhile', async () => {
    const doc = await open();
    const fields = () => screen.getAllByLabelText(/: Standart qiymət$/);
    fireEvent.changeText(fields()[0], '12,5');
    await press('FIFO', 'radio');
    await press('Standart', 'radio');
    expect(fields()[0].props.value).toBe('12,5');

    doc.lines[1].new_cost = '7.0000';
    await press('Saxla');
    screen.getByText(i18n.t('mobile.common.changed'));
    await press('Saxla');
    expect(doc.lines.slice(0, 2).map((line: Row) => line.new_cost)).toEqual(['12.5000', '7.0000']);
  });

  test('can only be approved as the server has it', async () => {
    const doc = await open('Pendir', 'fifo');
    company.faults.next({ kind: 'drop', match: `PUT /costing/docs/${doc.id}` });
    company.faults.next({ kind: 'dead', match: `GET /costing/docs/${doc.id}` });
    await press('Standart', 'radio');
    await screen.findByRole('button', { name: 'Yenidən cəhd et' });
    expect(screen.queryByRole('button', { name: 'Metodu təsdiqlə' })).toBeNull();
    await press('Yenidən cəhd et');
    await screen.findByRole('button', { name: 'Metodu təsdiqlə' });
    expect(screen.getByRole('radio', { name: 'Standart' })).toBeChecked();
  });

  test('that a colleague has deleted shows that it is gone', async () => {
    const doc = await open('Pendir', 'fifo');
    company.tables.costDocs.splice(company.tables.costDocs.indexOf(doc), 1);
    await press('Qaralamanı sil');
    await act(async () => pressAlert('Qaralamanı sil'));
    await screen.findByText('Siyahı');
  });
});

test('the difference to the ledger is closed for the day and the filters that show', async () => {
  await signInAs(company, 'owner');
  show(<ValuationScreen />);
  await screen.findByText(/fərq 42,10 ₼$/);
  await press('Fərqi bağla');
  await act(async () => pressAlert('Bağla'));
  await screen.findByText('Fərq bağlandı');
  expect(screen.queryByRole('button', { name: 'Fərqi bağla' })).toBeNull();
  await press('FIFO', 'radio');
  await screen.findByText(/yalnız filtrsiz hesabatda/);
  expect(screen.queryByText('Fərq bağlandı')).toBeNull();
});

test('the saved rules stay in view, also when they do not load again', async () => {
  show(<CostSettingsScreen />);
  await screen.findByRole('radio', { name: 'Son alış qiyməti' });
  const { fetch } = globalThis;
  globalThis.fetch = async (url, init) => {
    const answer = await fetch(url, init);
    if (init?.method !== 'PUT') return answer;
    company.faults.next({ kind: 'dead', match: 'GET /costing/settings' });
    const { id: _, ...stored } = await answer.json();
    return Response.json(stored);
  };
  await press('Cari maya dəyəri', 'radio');
  await press('Yadda saxla');
  await screen.findByRole('button', { name: 'Yadda saxlanıldı' });
  expect(screen.getByRole('radio', { name: 'Cari maya dəyəri' })).toBeChecked();
});

test('a category without stock gets its method at once, one with stock by a document', async () => {
  show(<CostSettingsScreen />);
  await screen.findByText('Bayram malları › Qənnadı › Hədiyyə qutuları');
  await press(/^Bayram malları › Qənnadı › Hədiyyə qutuları/);
  await press('FIFO');
  const own = () => company.tables.categories.find((one) => one.name === 'Hədiyyə qutuları')?.costing_method;
  await waitFor(() => expect(own()).toBe('fifo'));
  fireEvent.press(screen.getByText('Ərzaq'));
  await screen.findByRole('button', { name: 'Kateqoriya: Ərzaq' });
  expect(screen.getAllByRole('radio').map((chip) => chip.props.accessibilityState.checked)).toEqual([
    true,
    false,
    false,
    false,
  ]);
});
