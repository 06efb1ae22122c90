import { codeText } from '@/i18n/codeText';
import { readInstant } from '@/ui/days';
import type { ActivityInput } from '../activities';
import type { ActivityKind } from '../records';
import { tomorrowAt10 } from '../times';
import { emptyNext, type NextForm, nextBody } from './nextStep';
import { NO_RESULT, type ResultForm, resultBody } from './result';

/** How long a meeting takes, in minutes; "other" has an end of its own. */
export const SPANS = ['30', '60', '90', '120', 'other'] as const;
export type ActivityForm = ResultForm & {
  kind: ActivityKind;
  subject: string;
  /** It has taken place. */
  done: boolean;
  start: string;
  span: (typeof SPANS)[number];
  /** For the span "other". */
  end: string;
  place: string;
  link: string;
  note: string;
  plan: boolean;
  next: NextForm;
};
export const newActivity = (kind: ActivityKind): ActivityForm => ({
  ...NO_RESULT,
  ...{ kind, subject: '', done: false, start: tomorrowAt10(), span: '60', end: '' },
  ...{ place: '', link: '', note: '', plan: false, next: emptyNext() },
});

const MINUTE = 60_000;
export const endOf = ({ start, span, end }: Pick<ActivityForm, 'start' | 'span' | 'end'>) =>
  span === 'other' ? end : new Date(readInstant(start) + Number(span) * MINUTE).toISOString();
export const endsTooEarly = (form: ActivityForm) =>
  form.kind === 'meeting' && readInstant(endOf(form)) <= readInstant(form.start);
/** A note tells of something that is over. */
export const isPast = ({ kind, done }: ActivityForm) => done || kind === 'note';
export const hasTime = (form: ActivityForm) => form.kind === 'meeting' || !isPast(form);

export function activityBody(
  form: ActivityForm,
  of: { lead_id: string | null; deal_id: string | null },
): ActivityInput {
  const { kind, subject, start, place, link, note } = form;
  const [done, meeting] = [isPast(form), kind === 'meeting'];
  const { duration_min: _, ...result } = resultBody(kind, form);
  return {
    ...of,
    kind,
    subject: subject.trim() || codeText('crm.kind.', kind),
    note: note.trim() || null,
    due_at: hasTime(form) ? start : null,
    ends_at: meeting ? endOf(form) : null,
    place: (meeting && place.trim()) || null,
    link: (meeting && link.trim()) || null,
    done,
    ...(done ? result : { outcome: null }),
    ...(done && kind === 'call' && { standalone: true }),
    next: done && form.plan ? nextBody(form.next) : null,
  };
}
