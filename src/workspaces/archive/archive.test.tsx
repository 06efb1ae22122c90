import { act, fireEvent, renderHook, screen, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { press } from 'demo/user';
import { Stack } from 'expo-router';
import { renderRouter } from 'expo-router/testing-library';
import type { ComponentType } from 'react';
import ArchiveImportScreen from '@/app/(app)/archive/import';
import ProductMovementsScreen from '@/app/(app)/manage/inventory/catalog/movements/[id]';
import { post } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone } from '@/platform/twins/phone';
import * as calls from './archive';
import { ArchiveList } from './archiveList';
import { useKindLabel } from './kit';
import { shownDeposits, shownPrice } from './timeline';

beforeAll(() => initI18n());

let company: ReturnType<typeof startCompany>;
let asked: string[];
beforeEach(async () => {
  newPhone();
  company = startCompany();
  await signInAs(company, 'owner');
  const { fetch } = globalThis;
  asked = [];
  globalThis.fetch = (url, init) => {
    asked.push(String(url).replace('http://company.test/api', ''));
    return fetch(url, init);
  };
});

test.each<[string, () => Promise<unknown>]>([
  ['/archive/documents?offset=0&limit=30', () => calls.fetchArchive('  ')],
  [
    '/archive/documents?q=%C5%9E%C9%99ki+1&doc_type=sale&doc_type=purchase&offset=30&limit=30',
    () => calls.fetchArchive(' Şəki 1 ', { types: ['sale', 'purchase'], offset: 30 }),
  ],
  ['/archive/documents?batch_id=b&offset=0&limit=30', () => calls.fetchArchiveFiltered({ batch_id: 'b', q: '' })],
  ['/archive/summary?doc_type=sale', () => calls.fetchArchiveSummary({ q: 'süd', doc_type: 'sale' })],
  [
    '/archive/report?group_by=period&period=day&date_from=2024-01-01&date_to=2024-03-03',
    () => calls.fetchArchiveReport('period', '2024-01-01', '2024-03-03'),
  ],
  [
    '/archive/report?group_by=period&period=month&date_from=2024-01-01&date_to=2024-03-04',
    () => calls.fetchArchiveReport('period', '2024-01-01', '2024-03-04'),
  ],
  [
    '/archive/report?group_by=product&period=month&date_to=2024-03-03',
    () => calls.fetchArchiveReport('product', '', '2024-03-03'),
  ],
  ['/inventory/products/p/movements?include_archive=false', () => calls.fetchProductTimeline('p', false)],
  [
    '/inventory/products/p/movements?include_archive=true&customer_id=c&offset=0&limit=100',
    () => calls.fetchProductTimeline('p', true, 'cust:c', { offset: 0, limit: 100 }),
  ],
  ['/archive/documents/import?dry_run=false', () => post(calls.importPath(false, '  '), [])],
  ['/archive/documents?batch_id=a%26b&confirm=true', () => calls.deleteArchiveBatch('a&b')],
])('asks %s', async (path, call) => {
  await call().catch(() => {});
  expect(asked).toEqual([path]);
});

test('a batch without an id is never rolled back: that would name all documents', async () => {
  await expect(calls.deleteArchiveBatch('')).rejects.toThrow('not an id');
  expect(asked).toEqual([]);
});

test('a kind of movement is called as the archive, the stock or the product page calls it, else by its code', () => {
  const { current: label } = renderHook(useKindLabel).result;
  expect(['sale', 'transfer_in', 'stocktake', 'moon_landing', 'unexplained'].map(label)).toEqual([
    'Satış',
    'Köçürmə — giriş',
    'Sayım',
    'moon_landing',
    'İzahı olmayan fərq',
  ]);
});

test('what goods cost shows only to those who may see it, what they were sold for to all', () => {
  const price = (reason: string, seesCost: boolean) =>
    shownPrice({ reason, unit_price: '5' } as calls.ProductMovement, seesCost);
  expect([price('receipt', false), price('receipt', true), price('sale', false)]).toEqual([null, '5', '5']);
});

test('movements outside the balance show only when asked for, those of a product when it is chosen', async () => {
  const { id } = company.tables.customers[0];
  const { items } = await calls.fetchDepositTimeline(id, true);
  const [product] = items.map((row) => row.product_id);
  const uncounted = items.filter((row) => row.in_balance === false);
  expect(uncounted.length).toBeGreaterThan(0);
  expect(shownDeposits(items, null, true)).toEqual(items);
  expect(shownDeposits(items, null, false)).toHaveLength(items.length - uncounted.length);
  const chosen = shownDeposits(items, product, true);
  expect(new Set(chosen.map((row) => row.product_id))).toEqual(new Set([product]));
});

const show = (Screen: ComponentType, initialUrl = '/') => {
  const route = () => <Screen />;
  renderRouter({ _layout: () => <Stack />, index: route, '[id]': route }, { initialUrl });
};

test("a customer's documents come page by page; a failure keeps them, and another kind begins anew", async () => {
  const { archiveDocuments: papers, customers } = company.tables;
  const [{ id }] = customers;
  const own = papers.filter((one) => one.customer_id === id);
  for (const one of own.slice(75)) papers.splice(papers.indexOf(one), 1);
  show(() => <ArchiveList customerId={id} />);

  await press('Daha çox (30/75)');
  company.faults.next({ kind: 'status', match: `/customers/${id}/archive`, status: 403 });
  await press('Daha çox (60/75)');
  expect(await screen.findByText('Bu məlumata baxmağa icazəniz yoxdur')).toBeTruthy();
  expect(screen.getByText(`Satış ${own[0].doc_no}`)).toBeTruthy();
  await press('Daha çox (60/75)');
  await waitFor(() => expect(screen.queryByText(/Daha çox/)).toBeNull());
  expect(screen.queryByText('Bu məlumata baxmağa icazəniz yoxdur')).toBeNull();

  await press('Ödəniş');
  await waitFor(() => expect(screen.queryByText(`Satış ${own[0].doc_no}`)).toBeNull());
  expect(asked.at(-1)).toBe(`/customers/${id}/archive?doc_type=payment_in&doc_type=payment_out&offset=0&limit=30`);
});

