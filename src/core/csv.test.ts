import { phone } from '@/platform/twins/phone';
import { csvName, csvText, plainCell, shareCsv } from './csv';

test.each([
  ['=SUM(A1)', "'=SUM(A1)"],
  ['-3,00', '-3,00'],
  ['-1 234,50', '-1 234,50'],
  ['+994 50', "'+994 50"],
  ['+994501234567', '+994501234567'],
  ['-', "'-"],
  ['@bərəkət', "'@bərəkət"],
  ['1+1', '1+1'],
  [null, ''],
  [2.5, '2.5'],
])('a spreadsheet runs nothing of what a customer is called: %s', (cell, text) => {
  expect(plainCell(cell)).toBe(text);
});

test('cells with marks of the table are quoted, others stand as they are', () => {
  const rows = [
    ['a;b', '"', null, 'c'],
    ['d\ne', 7, 'f, g'],
  ];
  expect(csvText(rows)).toBe('\uFEFF"a;b";"""";;c\n"d\ne";7;f, g');
  expect(csvText([['a', null, '"'], []], { quoteAll: true })).toBe('\uFEFF"a";"";""""\n');
});

test('the file is called as the report, as far as a phone can store that', async () => {
  expect(csvName('Borc: yaş / 2026')).toBe('Borc yaş  2026.csv');
  expect(csvName('/…/')).toBe('report.csv');
  await shareCsv('Depozit', [['Müştəri'], ['«Ulduz» Market']]);
  expect(phone.shared.at(-1)).toMatchObject({ uri: expect.stringMatching(/Depozit\.csv$/), mimeType: 'text/csv' });
});
