import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import CountScreen from '@/app/(app)/manage/finance/fixed-assets/[id]';
import CountsScreen from '@/app/(app)/manage/finance/fixed-assets/index';
import NewCountScreen from '@/app/(app)/manage/finance/fixed-assets/new';
import { getDb } from '@/core/db';
import { markJobFailed, unsyncedJobs } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { useSyncStore } from '@/core/syncStore';
import { initI18n, setLanguage } from '@/i18n/i18n';
import { setOnline } from '@/platform/twins/phone';
import { countScanner, SCAN_JOB } from './scans';

beforeAll(() => initI18n());

const network = (online: boolean) => {
  setOnline(online);
  useSyncStore.getState().patch({ online });
};
let company: Company;
let count: Row;
let tokens: string[];
beforeEach(async () => {
  network(true);
  company = await startAs('asset-keeper');
  await (await getDb()).exec("DELETE FROM outbox; DELETE FROM meta WHERE key <> 'scope'");
  const { fixedAssets, assetCounts } = company.tables; // the first tells the story, counts included
  [count] = assetCounts;
  const pending = count.lines.filter((line: Row) => line.result === 'pending');
  tokens = pending.map((line: Row) => fixedAssets.find((card) => card.id === line.asset_id)?.token);
});
const SCAN = 'POST /fixed-assets/counts';
const FA = '/manage/finance/fixed-assets';
const open = appOf({ [`${FA}/[id]`]: CountScreen, [`${FA}/index`]: CountsScreen, [`${FA}/new`]: NewCountScreen }, FA);

const waiting = () => unsyncedJobs(SCAN_JOB);
const resultOf = (token: string) => {
  const card = company.tables.fixedAssets.find((one) => one.token === token);
  return count.lines.find((line: Row) => line.asset_id === card?.id).result;
};

test('codes are on the phone as soon as they are read, though the server never answers the first', async () => {
  const scan = countScanner(count.id);
  company.faults.next({ kind: 'hang', match: SCAN });
  for (const token of tokens.slice(0, 3)) scan(token, 'SY-1');
  await waitFor(async () => expect(await waiting()).toHaveLength(3));
  await drainOutbox();
  expect(tokens.slice(0, 3).map(resultOf)).toEqual(['found', 'found', 'found']);
  expect(await waiting()).toEqual([]);
});

test('a code waits once; after a refusal it can be scanned again', async () => {
  const scan = countScanner(count.id);
  network(false);
  expect(await scan('A', '')).toEqual({ is: 'queued' });
  expect(await scan('a', '')).toEqual({ is: 'queued' });
  expect(await scan('A', '')).toEqual({ is: 'duplicate' });
  expect(await countScanner('another count')('A', '')).toEqual({ is: 'queued' });
  const first = (await waiting()).at(-1)!;
  await markJobFailed(first.id, 'no');
  expect(await scan('A', '')).toEqual({ is: 'queued' });
  network(true);
  company.faults.next({ kind: 'dead', match: SCAN });
  expect(await scan('A', '')).toEqual({ is: 'duplicate' });
  expect(await waiting()).toHaveLength(4);
});

test.each([409, 408, 429])('what the server refuses with %i does not wait', async (status) => {
  company.faults.next({ kind: 'status', match: SCAN, status, message: 'Olmaz' });
  expect(await countScanner(count.id)(tokens[0], '')).toEqual({ is: 'refused', why: 'Olmaz' });
  expect(await waiting()).toEqual([]);
});

test('in a cellar the count opens as it was, goes on, and is closed once everything is sent', async () => {
  open('/');
  await press(/^Mərkəzi anbar/);
  await screen.findByText('QR skan et');
  screen.unmount();
  network(false);
  open('/');
  await press(/^Mərkəzi anbar/);
  await screen.findByText(/^İnternet yoxdur/);
  await type('Kodu əl ilə yazın', tokens[0]);
  await pressButton('Təsdiqlə');
  await screen.findByText('1 skan göndərilməyi gözləyir');
  expect(screen.getByRole('button', { name: 'Sayımı bağla' })).toBeDisabled();

  act(() => network(true));
  await pressButton('İndi göndər');
  await waitFor(() => expect(screen.getByRole('button', { name: 'Sayımı bağla' })).toBeEnabled());
  expect(resultOf(tokens[0])).toBe('found');
  await pressButton('Sayımı bağla');
  await pressButton(/^Bağla, hələ tapılmayıb/); // a double tap
  expect(count.status).toBe('open');
  const now = Date.now();
  jest.spyOn(Date, 'now').mockReturnValue(now + 1000);
  await type('Kodu əl ilə yazın', tokens[1]);
  await pressButton(/^Bağla, hələ tapılmayıb/);
  await screen.findByText(/^“Kodu əl ilə yazın”: orada yazdığınız/);
  expect(count.status).toBe('open');
  await type('Kodu əl ilə yazın', '');
  await pressButton(/^Bağla, hələ tapılmayıb/);
  jest.restoreAllMocks();
  await screen.findByText(/^Sayım bağlanıb/);
  expect(count.status).toBe('closed');
});

test('a scan that comes after a colleague has closed the count says so, and the count is closed here, too', async () => {
  open(`/${count.id}`);
  await screen.findByText('QR skan et');
  act(() => network(false));
  await type('Kodu əl ilə yazın', tokens[0]);
  await pressButton('Təsdiqlə');
  await screen.findByText('1 skan göndərilməyi gözləyir');
  count.status = 'closed';
  await act(() => setLanguage('en'));
  setOnline(true); // the screen itself has not noticed yet
  await act(drainOutbox);
  await screen.findByText('The count is closed.');
  await screen.findByText(/^The count is closed and/);
  await act(() => setLanguage('az'));
});

test("a colleague's scans that wait on this phone keep the count open", async () => {
  network(false);
  await countScanner(count.id)(tokens[0], '');
  network(true);
  await signInAs(company, 'owner');
  open(`/${count.id}`);
  await screen.findByText(/başqa skanlar/);
  expect(screen.getByRole('button', { name: 'Sayımı bağla' })).toBeDisabled();
});

test('a new count has the day of its start, and no other for a date that was emptied', async () => {
  open('/new');
  await type('Tarix', '');
  await pressButton('Sayıma başla');
  await screen.findByRole('alert');
  await type('Tarix', '1-2-2026');
  await pressButton('Sayıma başla');
  await screen.findByText('QR skan et');
  expect(company.tables.assetCounts[0]).toMatchObject({ date: '2026-02-01', location_id: null });
});
