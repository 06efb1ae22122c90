import { chosenOf, hasBadQty, shortOf } from './quantities';

const items = [
  { product_id: 'tea', qty: '3' },
  { product_id: 'rice', qty: '12.500' },
  { product_id: 'salt', qty: '1' },
];
const sent = (typed: Record<string, string>) => chosenOf(items, typed).map(({ item, qty }) => [item.product_id, qty]);

test('typed quantities become lines in the order of the stock', () => {
  expect(sent({ rice: '2,5', tea: '1', salt: '0' })).toEqual([
    ['tea', 1],
    ['rice', 2.5],
  ]);
  expect(sent({ rice: '0.0004' })).toEqual([]);
});

test('a text that is no number is noticed, not left out', () => {
  expect(hasBadQty(items, { rice: '1.250,00' })).toBe(true);
  expect(hasBadQty(items, { rice: '', tea: '2,5' })).toBe(false);
});

test('the first goods that do not suffice are named', () => {
  expect(shortOf(chosenOf(items, { tea: '4', salt: '2' }))?.product_id).toBe('tea');
  expect(shortOf(chosenOf(items, { tea: '3', rice: '12.5' }))).toBeNull();
});
