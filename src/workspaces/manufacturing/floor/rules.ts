import type { ParseKeys } from 'i18next';
import { parseDmy } from '@/ui/format';
import { dotted, isBadQty, num, numberOf } from '@/ui/numbers';
import { addedTo } from '@/ui/strayCodes';
import type { FloorMaterials, FloorWorkOrder } from '../shopfloor';
import type { WorkOrder } from '../workOrders';

const KEY = 'mobile.mfg2';
/** Also a barcode that was scanned into the wrong field. */
const areBad = (...texts: string[]) => texts.some(isBadQty);
type Fault = { key: ParseKeys; name?: string };
const typed = (text: string) => dotted(text) || '0';

type Made = { scrap: string; reason: string | null };
/** What went to waste, with its reason; none without waste. */
const scrapOf = ({ scrap, reason }: Made) => ({
  qty_scrap: typed(scrap),
  scrap_reason: num(scrap) > 0 ? reason?.trim() || null : null,
});

// ---------------------------------------------------------------- quantities meanwhile

export const RECORD = { good: '', scrap: '', reason: null as string | null };
export type RecordForm = typeof RECORD;
export const mayRecord = ({ good, scrap, reason }: RecordForm) =>
  !areBad(good, scrap) && (num(good) > 0 || num(scrap) > 0) && (!(num(scrap) > 0) || !!reason);
export const recordOf = (form: RecordForm) => ({ qty_good: typed(form.good), ...scrapOf(form) });

export const LOT = { product: null as string | null, lot: '', qty: '' };
export type LotForm = typeof LOT;
/** Whether a key of a hand has made this number of the old one. Another batch has a quantity of its own. */
export const isCorrected = (old: string, now: string) =>
  addedTo(old, now) !== null || (now.length > 1 && addedTo(now, old)?.length === 1);
export const isWholeLot = ({ product, lot, qty }: LotForm) =>
  !!product && lot.trim() !== '' && num(qty) > 0 && !areBad(qty);

// ---------------------------------------------------------------- the finish

export const FINISH = {
  /** Null until somebody types: then it is what is left. */
  good: null as string | null,
  ...{ scrap: '0', minutes: '', why: '', lot: '' },
  reason: null as string | null,
  /** Null until somebody types: then it is the day until which the product keeps. */
  expiry: null as string | null,
};
export type FinishForm = typeof FINISH;
/** Whether the typed time is another one than the timer's. */
export const isOtherTime = (minutes: string, elapsed: number) =>
  minutes.trim() !== '' && elapsed >= 1 && Math.abs(num(minutes) - elapsed) >= 1;

type Finishing = { left: number; elapsed: number; last: boolean; keepsUntil: string };
export function finishFault(form: FinishForm, { elapsed, last, keepsUntil }: Finishing): Fault | null {
  if (areBad(form.good ?? '', form.scrap, form.minutes)) return { key: `${KEY}.errors.bad_qty` };
  if (num(form.scrap) > 0 && !form.reason) return { key: `${KEY}.floor3.scrap_reason_needed` };
  if (isOtherTime(form.minutes, elapsed) && !form.why.trim()) return { key: `${KEY}.floor3.time_reason_needed` };
  const expiry = form.expiry ?? keepsUntil;
  if (last && expiry.trim() && !parseDmy(expiry)) return { key: `${KEY}.bad_date` };
  return null;
}
export const finishOf = (form: FinishForm, { left, elapsed, last, keepsUntil }: Finishing) => ({
  qty_good: typed(form.good ?? String(left)),
  ...scrapOf(form),
  minutes: dotted(form.minutes) || null,
  time_edit_reason: isOtherTime(form.minutes, elapsed) ? form.why.trim() : null,
  ...(last && { lot_no: form.lot.trim() || null, expiry_date: parseDmy(form.expiry ?? keepsUntil) || null }),
});

// ---------------------------------------------------------------- materials

export type Material = FloorWorkOrder['materials'][number];
export const usedOf = ({ consumed_qty, issued_qty }: Material) => consumed_qty ?? issued_qty;

export const MATERIALS = {
  /** By the material's id. */
  used: {} as Record<string, { qty: string; why: string } | undefined>,
  /** What the recipe lacks. */
  product: null as string | null,
  insteadOf: null as string | null,
  ...{ qty: '', why: '' },
};
export type MaterialsForm = typeof MATERIALS;
export const isUsedTyped = ({ used, product }: MaterialsForm): boolean =>
  product !== null || Object.values(used).some((line) => line?.qty.trim());
export const isMore = ({ required_qty }: Material, qty = '') => num(qty) > numberOf(required_qty);

export function materialsFault({ used, ...form }: MaterialsForm, lines: readonly Material[]): Fault | null {
  if (areBad(form.qty, ...lines.map((line) => used[line.material_id]?.qty ?? ''))) {
    return { key: `${KEY}.errors.bad_qty` };
  }
  const more = lines.find((line) => {
    const { qty, why = '' } = used[line.material_id] ?? {};
    return isMore(line, qty) && !why.trim();
  });
  if (more) return { key: `${KEY}.floor3.extra_reason`, name: more.name };
  const adds = form.product && num(form.qty) > 0;
  return adds && form.why.trim().length < 2 ? { key: `${KEY}.floor3.add_reason` } : null;
}
/** Null when there is nothing to save. */
export function materialsOf(
  { used, product, insteadOf, qty, why }: MaterialsForm,
  all: readonly Material[],
): Omit<FloorMaterials, 'client_action_id'> | null {
  const lines = all.flatMap(({ material_id }) => {
    const line = used[material_id];
    return line?.qty.trim() ? [{ material_id, qty: dotted(line.qty), reason: line.why.trim() || null }] : [];
  });
  const add =
    product && num(qty) > 0
      ? [{ product_id: product, qty: dotted(qty), reason: why.trim(), substitute_for_id: insteadOf }]
      : [];
  return lines.length + add.length > 0 ? { lines, add } : null;
}

// ---------------------------------------------------------------- its place in the order

export type Steps = Pick<WorkOrder, 'id' | 'seq' | 'status'>[];
/** With it the goods are finished. The server may know; else all the others have to be over. */
export const isLastOf = ({ id, is_last_op }: Pick<FloorWorkOrder, 'id' | 'is_last_op'>, steps: Steps) =>
  is_last_op ??
  (steps.length > 0 && steps.every((one) => one.id === id || one.status === 'done' || one.status === 'cancelled'));
