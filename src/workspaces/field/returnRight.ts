import { type Claims, hasPerm } from '@/core/session';
import type { PosSettings } from '@/workspaces/pos/till';

/** Whether the user may take goods back by product, whichever sale they came from. */
export const canReturnByItem = (claims: Claims | null, settings: PosSettings | null | undefined) =>
  hasPerm(claims, 'pos.refund') || settings?.pos_cashier_can_return === true;
