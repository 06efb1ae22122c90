import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export type EquipmentInput = {
  code: string;
  name: string;
  work_center_id: string | null;
  /** What it had run before it was registered. */
  running_hours_offset: string;
  /** When it is due for service: the first counts when both are set. */
  pm_interval_hours: string | null;
  pm_interval_days: number | null;
  notes: string | null;
  active: boolean;
};
export type Equipment = Omit<EquipmentInput, 'running_hours_offset' | 'pm_interval_hours'> & {
  id: string;
  running_hours_offset: Amount | null;
  pm_interval_hours: Amount | null;
  work_center_name: string | null;
  running_hours: Amount | null;
  hours_since_service: Amount | null;
  /** Hours between failures, and to repair one; nothing or 0 while there is no figure. */
  mtbf_hours: Amount | null;
  mttr_hours: Amount | null;
  breakdowns: number | null;
  last_service_at: string | null;
};

const PATH = '/manufacturing/equipment';
/** The inactive ones too. */
export const fetchEquipment = (signal?: AbortSignal) => api<Equipment[]>(PATH, { signal });

const createEquipment = createsRecord({
  kind: 'equipment',
  of: (_: EquipmentInput) => 'all',
  list: (_, signal) => fetchEquipment(signal),
  same: (there, sent) => sameFields(there, sent),
  name: ({ code, name }) => `${code} · ${name}`,
  send: (body, signal) => post<Equipment>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveEquipment = savesRecord(createEquipment, (id, body) => put<Equipment>(`${PATH}/${pathId(id)}`, body));
