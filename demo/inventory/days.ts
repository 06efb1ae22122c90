import { isClosed, lockOf } from '../accounting/closing';
import type { Company } from '../company';
import { day, may, refuse } from '../kit';
import type { Person } from '../people';

/** Refuses a date that nobody can book on any more. */
export function mustBeOpen(tables: Company['tables'], date: string) {
  const [year, month] = date.split('-').map(Number);
  const isOpen = !isClosed(tables, year, month) && lockOf(tables, 'inventory', year, month) !== 'hard';
  if (!isOpen) refuse(409, 'fiscal_period_closed', 'Bu tarixin dövrü bağlıdır.');
}

/** The date of a document: today's unless another one is given, and an earlier one only by who may give it. */
export function docDate(tables: Company['tables'], person: Person, kind: string, date?: string, old?: string): string {
  const [asked, today] = [(date || old || day()).slice(0, 10), day()];
  if (asked > today) refuse(422, 'date_in_future', 'Tarix gələcəkdədir.');
  if (asked < today && asked !== old?.slice(0, 10) && !may(person, `backdate.${kind}`)) {
    refuse(403, 'backdate_forbidden', 'Keçmiş tarixlə sənəd yazmağa icazəniz yoxdur.');
  }
  mustBeOpen(tables, asked);
  return asked;
}
