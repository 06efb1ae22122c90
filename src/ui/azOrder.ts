// Written out, because the phones' script engines disagree about Azerbaijani.
const ALPHABET = 'abcçdeəfgğhxıijkqlmnoöprsştuüvwyz';
const placeOf = new Map([...ALPHABET].map((letter, i) => [letter, String.fromCharCode(0x61 + i)]));

export const azLower = (text: string) => text.replace(/I/g, 'ı').replace(/İ/g, 'i').toLowerCase();

const keyOf = (text: string) => [...azLower(text)].map((letter) => placeOf.get(letter) ?? letter).join('');

/** The rows in the order of the Azerbaijani alphabet. */
export const inAzOrder = <T>(rows: readonly T[], nameOf: (row: T) => string): T[] =>
  rows
    .map((row) => ({ row, key: keyOf(nameOf(row)) }))
    .sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0))
    .map(({ row }) => row);
