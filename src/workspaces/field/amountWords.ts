// Sums written out, so that a customer signs for the words as well as for the figure. Receipts are always Azerbaijani.

const UNITS = ['', 'bir', 'iki', 'üç', 'dörd', 'beş', 'altı', 'yeddi', 'səkkiz', 'doqquz'];
const TENS = ['', 'on', 'iyirmi', 'otuz', 'qırx', 'əlli', 'altmış', 'yetmiş', 'səksən', 'doxsan'];
const GROUPS = [
  [1_000_000_000, 'milyard'],
  [1_000_000, 'milyon'],
  [1000, 'min'],
] as const;

const joined = (words: string[]) => words.filter(Boolean).join(' ');

/** 1 to 999; one hundred is "yüz", without a "bir". */
function under1000(n: number): string {
  const hundreds = Math.floor(n / 100);
  const hundred = hundreds === 0 ? '' : joined([hundreds > 1 ? UNITS[hundreds] : '', 'yüz']);
  return joined([hundred, TENS[Math.floor(n / 10) % 10], UNITS[n % 10]]);
}

/** A whole number; one thousand is "min", but a million is "bir milyon". */
export function azWords(n: number): string {
  if (n === 0) return 'sıfır';
  const words: string[] = [];
  let rest = n;
  for (const [size, name] of GROUPS) {
    const count = Math.floor(rest / size);
    rest %= size;
    if (count > 0) words.push(size === 1000 && count === 1 ? name : `${under1000(count)} ${name}`);
  }
  return joined([...words, rest > 0 ? under1000(rest) : '']);
}

/** 1234.56: "min iki yüz otuz dörd manat 56 qəpik". */
export function amountWords(amount: number): string {
  const parts = Math.round(amount * 100);
  return `${azWords(Math.floor(parts / 100))} manat ${String(parts % 100).padStart(2, '0')} qəpik`;
}
