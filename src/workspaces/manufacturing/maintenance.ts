import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';

export const MAINTENANCE_KINDS = ['preventive', 'corrective'] as const;
export const MAINTENANCE_STATUSES = ['planned', 'in_progress', 'done', 'cancelled'] as const;
export type MaintenanceStatus = (typeof MAINTENANCE_STATUSES)[number];

export type MaintenanceInput = {
  /** One of these two at least. */
  equipment_id: string | null;
  work_center_id: string | null;
  kind: (typeof MAINTENANCE_KINDS)[number];
  title: string;
  description: string | null;
  planned_start: string | null;
  planned_end: string | null;
  /** Spare parts, and the store they come from. */
  parts: { product_id: string; qty: string }[];
  parts_location_id: string | null;
  assigned_to: string | null;
};
export type MaintenanceRequest = Omit<MaintenanceInput, 'parts'> & {
  id: string;
  req_no: string;
  equipment_name: string | null;
  work_center_name: string | null;
  parts: { product_id: string; qty: Amount }[];
  status: MaintenanceStatus;
  started_at: string | null;
  finished_at: string | null;
  downtime_min: Amount | null;
  parts_cost: Amount | null;
};

const PATH = '/manufacturing/maintenance';
export const fetchMaintenance = (status?: string, signal?: AbortSignal) =>
  api<MaintenanceRequest[]>(PATH + query({ status }), { signal });
export const fetchMaintenanceRequest = (id: string, signal?: AbortSignal) =>
  api<MaintenanceRequest>(`${PATH}/${pathId(id)}`, { signal });

const instantOf = (text: string | null) => text && new Date(text).toISOString();
const createRequest = createsRecord({
  kind: 'maintenance',
  of: (_: MaintenanceInput) => 'all',
  list: (_, signal) => fetchMaintenance(undefined, signal),
  same: ({ planned_start, planned_end, ...there }, { parts, ...head }) =>
    sameFields({ ...there, planned_start: instantOf(planned_start), planned_end: instantOf(planned_end) }, head) &&
    sameRows(there.parts, parts),
  name: ({ req_no, title }) => `${req_no} · ${title}`,
  send: (body, signal) => post<MaintenanceRequest>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveMaintenance = savesRecord(createRequest, (id, body) =>
  put<MaintenanceRequest>(`${PATH}/${pathId(id)}`, body),
);

const REACHES = { start: 'in_progress', finish: 'done', cancel: 'cancelled' } as const;
type Step = { id: string; action: keyof typeof REACHES; parts: MaintenanceRequest['parts'] };
const takeStep = changesState({
  kind: 'maintenance_step',
  decides: true,
  of: ({ id }: Step) => id,
  read: fetchMaintenanceRequest,
  reached: (there, { action, parts }) => there?.status === REACHES[action] && sameRows(there.parts, parts),
  send: ({ id, action }, signal) => post<MaintenanceRequest>(`${PATH}/${pathId(id)}/${action}`, {}, { signal }),
});
/** Moves a request on, with the parts that the user has seen in it: "finish" writes them off. */
export const maintenanceAction = async (
  { id, parts }: Pick<MaintenanceRequest, 'id' | 'parts'>,
  action: Step['action'],
) => (await takeStep({ id, action, parts })) as MaintenanceRequest;
