import { phone } from './phone';

const { life } = phone; // modules are loaded anew at each start of the app

const use = <T>(work: () => T) =>
  phone.whileAlive(life, () => {
    if (phone.storeFails) throw new Error('the secure store cannot be used');
    return work();
  });

export const getItem = (key: string) => use(() => phone.store[key] ?? null);
export const setItem = (key: string, value: string) => use(() => void (phone.store[key] = value));
export const deleteItem = (key: string) => use(() => void delete phone.store[key]);
