import { randomUUID } from 'node:crypto';
import type { Row } from '../kit';
import { PASSWORD } from '../people';

const passwords = new WeakMap<Row, string>();

export const passwordOf = (user: Row) => passwords.get(user) ?? PASSWORD;
export const setPassword = (user: Row, password: string) => void passwords.set(user, password);

/** A password that its user has to replace at the next sign-in, with the phone to which it belongs. */
export function temporary(user: Row) {
  const temp_password = `Tq-${randomUUID().slice(0, 6)}`;
  setPassword(user, temp_password);
  user.must_change_password = true;
  return { phone: user.phone, temp_password };
}
