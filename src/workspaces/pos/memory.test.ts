import { signInAs, startCompany } from 'demo/testing';
import { settleScope } from '@/core/scope';
import { remembered } from './memory';

const never = () => new Promise<string>(() => {});
const fails = () => Promise.reject(new Error('no answer'));

test('what the server said last counts after a restart, without an answer and until it comes', async () => {
  await signInAs(startCompany(), 'cashier');
  await settleScope();
  expect(await remembered('a', fails).load()).toBeNull();
  expect(await remembered('a', async () => 'known').load()).toBe('known');
  expect(await remembered('a', fails).load()).toBe('known');

  const slow = remembered('a', never);
  slow.load();
  await new Promise((later) => slow.useCopy.subscribe(later));
  expect(slow.useCopy.getState().data).toBe('known');
});
