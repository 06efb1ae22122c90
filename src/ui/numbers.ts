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

type Kept = { comma?: 'keep' | 'first' | 'all'; minus?: boolean; decimals?: number };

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

export const keepDigits = (text: string, most?: number): string => text.replace(/[^0-9]/g, '').slice(0, most);
