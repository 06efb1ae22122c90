import { onlyKassa, readAmount, sortedTargets, type Target } from './sending';

const target = (name: string, group: Target['group']): Target => ({ id: name, name, group });

test('cash desks come first, then agents, then banks; a single cash desk is chosen', () => {
  const targets = [target('West', 'bank'), target('East', 'expeditor'), target('North', 'kassa')];
  expect(sortedTargets(targets).map(({ name }) => name)).toEqual(['North', 'East', 'West']);
  expect(onlyKassa(targets)).toBe('North');
  expect(onlyKassa([...targets, target('South', 'kassa')])).toBeNull();
});

test.each([
  ['1 234,5', 2000, { amount: 1234.5 }],
  ['100.001', 100, { amount: 100 }],
  ['100.002', 100, { fault: 'more_than_available' }],
  ['1.115', 100, { amount: 1.12 }],
  ['0.004', 100, { fault: 'amount_invalid' }],
  ['0.00', 0, { fault: 'amount_invalid' }],
  ['1.250,00', 5000, { fault: 'amount_invalid' }],
  ['', 100, { fault: 'amount_invalid' }],
])('%s with %s free', (text, free, read) => {
  expect(readAmount(text, free)).toEqual(read);
});
