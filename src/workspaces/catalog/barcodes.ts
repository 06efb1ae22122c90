/** The check digit that completes twelve digits to an EAN-13 code. */
function checkDigit(twelve: string): string {
  const sum = [...twelve].reduce((total, digit, i) => total + Number(digit) * (i % 2 ? 3 : 1), 0);
  return String((10 - (sum % 10)) % 10);
}

export const ean13 = (twelve: string) => twelve + checkDigit(twelve);

export const isValidEan13 = (code: string) => /^[0-9]{13}$/.test(code) && ean13(code.slice(0, 12)) === code;

/** An EAN-13 code that begins with the prefix and goes on with random digits. */
export const randomEan13 = (prefix: string) =>
  ean13(Array.from({ length: 12 }, (_, i) => prefix[i] ?? String(Math.floor(Math.random() * 10))).join(''));

/** The barcode of a product sold by weight: its code on the scale, and zeros where the scale puts the weight. */
export const weightBarcode = (scaleCode: string) => ean13(`22${scaleCode.padStart(5, '0').slice(-5)}00000`);

/** How wide the bars and spaces of each symbol value of Code 128 are, in modules. */
export const C128 =
  `212222 222122 222221 121223 121322 131222 122213 122312 132212 221213 221312 231212 112232 122132 122231 113222
123122 123221 223211 221132 221231 213212 223112 312131 311222 321122 321221 312212 322112 322211 212123 212321 232121
111323 131123 131321 112313 132113 132311 211313 231113 231311 112133 112331 132131 113123 113321 133121 313121 211331
231131 213113 213311 213131 311123 311321 331121 312113 312311 332111 314111 221411 431111 111224 111422 121124 121421
141122 141221 112214 112412 122114 122411 142112 142211 241211 221114 413111 241112 134111 111242 121142 121241 114212
124112 124211 411212 421112 421211 212141 214121 412121 111143 111341 131141 114113 114311 411113 411311 113141 114131
311141 411131 211412 211214 211232 2331112`.split(/\s+/);
