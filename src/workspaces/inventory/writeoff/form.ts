import { keysOf } from '@/core/mergeRows';
import { businessToday } from '@/ui/days';
import { qty } from '@/ui/format';
import { num, numberOf, sumMoney } from '@/ui/numbers';
import type { PickedProduct } from '../linePicker';
import { isUnreadable } from '../pickedLines';
import type { WriteOff, WriteOffInput } from '../writeoffs';

export type WriteOffFormLine = {
  key: string;
  product_id: string;
  name: string;
  /** The barcode. */
  sub: string;
  unit: string;
  /** As typed. */
  qty: string;
  cost: number | null;
  /** At the document's place; null until the server has told it. */
  inStock: number | null;
};

export const PERSON_KINDS = ['nobody', 'employee', 'customer'] as const;
export type PersonKind = (typeof PERSON_KINDS)[number];

export type WriteOffFields = {
  /** Empty until somebody touches it, and then sent as today's. */
  date: string;
  place: string | null;
  purpose: string | null;
  kind: PersonKind;
  person: string | null;
  note: string;
  lines: readonly WriteOffFormLine[];
};

export const EMPTY: WriteOffFields = {
  date: '',
  place: null,
  purpose: null,
  kind: 'nobody',
  person: null,
  note: '',
  lines: [],
};

/** A figure of the server; null for none. */
const figure = (value: unknown): number | null => {
  const n = numberOf(value as string, Number.NaN, Number.NaN);
  return Number.isNaN(n) ? null : n;
};

const toLines = (lines: WriteOff['lines']): WriteOffFormLine[] => {
  const keys = keysOf(lines, (line) => line.product_id);
  return lines.map((line, i) => ({
    key: keys[i],
    product_id: line.product_id,
    name: line.product_name || '—',
    sub: line.barcode ?? '',
    unit: line.unit ?? '',
    qty: qty(numberOf(line.qty)),
    cost: figure(line.unit_cost),
    inStock: figure(line.in_stock),
  }));
};
export const toFields = (doc: WriteOff): WriteOffFields => ({
  date: (doc.doc_date ?? '').slice(0, 10),
  place: doc.location_id,
  purpose: doc.category_id,
  kind: doc.person_type ?? 'nobody',
  person: doc.person_id,
  note: doc.note ?? '',
  lines: toLines(doc.lines),
});

/** The line that a picked product begins with. */
export const lineOf = (product: PickedProduct): WriteOffFormLine => ({
  key: `${product.id}-${Date.now()}`,
  product_id: product.id,
  name: product.name_az,
  sub: product.barcode ?? '',
  unit: product.unit ?? '',
  qty: '1',
  cost: figure(product.cost_price),
  inStock: null,
});

export const lineAsSent = ({ product_id, qty: typed }: WriteOffFormLine) => ({ product_id, qty: String(num(typed)) });
export const bodyOf = ({ date, place, purpose, kind, person, note, lines }: WriteOffFields): WriteOffInput => ({
  doc_date: date || businessToday(),
  location_id: place ?? '',
  category_id: purpose ?? '',
  person_type: kind === 'nobody' ? null : kind,
  person_id: kind === 'nobody' ? null : person,
  note: note.trim() || null,
  lines: lines.filter((line) => num(line.qty) > 0).map(lineAsSent),
  post: false,
});

export const isSavable = (fields: WriteOffFields): boolean =>
  fields.place !== null &&
  fields.purpose !== null &&
  (fields.kind === 'nobody' || fields.person !== null) &&
  fields.lines.some((line) => num(line.qty) > 0 || isUnreadable(line));

export const costOf = ({ cost, qty: typed }: WriteOffFormLine): number => (cost ?? 0) * numberOf(typed);
export const totalOf = (lines: readonly WriteOffFormLine[]): number => sumMoney(lines.map(costOf));
