import { type Claims, hasPerm } from '@/core/session';
import type { PosSettings } from './till';

/**
 * How a user may take goods back: "free" needs nothing, "passcode" the company's return passcode, "none" is refused.
 * With "open" the server decides alone. In every case it may still ask for a manager's approval.
 */
export type ReturnRight = 'free' | 'passcode' | 'open' | 'none';

export function returnRight(claims: Claims | null, settings: PosSettings | null): ReturnRight {
  if (hasPerm(claims, 'pos.refund')) return 'free';
  if (!settings) return 'open';
  if (settings.pos_cashier_can_return !== true) return 'none';
  return settings.pos_return_passcode_set ? 'passcode' : 'open';
}
