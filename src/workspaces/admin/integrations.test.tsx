import { act, screen, waitFor } from '@testing-library/react-native';
import { losesAnswer } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import { FlatList } from 'react-native';
import ApiKeysScreen from '@/app/(app)/manage/admin/api-keys';
import AuditScreen from '@/app/(app)/manage/admin/audit';
import BackupScreen from '@/app/(app)/manage/admin/backup';
import FiscalSettings from '@/app/(app)/manage/admin/fiscal';
import GiftReasonScreen from '@/app/(app)/manage/admin/gift-reason';
import GiftSettingsScreen from '@/app/(app)/manage/admin/gifts';
import SmsScreen from '@/app/(app)/manage/admin/sms';
import { getDb } from '@/core/db';
import { initI18n } from '@/i18n/i18n';
import { newPhone, phone, pressAlert } from '@/platform/twins/phone';
import { fetchSmsSettings, updateSmsSettings } from './sms';

beforeAll(() => initI18n());
beforeEach(() => newPhone());

const open = appOf(
  {
    'manage/admin/api-keys': ApiKeysScreen,
    'manage/admin/audit': AuditScreen,
    'manage/admin/backup': BackupScreen,
    'manage/admin/fiscal': FiscalSettings,
    'manage/admin/gifts': GiftSettingsScreen,
    'manage/admin/gift-reason': GiftReasonScreen,
    'manage/admin/sms': SmsScreen,
  },
  '/manage/admin/',
);
const kept = async () => JSON.stringify(await (await getDb()).all('SELECT * FROM meta'));

test('a new key shows its text once, and the phone keeps it nowhere', async () => {
  const { tables } = await startAs('admin');
  const first = open('api-keys');
  await screen.findByText('Onlayn mağaza');
  await press('Açar yarat');
  await screen.findByText('Adı yazın.');
  await type('Ad', ' Anbar robotu ');
  await press('Açar yarat');
  const secret = (await screen.findByText(/^tq_\w{32}$/)).props.children;
  expect(tables.apiKeys[0].name).toBe('Anbar robotu');
  expect(await kept()).not.toContain(secret);
  first.unmount();
  open('api-keys');
  await screen.findByText('Anbar robotu');
  expect(screen.queryByText(secret)).toBeNull();
});

test('a key whose text was lost on the way is told of, and not made twice', async () => {
  const { tables, faults } = await startAs('admin');
  const before = tables.apiKeys.length;
  open('api-keys');
  await screen.findByText('Onlayn mağaza');
  await type('Ad', 'Kuryer xidməti');
  faults.next({ kind: 'drop', match: 'POST /admin/api-keys' });
  await press('Açar yarat');
  await screen.findByText(/mətni telefona çatmadı/);
  expect(tables.apiKeys).toHaveLength(before + 1);
});

test('a revoked key can only be deleted', async () => {
  const { tables } = await startAs('admin');
  open('api-keys');
  await press('Mühasibat proqramı');
  await act(async () => pressAlert('Ləğv et'));
  await waitFor(() => expect(screen.getAllByText('Ləğv edilib')).toHaveLength(2));
  await press('Mühasibat proqramı');
  expect(phone.alerts.at(-1)?.buttons?.map(({ text }) => text)).toEqual(['Xeyr', 'Sil']);
  await act(async () => pressAlert('Sil'));
  await waitFor(() => expect(tables.apiKeys).toHaveLength(2));
  expect(screen.queryByText('Mühasibat proqramı')).toBeNull();
});

test("the gateway's key is sent as typed and then gone from the phone; a refused address stays in the form", async () => {
  const company = await startAs('owner');
  const bodies: Record<string, unknown>[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'PUT') bodies.push(JSON.parse(String(init.body)));
    return send(input, init);
  };
  open('fiscal');
  await press('Fiskal şlüz', 0);
  await type('Şlüzün ünvanı', 'http://gw.test');
  await type('Şlüzün API açarı', ' s3cret ');
  await press('Yadda saxla');
  await screen.findByText(/https ilə başlamalıdır/);
  expect(screen.getByLabelText('Şlüzün API açarı').props.value).toBe(' s3cret ');
  await type('Şlüzün ünvanı', 'https://gw.test');
  await press('Yadda saxla');
  await waitFor(() => expect(company.tables.fiscalConfig[0].mode).toBe('external'));
  await waitFor(() => expect(screen.getByLabelText('Şlüzün API açarı').props.value).toBe(''));
  expect(bodies.at(-1)).toMatchObject({ api_key: ' s3cret ', api_url: 'https://gw.test' });
  expect(await kept()).not.toContain('s3cret');
  await press('Yadda saxlanıldı');
  await waitFor(() => expect(bodies).toHaveLength(3));
  expect(bodies.at(-1)).toMatchObject({ api_key: null });
});

