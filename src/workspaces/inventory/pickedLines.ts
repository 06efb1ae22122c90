import { qty } from '@/ui/format';
import { isBadQty, numberOf, roundQty } from '@/ui/numbers';

/** A product on a document of the stock, its quantity as typed. */
type Line = { product_id: string; qty: string };

/** A typed quantity that nobody can read. Nothing, a 0 and a lone comma only stand for none. */
export const isUnreadable = ({ qty: typed }: Pick<Line, 'qty'>): boolean => /\d/.test(typed) && isBadQty(typed);

/** One more of a product: on its line when it has one. Nobody can add to a quantity that can't be read. */
export function withPicked<L extends Line>(lines: readonly L[], picked: L): readonly L[] {
  const more = (line: L) => ({ ...line, qty: qty(roundQty(numberOf(line.qty) + 1)) });
  const same = (line: L) => line.product_id === picked.product_id;
  return lines.some(same)
    ? lines.map((line) => (same(line) && !isUnreadable(line) ? more(line) : line))
    : [...lines, picked];
}
