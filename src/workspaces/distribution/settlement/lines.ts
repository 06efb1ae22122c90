import { qty } from '@/ui/format';
import { isBadQty, numberOf, roundQty, sumMoney, sumQty } from '@/ui/numbers';
import type { SettlementDetail, SettlementLine } from '../settlements';

/** How the expeditor counts: what was sold, or what is left on the shelf. */
export type Mode = 'sold' | 'shelf';
/** What was typed for one line. */
export type LineDraft = {
  sold: string;
  counted: string;
  returned: string;
  reason: string;
  /** The reason is typed, not chosen. */
  other: boolean;
  damaged: string;
  lost: string;
  /** Empty: as much as was sold. */
  extra: string;
};
export type Drafts = Readonly<Record<string, LineDraft>>;

const above0 = (value: unknown) => {
  const n = numberOf(value as string);
  return n > 0 ? qty(n) : '0';
};

export function draftOf(line: SettlementLine): LineDraft {
  const [sold, extra] = [numberOf(line.sold_qty), numberOf(line.extra_qty)];
  return {
    sold: line.counted_qty == null ? '0' : qty(sold),
    counted: qty(numberOf(line.counted_qty ?? line.expected_qty)),
    returned: above0(line.returned_qty),
    damaged: above0(line.damaged_qty),
    lost: above0(line.shrinkage_qty),
    reason: line.return_reason ?? '',
    other: false,
    extra: extra === sold ? '' : qty(extra),
  };
}

/** What a line comes to. `over`: more than there was on the shelf. */
export function split(line: SettlementLine, draft: LineDraft, mode: Mode) {
  const expected = numberOf(line.expected_qty);
  const [returned, damaged, lost] = [draft.returned, draft.damaged, draft.lost].map((text) => numberOf(text));
  const gone = returned + damaged + lost;
  let [sold, counted, over] = [numberOf(draft.sold), numberOf(draft.counted), false];
  if (mode === 'sold') {
    const rest = roundQty(expected - sold - gone);
    counted = Math.max(0, rest);
    over = rest < 0;
  } else {
    over = roundQty(counted + gone) > expected;
    sold = Math.max(0, roundQty(Math.max(0, expected - counted) - gone));
  }
  const billed = roundQty(
    sold + (line.shrinkage_action === 'bill' ? lost : 0) + (line.damaged_action === 'bill' ? damaged : 0),
  );
  return { expected, counted, returned, damaged, lost, sold, billed, over };
}

type Refill = Pick<SettlementDetail, 'refill_locked'> & { refills: boolean };
export function refillOf(draft: LineDraft, sold: number, { refill_locked, refills }: Refill): number {
  if (refill_locked) return sold;
  if (!refills) return 0;
  return draft.extra === '' ? sold : numberOf(draft.extra);
}

export function totalsOf(settlement: SettlementDetail, drafts: Drafts, refills: boolean, mode: Mode) {
  const typesRefill = refills && !settlement.refill_locked;
  const rows = settlement.lines.flatMap((line) => {
    const draft = drafts[line.id];
    if (!draft) return [];
    const figures = split(line, draft, mode);
    const refill = refillOf(draft, figures.sold, { refill_locked: settlement.refill_locked, refills });
    return [{ ...figures, draft, refill, price: numberOf(line.unit_price), name: line.product_name || '—' }];
  });
  const first = (fits: (row: (typeof rows)[number]) => boolean) => rows.find(fits)?.name ?? null;
  return {
    billed: sumMoney(rows.map((row) => row.billed * row.price)),
    refillValue: sumMoney(rows.map((row) => row.refill * row.price)),
    shelfValue: sumMoney(rows.map((row) => row.counted * row.price)),
    sold: sumQty(rows.map((row) => row.sold)),
    returned: sumQty(rows.map((row) => row.returned)),
    refilled: sumQty(rows.map((row) => row.refill)),
    expectedQty: sumQty(rows.map((row) => row.expected)),
    shelf: sumQty(rows.map((row) => row.counted)),
    moved: rows.some((row) => row.counted < row.expected),
    // What stands in the way, by the name of the first product concerned: a long list does not show it.
    over: first((row) => row.over),
    noReason: first((row) => row.returned > 0 && !row.draft.reason.trim()),
    /** A figure that can't be read: it must not go out as 0. */
    unreadable: first(({ draft: { sold, counted, returned, damaged, lost, extra } }) =>
      [mode === 'sold' ? sold : counted, returned, damaged, lost, typesRefill ? extra : ''].some(isBadQty),
    ),
  };
}
export type SettlementTotals = ReturnType<typeof totalsOf>;

/** The same count, typed the other way. What can't be read stays as it is, to be corrected. */
export const inMode = (lines: readonly SettlementLine[], drafts: Drafts, from: Mode): Drafts =>
  Object.fromEntries(
    lines.map((line) => {
      const draft = drafts[line.id] ?? draftOf(line);
      const typed = from === 'sold' ? draft.sold : draft.counted;
      if (isBadQty(typed)) return [line.id, { ...draft, sold: typed, counted: typed }];
      const { sold, counted } = split(line, draft, from);
      return [line.id, { ...draft, sold: qty(sold), counted: qty(counted) }];
    }),
  );
