import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { NONE } from '@/ui/format';

/** A deadline: the day of a month that is counted from the period's. Without both there is none. */
export function deadlineText(day: number | null, offset: number | null): string {
  if (day === null || offset === null) return NONE;
  return i18n.t(offset < 0 ? 'tax.rule_text_before' : 'tax.rule_text', { day, count: Math.abs(offset) });
}

/** Most rates are called like their tax. */
export const rateName = (code: string): string => codeText('tax.rate_name.', code, codeText('tax.code.', code));

export const EXCISE = 'excise.';
/** What a new rate can be for: the codes that have rates already, and any excise. */
export const rateCodes = (known: readonly string[]): string[] => [
  ...[...new Set(known)].filter((code) => !code.startsWith(EXCISE)).sort(),
  'excise',
];
