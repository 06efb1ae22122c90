// Helvetica and its bold face, as every PDF reader has them: the advance widths of the characters 32 to 126, in
// thousandths of the font size.
const REGULAR =
  `278 278 355 556 556 889 667 191 333 333 389 584 278 333 278 278 556 556 556 556 556 556 556 556 556 556 278 278
584 584 584 556 1015 667 667 722 722 667 611 778 722 278 500 667 556 833 722 778 667 778 722 667 611 722 667 944 667 667 611
278 278 278 469 556 333 556 556 500 556 556 278 556 556 222 222 500 222 833 556 556 556 556 333 500 278 556 500 722 500 500
500 334 260 334 584`
    .split(/\s+/)
    .map(Number);
const BOLD =
  `278 333 474 556 556 889 722 238 333 333 389 584 278 333 278 278 556 556 556 556 556 556 556 556 556 556 333 333
584 584 584 611 975 722 722 722 722 667 611 778 722 278 556 722 611 833 722 778 667 778 722 667 611 722 667 944 667 667 611
333 278 333 584 556 333 556 611 556 611 556 333 611 611 278 278 556 278 889 611 611 611 611 389 556 333 611 556 778 556 556
500 389 280 389 584`
    .split(/\s+/)
    .map(Number);

/** Characters beyond ASCII, with the codes that the file gives them: glyph, regular and bold width. */
const EXTRA: [character: string, glyph: string, regular: number, bold: number][] = [
  ['ç', 'ccedilla', 500, 556],
  ['Ç', 'Ccedilla', 722, 722],
  ['ö', 'odieresis', 556, 611],
  ['Ö', 'Odieresis', 778, 778],
  ['ü', 'udieresis', 556, 611],
  ['Ü', 'Udieresis', 722, 722],
  ['ğ', 'gbreve', 556, 611],
  ['Ğ', 'Gbreve', 778, 778],
  ['ş', 'scedilla', 500, 556],
  ['Ş', 'Scedilla', 667, 667],
  ['ı', 'dotlessi', 278, 278],
  ['İ', 'Idotaccent', 278, 278],
  ['…', 'ellipsis', 1000, 1000],
];
const FIRST = 128;
const codeOf = new Map(EXTRA.map(([character], i) => [character, FIRST + i]));
const widthOf = new Map(EXTRA.map(([character, , regular, bold]) => [character, [regular, bold]]));

export const [BREVE, DOT, CEDILLA] = [0o215, 0o216, 0o270];
export const ACCENT_WIDTH = 333;
export const ENCODING = `<< /Type /Encoding /BaseEncoding /WinAnsiEncoding /Differences [${FIRST} ${EXTRA.map(([, glyph]) => `/${glyph}`).join(' ')} /breve /dotaccent] >>`;

/** Drawn from other letters, since the fonts, or a phone's stand-ins for them, lack the glyphs. */
export const COMPOSED: Record<string, { base: string; accent: number; raised?: boolean }> = {
  ğ: { base: 'g', accent: BREVE },
  Ğ: { base: 'G', accent: BREVE, raised: true },
  ş: { base: 's', accent: CEDILLA },
  Ş: { base: 'S', accent: CEDILLA },
  İ: { base: 'I', accent: DOT, raised: true },
};

/** The width of a character; none when the fonts cannot show it. */
export function charWidth(character: string, bold: boolean): number | undefined {
  if (character === 'ə') return 556;
  if (character === 'Ə') return 667;
  const code = character.charCodeAt(0);
  return code >= 32 && code <= 126 ? (bold ? BOLD : REGULAR)[code - 32] : widthOf.get(character)?.[bold ? 1 : 0];
}

export const widthOrMark = (character: string, bold: boolean) =>
  charWidth(character, bold) ?? (charWidth('?', bold) as number);

export const textWidth = (text: string, bold: boolean, size: number) =>
  ([...text].reduce((sum, character) => sum + widthOrMark(character, bold), 0) * size) / 1000;

const octal = (code: number) => `\\${code.toString(8)}`;
export const accentStr = (code: number) => `(${octal(code)})`;

/** A text as the file writes it. */
export function pdfStr(text: string): string {
  const written = [...text].map((character) => {
    if ('()\\'.includes(character)) return `\\${character}`;
    const code = codeOf.get(character);
    if (code !== undefined) return octal(code);
    return character >= ' ' && character <= '~' ? character : '?';
  });
  return `(${written.join('')})`;
}

const LATIN = Object.fromEntries(
  'а a б b в v г g д d е e ё e ж zh з z и i й y к k л l м m н n о o п p р r с s т t у u ф f х kh ц ts ч ch ш sh щ shch ъ _ ы y ь _ э e ю yu я ya'
    .split(' ')
    .map((part, i, all) => [part, (all[i + 1] ?? '').replace('_', '')] as const)
    .filter((_, i) => i % 2 === 0),
);

/** Russian letters become Latin ones, small raised digits plain ones. */
export const normalise = (text: string) =>
  text.replace(/[а-яё²³]/gi, (character) => {
    if (character === '²') return '2';
    if (character === '³') return '3';
    const small = character.toLowerCase();
    const latin = LATIN[small];
    return small === character ? latin : latin.charAt(0).toUpperCase() + latin.slice(1);
  });
