import { isoDay, readInstant } from '@/ui/days';
import type { LeadFilter, ListedLead } from '../leads';
import { isOpenLead } from '../salesKit';

export const LEAD_FILTERS = ['today', 'open', 'mine', 'closed'] as const;
export type LeadChip = (typeof LEAD_FILTERS)[number];

/** What each chip asks the server for. The answer may hold closed leads all the same. */
export const ASKED: Record<LeadChip, LeadFilter> = {
  today: {},
  open: {},
  mine: { mine: true },
  closed: { stages: ['won', 'lost'] },
};

const LAST = '9'; // after every instant: a lead without a time for its next step

/** The leads that a chip shows: the overdue ones first, then by the time of the next step. */
export function leadRows(leads: readonly ListedLead[], chip: LeadChip, today: string): ListedLead[] {
  const isDue = ({ overdue, next_action_at: next }: ListedLead) =>
    overdue || (next !== null && isoDay(new Date(readInstant(next))) === today);
  const shown = leads.filter(
    (lead) => chip === 'closed' || (isOpenLead(lead.stage) && (chip !== 'today' || isDue(lead))),
  );
  const timeOf = ({ next_action_at }: ListedLead) => next_action_at ?? LAST;
  return shown.sort((a, b) => {
    if (a.overdue !== b.overdue) return a.overdue ? -1 : 1;
    return timeOf(a) === timeOf(b) ? 0 : timeOf(a) < timeOf(b) ? -1 : 1;
  });
}
