import type { Amount } from '@/core/amount';
import { api, patch, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';

// What the workshop has set up: its bays, the jobs it offers, and its booking page.

export const BAY_KINDS = ['lift', 'paint', 'wash', 'other'] as const;
export type BayKind = (typeof BAY_KINDS)[number];
export type AvtoBay = {
  id: string;
  name: string;
  kind: BayKind;
  /** Its place in the list. */
  sort: number;
  active: boolean;
};

/** Also those that are switched off. */
export const fetchBays = (signal?: AbortSignal) => api<AvtoBay[]>('/avto/bays', { signal });
const createBay = createsRecord({
  kind: 'avto_bay',
  of: (_: Omit<AvtoBay, 'id'>) => 'new',
  list: (_, signal) => fetchBays(signal),
  same: sameFields,
  send: (body, signal) => post<unknown>('/avto/bays', body, { signal }),
});
/** Without an id a new one. */
export const saveBay = savesRecord(createBay, (id, body) => patch<unknown>(`/avto/bays/${pathId(id)}`, body));

/** How long a job type takes with one make; without a model, with all of its models. */
export type AvtoJobNorm = { id: string; make: string; model: string | null; norm_hours: Amount };
export type AvtoJobType = {
  id: string;
  name: string;
  category: string | null;
  norm_hours: Amount;
  /** For an hour; null is the company's usual rate. */
  rate: Amount | null;
  /** After so much it is due again. */
  every_km: number | null;
  every_months: number | null;
  active: boolean;
  norms: AvtoJobNorm[];
};
export type JobTypeInput = Omit<AvtoJobType, 'id' | 'norms'>;

const TYPES = '/avto/job-types';
/** Also those that are no longer offered. */
export const fetchJobTypes = (signal?: AbortSignal) => api<AvtoJobType[]>(TYPES, { signal });
const createJobType = createsRecord({
  kind: 'avto_job_type',
  of: (_: JobTypeInput) => 'new',
  list: (_, signal) => fetchJobTypes(signal),
  same: sameFields,
  send: (body, signal) => post<unknown>(TYPES, body, { signal }),
});
/** Without an id a new one. */
export const saveJobType = savesRecord(createJobType, (id, body) => patch<unknown>(`${TYPES}/${pathId(id)}`, body));

const normsOf = async (type: string, signal: AbortSignal) =>
  (await fetchJobTypes(signal)).find(({ id }) => id === type)?.norms ?? [];
export const addJobNorm = createsRecord({
  kind: 'avto_job_norm',
  of: (input: { type: string; body: Omit<AvtoJobNorm, 'id'> }) => input.type,
  list: normsOf,
  same: (norm, { body }) => sameFields(norm, body),
  name: ({ make, model }) => [make, model].filter(Boolean).join(' '),
  send: ({ type, body }, signal) => post<unknown>(`${TYPES}/${pathId(type)}/norms`, body, { signal }),
});
/** `type` is the job type that it belongs to. */
export const deleteJobNorm = deletesRecord(
  'avto_job_norm_delete',
  ({ type }: { id: string; type: string }, signal) => normsOf(type, signal),
  '/avto/job-norms',
);

export type AvtoBookingSettings = {
  enabled: boolean;
  open_hour: number;
  close_hour: number;
  slot_minutes: number;
  days_ahead: number;
  /** The booking page on the company's site: see `siteUrl`. */
  path: string;
};
const SETTINGS = '/avto/booking-settings';
export const fetchBookingSettings = () => api<AvtoBookingSettings>(SETTINGS);
/** Sent again it says the same, so a lost answer does no harm. */
export const saveBookingSettings = (body: Omit<AvtoBookingSettings, 'path'>) =>
  put<AvtoBookingSettings>(SETTINGS, body);
