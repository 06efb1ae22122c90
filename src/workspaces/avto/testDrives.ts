import { api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { uploadLimit, uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';
import { fmtDateTime, joined } from '@/ui/format';
import { fetchLead, type NamedCar } from './leads';
import type { DriveStatus } from './salesKit';

const PATH = '/avto/test-drives';
const pathOf = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

export type ListedDrive = {
  id: string;
  vehicle_id: string;
  status: DriveStatus;
  starts_at: string;
  ends_at: string;
};
export type AvtoTestDrive = ListedDrive & {
  vehicle: (NamedCar & { mileage_km: number | null }) | null;
  customer: { name: string | null; phone: string | null } | null;
  start_km: number | null;
  fuel_pct: number | null;
  end_km: number | null;
  /** Both are files of the car. */
  licence_file_id: string | null;
  signature_file_id: string | null;
};
export const fetchTestDrives = (signal?: AbortSignal) => api<ListedDrive[]>(PATH, { signal });
export const fetchTestDrive = (id: string, signal?: AbortSignal) => api<AvtoTestDrive>(pathOf(id), { signal });

/** For a lead, or for somebody with a phone. */
export type NewDrive = {
  vehicle_id: string;
  lead_id: string | null;
  name: string | null;
  phone: string | null;
  starts_at: string;
  ends_at: string;
};
type Booked = NewDrive & {
  /** What the car is called, to tell of it. */
  car?: string;
};
export const createTestDrive = createsRecord({
  kind: 'avto_test_drive',
  forOne: true,
  of: ({ vehicle_id }: Booked) => vehicle_id,
  list: async (car, signal) => (await fetchTestDrives(signal)).filter((drive) => drive.vehicle_id === car),
  same: async ({ id, starts_at }, { lead_id, name, phone, starts_at: sent }, signal) => {
    if (Date.parse(starts_at) !== Date.parse(sent)) return false;
    if (lead_id) return (await fetchLead(lead_id, signal)).test_drives.some((drive) => drive.id === id);
    return sameFields((await fetchTestDrive(id, signal)).customer ?? {}, { phone, ...(name && { name }) });
  },
  name: ({ starts_at }, { car }) => joined(car, fmtDateTime(starts_at)),
  send: ({ car: _, ...body }, signal) => post<{ id: string }>(PATH, body, { signal }),
});

export type DriveFile = 'licence' | 'signature';
type Upload = { id: string; kind: DriveFile; file: FilePart; size?: number };
const upload = createsRecord({
  kind: 'avto_test_drive_file',
  of: ({ id, kind }: Upload) => ({ id, kind }),
  list: async ({ id, kind }, signal) => {
    const there = (await fetchTestDrive(id, signal))[`${kind}_file_id`];
    return there ? [{ id: there }] : [];
  },
  same: () => true,
  name: () => '',
  send: ({ id, kind, file }) => uploadPart<unknown>(pathOf(id, `/files/${kind}`), file),
  limit: ({ size }) => uploadLimit(size),
});
export const uploadTestDriveFile = (
  id: string,
  kind: DriveFile,
  { uri, name, type, size }: FilePart & { size?: number },
) => upload({ id, kind, file: { uri, name, type }, size });

type Steps = {
  start: { start_km: number | null; fuel_pct: number | null };
  finish: { end_km: number | null };
  cancel: Record<string, never>;
};
const LEADS_TO = { start: 'started', finish: 'done', cancel: 'cancelled' } as const;
type Step = { id: string; action: keyof Steps; body: Steps[keyof Steps] };
const take = changesState({
  kind: 'avto_test_drive_step',
  decides: false,
  of: ({ id }: Step) => id,
  read: fetchTestDrive,
  reached: (there, { action, body }) => there?.status === LEADS_TO[action] && sameFields(there, body),
  send: ({ id, action, body }, signal) => post<unknown>(pathOf(id, `/${action}`), body, { signal }),
});
export const testDriveAction = <A extends keyof Steps>(id: string, action: A, body: Steps[A]) =>
  take({ id, action, body });
