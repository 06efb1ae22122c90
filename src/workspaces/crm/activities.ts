import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { readInstant } from '@/ui/days';
import { fetchDeal } from './deals';
import { fetchLead } from './leads';
import type { ActivityKind, CallResult, CrmActivity, MeetingResult } from './records';

const PATH = '/crm/activities';
const at = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;
export const fetchActivity = (id: string, signal?: AbortSignal) => api<CrmActivity>(at(id), { signal });

/** What comes after it, as `nextBody` makes it. */
export type NextStep = { kind: ActivityKind; subject: string; due_at: string };
/** How something ended, and what comes next. `skip_next`: nothing does. */
type Result = {
  outcome: string | null;
  call_result?: CallResult;
  meeting_result?: MeetingResult;
  duration_min?: number | null;
  next: NextStep | null;
  skip_next?: boolean;
};
export type ActivityInput = Result & {
  kind: ActivityKind;
  subject: string;
  lead_id: string | null;
  deal_id?: string | null;
  /** It has taken place. */
  done: boolean;
  note?: string | null;
  due_at?: string | null;
  ends_at?: string | null;
  place?: string | null;
  link?: string | null;
  call_direction?: 'out';
  /** The planned call that this one was. */
  completes_id?: string | null;
  /** It was none of the planned ones. */
  standalone?: boolean;
};

type Party = { lead: string | null; deal: string | null };
const activitiesOf = async ({ lead, deal }: Party, signal: AbortSignal) =>
  (lead ? await fetchLead(lead, signal) : deal ? await fetchDeal(deal, signal) : null)?.activities ?? [];
const create = createsRecord({
  kind: 'crm_activity',
  of: ({ lead_id, deal_id }: ActivityInput) => ({
    id: `${lead_id ?? ''} ${deal_id ?? ''}`,
    lead: lead_id,
    deal: deal_id ?? null,
  }),
  list: activitiesOf,
  same: (there, { kind, due_at, call_result, meeting_result, outcome, done }) =>
    there.status === (done ? 'done' : 'open') &&
    (!due_at || readInstant(there.due_at ?? '') === readInstant(due_at)) &&
    sameFields(there, { kind, call_result, meeting_result, outcome }),
  name: ({ subject }) => subject,
  send: (body, signal) => post<unknown>(PATH, body, { signal }),
});

const complete = changesState({
  kind: 'crm_activity_result',
  decides: true,
  of: ({ id }: { id: string; body: Result }) => id,
  read: fetchActivity,
  reached: (there, { body: { call_result, meeting_result, outcome } }) =>
    there?.status === 'done' && sameFields(there, { call_result, meeting_result, outcome }),
  send: ({ id, body }, signal) => post<unknown>(at(id, '/done'), body, { signal }),
});
export const completeActivity = (id: string, body: Result) => complete({ id, body });

/** A logged call that was a planned one leaves no new activity: the planned one has its result then. */
export async function createActivity(body: ActivityInput) {
  if (!body.completes_id) return create(body);
  return log({ id: body.completes_id, body });
}
const log = changesState({
  kind: 'crm_call',
  decides: true,
  of: ({ id }: { id: string; body: ActivityInput }) => id,
  read: fetchActivity,
  reached: (there, { body: { call_result, outcome } }) =>
    there?.status === 'done' && sameFields(there, { call_result, outcome }),
  send: ({ body }, signal) => post<unknown>(PATH, body, { signal }),
});

const cancel = changesState({
  kind: 'crm_activity_cancellation',
  decides: false,
  of: (id: string) => id,
  read: fetchActivity,
  reached: (there) => there?.status === 'cancelled',
  send: (id, signal) => post<unknown>(at(id, '/cancel'), undefined, { signal }),
});
export const cancelActivity = (id: string) => cancel(id);
