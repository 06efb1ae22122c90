import { changedFields } from '@/core/sameFields';
import { fmtDate, qty } from '@/ui/format';
import { numberOf, roundMoney } from '@/ui/numbers';
import type { PayMethod } from '@/workspaces/customers/receivables';
import type { SettlementDetail, SettlementPatch } from '../settlements';
import { type Drafts, draftOf, type LineDraft, type Mode, refillOf, type SettlementTotals, split } from './lines';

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

/** The settlement as it is once this has been saved. */
const savedAs = (shown: SettlementDetail, patch: SettlementPatch): SettlementDetail => ({
  ...shown,
  ...patch,
  lines: shown.lines.map((line, i) => {
    const now = { ...line, ...patch.lines[i] };
    return { ...now, sold_qty: qty(split(now, draftOf(now), 'shelf').sold) };
  }),
});

/** What somebody has changed here over what there is `now`. What was `sent` from here before is no colleague's change. */
function overTheirs<F extends object>(was: F, mine: F, now: F, sent: readonly F[]): F {
  const typed = changedFields(was, mine);
  const theirs = [was, ...sent].map((one) => changedFields(one, now));
  const isTheirs = ([name]: [string, unknown]) => !(name in typed) && theirs.every((changes) => name in changes);
  return { ...mine, ...Object.fromEntries(Object.entries(now).filter(isTheirs)) };
}

/**
 * What goes out once a colleague has saved, too: what was changed here lies over that, field by field. Each line says for
 * itself what is sent in place of what was sold. `sent`: what went out since the settlement was `shown`.
 */
export function overNewer(
  shown: SettlementDetail,
  mine: SettlementPatch,
  newest: SettlementDetail,
  sent: readonly SettlementPatch[],
  mode: Mode,
): SettleForm {
  const [own, ...out] = [mine, ...sent].map((patch) => toForm(savedAs(shown, patch)));
  const [was, now] = [toForm(shown), toForm(newest)];
  const drafts = shown.lines.flatMap((line): [string, LineDraft][] => {
    const { id } = line;
    if (!now.drafts[id]) return [];
    const saved = out.map((form) => form.drafts[id]);
    const both = overTheirs(was.drafts[id], own.drafts[id], now.drafts[id], saved);
    return [[id, split(line, both, mode).over ? own.drafts[id] : both]]; // there was no more on the shelf
  });
  return { ...overTheirs(was, own, now, out), refills: true, drafts: Object.fromEntries(drafts) };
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
