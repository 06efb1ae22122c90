import type { Claims } from '@/core/session';
import { type ReturnRight, returnRight } from './returnRight';
import type { PosSettings } from './till';

const claims = (...perms: string[]): Claims => ({ sub: 'me', tid: 'us', role: 'cashier', perms });
const passcode = { pos_return_passcode_set: true };

test.each<[string, string[], PosSettings | null, ReturnRight]>([
  ['may refund whatever the company allows cashiers', ['pos.use', 'pos.refund'], passcode, 'free'],
  ['is refused while nothing allows it', ['pos.use'], passcode, 'none'],
  ['needs the passcode', ['pos.use'], { ...passcode, pos_cashier_can_return: true }, 'passcode'],
  ['needs none that is not set', ['pos.use'], { pos_cashier_can_return: true }, 'open'],
  ['is left to the server while the settings are unknown', ['pos.use'], null, 'open'],
])('a user %s', (_, perms, settings, right) => expect(returnRight(claims(...perms), settings)).toBe(right));
