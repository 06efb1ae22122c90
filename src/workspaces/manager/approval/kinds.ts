import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import type { ApprovalInbox, ApprovalKind } from '../approvals';

/** What each kind of decision looks like, and where the inbox counts it. */
export const KIND = {
  customer_request: {
    icon: 'account-plus-outline',
    tone: 'green',
    label: 'mobile.mgr.ap_customer',
    count: 'customer_requests',
  },
  deposit_return: {
    icon: 'package-variant-closed-remove',
    tone: 'purple',
    label: 'mobile.mgr.ap_return',
    count: 'deposit_returns',
  },
  portal_order: { icon: 'cart-arrow-down', tone: 'blue', label: 'mobile.mgr.ap_order', count: 'portal_orders' },
  settlement: { icon: 'scale-balance', tone: 'orange', label: 'mobile.mgr.ap_settlement', count: 'settlements' },
} as const satisfies Record<
  ApprovalKind,
  { icon: IconName; tone: Tone; label: string; count: Exclude<keyof ApprovalInbox, 'items'> }
>;

/** What the app does not know yet is shown, and decided, like an order. */
export const kindOf = (type: string) =>
  KIND[Object.keys(KIND).find((kind) => kind === type) as ApprovalKind] ?? KIND.portal_order;
