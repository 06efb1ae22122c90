import { i18n, type Lang } from '@/i18n/i18n';

/*
 * Numbers that people type, and what is reckoned with them.
 *
 * A form keeps what was typed as a text. The fields of `ui/numberField` show it and mark what is no number:
 *
 *   <MoneyField label={t('…')} value={form.price} onChange={(price) => set({ price })} />
 *   <QtyField label={t('…')} value={form.qty} onChange={(qty) => set({ qty })} />
 *
 * The form itself stops the save of what is marked, since it would become a 0:
 *
 *   if (isBadMoney(form.price) || isBadQty(form.qty)) return record.refuse(t('mobile.crm2.bad_number'));
 *
 * Then `amountOf` reads an amount, `num` what must be there (`num(form.qty) > 0` is false for nothing, 0 and no number
 * alike), `numberOf` what may be left out, and records of the server, whose figures are texts as well. Figures are
 * worked out as they are and rounded once, at the end:
 *
 *   const total = sumMoney(lines.map((line) => numberOf(line.qty) * numberOf(line.price)));
 */

export type Typed = string | number | null | undefined;

const DECIMAL = /^[+-]?(\d+\.?\d*|\.\d+)(e[+-]?\d+)?$/i;

/** A decimal number with a point; nothing reads as 0, anything else (0x10, 1,5) is not a number. */
export function readDecimal(v: string | number): number {
  if (typeof v === 'number') return v;
  const text = v.trim();
  return text === '' ? 0 : DECIMAL.test(text) ? Number(text) : Number.NaN;
}

/** The first comma as a point, without blanks at the ends. */
export const dotted = (v: Typed): string =>
  String(v ?? '')
    .replace(',', '.')
    .trim();

/** The number of a typed text; `empty` and `bad` are given for nothing and for a text that is no number. */
export function numberOf(v: Typed, empty = 0, bad = 0): number {
  const text = dotted(v);
  if (text === '') return empty;
  const n = readDecimal(text);
  return Number.isFinite(n) ? n : bad;
}

const isWritten = (lang: Lang, form: RegExp, text: string) => i18n.language === lang && form.test(text.trim());

const isCode = (text: string) => /^[+-]?\d{12}/.test(text.trim()); // a scanner has typed it, alone or behind other digits

/**
 * Whether there are so many decimals that a scanner has typed them, behind 1.5 as in 1.54760012300017. What a form has
 * reckoned, such as 2.1999999999999997, is no code: it misses a number with few decimals by next to nothing.
 */
function endsInCode(text: string, least: number): boolean {
  const [, decimals = ''] = dotted(text).split('.');
  if (decimals.length < least) return false;
  const n = numberOf(text);
  return Math.abs(n - Number(n.toFixed(6))) > (100 + Math.abs(n)) * 1e-15;
}

/** English writes thousands as 1,234, so there that is no number: it may mean 1.234 too. */
const read = (text: string): number =>
  isCode(text) || isWritten('en', /[1-9]\d*,\d{3}$/, text) ? Number.NaN : numberOf(text, Number.NaN, Number.NaN);

/** The number of a typed text; NaN for nothing and for a text that is no number. */
export const num = (text: string): number => (endsInCode(text, 12) ? Number.NaN : read(text));

const isUnread = (text: string, by = num) => text.trim() !== '' && Number.isNaN(by(text));

/** Whether one of the typed texts is no number. Nothing typed is fine. */
export const isBadNumber = (...texts: string[]): boolean => texts.some((text) => isUnread(text));

/** Whether a text can't be read at all: what only may mean thousands can. */
export const isNoNumber = (text: string): boolean => Number.isNaN(numberOf(text, 0, Number.NaN));

/** Whether it is digits with at most one mark between them, without a sign, and no more than `most`. */
export const isPlain = (text: string, most = Number.POSITIVE_INFINITY): boolean =>
  /^\d+([.,]\d+)?$/.test(text.trim()) && numberOf(text) <= most;

const MOST = 10_000_000; // more than that is a barcode, which a scanner has typed into the quantity

/** Whether a typed quantity counts pieces that nobody can have, or none at all because it is no number. */
export const isBadQty = (text: string): boolean => isBadNumber(text) || num(text) >= MOST || endsInCode(text, 9);

/** The same for costs, which may have many decimals. Azerbaijani writes thousands as 12.000, too. */
export const isBadCost = (...texts: string[]): boolean =>
  texts.some((text) => isUnread(text, read) || isWritten('az', /^-?[1-9]\d{0,2}\.\d\d0$/, text));

/** The same for amounts of money: a barcode that a scanner has typed behind 1.5 is none of its decimals. */
export const isBadMoney = (...texts: string[]): boolean =>
  isBadCost(...texts) || texts.some((text) => endsInCode(text, 8));

