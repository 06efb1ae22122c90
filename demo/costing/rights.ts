import { type Ctx, may, need, refuse } from '../kit';
import type { Person } from '../people';

/** The signed-in person, who holds one of these permissions. */
export function must(c: Ctx, ...perms: string[]): Person {
  const me = need(c);
  return may(me, ...perms) ? me : refuse(403, 'missing_permission', 'Bu əməliyyata icazəniz yoxdur.');
}
