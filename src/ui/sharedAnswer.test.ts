import { useServerStore } from '@/core/server';
import { useAuthStore } from '@/core/session';
import { sharedAnswer } from './sharedAnswer';

const signIn = (tid: string) => useAuthStore.setState({ claims: { sub: 'u', tid, role: 'manager' } });
beforeEach(() => {
  useServerStore.setState({ baseUrl: 'https://server.test' });
  signIn('first');
});

test('a list is asked for once, and again after it was forgotten or has failed', async () => {
  let asked = 0;
  const load = jest.fn(async () => ++asked);
  const { ask, forget } = sharedAnswer(load);
  expect(await Promise.all([ask(), ask()])).toEqual([1, 1]);
  forget();
  load.mockRejectedValueOnce(new Error('x'));
  await expect(ask()).rejects.toThrow('x');
  expect(await ask()).toBe(2);
});

test('another company sees nothing of it, nor what was still under way', async () => {
  let answer = (_: string) => {};
  const { ask, last } = sharedAnswer(() => new Promise<string>((resolve) => (answer = resolve)));
  const first = ask();
  answer('staff of the first');
  await first;
  const late = sharedAnswer(() => first);
  const waiting = late.ask();
  signIn('second');
  expect(last()).toBeNull();
  await expect(waiting).rejects.toThrow('somebody else has signed in');
  expect(late.last()).toBeNull();
});

test('a list that renews after a while is asked for again only then', async () => {
  let asked = 0;
  const { ask } = sharedAnswer(async () => ++asked, { renews: 60_000 });
  const clock = jest.spyOn(Date, 'now').mockReturnValue(1_000);
  const at = async (ms: number) => {
    clock.mockReturnValue(ms);
    return ask();
  };
  expect([await at(1_000), await at(61_000), await at(61_001)]).toEqual([1, 1, 2]);
  clock.mockRestore();
});
