import { keysOf, newKey } from '@/core/mergeRows';
import { dec, dotted, isBadNumber, num } from '@/ui/numbers';
import type { Tone } from '@/ui/theme';
import type { SpecForm } from '../kit';
import type { QualitySpec } from '../qualityPoints';

type Tones = Partial<Record<string, Tone>>;
export const RESULT_TONE: Tones = { pass: 'green', quarantine: 'orange', fail: 'red' };
export const NCR_TONE: Tones = { open: 'red', in_progress: 'orange', closed: 'green' };
export const POINT_TONE: Tones = { incoming: 'blue', operation: 'purple', final: 'green', lab: 'pink' };

type Limits = { min: string | null; max: string | null };

/** "92 - 98 °C", "≥ 26", or the unit alone. */
export function specLimit({ min, max, unit }: Limits & { unit: string | null }): string {
  const [low, high] = [min, max].map((limit) => dec(dotted(limit)));
  const limits = low && high ? `${low} - ${high}` : low ? `≥ ${low}` : high ? `≤ ${high}` : '';
  return [limits, unit].filter(Boolean).join(' ');
}
/** "Moisture (≤ 14.5 %)" */
export const specText = (spec: QualitySpec, [open, close] = [' ', '']): string => {
  const limit = specLimit(spec);
  return spec.name + (limit && open + limit + close);
};

/** Whether what was measured lies within the limits; null while there is no number. */
export function evalOk({ min, max }: Limits, typed: string): boolean | null {
  const value = num(typed);
  if (Number.isNaN(value)) return null;
  return !(value < num(min ?? '') || value > num(max ?? '')); // nothing is less or more than a limit that is missing
}

/** What the measurements speak for. */
export function hintOf(verdicts: readonly (boolean | null)[]): 'fail' | 'pass' | 'fill' {
  if (verdicts.includes(false)) return 'fail';
  return verdicts.includes(null) ? 'fill' : 'pass';
}

export const emptySpec = (): SpecForm => ({ key: newKey(), name: '', min: '', max: '', unit: '' });
export const specForms = (specs: readonly QualitySpec[]): SpecForm[] => {
  const keys = keysOf(specs, ({ name }) => name);
  return specs.map((spec, i) => ({
    key: keys[i],
    name: spec.name,
    min: dec(spec.min),
    max: dec(spec.max),
    unit: spec.unit ?? '',
  }));
};
export const specBody = ({ name, min, max, unit }: Omit<SpecForm, 'key'>): QualitySpec => ({
  name: name.trim(),
  min: dotted(min) || null,
  max: dotted(max) || null,
  unit: unit.trim() || null,
});
export const isBadSpec = ({ min, max }: SpecForm): boolean => isBadNumber(min, max);
