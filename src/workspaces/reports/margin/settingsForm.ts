import type { Amount } from '@/core/amount';
import { dec, keepNumber, numberOf, oneMark } from '@/ui/numbers';
import type { PmSettings } from '../productMargin';

/** A threshold by its name, and the target of a category by its id: each a field of its own, so that only what was typed is saved. */
export type SettingsForm = Record<string, string>;
const FIELDS = ['abc_a', 'abc_b', 'lead_days', 'safety_days', 'drop_pct', 'dead_days'] as const;
export type Threshold = (typeof FIELDS)[number];
const TARGET = 'target ';
export const targetOf = (category: string) => TARGET + category;

export const settingsForm = ({ category_targets, ...settings }: PmSettings): SettingsForm =>
  Object.fromEntries([
    ...FIELDS.map((field) => [field, dec(settings[field])]),
    ...Object.entries(category_targets ?? {}).map(([id, target]) => [targetOf(id), dec(target)]),
  ]);

/** What a field shows of a typed text: without a decimal mark the number that it is, and 0 for nothing. */
export function typedNumber(text: string): string {
  const kept = oneMark(keepNumber(text, { comma: 'keep' }));
  return /[.,]/.test(kept) ? kept : String(numberOf(kept));
}

/** The settings as they are there, with what the form says. A category without a target has no entry. */
export function settingsOf(there: PmSettings, form: SettingsForm): PmSettings {
  const read = (text: string, before: Amount | undefined) =>
    text === dec(before) ? (before as Amount) : numberOf(text);
  const targets = { ...there.category_targets };
  for (const [name, text] of Object.entries(form)) {
    if (!name.startsWith(TARGET)) continue;
    const id = name.slice(TARGET.length);
    if (text.trim() === '') delete targets[id];
    else targets[id] = read(text, targets[id]);
  }
  const thresholds = Object.fromEntries(FIELDS.map((field) => [field, read(form[field], there[field])]));
  return { ...there, ...thresholds, category_targets: targets };
}
