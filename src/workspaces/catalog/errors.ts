import { textOf } from '@/i18n/i18n';
import { detailOf, errorText } from '@/ui/errors';
import { qty } from '@/ui/format';

/** Why a call of the catalogue or the stock failed; `context` names the section with the texts of its codes. */
export function errText(e: unknown, context: string, fallback = 'mobile.mgmt.save_failed'): string {
  const text = errorText(e, { keys: (code) => [`mobile.inv2.${context}.${code}`], none: fallback });
  const { lines, products } = detailOf(e);
  const list =
    Array.isArray(lines) && lines.length > 0
      ? lines.map(({ name, have, need }) =>
          textOf('mobile.inv2.wo.short_line', { name, have: qty(Number(have)), need: qty(Number(need)) }),
        )
      : Array.isArray(products)
        ? products
        : [];
  return list.length > 0 ? `${text}: ${list.join(Array.isArray(lines) && lines.length > 0 ? '; ' : ', ')}` : text;
}
