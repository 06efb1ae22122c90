import { toggled, toggledSet } from './toggled';

test('what is ticked leaves, anything else comes to the end', () => {
  const all = ['a', 'b', 'c'];
  expect([toggled(all, 'b'), toggled(all, 'd')]).toEqual([
    ['a', 'c'],
    ['a', 'b', 'c', 'd'],
  ]);
  expect([...toggledSet(toggledSet(all, 'a'), 'a')]).toEqual(['b', 'c', 'a']);
});
