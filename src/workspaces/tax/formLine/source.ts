// Where a figure of a declaration form comes from, as the server keeps it: nothing, the key of a figure,
// "accounts:601,602" or "=[200.1]+[200.2]".

export const SOURCE_KINDS = ['none', 'figure', 'accounts', 'formula'] as const;
export type SourceKind = (typeof SOURCE_KINDS)[number];
const ACCOUNTS = 'accounts:';

export function kindOf(source: string | null): SourceKind {
  if (!source || source === 'manual') return 'none';
  if (source.startsWith(ACCOUNTS)) return 'accounts';
  return source.startsWith('=') ? 'formula' : 'figure';
}

/** Without what its kind is told by. */
export const bare = (source: string): string => source.replace(/^(accounts:|=)/, '');

export const accountsOf = (source: string): string[] =>
  source.startsWith(ACCOUNTS) ? [...new Set(source.slice(ACCOUNTS.length).split(',').filter(Boolean))] : [];

/** With the account, or without it where it is there already. */
export function toggled(source: string, code: string): string {
  const codes = accountsOf(source);
  return ACCOUNTS + (codes.includes(code) ? codes.filter((one) => one !== code) : [...codes, code]).join(',');
}

/** What is saved of an editor that stands on this kind and text. */
export function sourceOf(kind: SourceKind, text: string): string {
  if (kind === 'none') return '';
  if (kind === 'accounts') return accountsOf(text).length > 0 ? ACCOUNTS + accountsOf(text).join(',') : '';
  return kind === 'formula' && !text.startsWith('=') ? `=${text}` : text;
}
