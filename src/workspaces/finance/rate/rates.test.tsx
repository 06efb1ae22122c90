import { act, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { losesAnswer, signInAs } from 'demo/testing';
import { appOf, press, startAs, type } from 'demo/user';
import CurrencyRateScreen from '@/app/(app)/manage/finance/currency-rates/[id]';
import CurrencyRatesScreen from '@/app/(app)/manage/finance/currency-rates/index';
import TodayRatesScreen from '@/app/(app)/manage/finance/currency-rates/today';
import { initI18n } from '@/i18n/i18n';
import { phone, pressAlert } from '@/platform/twins/phone';
import { today } from '@/ui/days';
import { saveCurrencyRate } from '../rates';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  phone.alerts = [];
  company = await startAs('accountant');
});

const open = appOf(
  {
    'manage/finance/currency-rates/index': CurrencyRatesScreen,
    'manage/finance/currency-rates/today': TodayRatesScreen,
    'manage/finance/currency-rates/[id]': CurrencyRateScreen,
  },
  '/manage/finance/currency-rates',
);
const rates = (currency: string) =>
  company.tables.currencyRates.filter((one) => one.currency_code === currency && one.rate_date === today());

test('a rate whose answer is lost is there once, and a second one for its day is refused', async () => {
  open('/new');
  await type('Məzənnə, ₼', '2,5x');
  company.faults.next({ kind: 'drop', match: 'POST /currency-rates' });
  company.tables.currencyRates = company.tables.currencyRates.filter((one) => one.rate_date !== today());
  await press('Yadda saxla');
  await waitFor(() => expect(rates('USD')).toMatchObject([{ rate: '2.5000' }]));
  await press('Məzənnə əlavə et');
  await type('Məzənnə, ₼', '3');
  await press('Yadda saxla');
  await screen.findByText('Bu valyutanın həmin günə məzənnəsi artıq var');
  expect(rates('USD')).toHaveLength(1);
});

test("a colleague's rounded rate is not taken for one's own", async () => {
  const body = { rate_date: today(), currency_code: 'JPY', note: null };
  const { fetch } = company;
  company.fetch = (request) => {
    if (request.method === 'POST') company.tables.currencyRates.push({ ...body, id: 'x', rate: '0.0033' });
    return fetch(request);
  };
  await expect(saveCurrencyRate(null, { ...body, rate: 0.003276 })).rejects.toThrow('Bu günün məzənnəsi artıq var.');
});

test('a rate is deleted, also when the answer is lost', async () => {
  const [{ id }] = rates('USD');
  open(`/${id}`);
  await press('Sil');
  company.faults.next({ kind: 'drop', match: `DELETE /currency-rates/${id}` });
  await act(async () => pressAlert('Sil'));
  await screen.findByText('Məzənnə əlavə et');
  expect(rates('USD')).toEqual([]);
  expect(screen.queryByText(/Məzənnə silinmədi/)).toBeNull();
});

test('a rate that a document has used meanwhile locks its field, and the others can be saved', async () => {
  open('/today');
  await type('USD', '1.71');
  for (const one of rates('USD')) one.used_at = today();
  await press('Yadda saxla');
  await screen.findByText(/USD üçün .* məzənnəsi sənəddə işlənib/);
  await waitFor(() => expect(screen.getByLabelText('USD').props.value).toBe('1.7000'));
  await type('EUR', '1.99');
  await press('Yadda saxla');
  await screen.findByText(/Yadda saxlandı/);
  expect(rates('EUR')).toMatchObject([{ rate: '1.9900' }]);
});

test('a rate that a colleague has changed meanwhile stays when another one is saved', async () => {
  open('/today');
  await type('USD', '1.71');
  for (const one of rates('TRY')) one.rate = '0.0411';
  await press('Yadda saxla');
  await screen.findByText(/Yadda saxlandı/);
  expect([rates('USD')[0].rate, rates('TRY')[0].rate]).toEqual(['1.7100', '0.0411']);
  expect(screen.getByLabelText('TRY').props.value).toBe('0.0411');
});

test('after a lost answer the next press saves the rates, also when they were changed once more', async () => {
  open('/today');
  await type('USD', '1.71');
  losesAnswer(company, '/currency-rates/today', 'GET /currency-rates');
  await press('Yadda saxla');
  await screen.findByText(/saxlanmadı|saxlanılmadı/);
  company.faults.clear();
  await type('USD', '1.72');
  await press('Yadda saxla');
  await screen.findByText(/^Yadda saxlandı/);
  expect(rates('USD')).toMatchObject([{ rate: '1.7200' }]);
});

test('who may only read rates can change none, also where a link opens the form', async () => {
  await signInAs(company, 'finance-reader');
  open('');
  await screen.findAllByText(/USD · /);
  expect(screen.queryByText('Məzənnə əlavə et')).toBeNull();
  expect(screen.queryByText('Mərkəzi Bankdan yüklə')).toBeNull();
  screen.unmount();
  open('/new');
  await type('Məzənnə, ₼', '3');
  expect(screen.getByRole('button', { name: 'Yadda saxla' })).toBeDisabled();
});
