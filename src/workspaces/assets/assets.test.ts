import { ApiError } from '@/core/api';
import { useServerStore } from '@/core/server';
import { i18n, initI18n } from '@/i18n/i18n';
import { qrToken, registerQuery } from './assets';
import { faErr } from './errors';
import { asFile } from './kit';
import { amt, fmtMonth, localName, webOrigin } from './texts';

beforeAll(() => initI18n());

test.each([
  ['https://x.test/finance/fixed-assets/qr/a_B-9?x=1', 'a_B-9'],
  ['https://x.test/qr/first/qr/second', 'first'],
  ['  a_B-9 ', 'a_B-9'],
  ['qr/abc', 'qr/abc'],
  ['https://x.test/qr/', 'https://x.test/qr/'],
  ['  ', ''],
])('the token of the label %s', (text, token) => expect(qrToken(text)).toBe(token));

test.each([
  [{ status: 'active' }, '?status=active'],
  [{ q: '  ', category_id: '' }, '?status='],
  [{ q: 'a&b', status: 'sold', location_id: '7' }, '?q=a%26b&status=sold&location_id=7'],
])('the register is asked with its status, also for all: %j', (filter, query) =>
  expect(registerQuery(filter)).toBe(query),
);

test('a report has its format before the question mark', () => {
  expect(asFile('/fixed-assets/reports/movement?start=2026-01-01&end=2026-03-31', 'xlsx')).toBe(
    '/fixed-assets/reports/movement.xlsx?start=2026-01-01&end=2026-03-31',
  );
  expect(asFile('/fixed-assets/tax-book/2025/export', 'pdf')).toBe('/fixed-assets/tax-book/2025/export.pdf');
});

test('amounts, months and names', async () => {
  expect([amt('1234.5'), amt('x'), amt(null), amt(-50)]).toEqual(['1 234,50', '0,00', '0,00', '-50,00']);
  expect([fmtMonth('2026-12'), fmtMonth('2026-03-01'), fmtMonth('')]).toEqual(['12.2026', '03.2026', '']);
  const category = { name: 'Maşınlar', name_en: 'Vehicles', name_ru: null };
  expect(localName(category)).toBe('Maşınlar');
  await i18n.changeLanguage('en');
  expect([amt('1234.5'), localName(category)]).toEqual(['1,234.50', 'Vehicles']);
  await i18n.changeLanguage('az');
});

test('the codes of labels lead to the web pages of the company', () => {
  useServerStore.setState({ baseUrl: 'https://erp.company.test:8443/api' });
  expect(webOrigin()).toBe('https://erp.company.test:8443');
});

test('a refusal names the month that the server expects', () => {
  const refusal = (detail: object) => faErr(new ApiError(409, 'from the server', '', detail as never), 'post');
  expect(refusal({ code: 'fa_months_in_order', expected: '2026-02-01' })).toContain('02.2026');
  expect(refusal({ code: 'unheard_of' })).toBe('from the server');
  expect(faErr(new Error('x'))).toBe(i18n.t('mobile.mgmt.load_failed'));
});
