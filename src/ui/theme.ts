import { Platform, type TextStyle } from 'react-native';

export const colors = {
  bg: '#F8F4ED',
  surface: '#FFFFFF',
  border: '#E8E6DF',
  text: '#0B0B1F',
  textMuted: '#6B6B7B',
  primary: '#5B3FE5',
  primaryDeep: '#4830C3',
  primaryText: '#FFFFFF',
  cyan: '#7DD8DC',
  cyanDeep: '#4FB8BE',
  green: '#7CDA2A',
  greenDeep: '#5BA61E',
  danger: '#DC2626',
  warning: '#B45309', // for sentences: the orange of marks is too light to read in the sun
  bone: '#F8F4ED',
  mist: '#E8E6DF',
  obsidian: '#0B0B1F',
  steel: '#6B6B7B',
  // what single components use besides
  caption: '#3D3D52',
  inputBorder: '#DCDAD3',
  footer: '#FCFBF8',
  chip: '#F3F2F0',
  well: '#F2F1EE',
  dangerBorder: '#F5C2C2',
  headerPill: '#EEEAFD',
  backdrop: 'rgba(11,11,31,0.35)',
} as const;

export const spacing = { xs: 4, sm: 8, md: 16, lg: 24, xl: 32 } as const;

const monospace = Platform.select({ android: 'monospace', default: 'ui-monospace, Menlo, monospace' });

export const fonts = {
  body: { fontWeight: '400' },
  bodyMedium: { fontWeight: '500' },
  bodyBold: { fontWeight: '700' },
  display: { fontWeight: '700' },
  displayMedium: { fontWeight: '600' },
  mono: { fontWeight: '400', fontFamily: monospace },
  monoBold: { fontWeight: '700', fontFamily: monospace },
} as const satisfies Record<string, TextStyle>;

export type Tone = 'purple' | 'red' | 'orange' | 'green' | 'blue' | 'pink' | 'teal' | 'grey';

export const TINT: Record<Tone, { fg: string; bg: string }> = {
  purple: { fg: '#5B3FE5', bg: '#EDE9FD' },
  red: { fg: '#DC2626', bg: '#FDECEC' },
  orange: { fg: '#EA8C00', bg: '#FFF1DE' },
  green: { fg: '#1F9D55', bg: '#E3F6EC' },
  blue: { fg: '#2563EB', bg: '#E4EDFE' },
  pink: { fg: '#DB2777', bg: '#FCE7F1' },
  teal: { fg: '#0891B2', bg: '#E0F4F8' },
  grey: { fg: '#6B6B7B', bg: '#EEEDEA' },
};

// Tried in this order: "unpaid" holds "paid", and "inactive" holds "active".
const STATUS_WORDS: [Tone, string[]][] = [
  ['red', ['overdue', 'cancel', 'void', 'reject', 'inactive', 'blocked', 'fail', 'unpaid']],
  ['green', ['paid', 'received', 'complete', 'closed', 'active', 'approved', 'posted', 'done', 'fulfil']],
  ['orange', ['partial', 'pending', 'open', 'sent', 'confirm', 'progress', 'ordered', 'due']],
  ['grey', ['draft']],
];

/** The colour of a status code that no table of its own names. */
export function statusTone(status?: string | null): Tone {
  const text = (status ?? '').toLowerCase();
  return STATUS_WORDS.find(([, words]) => words.some((word) => text.includes(word)))?.[0] ?? 'blue';
}

/** The tone of a code in a workspace's own table; grey for one that the table lacks. */
export const toneOf = (table: Partial<Record<string, Tone>>, code?: string | null): Tone => table[code ?? ''] ?? 'grey';