test('gift rules go back whole, with the limit as a number, and never with an unreadable one', async () => {
  await startAs('admin');
  const bodies: Record<string, unknown>[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'PUT') bodies.push(JSON.parse(String(init.body)));
    return send(input, init);
  };
  open('gifts');
  const limit = 'Bir sifarişin hədiyyə limiti, ₼';
  await waitFor(() => expect(screen.getByLabelText(limit).props.value).toBe('50,00'));
  await type(limit, '1,5,0');
  await press('Yadda saxla');
  expect(bodies).toHaveLength(0);
  await type(limit, '1 500,5');
  await press('Yadda saxla');
  await waitFor(() => expect(bodies).toHaveLength(1));
  expect(bodies[0]).toMatchObject({ order_limit: 1500.5, vat_base: 'cost', over_limit: 'approve' });
  await type(limit, '');
  await press(/Yadda saxla/);
  await waitFor(() => expect(bodies[1]).toMatchObject({ order_limit: null }));
});

test('a gift reason is made once though the answer is lost, and a taken name is refused', async () => {
  const company = await startAs('admin');
  const { giftReasons } = company.tables;
  open('gift-reason');
  await type('Azərbaycanca ad', 'Üzrxahlıq');
  await press('Yadda saxla');
  await screen.findByText('Bu adda səbəb artıq var.');
  await type('Azərbaycanca ad', 'Bayram');
  losesAnswer(company, '/gifts/reasons', 'GET /gifts/reasons');
  await press('Yadda saxla');
  await screen.findByText(/hələ bilinmir/);
  company.faults.clear();
  await press('Yadda saxla');
  await screen.findByText('Hədiyyə səbəbləri');
  expect(giftReasons.filter(({ name }) => name === 'Bayram')).toHaveLength(1);
});

test("the company's texts stand in place of the built-in ones, and all are saved", async () => {
  await startAs('admin');
  open('sms');
  await screen.findByText('order_shipped');
  expect(screen.getByLabelText('order_shipped').props.value).toMatch('bu gün çatdırılacaq');
  await type('Göndərənin adı', '');
  let body: Record<string, unknown> = {};
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'PUT') body = JSON.parse(String(init.body));
    return send(input, init);
  };
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect(body.sender).toBeNull();
  expect(Object.keys(body.templates as object)).toEqual(['payment_received', 'order_confirmed', 'order_shipped']);
  await type('Telefon nömrəsi', ' +994501112233 ');
  await pressButton('Sınaq mesajı göndər');
  await screen.findByText('Sınaq mesajı: sent');
  await screen.findByText(/^\+994501112233 · sent/);
});

test('two people can change different texts of the messages', async () => {
  await startAs('admin');
  open('sms');
  await type('order_confirmed', 'Hazırdır');
  const { default_templates, templates, ...there } = await fetchSmsSettings();
  await updateSmsSettings({ ...there, templates: { ...default_templates, ...templates, order_shipped: 'Yoldadır' } });
  await press('Yadda saxla');
  await screen.findByText(/^Bu arada/);
  await press('Yadda saxla');
  await screen.findByText('Yadda saxlanıldı');
  expect((await fetchSmsSettings()).templates).toMatchObject({
    order_confirmed: 'Hazırdır',
    order_shipped: 'Yoldadır',
  });
});

test('the log is asked for once a pause in typing, and page by page', async () => {
  await startAs('admin');
  const asked: string[] = [];
  const send = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (String(input).includes('/audit-log')) asked.push(String(input).split('?')[1]);
    return send(input, init);
  };
  open('audit');
  await screen.findByText('sale · SF-2300');
  await act(async () => screen.UNSAFE_getByType(FlatList).props.onEndReached());
  await waitFor(() => expect(asked).toEqual(['limit=50&offset=0', 'limit=50&offset=50']));
  for (const text of ['SF-2', 'SF-22', 'SF-2295 ']) await type('İstifadəçi və ya sənəd', text);
  await waitFor(() => expect(asked.slice(2)).toEqual(['q=SF-2295&limit=50&offset=0']));
  await waitFor(() => expect(screen.UNSAFE_getByType(FlatList).props.data).toHaveLength(1));
  await screen.findByText('sale · SF-2295');
});

test('the backup is handed on as a file of the day', async () => {
  await startAs('admin');
  open('backup');
  await press('Yüklə');
  await waitFor(() => expect(phone.shared).toHaveLength(1));
  expect(phone.shared[0]).toMatchObject({ uri: expect.stringMatching(/tarquen-backup-\d{4}-\d\d-\d\d\.zip$/) });
});
