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

type Entry = { text: string; digits: string };

const entryOf = (fields: Text[]): Entry => {
  const all = fields.join('\n'); // folded at once, which is quicker than field by field
  return { text: fold(all), digits: all.replace(/[^0-9\n]+/g, '').trim() };
};

/** The test for one query: all its words in any order, or its number without leading zeros. */
function testFor(query: string): (entry: Entry) => boolean {
  const words = fold(query).split(' ');
  const digits = query.replace(/[^0-9]/g, '');
  const number = digits.length >= 3 ? digits.replace(/^0+/, '') : null;
  return (entry) =>
    words.every((word) => entry.text.includes(word)) ||
    (number !== null && entry.digits !== '' && entry.digits.includes(number));
}

export const matches = (query: string, ...fields: Text[]): boolean => testFor(query)(entryOf(fields));

/** Searches a whole list. Each row is folded once: at the first query, or before it where a very long list asks for it. */
export function searcher<T>(rows: readonly T[], fieldsOf: (row: T) => Text[]) {
  const entries: Entry[] = [];
  const fill = (end: number) => {
    for (let i = entries.length; i < Math.min(end, rows.length); i++) entries.push(entryOf(fieldsOf(rows[i])));
  };
  const find = (query: string): readonly T[] => {
    if (!query.trim()) return rows;
    fill(rows.length);
    const test = testFor(query);
    return rows.filter((_, i) => test(entries[i]));
  };
  /** Folds the rows a few at a time, so that nothing else has to wait. */
  const ahead = async () => {
    for (let end = 500; entries.length < rows.length; end += 500) {
      fill(end);
      await new Promise((resolve) => setTimeout(resolve));
    }
  };
  return Object.assign(find, { ahead });
}
