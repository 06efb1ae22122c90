import { phone } from './phone';

async function use<T>(work: () => T): Promise<T> {
  if (phone.storeFails) throw new Error('the secure store cannot be used');
  return work();
}

export const getItem = (key: string) => use(() => phone.store[key] ?? null);
export const setItem = (key: string, value: string) => use(() => void (phone.store[key] = value));
export const deleteItem = (key: string) => use(() => void delete phone.store[key]);
