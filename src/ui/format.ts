import { useTranslation } from 'react-i18next';
import type { Amount } from '@/core/amount';
import { i18n } from '@/i18n/i18n';
import { bakuClock, dmy, parseIso, readInstant } from './days';
import { readDecimal } from './numbers';

export const NONE = '—';

const english = () => i18n.language === 'en';
const mark = () => (english() ? '.' : ',');
const group = () => (english() ? ',' : ' ');

type Written = { decimals?: number; most?: number; group?: string; mark?: string; minus?: string };

/** A number with exactly `decimals` or at most `most` decimals. An exact tie goes away from zero. */
export function writeNumber(n: number, { decimals, most, group = '', mark = '.', minus = '-' }: Written = {}): string {
  const size = Math.abs(n);
  const text =
    decimals === undefined ? String(most === undefined ? size : Number(size.toFixed(most))) : size.toFixed(decimals);
  const [whole, part] = text.split('.');
  const signed = n < 0 && (decimals !== undefined || text !== '0');
  const grouped = group && whole.length > 3 ? whole.replace(/\B(?=(\d{3})+$)/g, group) : whole;
  return (signed ? minus : '') + grouped + (part ? mark + part : '');
}

/** An amount without its sign of currency. */
export function moneyPlain(value: Amount | null | undefined): string {
  const n = value == null ? Number.NaN : readDecimal(value);
  return Number.isFinite(n) ? writeNumber(n, { decimals: 2, group: group(), mark: mark() }) : NONE;
}

export function money(value: Amount | null | undefined): string {
  const text = moneyPlain(value);
  return text === NONE ? NONE : `${text} ₼`;
}

export const isForeign = (currency: string | null | undefined): boolean =>
  !!currency && currency.toUpperCase() !== 'AZN';

/** An amount in its own currency: "37,50 USD". */
export const inCurrency = (value: Amount | null | undefined, currency: string | null | undefined): string =>
  isForeign(currency) ? `${moneyPlain(value)} ${currency?.toUpperCase()}` : money(value);

export const moneyWhole = (value: number): string => `${writeNumber(Math.round(value), { group: group() })} ₼`;

/** An outflow, given as a positive amount. */
export function minus(value: Amount | null | undefined): string {
  const n = readDecimal(value ?? 0);
  return n !== 0 && Number.isFinite(n) ? `−${money(n)}` : money(0);
}

/** A number with the decimal mark of the language, without grouping. */
export function decimal(value: number | string, digits?: number): string {
  const text = digits === undefined ? String(value) : writeNumber(readDecimal(value), { decimals: digits });
  return text.replace('.', mark());
}

/** A quantity: at most three decimals, a point in every language. Server texts are read into numbers first. */
export const qty = (value: unknown): string =>
  typeof value === 'number' && Number.isFinite(value) ? writeNumber(value, { most: 3 }) : NONE;

/** The same for a quantity as the server sends it: a number or a decimal text. */
export const serverQty = (value: Amount | null | undefined): string =>
  qty(value == null || value === '' ? null : readDecimal(value));

const UNITS = new Map([
  ['pcs', { az: 'ədəd', ru: 'шт.', en: 'pcs' }],
  ['kg', { az: 'kq', ru: 'кг', en: 'kg' }],
  ['g', { az: 'q', ru: 'г', en: 'g' }],
  ['lt', { az: 'l', ru: 'л', en: 'l' }],
  ['l', { az: 'l', ru: 'л', en: 'l' }],
  ['m', { az: 'm', ru: 'м', en: 'm' }],
  ['m2', { az: 'm²', ru: 'м²', en: 'm²' }],
  ['m3', { az: 'm³', ru: 'м³', en: 'm³' }],
  ['km', { az: 'km', ru: 'км', en: 'km' }],
  ['t', { az: 't', ru: 'т', en: 't' }],
  ['box', { az: 'qutu', ru: 'кор.', en: 'box' }],
  ['pack', { az: 'paket', ru: 'уп.', en: 'pack' }],
]);

