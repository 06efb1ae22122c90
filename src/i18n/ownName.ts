type Name = string | null | undefined;

/** What a record is called in a language; by its first name where it has none there. */
export const ownName = (language: string, name: Name, ru: Name, en: Name): string =>
  (language.startsWith('ru') && ru) || (language.startsWith('en') && en) || name || '';
