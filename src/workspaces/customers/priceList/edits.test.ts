import { changesOf, createPriceEdits, difference, hasNewPrice, isValid, typedSince, yieldTo } from './edits';

test.each([
  ['12,5', '12.50'],
  ['0', '0.00'],
  [' ', null],
  ['7.', '7.00'],
])('%j is saved as %s', (text, price) => {
  expect(isValid(text)).toBe(true);
  expect(changesOf({ tea: text })).toEqual([{ product_id: 'tea', price }]);
});

test.each(['1,2,3', ',', '1.2.3', '1.54761000000204', '47612345'])('%s is no price', (text) =>
  expect(isValid(text)).toBe(false),
);

test('a save forgets only what it has sent', () => {
  expect(typedSince({ tea: '1', milk: '2' }, { tea: '1', milk: '25', salt: '' })).toEqual({ milk: '25', salt: '' });
});

test.each([
  ['9,2', 10, { text: '−8,0%', lower: true }],
  ['10', 10, { text: '−0,0%', lower: false }],
  ['12.5', 10, { text: '+25,0%', lower: false }],
  ['', 10, null],
  ['5', 0, null],
  ['1,2,3', 10, null],
])('%j beside the base price %d', (text, base, shown) => expect(difference(text, base)).toEqual(shown));

test.each([
  ['tea', '12,5', false],
  ['tea', '12.50', false],
  ['tea', '12.51', true],
  ['tea', '', true],
  ['tea', '1,2,3', true],
  ['milk', ' ', false],
  ['milk', '0', true],
])('whether a price would be lost: %s at "%s"', (id, text, isNew) => {
  const edits = createPriceEdits();
  yieldTo([{ product_id: 'tea', name: 'Tea', code: null, price: 12.5, base_price: 10 }], edits);
  edits.setState({ [id]: text });
  expect(hasNewPrice(edits)).toBe(isNew);
});
