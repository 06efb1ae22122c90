import { renderHook } from '@testing-library/react-native';
import { i18n, initI18n, type Lang } from '@/i18n/i18n';
import {
  bakuDay,
  decimal,
  fmtBytes,
  fmtDate,
  fmtDateTime,
  fmtTime,
  minus,
  money,
  moneyPlain,
  moneyWhole,
  parseDmy,
  qty,
  unbroken,
  uom,
  upper,
  useStatusLabel,
} from './format';

beforeAll(() => initI18n());
const speak = (language: Lang) => i18n.changeLanguage(language);

test.each([
  [1234.5, '1 234,50 ₼', '1,234.50 ₼'],
  [-1234567.891, '-1 234 567,89 ₼', '-1,234,567.89 ₼'],
  [999, '999,00 ₼', '999.00 ₼'],
  [1000, '1 000,00 ₼', '1,000.00 ₼'],
  [0, '0,00 ₼', '0.00 ₼'],
  [-0, '0,00 ₼', '0.00 ₼'],
  [0.125, '0,13 ₼', '0.13 ₼'],
  [1.005, '1,00 ₼', '1.00 ₼'],
  [2.675, '2,67 ₼', '2.67 ₼'],
  [-0.004, '-0,00 ₼', '-0.00 ₼'],
  ['12.5', '12,50 ₼', '12.50 ₼'],
  [' 1e3 ', '1 000,00 ₼', '1,000.00 ₼'],
  ['', '0,00 ₼', '0.00 ₼'],
  ['12,5', '—', '—'],
  [Number.POSITIVE_INFINITY, '—', '—'],
  [null, '—', '—'],
  [undefined, '—', '—'],
])('money of %j', async (value, az, en) => {
  for (const [language, text] of [
    ['az', az],
    ['ru', az],
    ['en', en],
  ] as const) {
    await speak(language);
    expect(money(value)).toBe(text);
    expect(moneyPlain(value)).toBe(text.replace(' ₼', ''));
  }
});

test.each([
  [() => moneyWhole(1234567.5), '1 234 568 ₼', '1,234,568 ₼'],
  [() => moneyWhole(-1234.5), '-1 234 ₼', '-1,234 ₼'],
  [() => moneyWhole(-0.4), '0 ₼', '0 ₼'],
  [() => minus(5), '−5,00 ₼', '−5.00 ₼'],
  [() => minus(-5), '−-5,00 ₼', '−-5.00 ₼'],
  [() => minus(0), '0,00 ₼', '0.00 ₼'],
  [() => minus(null), '0,00 ₼', '0.00 ₼'],
  [() => minus('abc'), '0,00 ₼', '0.00 ₼'],
  [() => decimal(12.5), '12,5', '12.5'],
  [() => decimal(0.256, 1), '0,3', '0.3'],
  [() => decimal(3, 2), '3,00', '3.00'],
  [() => decimal('7.250'), '7,250', '7.250'],
])('%s', async (call, az, en) => {
  await speak('ru');
  expect(call()).toBe(az);
  await speak('en');
  expect(call()).toBe(en);
});

test.each([
  [2, '2'],
  [2.1, '2.1'],
  [1.23456, '1.235'],
  [1234.5, '1234.5'],
  [-0.5, '-0.5'],
  [-0.0004, '0'],
  ['2', '—'],
  [null, '—'],
])('quantity %j', (value, text) => {
  expect(qty(value)).toBe(text);
});

test.each([
  ['kg', 'kq', 'кг', 'kg'],
  ['KG', 'kq', 'кг', 'kg'],
  ['Rulon', 'Rulon', 'Rulon', 'Rulon'],
  ['constructor', 'constructor', 'constructor', 'constructor'],
  [null, '', '', ''],
])('unit %j', async (code, az, ru, en) => {
  for (const [language, text] of [
    ['az', az],
    ['ru', ru],
    ['en', en],
  ] as const) {
    await speak(language);
    expect(uom(code)).toBe(text);
  }
});

test.each([
  ['2024-05-01T20:30:00Z', '02.05.2024', '02.05.2024 00:30', '00:30', '2024-05-02'],
  ['2024-05-01T20:30:00.123456+04:00', '01.05.2024', '01.05.2024 20:30', '20:30', '2024-05-01'],
  ['2024-13-45', '45.13.2024', '45.13.2024', '2024-13-45', '2024-13-45'],
  ['Mağaza 12 may', 'Mağaza 12 ', 'Mağaza 12 may', 'Mağaza 12 may', 'Mağaza 12 '],
  ['', '—', '—', '—', ''],
  [null, '—', '—', '—', ''],
])('dates of %j', (value, date, dateTime, time, day) => {
  expect([fmtDate(value), fmtDateTime(value), fmtTime(value), bakuDay(value)]).toEqual([date, dateTime, time, day]);
});

test('a plain day is never shifted', () => {
  expect([fmtDate('2024-05-01'), fmtDateTime('2024-05-01'), bakuDay('2024-05-01')]).toEqual([
    '01.05.2024',
    '01.05.2024',
    '2024-05-01',
  ]);
});

test.each([
  ['5.3.2024', '2024-03-05'],
  [' 05/03/2024 ', '2024-03-05'],
  ['5/3-2024', '2024-03-05'],
  ['29-02-2024', '2024-02-29'],
  ['29.02.2023', null],
  ['31/04/2024', null],
  ['5.3.24', null],
  ['0.3.2024', null],
])('typed day %j', (text, day) => {
  expect(parseDmy(text)).toBe(day);
});

test('capitals follow the language', async () => {
  await speak('az');
  expect(upper('Satış limiti')).toBe('SATIŞ LİMİTİ');
  await speak('en');
  expect(upper('limit')).toBe('LIMIT');
});

test.each([
  ['Duz «Aran» 100 q', 'Duz «Aran» 100_q'],
  ['1 234,50 ₼ · Nağd', '1_234,50_₼_· Nağd'],
  ['24.12.2026 15:04', '24.12.2026 15:04'],
  ['Nağd · NR-12 · Bakı', 'Nağd_· NR-12 · Bakı'],
  ['6 saatdan sonra', '6 saatdan sonra'],
])('%s keeps together what belongs together', (text, lines) => {
  expect(unbroken(text)).toBe(lines.replaceAll('_', '\u00a0'));
});

test.each([
  ['draft', 'Qaralama'],
  [' ordered ', 'Sifariş verilib'],
  ['in_progress', 'In progress'],
  ['ready-to__go', 'Ready to go'],
  ['  ', ''],
  [null, ''],
])('status %j', async (code, label) => {
  await speak('az');
  expect(renderHook(useStatusLabel).result.current(code)).toBe(label);
});

test.each([
  [0, '0 B'],
  [1023, '1023 B'],
  [1024, '1.0 KB'],
  [1048575, '1024.0 KB'],
  [1048576, '1.00 MB'],
])('%i bytes are %s', (bytes, text) => {
  expect(fmtBytes(bytes)).toBe(text);
});
