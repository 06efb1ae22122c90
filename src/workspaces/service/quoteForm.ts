import { isBadMoney, isBadQty, numberOf, sumMoney } from '@/ui/numbers';
import type { QuoteLineKind } from './quotations';
import { typedDec } from './texts';

/** A line of a quotation as it is typed. */
export type TypedLine = { key: string; kind: QuoteLineKind; description: string; qty: string; price: string };
export type TypedFees = { travel: string; discount: string; tax: string };

/** Nothing typed costs nothing. */
const priceOf = ({ price }: TypedLine) => (price.trim() ? typedDec(price) : '0');
const qtyOf = ({ qty }: TypedLine) => typedDec(qty, { positive: true, isBad: isBadQty });
/** Without a quantity that can be read a line counts once. */
export const withQty = (line: TypedLine): TypedLine => (qtyOf(line) ? line : { ...line, qty: '1' });

/** Why a line that somebody has priced will be left out. */
export function whyLeftOut(line: TypedLine): 'bad_price' | 'no_desc' | null {
  const price = priceOf(line);
  if (!price) return 'bad_price';
  return Number(price) > 0 && !line.description.trim() ? 'no_desc' : null;
}

/** The lines that go out: those with a description and a price that can be read. */
export const linesToSend = (lines: readonly TypedLine[]) =>
  lines.filter((line) => line.description.trim() && priceOf(line));

export const sentLine = (line: TypedLine) => ({
  kind: line.kind,
  description: line.description.trim(),
  qty: qtyOf(withQty(line)),
  unit_price: priceOf(line),
});

/** Figures as they are typed; what can't be read counts as nothing. */
const read = (text: string, isBad = isBadMoney) => (isBad(text) ? 0 : numberOf(text));
/** What the quotation comes to while it is typed, with all of its lines. */
export const previewTotal = (lines: readonly TypedLine[], { travel, discount, tax }: TypedFees): number =>
  sumMoney([
    ...lines.map(({ qty, price }) => read(qty, isBadQty) * read(price)),
    read(travel),
    -read(discount),
    read(tax),
  ]);
