import type { ParseKeys } from 'i18next';
import { dotted, isBadQty, num } from '@/ui/numbers';
import type { ProductLine } from '@/workspaces/manufacturing/productField';

/** The rows that name a product and how much of it; unfinished ones are left out. */
export const goodsOf = (rows: readonly ProductLine[]) =>
  rows.flatMap(({ product_id, qty }) => (product_id && num(qty) > 0 ? [{ product_id, qty: dotted(qty) }] : []));

/** Why the rows can't be sent; null when they can. */
export const goodsFault = (rows: readonly ProductLine[]): ParseKeys | null => {
  if (rows.some(({ qty }) => isBadQty(qty))) return 'mobile.crm2.bad_number';
  return goodsOf(rows).length === 0 ? 'mobile.rest2.bo.err_lines' : null;
};
