import { amountOf, isBadAmount } from '@/ui/numbers';
import { round2 } from '../pricing';
import type { Shift, ShiftCloseInput } from '../shifts';

/** What can be done with the counted cash; the rest stays in the drawer. */
export const PLACES = ['to_safe', 'to_bank', 'owner', 'other'] as const;
export type Place = (typeof PLACES)[number];

export type Closing = { counted: string; places: Record<Place, string>; otherNote: string; note: string };

export const newClosing: Closing = {
  counted: '',
  places: { to_safe: '', to_bank: '', owner: '', other: '' },
  otherNote: '',
  note: '',
};

/** What the entries come to. Without an expected amount or a count there is no difference. */
export function closingFigures({ counted: text, places, otherNote }: Closing, expected: number | null) {
  const counted = amountOf(text);
  const keep = round2(PLACES.reduce((left, place) => left - amountOf(places[place]), counted));
  return {
    counted,
    keep,
    over: keep < 0,
    bad: isBadAmount(text, ...Object.values(places)),
    lacksNote: amountOf(places.other) > 0 && otherNote.trim() === '',
    difference: expected === null || text.trim() === '' ? null : round2(counted - expected),
  };
}

export function closeInput(closing: Closing): ShiftCloseInput {
  const { places, note, otherNote } = closing;
  const { counted, keep } = closingFigures(closing, null);
  return {
    closing_counted: counted,
    ...(note.trim() && { notes: note.trim() }),
    closing_keep: keep,
    closing_to_safe: amountOf(places.to_safe),
    closing_to_bank: amountOf(places.to_bank),
    closing_owner_withdrawal: amountOf(places.owner),
    closing_other_out: amountOf(places.other),
    ...(otherNote.trim() && { closing_other_out_note: otherNote.trim() }),
  };
}

const TENDERS = [
  'cash_tenders_total',
  'card_tenders_total',
  'credit_tenders_total',
  'partner_credit_tenders_total',
  'internal_credit_tenders_total',
  'other_tenders_total',
] as const;
export const totalSales = (shift: Shift) => round2(TENDERS.reduce((sum, field) => sum + Number(shift[field] ?? 0), 0));

/** How long a shift has been running, in days, hours and minutes. */
export function runningFor(startedAt: string, now: number) {
  const minutes = Math.max(0, Math.floor((now - Date.parse(startedAt)) / 60_000)) || 0;
  return { d: Math.floor(minutes / 1440), h: Math.floor(minutes / 60) % 24, m: minutes % 60 };
}
