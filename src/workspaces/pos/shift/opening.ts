import { amountOf } from '@/ui/numbers';
import { round2 } from '../pricing';
import type { CashReason, OpeningSource, ShiftOpenInput } from '../shifts';

export type Opening = {
  float: string;
  source: OpeningSource;
  sourceNote: string;
  terminal: string;
  /** Whether the difference to what the last shift left is to be recorded. */
  reconcile: boolean;
  reasons: Record<'in' | 'out', CashReason>;
  reconcileNote: string;
};

export const newOpening: Opening = {
  float: '0',
  source: 'carry_over',
  sourceNote: '',
  terminal: '',
  reconcile: false,
  reasons: { in: 'owner_topup', out: 'owner_withdrawal' },
  reconcileNote: '',
};

/** How far the float is from the cash that the last shift left; null when they agree or nobody knows. */
export function mismatch(float: string, expected: number | null): { direction: 'in' | 'out'; amount: number } | null {
  const difference = expected === null ? 0 : round2(amountOf(float) - expected);
  return difference === 0 ? null : { direction: difference > 0 ? 'in' : 'out', amount: Math.abs(difference) };
}

export const lacksNote = ({ source, sourceNote }: Opening) => source === 'other' && sourceNote.trim() === '';

const filled = <K extends string>(key: K, text: string) =>
  (text.trim() ? { [key]: text.trim() } : {}) as { [key in K]?: string };

export function openInput(location_id: string, opening: Opening, expected: number | null): ShiftOpenInput {
  const { float, source, reconcile, reasons } = opening;
  const off = reconcile && mismatch(float, expected);
  return {
    location_id,
    opening_float: amountOf(float),
    opening_source: source,
    ...filled('terminal_name', opening.terminal),
    ...filled('opening_source_note', opening.sourceNote),
    ...(off && {
      pre_open_adjustment: {
        ...off,
        reason: reasons[off.direction],
        ...filled('reason_note', opening.reconcileNote),
      },
    }),
  };
}
