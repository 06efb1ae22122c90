import { i18n } from '@/i18n/i18n';
import { toLocalDateTime } from '@/ui/days';
import { fmtDate, fmtDateTime, NONE } from '@/ui/format';
import { dec, sendDec } from '@/ui/numbers';
import { badNum, badSum } from '../hours';
import type { Project } from '../projects';
import type { SubField, SubRow } from './fields';

// The fields of a row as the form holds them: yes or no for a check, a text for everything else.

export type SubValue = string | boolean;
export type SubForm = Record<string, SubValue>;

const has = (value: unknown) => value !== null && value !== undefined && value !== '';
const valueIn = (row: SubRow, { k }: SubField) => (row as unknown as Record<string, unknown>)[k];

/** What a field begins with; a new row has none yet. */
export function initial(field: SubField, row: SubRow | null): SubValue {
  const { type, options } = field;
  if (!row) return type === 'check' ? false : (type === 'select' && options?.[0]?.[0]) || '';
  const value = valueIn(row, field);
  if (type === 'check') return value === true;
  if (!has(value)) return '';
  if (Array.isArray(value)) return value.join(', ');
  if (type === 'datetime') return toLocalDateTime(String(value));
  return type === 'number' || type === 'sum' ? dec(value) : String(value);
}

/** The field as the server takes it. */
export function out({ k, type }: SubField, value: SubValue): unknown {
  if (typeof value === 'boolean') return value;
  const text = value.trim();
  if (k === 'attendees') {
    return text
      .split(',')
      .map((name) => name.trim())
      .filter(Boolean);
  }
  if (text === '') return null;
  if (type === 'datetime') return new Date(text).toISOString();
  if (type === 'int') return Number(text);
  return type === 'number' || type === 'sum' ? sendDec(text) : text;
}

const isBadInt = (text: string): boolean => text.trim() !== '' && !/^-?\d+$/.test(text.trim());
const BAD: Partial<Record<NonNullable<SubField['type']>, (text: string) => boolean>> = {
  ...{ int: isBadInt, number: badNum, sum: badSum },
};
/** Marks what a number field can't take. */
export const badOf = ({ type }: SubField) => (type && BAD[type]) || (() => false);

/** Whether something is missing or no number. */
export const isIncomplete = (fields: readonly SubField[], form: SubForm): boolean =>
  fields.some((field) => {
    const text = String(form[field.k]);
    return badOf(field)(text) || (!!field.required && !text.trim());
  });

/** The field for somebody who may only read it. */
export function shown(field: SubField, row: SubRow, project: Project): string {
  const { type, options } = field;
  const value = valueIn(row, field);
  if (type === 'check') return i18n.t(value === true ? 'common.yes' : 'common.no');
  if (!has(value)) return NONE;
  const text = Array.isArray(value) ? value.join(', ') : String(value);
  if (type === 'user') return project.users[text] ?? NONE;
  if (type === 'select') return options?.find(([code]) => code === text)?.[1] ?? text;
  if (type === 'date') return fmtDate(text);
  return (type === 'datetime' ? fmtDateTime(text) : text) || NONE;
}
