import { dec, dotted, isBadNumber, isBadQty, numberOf, sendDec } from '@/ui/numbers';
import type { SpecForm } from '../kit';
import type { CheckRecord, QualityCheck } from '../qualityChecks';
import { emptySpec, isBadSpec, specBody } from './specs';

/** A measurement that was added here, beside those of the quality point. */
export type AddedForm = SpecForm & { value: string };
export const addedRow = (): AddedForm => ({ ...emptySpec(), value: '' });

export type CheckForm = {
  /** What was typed here, by the row's place among the saved ones. */
  values: Partial<Record<number, string>>;
  added: readonly AddedForm[];
  qty: string;
  photo_count: string;
  note: string;
  rejected_qty: string;
  ncr_title: string;
};
export const START: CheckForm = {
  ...{ values: {}, added: [], qty: '', photo_count: '0', note: '', rejected_qty: '', ncr_title: '' },
};
export const toForm = ({ qty, photo_count, note }: QualityCheck): CheckForm => ({
  ...START,
  qty: dec(qty),
  photo_count: String(photo_count ?? 0),
  note: note ?? '',
});

export const measuredOf = ({ measurements }: QualityCheck, { values }: CheckForm, i: number): string =>
  values[i] ?? measurements[i].value ?? '';

/** Whether something typed is no number. */
export const isUnreadable = (form: CheckForm, fails: boolean): boolean =>
  [form.qty, fails ? form.rejected_qty : ''].some(isBadQty) ||
  isBadNumber(...Object.values(form.values).map((text) => text ?? '')) ||
  form.added.some((row) => row.name.trim() !== '' && (isBadSpec(row) || isBadNumber(row.value)));

export const toRecord = (check: QualityCheck, form: CheckForm): CheckRecord => ({
  measurements: [
    ...check.measurements.map(({ name, min, max, unit }, i) => ({
      ...specBody({ name, min: min ?? '', max: max ?? '', unit: unit ?? '' }),
      name,
      value: dotted(measuredOf(check, form, i)) || null,
    })),
    ...form.added.map((row) => ({ ...specBody(row), value: dotted(row.value) || null })),
  ].filter(({ name }) => name.trim()),
  qty: sendDec(form.qty),
  photo_count: numberOf(form.photo_count),
  note: form.note.trim() || null,
});
