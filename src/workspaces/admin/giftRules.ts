import { money, NONE, writeNumber } from '@/ui/format';
import { num } from '@/ui/numbers';
import type { GiftReason } from './gifts';

type Limit = number | string | null | undefined;
const isNone = (limit: Limit) => limit === null || limit === undefined || limit === '';

/** A limit in its field: 5 shows as 5,00, none as nothing. */
export const limitText = (limit: Limit) =>
  isNone(limit) ? '' : writeNumber(Number(limit), { decimals: 2, mark: ',' });
export const limitOf = (text: string) => (text.trim() ? num(text) : null);
export const limitLabel = (limit: Limit) => (isNone(limit) ? NONE : money(limit));

/** The account that bears the cost: the reason's own, else the usual one; empty when the server names none. */
export const giftAccount = (reason: GiftReason) =>
  (reason.account_id
    ? [reason.account_code, reason.account_name]
    : reason.default_account_code
      ? [reason.default_account_code, reason.default_account_name]
      : []
  )
    .filter(Boolean)
    .join(' ');
