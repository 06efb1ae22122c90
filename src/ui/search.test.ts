import { fold, matches, searcher } from './search';

test.each([
  ['İIıi', 'iiii'],
  ['Ə ə', 'e e'],
  ['Şəki ÇÖRƏK  Ğüc', 'seki corek guc'],
  ['Йод ё é', 'иод е e'],
  ['  bir\t\n iki\u00a0üç ', 'bir iki uc'],
  [null, ''],
])('%j folds to %j', (text, folded) => {
  expect(fold(text)).toBe(folded);
});

test.each([
  ['seki', ['Şəki'], true],
  ['ŞƏKİ', ['şəki'], true],
  ['cay', ['Çay'], true],
  ['filial 12', ['Gəncə filial', 'Tel 12-34'], true],
  ['12 gence', ['Gəncə filial', 'Tel 12-34'], true],
  ['00123', ['INV-123'], true],
  ['007', ['7'], true],
  ['07', ['7'], false],
  ['000', ['Room 5'], true],
  ['000', ['Room'], false],
  ['   ', ['anything'], true],
  ['123', ['12', '3'], false],
  ['ab', ['a', 'b'], false],
  ['x', [null, undefined], false],
])('%j in %j: %j', (query, fields, found) => {
  expect(matches(query, ...fields)).toBe(found);
});

test('a whole list is searched by the same rule, in its own order', () => {
  const rows = [
    { name: 'Şəki', no: '0012' },
    { name: 'Gəncə', no: '0123' },
    { name: 'Şəki bazar', no: '7' },
  ];
  const find = searcher(rows, (row) => [row.name, row.no]);
  expect(find(' ')).toEqual(rows);
  expect(find('seki')).toEqual([rows[0], rows[2]]);
  expect(find('000123')).toEqual([rows[1]]);
});
