import { textOf } from '@/i18n/i18n';
import { detailOf, errorIn } from '@/ui/errors';
import { qty } from '@/ui/format';

/** Why a call of the catalogue or the stock failed, with the goods in its way; `context` names the section of its codes. */
export function errText(context: string) {
  const inWords = errorIn(`mobile.inv2.${context}`);
  return (e: unknown, action?: string): string => {
    const text = inWords(e, action);
    const { lines, products } = detailOf(e);
    if (Array.isArray(lines) && lines.length > 0) {
      const short = lines.map(({ name, have, need }) =>
        textOf('mobile.inv2.wo.short_line', { name, have: qty(Number(have)), need: qty(Number(need)) }),
      );
      return `${text}: ${short.join('; ')}`;
    }
    return Array.isArray(products) && products.length > 0 ? `${text}: ${products.join(', ')}` : text;
  };
}
