import { codeText } from '@/i18n/codeText';
import type { ActivityInput } from '../activities';
import type { CrmLead } from '../records';
import { type NextForm, nextBody } from './nextStep';
import { type ResultForm, resultBody } from './result';

/** In place of a planned call: it was none of them. */
export const NO_CALL = 'none';
export type CallForm = ResultForm & {
  /** The planned call that it was, once that is chosen. */
  completes: string | null;
  /** Something comes next though nothing has to. */
  plan: boolean;
  next: NextForm;
};

/** Which planned call a call to the lead was, and what is asked for because of it. */
export function aboutCall({ activities, is_open }: Pick<CrmLead, 'activities' | 'is_open'>, chosen: string | null) {
  const open = activities.filter(({ status }) => status === 'open');
  const calls = open.filter(({ kind }) => kind === 'call');
  const asks = calls.length > 1;
  const isGone = chosen !== null && chosen !== NO_CALL && !calls.some(({ id }) => id === chosen); // a colleague has closed it
  const choice = isGone ? (asks ? null : NO_CALL) : (chosen ?? (calls.length === 1 ? calls[0].id : null));
  const planned = calls.find(({ id }) => id === choice) ?? null;
  return {
    calls,
    /** Only the user knows which of several it was. */
    asks,
    choice,
    planned,
    mustPlan: is_open && open.every((one) => one === planned),
  };
}

export function callBody(lead: Pick<CrmLead, 'id' | 'activities' | 'is_open'>, form: CallForm): ActivityInput {
  const { planned, choice, mustPlan } = aboutCall(lead, form.completes);
  const next = mustPlan || form.plan ? nextBody(form.next) : null;
  return {
    kind: 'call',
    subject: planned?.subject ?? codeText('crm.kind.', 'call'),
    lead_id: lead.id,
    done: true,
    call_direction: 'out',
    ...resultBody('call', form),
    completes_id: planned?.id ?? null,
    standalone: choice === NO_CALL,
    next,
    skip_next: next === null,
  };
}
