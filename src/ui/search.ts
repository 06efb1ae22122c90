type Text = string | null | undefined;

const PLAIN = new Map([
  ['ə', 'e'],
  ['ı', 'i'],
]);

function plainLetter(letter: string): string {
  let plain = PLAIN.get(letter);
  if (plain === undefined) {
    plain = letter.normalize('NFD').replace(/[\u0300-\u036f]/g, '');
    PLAIN.set(letter, plain);
  }
  return plain;
}

/** One form for every way to write a text: no case, no accents, single blanks. Quick enough for 20,000 names. */
export const fold = (text: Text): string =>
  (text ?? '')
    .toLowerCase()
    .replace(/[^ -~а-ик-я]/g, plainLetter)
    .replace(/\s{2,}|[^\S ]/g, ' ')
    .trim();

const digitsOf = (text: Text) => (text ?? '').replace(/[^0-9]/g, '');

type Entry = { text: string; digits: string };

const entryOf = (fields: Text[]): Entry => ({
  text: fields.map(fold).join(' '),
  digits: fields.map(digitsOf).filter(Boolean).join(' '),
});

/** The test for one query: all its words in any order, or its number without leading zeros. */
function testFor(query: string): (entry: Entry) => boolean {
  const words = fold(query).split(' ');
  const digits = digitsOf(query);
  const number = digits.length >= 3 ? digits.replace(/^0+/, '') : null;
  return (entry) =>
    words.every((word) => entry.text.includes(word)) ||
    (number !== null && entry.digits !== '' && entry.digits.includes(number));
}

export const matches = (query: string, ...fields: Text[]): boolean => testFor(query)(entryOf(fields));

/** Searches a whole list: each row is folded once, at the first query. */
export function searcher<T>(rows: readonly T[], fieldsOf: (row: T) => Text[]): (query: string) => readonly T[] {
  let entries: Entry[] | undefined;
  return (query) => {
    if (!query.trim()) return rows;
    entries ??= rows.map((row) => entryOf(fieldsOf(row)));
    const test = testFor(query);
    const all = entries;
    return rows.filter((_, i) => test(all[i]));
  };
}
