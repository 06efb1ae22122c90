import { dec } from '@/ui/numbers';
import type { RetroPreview } from '../inputs';

/** What the form of an adjustment holds. */
export const START = {
  employee: '',
  month: '', // empty: this one
  component: '',
  difference: '',
  reason: '',
  /** What a check has said of this employee and month. */
  found: null as RetroPreview | null,
  /** The difference is the check's. */
  filled: false,
};
type RetroForm = typeof START;

/** Another employee or month: what a check has found is not about them. */
export const withWhose = (form: RetroForm, whose: Partial<Pick<RetroForm, 'employee' | 'month'>>): RetroForm => ({
  ...form,
  ...whose,
  ...{ found: null, filled: false, difference: form.filled ? '' : form.difference },
});

/** The check's difference is taken where nobody has typed one. */
export function withFound(form: RetroForm, found: RetroPreview): RetroForm {
  const isFree = form.filled || !form.difference.trim();
  if (!found.ok || !isFree) return { ...form, found };
  const difference = dec(found.gross_difference);
  return { ...form, found, difference, filled: difference !== '' };
}
