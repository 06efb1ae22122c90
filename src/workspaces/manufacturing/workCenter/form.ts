import type { Amount } from '@/core/amount';
import { dec, dotted, isBadNumber, numberOf } from '@/ui/numbers';
import type { WorkCenter, WorkCenterInput } from '../workCenters';

/** What a figure is when its field is left empty. */
const USUAL = {
  ...{ hours_per_shift: '8', efficiency_pct: '100', oee_target_pct: '85' },
  ...{ machine_rate: '0', labor_rate: '0', setup_min: '0', cleanup_min: '0' },
};
type Figure = keyof typeof USUAL;
const FIGURES = Object.keys(USUAL) as Figure[];
const figures = (of: (name: Figure) => string) =>
  Object.fromEntries(FIGURES.map((name) => [name, of(name)])) as Record<Figure, string>;

export type CenterForm = Omit<WorkCenterInput, 'location_note' | 'operators' | 'notes'> &
  Record<'location_note' | 'operators' | 'notes', string>;

export const START: CenterForm = {
  ...{ code: '', name: '', kind: 'machine', capacity: 1, location_note: '', alternative_id: null, active: true },
  ...{ shifts_per_day: 1, shift_start_hour: 8, working_days: '1111100', operators: '', notes: '' },
  ...USUAL,
};

export const toForm = (center: WorkCenter): CenterForm => ({
  code: center.code,
  name: center.name,
  kind: center.kind,
  capacity: center.capacity,
  location_note: center.location_note ?? '',
  alternative_id: center.alternative_id,
  active: center.active,
  shifts_per_day: center.shifts_per_day,
  shift_start_hour: center.shift_start_hour,
  working_days: center.working_days,
  operators: center.operators ?? '',
  notes: center.notes ?? '',
  ...figures((name) => dec(center[name])),
});

/** What stands in the way of saving. */
export function faultOf(form: CenterForm) {
  if (!form.code.trim() || !form.name.trim()) return 'mobile.mfg2.core.wc.err_required' as const;
  return isBadNumber(...FIGURES.map((name) => form[name])) ? ('mobile.crm2.bad_number' as const) : null;
}

export const toBody = (form: CenterForm): WorkCenterInput => ({
  ...form,
  code: form.code.trim(),
  name: form.name.trim(),
  location_note: form.location_note.trim() || null,
  operators: form.operators.trim() || null,
  notes: form.notes.trim() || null,
  ...figures((name) => dotted(form[name]) || USUAL[name]),
});

/** A whole number as it is typed, no less and no more than these. */
export const wholeOf = (text: string, least: number, most: number): number =>
  Math.min(most, Math.max(least, Math.floor(numberOf(text))));

/** Makes a day a working day, or a free one; 0 is Monday. */
export const toggledDay = (days: string, day: number): string =>
  [...days.padEnd(7, '0')].map((on, i) => (i === day ? (on === '1' ? '0' : '1') : on)).join('');

export const hoursPerDay = (center: { hours_per_shift: Amount; shifts_per_day: number }): number =>
  numberOf(center.hours_per_shift) * center.shifts_per_day;
