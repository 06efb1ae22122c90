const BASIC = /^[A-Z]{2}\d{2}[A-Z0-9]{11,30}$/;
const AZ = /^AZ\d{2}[A-Z]{4}[A-Z0-9]{20}$/;

/** What is left of it after 97, with letters as 10 to 35 and the first four signs at the end. */
const rest = (iban: string) =>
  [...(iban.slice(4) + iban.slice(0, 4))].reduce((n, sign) => Number(`${n}${Number.parseInt(sign, 36)}`) % 97, 0);

export const isIban = (text: string) => (text.startsWith('AZ') ? AZ : BASIC).test(text) && rest(text) === 1;

/** A sound one of a bank: `ibanOf('NABZ', 7)`. */
export function ibanOf(bank: string, n: number): string {
  const account = bank + String(1_370_100_000 + n * 7919).padStart(20, '0');
  return `AZ${String(98 - rest(`AZ00${account}`)).padStart(2, '0')}${account}`;
}
