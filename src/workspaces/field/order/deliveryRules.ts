import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';
import { isForeign, money } from '@/ui/format';
import { isBadMoney, numberOf, roundMoney } from '@/ui/numbers';
import type { SalesOrder } from '@/workspaces/sales/orderRecord';

/** What an order comes to in manats: in them it is paid for and owed, whatever its own currency. */
export const inManats = ({ total, total_azn, currency_code }: SalesOrder): Amount =>
  isForeign(currency_code) ? (total_azn ?? total) : total;

/** What the server asks to be paid before it lets the goods go, and why. */
export type DeliveryLimit = { min: number; note: string };

/** The limit in the server's refusal of a delivery; null when it was refused for something else. */
export function limitOf(e: unknown, total: Amount): DeliveryLimit | null {
  const { code, min_payment, credit_limit, current_balance } = detailOf(e) as Record<string, Amount | undefined>;
  if (code === 'customer_blocked') return { min: numberOf(total), note: i18n.t('mobile.deliver.blocked_body') };
  if (code !== 'credit_limit_exceeded') return null;
  const min = min_payment ?? total;
  const values = { limit: money(credit_limit ?? 0), balance: money(current_balance ?? 0), min: money(min) };
  return { min: numberOf(min), note: i18n.t('mobile.deliver.limit_body', values) };
}

/** The typed part of the total in whole qəpik, or null when it can't be taken: nothing, too much, too little. */
export function partOf(typed: string, total: number, min: number | null): number | null {
  if (isBadMoney(typed)) return null;
  const asTyped = numberOf(typed);
  const paid = roundMoney(asTyped);
  return paid > 0 && asTyped <= total && (min === null || asTyped >= min - 0.001) ? paid : null;
}
