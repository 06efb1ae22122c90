import type { ApiError } from '@/core/api';
import { i18n, textOf } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';
import { money } from '@/ui/format';
import type { CustomerRow } from '@/workspaces/customers/records';
import type { Sale } from '../till';
import { HALF } from './tender';

/** Why this customer can't buy on account; null when nothing speaks against it. */
export function creditBlockReason(customer: CustomerRow | null, amount: number): string | null {
  const blocked = (why: string, sum?: unknown) =>
    textOf(`mobile.pos2.credit_block.${why}`, { amount: money(Number(sum)) });
  if (!customer) return blocked('no_customer');
  const { status, overdue_amount, available_credit } = customer;
  if (status === 'blocked' || status === 'inactive') return blocked(status);
  if (Number(overdue_amount) > 0) return blocked('overdue', overdue_amount);
  const limited = available_credit !== null && available_credit !== undefined;
  return limited && amount > Number(available_credit) + HALF ? blocked('over_limit', available_credit) : null;
}

/** How a sale was paid, and how much in each way; `bank` has financed a part. */
export const tendersText = (tenders: Sale['tenders'], bank?: string | null): string =>
  tenders
    .map(({ type, amount }) => {
      const paid = `${textOf(`mobile.pos2.pay_${type}`)} ${money(amount)}`;
      return bank && type === 'partner_credit' ? `${paid} (${bank})` : paid;
    })
    .join(', ');

/** What an earlier attempt has booked, so that the cashier keeps only the money that belongs to it. */
export function earlierText(tenders: Sale['tenders'], hasMore: boolean, bank?: string | null): string {
  const sale = tendersText(tenders, bank);
  const paid = tenders.reduce((sum, { type, amount }) => (type.endsWith('credit') ? sum : sum + Number(amount)), 0);
  return [
    i18n.t('mobile.pos2.earlier_body', { sale }),
    paid > 0 ? i18n.t('mobile.pos2.earlier_paid', { paid: money(paid) }) : i18n.t('mobile.pos2.earlier_unpaid'),
    hasMore && i18n.t('mobile.pos2.earlier_more'),
  ]
    .filter(Boolean)
    .join(' ');
}

type Item = { name?: string; have?: unknown; need?: unknown };
const ALONE = ['tender_mismatch', 'zero_cost_product', 'no_open_shift', 'credit_requires_customer'];

/** What the cashier reads when the server won't take a sale. */
export function saleErrorText(e: ApiError): { title: string; lines: string[] } {
  const detail = detailOf(e);
  const code = String(detail.code);
  const told = (key: string, values?: object) => textOf(`mobile.pos2.err.${key}`, values as Record<string, unknown>);
  const sent = (name: string) => detail[name] ?? '?';
  if (code === 'insufficient_stock') {
    const items = Array.isArray(detail.items) ? (detail.items as Item[]) : [];
    return {
      title: told(code),
      lines: items.map(({ name, have, need }) =>
        told('stock_line', { name: name ?? '—', have: have ?? '0', need: need ?? '0' }),
      ),
    };
  }
  if (code === 'discount_over_cap') {
    return {
      title: told(code),
      lines: [told('discount_over_cap_line', { cap: sent('cap_pct'), actual: sent('effective_pct') })],
    };
  }
  if (['gift_forbidden', 'gift_reason_required', 'gift_reason_unknown'].includes(code)) {
    return { title: textOf(`mobile.pos2.gift.err_${code}`), lines: [] };
  }
  if (ALONE.includes(code)) return { title: told(code), lines: [] };
  if (code === 'customer_blocked' || code === 'customer_inactive') {
    return { title: told(code), lines: detail.customer_name ? [String(detail.customer_name)] : [] };
  }
  if (code === 'customer_overdue') {
    return { title: told(code), lines: [told('customer_overdue_line', { amount: sent('overdue_amount') })] };
  }
  if (code === 'credit_limit_exceeded') {
    const values = { available: sent('available'), requested: sent('requested') };
    return { title: told(code), lines: [told('credit_limit_line', values)] };
  }
  return { title: textOf('mobile.pos.sale_failed_title'), lines: [e.message] };
}