/** The same where the field makes a comma a point, so that an English 1,234 has become 1.234. */
export const isBadAmount = (...texts: string[]): boolean =>
  isBadMoney(...texts) || texts.some((text) => isWritten('en', /^-?[1-9]\d{0,2}\.\d{3}$/, text));

/** Whether it is a barcode alone, as a scanner types it. */
export const isBarcode = (text: string): boolean => /^\d{8,14}$/.test(text.trim());

/** Whether a typed price is none: also a barcode that a scanner has typed into it, and a weight's many decimals. */
export const isNoPrice = (text: string): boolean => isBadMoney(text) || /^\d{7}|[.,]\d{5}/.test(text.trim());

/** Whether a typed share of a whole, such as a VAT rate, is none. */
export const isNoPercent = (text: string): boolean => isBadNumber(text) || num(text) > 100;

/** How a field shows a figure of the server: 12.50 becomes 12.5, nothing and what is no number stay empty. */
export function dec(value: unknown): string {
  const n = value === null || value === undefined || value === '' ? Number.NaN : Number(value);
  return Number.isFinite(n) ? String(n) : '';
}

/** A typed figure for a server that takes texts; null for nothing. */
export const sendDec = (text: string): string | null => dotted(text) || null;

/** The point moves in the text, so that no digit changes as in 33.3 / 100. */
function movePoint(v: Typed, by: 2 | -2): string {
  const [whole, part = ''] = dotted(v).split('.');
  const [left, right] = by < 0 ? [`00${whole}`, part] : [whole, `${part}00`];
  const [digits, point] = [left + right, left.length + by];
  const moved = `${digits.slice(0, point)}.${digits.slice(point)}`;
  return moved.replace(/\.?0*$/, '').replace(/^0+(?=\d)/, '') || '0';
}
/** "12.5" per cent is 0.125. */
export const asFraction = (percent: string): string => movePoint(percent, -2);
/** 0.125 is "12.5" per cent; nothing stays nothing. */
export const asPercent = (fraction: Typed): string => (dotted(fraction) === '' ? '' : movePoint(fraction, 2));

/** The text of an amount above zero, with a point; else the empty text. */
export const aboveZero = (text: string): string => (num(text) > 0 ? dotted(text) : '');

/** Rounds halves away from zero. The 14 digits drop what binary fractions miss by: 0.75 × 1.7 is 1.275, not a hair less. */
const rounded = (n: number, parts: number) =>
  (Math.sign(n) * Math.round(Number((Math.abs(n) * parts).toPrecision(14)))) / parts + 0; // never −0

/** An amount of money in whole qəpik. */
export const roundMoney = (n: number): number => rounded(n, 100);
/** A quantity in whole thousandths. */
export const roundQty = (n: number): number => rounded(n, 1000);

/** What each step of the addition loses is kept aside and added at the end. */
function sum(values: Iterable<Typed>): number {
  let [total, lost] = [0, 0];
  for (const value of values) {
    const n = numberOf(value);
    const next = total + n;
    lost += Math.abs(total) >= Math.abs(n) ? total - next + n : n - next + total;
    total = next;
  }
  return total + lost;
}

/** A typed amount in whole qəpik; 0 for nothing and for what is no number. */
export const amountOf = (text: string, isBad = isBadMoney): number => (isBad(text) ? 0 : roundMoney(numberOf(text)));

/** Adds amounts up exactly and rounds the sum to the qəpik. What is missing or no number counts as nothing. */
export const sumMoney = (values: Iterable<Typed>): number => roundMoney(sum(values));
/** The same for quantities, to thousandths. */
export const sumQty = (values: Iterable<Typed>): number => roundQty(sum(values));

export type Kept = { comma?: 'keep' | 'first' | 'all'; minus?: boolean; decimals?: number };

/** What a number field keeps of the text being typed; `decimals` also leaves one point only. */
export function keepNumber(text: string, { comma = 'first', minus = false, decimals }: Kept = {}): string {
  const dots = comma === 'keep' ? text : comma === 'all' ? text.replace(/,/g, '.') : text.replace(',', '.');
  const kept = dots.replace(new RegExp(`[^0-9.${comma === 'keep' ? ',' : ''}${minus ? '-' : ''}]`, 'g'), '');
  const point = kept.indexOf('.');
  if (decimals === undefined || point < 0) return kept;
  return (
    kept.slice(0, point + 1) +
    kept
      .slice(point + 1)
      .replace(/\./g, '')
      .slice(0, decimals)
  );
}

/** Of several decimal marks the first stays. */
export const oneMark = (text: string): string => {
  const end = text.search(/[.,]/) + 1;
  return end === 0 ? text : text.slice(0, end) + text.slice(end).replace(/[.,]/g, '');
};

export const keepDigits = (text: string, most?: number): string => text.replace(/[^0-9]/g, '').slice(0, most);
