import { fireEvent, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { losesAnswer, signInAs } from 'demo/testing';
import { appOf, press, pressButton, startAs, type } from 'demo/user';
import Dispose from '@/app/(app)/manage/finance/fixed-assets/act/dispose';
import IcTransfer from '@/app/(app)/manage/finance/fixed-assets/act/ic-transfer';
import Pause from '@/app/(app)/manage/finance/fixed-assets/act/pause';
import Revalue from '@/app/(app)/manage/finance/fixed-assets/act/revalue';
import AssetScreen from '@/app/(app)/manage/finance/fixed-assets/asset/[id]';
import DisposalScreen from '@/app/(app)/manage/finance/fixed-assets/disposal/[id]';
import Find from '@/app/(app)/manage/finance/fixed-assets/find';
import Register from '@/app/(app)/manage/finance/fixed-assets/register';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { today } from '@/ui/days';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  phone.shared = [];
  company = await startAs('asset-accountant');
});
const FA = 'manage/finance/fixed-assets/';
const open = appOf(
  {
    [`${FA}act/dispose`]: Dispose,
    [`${FA}act/ic-transfer`]: IcTransfer,
    [`${FA}act/pause`]: Pause,
    [`${FA}act/revalue`]: Revalue,
    [`${FA}asset/[id]`]: AssetScreen,
    [`${FA}disposal/[id]`]: DisposalScreen,
    [`${FA}find`]: Find,
    [`${FA}register`]: Register,
  },
  `/${FA}`,
);
const named = (name: string) => company.tables.fixedAssets.find((card) => card.name.startsWith(name)) as Row;

test('the button that pauses does not resume what a colleague has paused meanwhile', async () => {
  const card = named('Tərəzi');
  open(`act/pause?id=${card.id}`);
  await screen.findByRole('button', { name: 'Dayandır' });
  card.pauses.push({ date: day(), from: day().slice(0, 7), to: null });
  card.status = 'paused';
  await pressButton('Dayandır');
  await screen.findByRole('alert');
  await pressButton('Dayandır');
  await screen.findByText('Yalnız istifadədə olan əsas vəsait dayandırılır.');
  expect(card.status).toBe('paused');
});

test('a large sale goes to the owner with the customer who was picked, and he posts it', async () => {
  const card = named('Nərimanov');
  const [buyer, other] = company.tables.customers;
  open(`act/dispose?id=${card.id}`);
  await type('Satış məbləği, ƏDV ilə', '59000,5');
  await pressButton(/^Müştəri/);
  await press(buyer.name);
  await pressButton(/^Müştəri: /);
  await type('Ad və ya telefon', other.name);
  await pressButton('Bağla');
  await pressButton('Təsdiqə göndər');
  await screen.findByText('Sahibkarın təsdiqini gözləyir.');
  const made = company.tables.assetDisposals.at(-1)!;
  expect(made).toMatchObject({ customer_id: buyer.id, amount_incl_vat: '59000.50', date: today(), status: 'pending' });
  screen.unmount();

  await signInAs(company, 'owner');
  open(`disposal/${made.id}`);
  await pressButton('Təsdiqlə');
  pressAlert('Təsdiqlə');
  await screen.findByText('Silinmə yazılışı');
  expect([made.status, card.status]).toEqual(['posted', 'sold']);
});

test('an asset sold without an answer is not sold again at another price, and the user learns of the first sale', async () => {
  const card = named('Tərəzi');
  open(`act/dispose?id=${card.id}`);
  await press('Bank');
  await type('Satış məbləği, ƏDV ilə', '118');
  await screen.findByText('118,00');
  losesAnswer(company, `/fixed-assets/assets/${card.id}/disposal`, 'GET /fixed-assets/assets');
  await pressButton('Keçir');
  await screen.findByText(/^Cavab gəlmədi/);
  company.faults.clear();
  await type('Satış məbləği, ƏDV ilə', '236');
  await screen.findByText('Yenidən cəhd et'); // no calculation for what is gone
  await pressButton('Keçir');
  await screen.findByText(/^Artıq yazılıb: SL-/);
});

test('an asset that has changed meanwhile is not disposed of on its old value', async () => {
  const card = named('Tərəzi');
  open(`act/dispose?id=${card.id}`);
  await press('Silinmə');
  await screen.findByText('Keçir');
  await waitFor(() => expect(screen.getByRole('button', { name: 'Keçir' })).toBeEnabled());
  card.moves.push({ date: day(), kind: 'add', cost: 500 });
  await pressButton('Keçir');
  await screen.findByRole('alert');
  expect(card.status).toBe('in_use');
});

test('an emptied value is the book value again, for the next key to replace', async () => {
  const card = named('Tərəzi');
  open(`act/ic-transfer?id=${card.id}`);
  const field = await screen.findByLabelText('Razılaşdırılmış dəyər');
  const worth = field.props.value;
  fireEvent.changeText(field, '84');
  fireEvent.changeText(field, '');
  expect(screen.getByLabelText('Razılaşdırılmış dəyər').props.value).toBe(worth);
});

test('a preview that has failed can be asked for again', async () => {
  company.tables.assetSettings[0].accounting_standard = 'ifrs';
  const card = named('Tərəzi');
  open(`act/revalue?id=${card.id}&kind=impairment`);
  company.faults.next({ kind: 'status', match: `GET /fixed-assets/assets/${card.id}/revaluation` });
  await type('Bərpa dəyəri', '1,5');
  await type('Səbəb', 'Köhnəlib');
  await press('Yenidən cəhd et');
  await screen.findByText('Dt zərər');
  await pressButton('Təsdiqlə');
  await waitFor(() => expect(card.events.at(-1)).toMatchObject({ type: 'impairment', after: { new_value: '1.50' } }));
});

test('a label opens its card; a code of nobody and a refusal are told apart', async () => {
  const card = named('Tərəzi');
  open('find');
  const field = await screen.findByPlaceholderText(/qr/);
  const look = async (text: string) => {
    fireEvent.changeText(field, text);
    await pressButton('Aç');
  };
  await look('..');
  await screen.findByText('Bu kodla əsas vəsait yoxdur.');
  company.faults.next({ kind: 'status', match: 'GET /fixed-assets/assets/by-qr', status: 403, message: 'Olmaz' });
  await look(card.token);
  await screen.findByText('Olmaz');
  await look(`https://erp.test/finance/fixed-assets/qr/${card.token}?from=label`);
  expect(await screen.findByText('Əsas məlumat')).toBeTruthy();
  expect(screen.getByText(card.name)).toBeTruthy();
});

test('labels are printed for the chosen cards that are still in the list', async () => {
  const asked: string[] = [];
  const { fetch } = company;
  company.fetch = async (request) => {
    if (request.url.includes('labels.pdf')) asked.push(new URL(request.url).searchParams.get('ids') ?? '');
    return fetch(request);
  };
  open('register?status=not_in_use');
  await pressButton('QR etiketlər');
  const [first, second] = company.tables.fixedAssets.filter(({ status }) => status === 'not_in_use');
  await press(first.name);
  await press(second.name);
  await type('Ad, nömrə, VIN və ya QR', second.name);
  await screen.findByText('Cəmi: 1');
  await pressButton('QR etiketlər (2)');
  await waitFor(() => expect(asked).toEqual([second.id]));
});
