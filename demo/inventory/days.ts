import { day, may, refuse } from '../kit';
import type { Person } from '../people';

/** The last day of the month before last: the books are closed up to it. */
export const closedUntil = () => {
  const [year, month] = day().split('-').map(Number);
  return new Date(Date.UTC(year, month - 2, 0)).toISOString().slice(0, 10);
};

/** Refuses a date that nobody can book on any more. */
export function mustBeOpen(date: string) {
  if (date.slice(0, 10) <= closedUntil()) refuse(409, 'fiscal_period_closed', 'Bu tarixin dövrü bağlıdır.');
}

/** The date of a document: today's unless another one is given, and an earlier one only by who may give it. */
export function docDate(person: Person, kind: string, date: string | undefined, old?: string): string {
  const [asked, today] = [(date || old || day()).slice(0, 10), day()];
  if (asked > today) refuse(422, 'date_in_future', 'Tarix gələcəkdədir.');
  if (asked < today && asked !== old?.slice(0, 10) && !may(person, `backdate.${kind}`)) {
    refuse(403, 'backdate_forbidden', 'Keçmiş tarixlə sənəd yazmağa icazəniz yoxdur.');
  }
  mustBeOpen(asked);
  return asked;
}
