import { inAzOrder } from '@/ui/azOrder';
import { today } from '@/ui/days';
import { joined } from '@/ui/format';
import { dec, isBadAmount, isBadNumber, numberOf, roundMoney } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { CorrectionInput, CorrectionStatus, OpeningCorrection } from '../corrections';
import type { ConsignmentStore } from '../stores';

export const DAD_TONE: Record<CorrectionStatus, Tone> = { draft: 'grey', posted: 'green', reversed: 'red' };

/** One product; its figures as they are typed. */
export type CorrectionLine = { id: string; name: string; quantity: string; price: string };
export type CorrectionDraft = {
  customer: string | null;
  /** Empty while nobody has touched it: the day on which it is sent. */
  date: string;
  reason: string;
  reference: string;
  note: string;
  debt: string;
  lines: readonly CorrectionLine[];
};

export const newCorrection = (customer: string | null = null): CorrectionDraft => ({
  customer,
  date: '',
  reason: '',
  reference: '',
  note: '',
  debt: '',
  lines: [],
});
export const correctionDraft = (doc: OpeningCorrection): CorrectionDraft => ({
  customer: doc.customer_id,
  date: doc.doc_date,
  reason: doc.reason,
  reference: doc.reference ?? '',
  note: doc.note ?? '',
  debt: numberOf(doc.receivable_delta) === 0 ? '' : dec(doc.receivable_delta),
  lines: doc.lines.map((line) => ({
    id: line.product_id,
    name: line.product_name || '—',
    quantity: dec(line.quantity),
    price: dec(line.price),
  })),
});

/** A product that is there already stays as it is. */
export const withProduct = (lines: readonly CorrectionLine[], { id, name }: { id: string; name: string }) =>
  lines.some((line) => line.id === id) ? lines : [{ id, name, quantity: '-1', price: '' }, ...lines];

export const lineAsSent = ({ id, quantity, price }: CorrectionLine) => ({
  product_id: id,
  quantity,
  price: price.trim() || null,
});
export const correctionBody = (form: CorrectionDraft): CorrectionInput => ({
  customer_ref: form.customer ?? '',
  doc_date: form.date || today(),
  reason: form.reason.trim(),
  reference: form.reference.trim() || null,
  note: form.note.trim() || null,
  receivable_delta: numberOf(form.debt) === 0 ? '0' : form.debt.trim(),
  lines: form.lines.filter((line) => numberOf(line.quantity) !== 0).map(lineAsSent),
});

/** A sign alone is the beginning of a number, and counts as nothing. */
const isSign = (text: string) => text.trim() === '-';

export const hasBadNumber = ({ debt, lines }: CorrectionDraft) =>
  (!isSign(debt) && isBadAmount(debt)) ||
  lines.some(({ quantity, price }) => isBadAmount(price) || (!isSign(quantity) && isBadNumber(quantity)));

export function isComplete(form: CorrectionDraft): boolean {
  const { customer_ref, reason, receivable_delta, lines } = correctionBody(form);
  return !!customer_ref && !!reason && (lines.length > 0 || receivable_delta !== '0') && !hasBadNumber(form);
}

/** What a line comes to; null while no price is known. */
export function lineTotal({ quantity, price }: CorrectionLine, known: unknown): number | null {
  const each = price.trim() || dec(known);
  return each === '' ? null : roundMoney(numberOf(each) * numberOf(quantity));
}

type Shop = Pick<ConsignmentStore, 'customer_id' | 'customer_name' | 'name'>;
/** The customers with goods on deposit, each with the first of his shops. The document names its own. */
export function customerOptions(stores: readonly Shop[], doc: OpeningCorrection | null) {
  const own = doc && { customer_id: doc.customer_id, customer_name: doc.customer_name, name: doc.store_name ?? '' };
  const firsts = new Map<string, string>();
  for (const { customer_id, customer_name, name } of own ? [own, ...stores] : stores) {
    if (!firsts.has(customer_id)) firsts.set(customer_id, joined(customer_name || '—', name));
  }
  return inAzOrder(
    [...firsts].map(([id, label]) => ({ id, label })),
    ({ label }) => label,
  );
}
