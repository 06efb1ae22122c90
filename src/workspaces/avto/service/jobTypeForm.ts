import { dec, isBadNumber, numberOf, sendDec } from '@/ui/numbers';
import { isBadKm, readKm } from '../numbers';
import type { AvtoJobType, JobTypeInput } from '../serviceLists';

/** A job type as it is typed. */
export type JobTypeForm = Record<'name' | 'category' | 'norm' | 'rate' | 'km' | 'months', string> & { active: boolean };

export const NEW_TYPE: JobTypeForm = {
  ...{ name: '', category: '', norm: '1', rate: '', km: '', months: '' },
  active: true,
};

export const jobTypeForm = (type: AvtoJobType | undefined): JobTypeForm =>
  type
    ? {
        ...{ name: type.name, category: type.category ?? '', norm: dec(type.norm_hours), rate: dec(type.rate) },
        ...{ km: dec(type.every_km || null), months: dec(type.every_months || null), active: type.active },
      }
    : NEW_TYPE;

export const isUnreadable = ({ norm, rate, km, months }: JobTypeForm) => isBadNumber(norm, rate) || isBadKm(km, months);

export const jobTypeOf = (form: JobTypeForm): JobTypeInput => ({
  name: form.name.trim(),
  category: form.category.trim() || null,
  norm_hours: sendDec(form.norm) ?? '0',
  rate: sendDec(form.rate),
  every_km: readKm(form.km),
  every_months: readKm(form.months),
  active: form.active,
});

/** A norm for some cars needs hours, unlike a job type. */
export const hasHours = (norm: string) => norm.trim() !== '' && !isBadNumber(norm) && numberOf(norm) >= 0;
