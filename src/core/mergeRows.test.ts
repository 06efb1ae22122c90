import { EMPTY_KEY, keysOf, mergeRows } from './mergeRows';

type Row = { id?: string; key?: string; name: string; price: string; next?: string | null };
const row = (id: string, price = '1', more: Partial<Row> = {}): Row => ({ id, name: id, price, ...more });
const before = [row('a'), row('b'), row('c')];

test.each<[string, Row[], Row[], Row[]]>([
  [
    'another row that a colleague has changed stands',
    [row('a', '5'), row('b'), row('c')],
    [row('a'), row('b', '7'), row('c')],
    [row('a', '5'), row('b', '7'), row('c')],
  ],
  [
    'so does another field of the same row',
    [row('a', '5'), row('b'), row('c')],
    [row('a', '1.00', { name: 'A' }), row('b'), row('c')],
    [row('a', '5', { name: 'A' }), row('b'), row('c')],
  ],
  ['a row taken out stays out', [row('a'), row('c')], [row('a', '2'), row('b'), row('c')], [row('a', '2'), row('c')]],
  ['unless a colleague has changed it', [row('a'), row('c')], [row('a'), row('b', '2')], [row('a'), row('b', '2')]],
  ['what a colleague has taken out is gone', [row('a', '3'), row('b', '3'), row('c')], [row('b')], [row('b', '3')]],
  [
    'new rows of both are there',
    [...before, { name: 'mine', price: '9' }],
    [...before, row('d')],
    [...before, row('d'), { name: 'mine', price: '9' }],
  ],
  [
    'a new row that has arrived is not there twice, its twin is',
    [...before, { name: ' mine', price: '9' }, { name: 'mine', price: '9' }],
    [...before, row('d', '9.00', { name: 'mine', next: null })],
    [...before, row('d', '9.00', { name: 'mine', next: null }), { name: 'mine', price: '9' }],
  ],
  [
    'a new row is not taken for a like one with another id',
    [...before, row('mine', '9', { name: 'new' })],
    [...before, row('d', '9', { name: 'new' })],
    [...before, row('d', '9', { name: 'new' }), row('mine', '9', { name: 'new' })],
  ],
  [
    'a blank that is being typed stays while nothing has changed',
    [row('a', '1', { name: 'a ' }), row('b'), row('c')],
    [...before],
    [row('a', '1', { name: 'a ' }), row('b'), row('c')],
  ],
  [
    'an order of his own stays',
    [row('c'), { name: 'mine', price: '9' }, row('a', '3'), row('b')],
    [...before, row('d')],
    [row('c'), { name: 'mine', price: '9' }, row('a', '3'), row('b'), row('d')],
  ],
])('%s', (_, mine, newest, merged) => {
  const asSent = ({ name, price }: Row) => ({ name: name.trim(), price });
  expect(mergeRows(before, mine, newest, asSent)).toEqual(merged);
});

test('the empty line of a form is dropped once there are others, unless something is typed in it', () => {
  const [empty, salt] = [
    { key: EMPTY_KEY, product: '' },
    { key: 'salt 1', product: 'salt' },
  ];
  const typed = { ...empty, product: 'flour' };
  expect(mergeRows([empty], [typed], [salt])).toEqual([salt, typed]);
  expect(mergeRows([empty], [empty], [salt])).toEqual([salt]);
});

test('a new row without an id that is typed in again is there once', () => {
  const line: Row = { name: 'new', price: '9' };
  expect(mergeRows([line], [line], [{ ...line, price: '8' }])).toEqual([{ ...line, price: '8' }]);
});

test('what was changed since a save that has arrived stands, though a colleague has changed another row', () => {
  const added = (name: string, price: string): Row => ({ key: `+${name}`, name, price });
  const sent = [row('a', '3'), row('b'), row('c'), added('new', '1'), added('gone', '1')];
  const mine = [row('a'), row('b'), row('c'), added('new', '5')];
  const arrived = [row('d', '1.00', { name: 'new' }), row('e', '1', { name: 'gone' })];
  const asSent = ({ name, price }: Row) => ({ name, price });
  const merged = mergeRows(before, mine, [row('a', '3'), row('b', '7'), row('c'), ...arrived], asSent, true, [sent]);
  expect(merged.map(({ name, price }) => `${name} ${price}`)).toEqual(['a 1', 'b 7', 'c 1', 'new 5']);
});

test('of a field that both have changed it gives either value', () => {
  const [mine, theirs] = [row('a', '5', { name: 'A' }), row('a', '7')];
  const merged = [false, true].map((first) => mergeRows([row('a')], [mine], [theirs], undefined, first)[0]);
  expect(merged).toEqual([mine, { ...theirs, name: 'A' }]);
});

test('lines whose ids change with each save are known by what they are about', () => {
  const linesOf = (...lines: [product: string, qty: string][]) => {
    const keys = keysOf(lines, ([product]) => product);
    return lines.map(([product, qty], i) => ({ key: keys[i], product, qty }));
  };
  const [a, b, again] = linesOf(['a', '1'], ['b', '1'], ['a', '1']);
  const mine = [a, { ...b, qty: '5' }, { ...again, qty: '6' }, { key: 'new 1', product: 'c', qty: '1' }];
  const newest = linesOf(['a', '2'], ['b', '1'], ['a', '1'], ['c', '1.000']);
  const merged = mergeRows([a, b, again], mine, newest, ({ product, qty }) => ({ product, qty }));
  expect(merged.map(({ product, qty }) => `${product} ${qty}`)).toEqual(['a 2', 'b 5', 'a 6', 'c 1.000']);

  const replaced = [
    { ...newest[3], key: 'new 1', qty: '3' },
    { ...a, product: 'd' },
    { ...again, key: 'new 2' },
  ];
  const arrived = linesOf(['c', '3'], ['d', '1'], ['a', '1']); // the answer to this save was lost
  expect(mergeRows([a], replaced, arrived, ({ product, qty }) => ({ product, qty }))).toEqual(arrived);
});
