import type { StatusMove } from '../leads';
import type { LeadStatus } from '../meta';
import type { CrmLead } from '../records';
import { tomorrowAt10 } from '../times';

/** What is entered while a lead moves to another status. What the chosen status doesn't ask for stays, and isn't sent. */
export type StatusForm = {
  status: string | null;
  /** The status in which the lead stood then. */
  from: string;
  /** When the next call is due. */
  due: string;
  /** One is planned though the status doesn't ask for it. */
  follows: boolean;
  material: string;
  sent: boolean;
  dev: string;
  /** The last day of the trial. */
  until: string;
  reason: string | null;
  note: string;
};
export const statusForm = ({ material, dev_ref }: Partial<CrmLead>): StatusForm => ({
  ...{ status: null, from: '', due: tomorrowAt10(), follows: false, sent: false, until: '', reason: null, note: '' },
  ...{ material: material ?? '', dev: dev_ref ?? '' },
});

type Asked = {
  /** "must": the next call; "may": a call for which there is a switch. */
  call?: 'must' | 'may';
  /** The field without which the lead can't move. */
  needs?: 'material' | 'dev' | 'until' | 'reason';
};
const ASKS: Record<LeadStatus['action'], Asked> = {
  none: {},
  callback: { call: 'must' },
  retry: { call: 'must' },
  offer: { call: 'must' },
  material: { call: 'may', needs: 'material' },
  dev: { call: 'may', needs: 'dev' },
  trial: { needs: 'until' },
};
type Status = Pick<LeadStatus, 'id' | 'kind' | 'action'>;
/** Only a lead that stays open is asked for what comes next. */
export const actionOf = ({ kind, action }: Status) => (kind === 'open' ? action : 'none');
export const askedBy = (status: Status): Asked =>
  status.kind === 'lost' ? { needs: 'reason' } : (ASKS[actionOf(status)] ?? {});

export const isComplete = (form: StatusForm, status: Status) => {
  const { needs } = askedBy(status);
  return !needs || !!form[needs]?.trim();
};

export function statusBody(form: StatusForm, status: Status): StatusMove {
  const { call, needs } = askedBy(status);
  const only = (name: Asked['needs']) => (needs === name ? form[name as 'dev'].trim() : null);
  return {
    status_id: status.id,
    note: form.note.trim() || null,
    lost_reason_id: only('reason'),
    due_at: call === 'must' || (call === 'may' && form.follows) ? form.due : null,
    material: only('material'),
    material_sent: needs === 'material' && form.sent,
    dev_ref: only('dev'),
    trial_until: only('until'),
  };
}
