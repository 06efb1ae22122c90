import { ApiError } from '@/core/api';
import { i18n, textOf } from '@/i18n/i18n';
import { detailOf, errorIn } from '@/ui/errors';

const refused = errorIn('mobile.hr2.err');
/** Why a call of staff or payroll has failed. A load names no action. */
export function hrErr(e: unknown, action?: string): string {
  const text = refused(e, action);
  // That an account can't cover the pay has no code.
  const isShort = e instanceof ApiError && text === e.message && /insufficient funds/i.test(text);
  return isShort ? i18n.t('mobile.hr2.err.insufficient_funds') : text;
}

/** The same for rules that are kept: pay rules, tax rules and leave types. */
export function ruleErr(e: unknown, action?: string): string {
  const key = e instanceof ApiError && e.code ? `mobile.hr4.err.${e.code}` : '';
  return key && i18n.exists(key) ? textOf(key, { message: (e as ApiError).message }) : hrErr(e, action);
}

/** What the checks of a month's timesheet have found. */
export type Finding = {
  code: string;
  params?: Record<string, unknown> | null;
  dates?: string[] | null;
  message: string;
};
export const findingText = ({ code, params, dates, message }: Finding) =>
  textOf(`mobile.hr2.w.ts.findings.${code}`, { ...params, n: dates?.length ?? 0, defaultValue: message });

/** The same for timesheets, whose refusals name findings or a day. */
export function timesheetErr(e: unknown, action?: string): string {
  const { findings, date, message } = detailOf(e);
  if (Array.isArray(findings) && findings.length > 0) return findings.map(findingText).join('; ');
  if (date) return `${date}: ${message || (e as Error).message}`;
  return hrErr(e, action);
}

// ---------------------------------------------------------------- the server's English sentences

const MESSAGES: [RegExp, string][] = [
  [/^earnings history missing for (?<months>.+)$/, 'history_missing'],
  [/^gross and days worked needed for (?<months>.+)$/, 'history_days_missing'],
  [/^no overtime figure for (?<month>.+) — gross taken as excluding overtime$/, 'no_ot_figure'],
  [/^(?<n>\d+) business-trip day\(s\) paid at average earnings, not as hours$/, 'trip_days'],
  [/^salary changed inside the month — base blended by calendar days$/, 'salary_blended'],
  [/^(?<code>\S+) has no pay rule — not paid$/, 'no_pay_rule'],
  [/^(?<code>\S+) pay rule is inactive — not paid$/, 'rule_inactive'],
  [/^(?<leave>.+): (?<n>\S+) day\(s\) of a paid (?<cat>\S+) leave are not priced by payroll$/, 'leave_not_priced'],
  [/^(?<what>.+): (?<amount>\S+) deferred — net pay would go below zero$/, 'deferred'],
  [/^life insurance (?<amount>\S+) exceeds the permitted (?<limit>\S+) \((?<share>\S+) of gross\)$/, 'life_over_limit'],
  [/^not employed in the month$/, 'not_employed'],
  [/^employee is suspended$/, 'suspended'],
  [/^no salary in force in the month$/, 'no_salary'],
  [/^no norm hours for the month$/, 'no_norm'],
  [/^the month's timesheet is not approved$/, 'timesheet_not_approved'],
  [/^statutory deductions exceed gross$/, 'deductions_exceed_gross'],
  [/^no statutory rule in force on (?<date>\S+)$/, 'no_rule'],
];
const SOURCES: [RegExp, string][] = [
  [/^vacation pay$/, 'vacation'],
  [/^education leave pay$/, 'education'],
  [/^sick pay (?<no>\S+)$/, 'sick'],
  [/^business trip (?<no>\S+)$/, 'trip'],
];
/** The text of the first pattern that the whole sentence fits. */
function translated(text: string, patterns: typeof MESSAGES, section: string): string | null {
  for (const [pattern, key] of patterns) {
    const found = pattern.exec(text);
    if (found) return textOf(`mobile.hr2.w.msg.${section}${key}`, { no: '', ...found.groups });
  }
  return null;
}

/** Why pay can't be worked out, or what is unusual about it. An unknown sentence stays as it came. */
export const payMessage = (text: string) => translated(text, MESSAGES, '') ?? text;

/** Several of them in one, each perhaps with what it is about before it. */
export const payDetail = (detail: string | null | undefined) =>
  (detail ?? '')
    .split('; ')
    .map((part) => {
      const end = part.indexOf(': ');
      const source = end > 0 ? translated(part.slice(0, end), SOURCES, 'source.') : null;
      return source ? `${source}: ${payMessage(part.slice(end + 2))}` : payMessage(part);
    })
    .join('; ');
