import { amountWords } from './amountWords';

test.each([
  [0, 'sıfır manat 00 qəpik'],
  [0.5, 'sıfır manat 50 qəpik'],
  [0.005, 'sıfır manat 01 qəpik'],
  [7.05, 'yeddi manat 05 qəpik'],
  [15, 'on beş manat 00 qəpik'],
  [100, 'yüz manat 00 qəpik'],
  [999.999, 'min manat 00 qəpik'],
  [1.005, 'bir manat 00 qəpik'],
  [1001.1, 'min bir manat 10 qəpik'],
  [1234.56, 'min iki yüz otuz dörd manat 56 qəpik'],
  [101000, 'yüz bir min manat 00 qəpik'],
  [1001000, 'bir milyon min manat 00 qəpik'],
  [2_000_000_000, 'iki milyard manat 00 qəpik'],
])('%d in words', (amount, words) => {
  expect(amountWords(amount)).toBe(words);
});
