import { aboveZero } from './numbers';
import { avatarOf } from './rows';

test.each([
  ['North Star', 'NS', 'blue'],
  ['green  leaf shop', 'GL', 'teal'],
  ['x', 'X', 'purple'],
  ['«Bərəkət» Market', 'BM', expect.any(String)],
  ['Delta', 'D', 'pink'],
  [' ', '?', 'green'],
  ['', '?', 'purple'],
  ['ilham', 'I', expect.any(String)],
])('the avatar of %j', (name, initials, tone) => {
  expect(avatarOf(name)).toEqual({ initials, tone });
});

test.each([
  ['1,5', '1.5'],
  [' 1.5 ', '1.5'],
  ['1,234,5', ''],
  ['0', ''],
  ['-2', ''],
  ['abc', ''],
  ['', ''],
])('the amount typed as %j is %j', (typed, amount) => {
  expect(aboveZero(typed)).toBe(amount);
});
