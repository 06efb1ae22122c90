import { changedFields } from '@/core/sameFields';
import { fmtDate, qty } from '@/ui/format';
import { numberOf, roundMoney } from '@/ui/numbers';
import type { PayMethod } from '@/workspaces/customers/receivables';
import type { SettlementDetail, SettlementPatch } from '../settlements';
import { type Drafts, draftOf, type Mode, refillOf, type SettlementTotals, split } from './lines';

/** What the expeditor has entered for a store. */
export type SettleForm = {
  drafts: Drafts;
  refills: boolean;
  source: string | null;
  returnTo: string | null;
  paid: string;
  method: PayMethod;
  desk: string | null;
  /** YYYY-MM-DD or nothing; null while what is typed is no day. */
  due: string | null;
  expected: PayMethod | null;
};
export const EMPTY: SettleForm = {
  drafts: {},
  refills: true,
  source: null,
  returnTo: null,
  paid: '',
  method: 'cash',
  desk: null,
  due: '',
  expected: null,
};

export function toForm(s: SettlementDetail): SettleForm {
  const fresh = s.status === 'draft' && s.lines.every((line) => line.counted_qty == null);
  const paid = numberOf(s.paid_now);
  return {
    drafts: Object.fromEntries(s.lines.map((line) => [line.id, draftOf(line)])),
    refills:
      s.refill_locked === true ||
      (fresh ? s.auto_refill !== false : s.lines.some((line) => numberOf(line.extra_qty) > 0)),
    source: s.extra_source_location_id,
    returnTo: s.return_location_id ?? null,
    paid: paid > 0 ? paid.toFixed(2) : '',
    method: s.paid_method ?? 'cash',
    desk: s.cash_location_id ?? null,
    due: s.due_date ?? '',
    expected: s.expected_method ?? null,
  };
}

/**
 * The form with what a colleague has saved since: what was typed here lies over it, line by line. So does what has been taken
 * back since it was `sent`.
 */
export function overNewer(
  form: SettleForm,
  shown: SettlementDetail,
  newest: SettlementDetail,
  sent: readonly SettleForm[],
): SettleForm {
  const [was, now] = [toForm(shown), toForm(newest)];
  const over = <F extends object>(now: F, was: F, mine: F, sent: readonly F[]): F => {
    const typed = [mine, ...sent].flatMap((one) => Object.keys(changedFields(was, one)));
    return { ...now, ...Object.fromEntries(typed.map((name) => [name, mine[name as keyof F]])) };
  };
  const out = sent.map(({ drafts }) => drafts);
  const drafts = over(now.drafts, was.drafts, form.drafts, out);
  return { ...over(now, was, form, sent), refills: form.refills, drafts };
}

/** What is paid now is never more than the bill. */
export function paymentOf(form: SettleForm, { billed }: Pick<SettlementTotals, 'billed'>) {
  const paid = Math.min(roundMoney(numberOf(form.paid)), billed);
  return { paid, rest: Math.max(0, roundMoney(billed - paid)) };
}

/** When and where the count was sent. */
export type Counted = Pick<SettlementPatch, 'counted_at' | 'latitude' | 'longitude'>;

export function patchOf(
  settlement: SettlementDetail,
  form: SettleForm,
  totals: SettlementTotals,
  mode: Mode,
  counted?: Counted,
): SettlementPatch {
  const { refill_locked, lines } = settlement;
  const { paid, rest } = paymentOf(form, totals);
  return {
    payment_type: rest > 0 ? 'credit' : 'cash',
    paid_now: (counted ? paid : roundMoney(numberOf(form.paid))).toFixed(2), // a draft keeps what was typed
    paid_method: form.method,
    cash_location_id: form.desk,
    due_date: form.due || null,
    expected_method: form.expected,
    ...(form.returnTo && { return_location_id: form.returnTo }),
    ...(form.source && { extra_source_location_id: form.source }),
    ...counted,
    lines: lines.map((line) => {
      const draft = form.drafts[line.id] ?? draftOf(line);
      const now = split(line, draft, mode);
      return {
        id: line.id,
        counted_qty: qty(now.counted),
        returned_qty: qty(now.returned),
        damaged_qty: qty(now.damaged),
        shrinkage_qty: qty(now.lost),
        extra_qty: qty(refillOf(draft, now.sold, { refill_locked, refills: form.refills })),
        return_reason: draft.reason.trim() || null,
      };
    }),
  };
}

export const dueText = (day: string | null | undefined) => fmtDate(day) || '—';
