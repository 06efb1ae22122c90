import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

export const WORK_CENTER_KINDS = ['machine', 'line', 'manual'] as const;
export type WorkCenterInput = {
  code: string;
  name: string;
  kind: (typeof WORK_CENTER_KINDS)[number];
  /** How many operations run there at a time. */
  capacity: number;
  location_note: string | null;
  /** Takes over when this one is busy. */
  alternative_id: string | null;
  active: boolean;
  shifts_per_day: number;
  hours_per_shift: string;
  shift_start_hour: number;
  /** A digit for each day from Monday on: "1111100". */
  working_days: string;
  /** Run times are divided by it. */
  efficiency_pct: string;
  oee_target_pct: string;
  /** Both an hour. */
  machine_rate: string;
  labor_rate: string;
  setup_min: string;
  cleanup_min: string;
  operators: string | null;
  notes: string | null;
};
type Figures =
  'hours_per_shift' | 'efficiency_pct' | 'oee_target_pct' | 'machine_rate' | 'labor_rate' | 'setup_min' | 'cleanup_min';
/** A machine, a line or a place where operations are done. */
export type WorkCenter = Omit<WorkCenterInput, Figures> &
  Record<Figures, Amount> & { id: string; alternative_name: string | null };

/** With what its card shows. */
export type WorkCenterCard = WorkCenter & {
  equipment: { id: string; code: string; name: string; last_service_at: string | null }[];
  next_maintenance: {
    id: string;
    req_no: string;
    title: string;
    kind: string;
    planned_start: string | null;
    equipment_name: string | null;
  } | null;
  /** The open operations. */
  queue: {
    id: string;
    po_id: string;
    po_no: string;
    seq: number;
    name: string;
    product_name: string | null;
    done_qty: Amount;
    planned_qty: Amount;
    status: string;
  }[];
};

const PATH = '/manufacturing/work-centers';
/** The active ones. */
export const fetchWorkCenters = () => api<WorkCenter[]>(PATH);
export const fetchWorkCentersAll = (signal?: AbortSignal) =>
  api<WorkCenter[]>(`${PATH}?include_inactive=true`, { signal });
export const fetchWorkCenter = (id: string) => api<WorkCenterCard>(`${PATH}/${pathId(id)}`);

const createWorkCenter = createsRecord({
  kind: 'work_center',
  of: (_: WorkCenterInput) => 'all',
  list: (_, signal) => fetchWorkCentersAll(signal),
  same: (there, sent) => sameFields(there, sent),
  name: ({ code, name }) => `${code} · ${name}`,
  send: (body, signal) => post<WorkCenter>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveWorkCenter = savesRecord(createWorkCenter, (id, body) =>
  put<WorkCenter>(`${PATH}/${pathId(id)}`, body),
);
export const deleteWorkCenter = deletesRecord(
  'work_center_deletion',
  (_: { id: string }, signal) => fetchWorkCentersAll(signal),
  PATH,
);
