import { C128, isValidEan13 } from '../barcodes';

// The digits of EAN-13: set L as listed, R its inverse, G the mirror of R. The first digit chooses between L and G.
const L = '0001101 0011001 0010011 0111101 0100011 0110001 0101111 0111011 0110111 0001011'.split(' ');
const R = L.map((bits) => [...bits].map((bit) => (bit === '1' ? '0' : '1')).join(''));
const G = R.map((bits) => [...bits].reverse().join(''));
const PARITY = 'LLLLLL LLGLGG LLGGLG LLGGGL LGLLGG LGGLLG LGGGLL LGLGLG LGLGGL LGGLGL'.split(' ');

/** The 95 modules of a valid code, 1 for a bar. */
export function ean13Modules(code: string): string {
  const digits = [...code].map(Number);
  const left = digits.slice(1, 7).map((digit, i) => (PARITY[digits[0]][i] === 'L' ? L : G)[digit]);
  const right = digits.slice(7).map((digit) => R[digit]);
  return `101${left.join('')}01010${right.join('')}101`;
}

const [SET_A, START_B, START_C, STOP] = [101, 104, 105, 106];

/** The symbol values of a text, start, check and stop included; null when it holds a character that has no bars. */
export function code128Values(text: string): number[] | null {
  const values: number[] = [];
  if (/^[0-9]{4,}$/.test(text)) {
    values.push(START_C);
    for (let i = 0; i + 1 < text.length; i += 2) values.push(Number(text.slice(i, i + 2)));
    if (text.length % 2) values.push(SET_A, text.charCodeAt(text.length - 1) - 32);
  } else {
    values.push(START_B);
    for (let i = 0; i < text.length; i++) {
      const value = text.charCodeAt(i) - 32;
      if (value < 0 || value > 95) return null;
      values.push(value);
    }
  }
  const check = values.reduce((sum, value, i) => sum + value * Math.max(i, 1), 0) % 103;
  return [...values, check, STOP];
}

export function code128Modules(text: string): string | null {
  const widths = code128Values(text)?.flatMap((value) => [...C128[value]]);
  // Each symbol begins with a bar and has an even number of elements, so bars and spaces alternate all along.
  return widths?.map((width, i) => (i % 2 ? '0' : '1').repeat(Number(width))).join('') ?? null;
}

export const modulesOf = (code: string) => (isValidEan13(code) ? ean13Modules(code) : code128Modules(code));