test("a product's movements narrow to one place, and the other places stay on offer", async () => {
  const { products, customers, locations } = company.tables;
  show(ProductMovementsScreen, `/${products[0].id}`);
  await screen.findAllByText(/^Qalıq: /);
  const choose = async (now: string, next: string) => {
    fireEvent.press(screen.getByRole('button', { name: `Məkan: ${now}` }));
    await act(async () => fireEvent.press(screen.getByRole('button', { name: next })));
    await screen.findAllByText(/^Qalıq: /);
  };
  await choose('Bütün məkanlar', customers[0].name);
  expect(asked.at(-1)).toContain(`&customer_id=${customers[0].id}&offset=0`);
  await choose(customers[0].name, locations[0].name);
  expect(asked.at(-1)).toContain(`&location_id=${locations[0].id}&offset=0`);
  await choose(locations[0].name, 'Bütün məkanlar');
  expect(asked.at(-1)).toContain('?include_archive=true&offset=0');
});

describe('the import', () => {
  const line = { doc_type: 'sale', doc_no: 'X-1', doc_date: '2023-02-01', external_ref: 'x/1', price: '2.50' };
  const pick = async (name: string, lines: object[]) => {
    const uri = `file:///${name}`;
    phone.files[uri] = JSON.stringify(lines);
    phone.picked = { uri, name, mimeType: '', size: 1025 };
    await press('Fayl seçin');
    expect(await screen.findByText('2 KB')).toBeTruthy();
  };
  test('is tried first, then stored as a batch', async () => {
    const { archiveDocuments: papers } = company.tables;
    const before = papers.length;
    show(ArchiveImportScreen);
    await pick('Old.JSON', [{ ...line, quantity: 2 }]);
    await press('Yoxla');
    expect(await screen.findByText('Yoxlama bitdi, heç nə saxlanmayıb')).toBeTruthy();
    expect(papers).toHaveLength(before);
    expect(screen.queryByText('Yüklənmiş sənədləri aç')).toBeNull();
    await press('Arxivə yüklə');
    expect(await screen.findByText('Yüklənmiş sənədləri aç')).toBeTruthy();
    expect(papers).toHaveLength(before + 1);
    fireEvent.press((await screen.findAllByText('Geri qaytar'))[0]);
    await act(async () => phone.alerts.pop()?.buttons?.[1].onPress?.());
    await waitFor(() => expect(screen.queryByText('Yüklənmiş sənədləri aç')).toBeNull());
    expect(papers).toHaveLength(before);
  });

  test('whose answer is lost shows among the imports', async () => {
    show(ArchiveImportScreen);
    await pick('old.json', [{ ...line, quantity: 2 }]);
    const all = (await screen.findAllByText(/^Sənəd: /)).length;
    company.faults.next({ kind: 'drop', match: 'POST /archive/documents/import' });
    await press('Arxivə yüklə');
    expect(await screen.findByText(/^Cavab gəlmədi/)).toBeTruthy();
    await waitFor(() => expect(screen.getAllByText(/^Sənəd: /)).toHaveLength(all + 1));
  });

  test('says why the next press sends nothing, when the list could not show that it is there', async () => {
    show(ArchiveImportScreen);
    await pick('old.json', [{ ...line, quantity: 2 }]);
    const before = company.tables.archiveBatches.length;
    company.faults.next({ kind: 'drop', match: 'POST /archive/documents/import' });
    company.faults.next({ kind: 'dead', match: 'GET /archive/batches' });
    await press('Arxivə yüklə');
    expect(await screen.findByText(/^Cavab gəlmədi/)).toBeTruthy();
    await press('Arxivə yüklə');
    expect(await screen.findByText(/dəyişib/)).toBeTruthy();
    expect(company.tables.archiveBatches).toHaveLength(before + 1);
  });

  test('is refused with the first hundred errors and the number of the others', async () => {
    show(ArchiveImportScreen);
    await pick('old.json', Array(250).fill({ ...line, quantity: 0 }));
    await press('Arxivə yüklə');
    expect(await screen.findByText('Daha 150 səhv var')).toBeTruthy();
    expect(screen.getAllByText('Miqdar müsbət ədəd olmalıdır')).toHaveLength(100);
  });

  test('can be rolled back, the latest first', async () => {
    const { archiveDocuments: papers, archiveBatches: batches } = company.tables;
    show(ArchiveImportScreen);
    const rollBack = async (n: number) => {
      fireEvent.press((await screen.findAllByText('Geri qaytar'))[n]);
      const question = phone.alerts.pop();
      await act(async () => question?.buttons?.[1].onPress?.());
      await waitFor(() => expect(phone.alerts).toHaveLength(1));
      return phone.alerts.pop();
    };
    expect((await rollBack(1))?.message).toBe('Bu sənədləri sonrakı yükləmə dəyişib. Əvvəlcə onu geri qaytarın.');
    const own = papers.filter((one) => one.batch_id === batches[0].id);
    company.faults.next({ kind: 'drop', match: 'DELETE /archive/documents' });
    expect((await rollBack(0))?.title).toBe(`${own.length} sənəd arxivdən silindi`);
    expect(await screen.findByText('Geri qaytarılıb')).toBeTruthy();
    expect(papers.some((one) => own.includes(one))).toBe(false);
  });
});