/** The short name of a unit; a code without one stands unchanged. */
export function uom(code: string | null | undefined): string {
  const unit = UNITS.get((code ?? '').toLowerCase());
  return unit ? (unit[(i18n.language ?? '').slice(0, 2) as keyof typeof unit] ?? unit.az) : (code ?? '');
}

const PLAIN = /^\d{4}-\d\d-\d\d$/;

/** The Baku clock of an instant, null for any other text. */
function instant(value: string): string | null {
  const at = readInstant(value);
  return Number.isNaN(at) ? null : bakuClock(at);
}

export function fmtDate(value: string | null | undefined): string {
  if (!value) return NONE;
  if (PLAIN.test(value)) return dmy(value);
  const at = instant(value);
  return at ? dmy(at) : value.slice(0, 10);
}

export function fmtDateTime(value: string | null | undefined): string {
  if (!value) return NONE;
  if (PLAIN.test(value)) return dmy(value);
  const at = instant(value);
  return at ? `${dmy(at)} ${at.slice(11, 16)}` : value;
}

export function fmtTime(value: string | null | undefined): string {
  if (!value) return NONE;
  return instant(value)?.slice(11, 16) ?? value;
}

/** The Baku day of an instant as YYYY-MM-DD. */
export function bakuDay(value: string | null | undefined): string {
  if (!value) return '';
  return (PLAIN.test(value) ? value : (instant(value) ?? value)).slice(0, 10);
}

/** YYYY-MM-DD of a day typed as day, month and year; null for anything that is no real day. */
export function parseDmy(text: string): string | null {
  const typed = /^(\d\d?)[./-](\d\d?)[./-](\d{4})$/.exec(text.trim());
  if (!typed) return null;
  const day = `${typed[3]}-${typed[2].padStart(2, '0')}-${typed[1].padStart(2, '0')}`;
  return parseIso(day) ? day : null;
}

/**
 * Keeps an amount, and a number with its unit, on one line when the text breaks; a time may leave its day. No line
 * begins with the dot of `joined`, unless a number such as "NR-12" would break at its hyphen for it.
 */
export const unbroken = (text: string): string =>
  text
    .replace(/(\d) (?=[\d₼]|(?:\p{L}{1,3}|ədəd)(?!\p{L}))(?!\d\d:\d\d)/gu, '$1\u00a0')
    .replace(/(?<!-\S*) ·/g, '\u00a0·');

/** A number such as "2026-10" or "0–3", which no line breaks at its dash. */
export const undivided = (text: string): string => text.replace(/[-–]/g, '$&\u2060');

/** The texts that are there, in one line. */
export const joined = (...parts: (string | null | undefined | false)[]): string => parts.filter(Boolean).join(' · ');

/** Capitals by the rules of the UI language: in Azerbaijani i becomes İ. */
export const upper = (text: string): string => (i18n.language === 'az' ? text.replace(/i/g, 'İ') : text).toUpperCase();

/** Small letters by the rules of the language shown: "İşçi" and "Işıq" keep their own i. */
export const lower = (text: string): string =>
  (i18n.language === 'az' ? text.replace(/İ/g, 'i').replace(/I/g, 'ı') : text).toLowerCase();

/** Gives the label of a status code: its text in the catalogue, else the code made readable. */
export function useStatusLabel(): (code: string | null | undefined) => string {
  const { t } = useTranslation();
  return (code) => {
    const status = (code ?? '').trim();
    const words = status.replace(/[_-]+/g, ' ');
    const readable = words.charAt(0).toUpperCase() + words.slice(1);
    return status && t([`mobile.mgmt.status_${status}`, `mobile.po_status.${status}`] as never, readable);
  };
}

/** The size of a file in whole kilobytes, rounded up: "2 KB". */
export const kb = (bytes: number): string => `${Math.max(1, Math.ceil(bytes / 1024))} KB`;

/** The same as exactly as it is known: "1.4 KB". */
export function fmtBytes(n: number): string {
  if (n < 1024) return `${n} B`;
  if (n < 1024 * 1024) return `${(n / 1024).toFixed(1)} KB`;
  return `${(n / 1024 / 1024).toFixed(2)} MB`;
}
