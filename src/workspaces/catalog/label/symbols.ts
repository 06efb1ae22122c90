import { isValidEan13 } from '../barcodes';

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

const C128 =
  `212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 113222
123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 212123 212321 232121
111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 113123 113321 133121 313121 211331
231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 314111 221411 431111 111224 111422 121124 121421
141122 141221 112214 112412 122114 122411 142112 142211 241211 221114 413111 241112 134111 111242 121142 121241 114212
124112 124211 411212 421112 421211 212141 214121 412121 111143 111341 131141 114113 114311 411113 411311 113141 114131
311141 411131 211412 211214 211232 2331112`.split(/\s+/);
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
