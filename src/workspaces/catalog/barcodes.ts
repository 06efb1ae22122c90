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
