import { isBadQty, numberOf, roundQty } from '@/ui/numbers';

/** What was typed, by product. */
export type Quantities = Readonly<Record<string, string>>;
type Item = { product_id: string; qty: string | number };

const typedFor = (typed: Quantities, { product_id }: Item) => typed[product_id] ?? '';

/** The goods with a quantity above 0, in the order of the stock. */
export const chosenOf = <T extends Item>(items: readonly T[], typed: Quantities): { item: T; qty: number }[] =>
  items.map((item) => ({ item, qty: roundQty(numberOf(typedFor(typed, item))) })).filter(({ qty }) => qty > 0);

/** Whether a typed quantity is no number: its goods would be left out without a word. */
export const hasBadQty = (items: readonly Item[], typed: Quantities): boolean =>
  items.some((item) => isBadQty(typedFor(typed, item)));

/** The first goods of which more is asked for than there is. */
export const shortOf = <T extends Item>(lines: readonly { item: T; qty: number }[]): T | null =>
  lines.find(({ item, qty }) => qty > numberOf(item.qty))?.item ?? null;
