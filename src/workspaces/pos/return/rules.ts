import type { Amount } from '@/core/amount';
import { businessToday } from '@/ui/days';
import { isBadQty, numberOf, roundQty } from '@/ui/numbers';
import { round2 } from '../pricing';
import type { RefundMethod, ReturnReason, Sale, SaleLineRecord, SaleReturn } from '../till';

export const CONDITIONS = ['sellable', 'damaged'] as const;
/** What was entered for one line of the sale. */
export type Entry = {
  qty: string;
  condition: (typeof CONDITIONS)[number];
  reason: ReturnReason | null;
  /** Left to the server until somebody touches it. */
  toStock?: boolean;
};
export const noEntry: Entry = { qty: '', condition: 'sellable', reason: null };
export type Entries = Readonly<Record<string, Entry>>;

export const isReturnable = ({ status }: Sale) => status === 'completed' || status === 'partially_returned';

/** A bank or the shop has lent a part: the customer gets back what he has paid himself, and only the server knows that. */
export const isFinanced = ({ tenders }: Sale) =>
  tenders.some(({ type }) => type === 'partner_credit' || type === 'internal_credit');

/** How much of each line has come back before. */
export function returnedBefore(returns: readonly SaleReturn[]): Record<string, number> {
  const back: Record<string, number> = {};
  for (const { sale_line_id: id, qty } of returns.flatMap((one) => one.lines)) {
    back[id] = roundQty((back[id] ?? 0) + Number(qty));
  }
  return back;
}

/** What of the entries is still to come back once these lines have. */
export function entriesWithout(entries: Entries, lines: SaleReturn['lines']): Entries {
  const left = { ...entries };
  for (const { sale_line_id: id, qty } of lines) {
    const rest = roundQty(numberOf(entries[id]?.qty) - Number(qty));
    left[id] = { ...noEntry, ...entries[id], qty: rest > 0 ? String(rest) : '' };
  }
  return left;
}

/** The way back that the money takes most likely. */
export function likelyMethod({ tenders }: Sale): RefundMethod {
  const only = tenders.length === 1 ? tenders[0].type : '';
  return only === 'card' ? 'card' : only === 'credit' ? 'store_credit' : 'cash';
}

export function lineFigures({ qty, unit_price, line_discount }: SaleLineRecord, back = 0, entered = '') {
  const sold = Number(qty);
  const price = Number(unit_price);
  const left = Math.max(0, roundQty(sold - back));
  const typed = numberOf(entered); // a text that is no number takes nothing back
  const isCode = typed > 0 && isBadQty(entered);
  return {
    sold,
    left,
    /** What the customer paid for one, after the line's discount. */
    net: sold > 0 ? (price * sold - Number(line_discount)) / sold : price,
    taken: isCode ? 0 : typed,
    over: isCode || typed > left + 0.0005,
  };
}

/** One more or one less of a line, within what is left. */
export function stepped(entered: string, by: 1 | -1, left: number): string {
  const qty = roundQty(numberOf(entered) + by);
  return String(by > 0 ? Math.min(left, qty) : Math.max(0, qty));
}

/** Everything that is left of the sale. */
export const everything = ({ lines }: Sale, back: Record<string, number>, entries: Entries): Entries =>
  Object.fromEntries(
    lines.map((line) => {
      const { left } = lineFigures(line, back[line.id]);
      return [line.id, { ...noEntry, ...entries[line.id], qty: left > 0 ? String(left) : '' }];
    }),
  );

export function returnFigures({ lines }: Sale, back: Record<string, number>, entries: Entries) {
  const figures = lines.map((line) => lineFigures(line, back[line.id], entries[line.id]?.qty));
  return {
    refund: round2(figures.reduce((sum, { net, taken }) => sum + net * taken, 0)),
    none: figures.every(({ taken }) => taken === 0),
    over: figures.some(({ over }) => over),
    allReturned: lines.length > 0 && figures.every(({ left }) => left <= 0.001),
  };
}

export type Gift = { sale_line_id: string; qty: Amount };
/** Whether the gifts that the server named are among what comes back. */
export const giftsComeBack = (gifts: readonly Gift[], entries: Entries) =>
  gifts.length > 0 && gifts.every(({ sale_line_id: id, qty }) => numberOf(entries[id]?.qty) >= Number(qty));

export type ReturnForm = {
  entries: Entries;
  method: RefundMethod;
  reason: string;
  /** Empty while nobody has touched it. */
  day: string;
  gift: 'ask' | 'keep';
  giftNote: string;
};

export function returnInput({ lines }: Sale, form: ReturnForm, passcode: string | null) {
  const { entries, gift } = form;
  return {
    refund_method: form.method,
    reason: form.reason.trim() || null,
    admin_passcode: passcode,
    gift_decision: gift,
    gift_note: (gift === 'keep' && form.giftNote.trim()) || null,
    doc_date: form.day || businessToday(),
    lines: lines.flatMap((line) => {
      const { qty, condition, reason, toStock } = entries[line.id] ?? noEntry;
      const { net, taken } = lineFigures(line, 0, qty);
      if (taken === 0) return [];
      return {
        sale_line_id: line.id,
        product_id: line.product_id,
        qty: String(taken),
        unit_price: String(Number(line.unit_price)),
        line_total: round2(net * taken).toFixed(2),
        condition,
        ...(toStock !== undefined && { return_to_stock: toStock }),
        return_reason: reason,
      };
    }),
  };
}
export type SaleReturnInput = ReturnType<typeof returnInput>;
