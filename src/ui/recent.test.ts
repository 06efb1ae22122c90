import { setItem } from '@/platform/secureStore';
import { loadRecent, RECENT_SUPPLIERS, recentFirst, rememberRecent } from './recent';

test('keeps the eight ids picked last, each once', async () => {
  for (const id of ['a', 'b', 'c', 'd', 'e', 'f', 'g', 'h', 'c', 'i']) await rememberRecent(RECENT_SUPPLIERS, id);
  expect(await loadRecent(RECENT_SUPPLIERS)).toEqual(['i', 'c', 'h', 'g', 'f', 'e', 'd', 'b']);
});

test.each([
  ['{"a":1}', []],
  ['3', []],
  ['[broken', []],
  ['["a",2,"b"]', ['a', 'b']],
])('a stored %s reads as %j', async (stored, ids) => {
  await setItem('some', stored);
  expect(await loadRecent('some')).toEqual(ids);
});

test('recent entries come first, the others keep their order', () => {
  const entries = [{ id: 'a' }, { id: 'b' }, { id: 'c' }, { id: 'd' }];
  expect(recentFirst(entries, ['d', 'x', 'b']).map((e) => e.id)).toEqual(['d', 'b', 'a', 'c']);
});
