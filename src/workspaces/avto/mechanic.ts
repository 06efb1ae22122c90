import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { type AvtoServiceCar, type AvtoServiceJob, readOrder } from './serviceOrders';

// What a mechanic sees of the workshop. What he does with a job is in `mechanicActions.ts`: it also works in a dead spot.

export type MyJob = AvtoServiceJob & {
  wo_id: string;
  wo_no: string;
  vehicle: AvtoServiceCar;
  bay_name: string | null;
  planned_start: string | null;
};
export type AvtoMechanicDay = {
  employee: { name: string };
  /** Up to the moment of the answer. */
  worked_seconds_today: number;
  jobs: MyJob[];
};

const PATH = '/avto/mechanic';

export const fetchMyJobs = (signal?: AbortSignal) => api<AvtoMechanicDay>(`${PATH}/jobs`, { signal });
export const fetchMechanicOrder = (id: string, signal?: AbortSignal) =>
  readOrder(`${PATH}/orders/${pathId(id)}`, signal);

type PartRequest = {
  /** The work order and the job. */
  order: string;
  job: string;
  /** The part's name. */
  called: string;
  body: { product_id: string /** As typed, with a point. */; qty: string; note: string | null };
};
/** Asks the parts counter for a part. */
export const requestPart = createsRecord({
  kind: 'avto_part_request',
  decides: true,
  of: ({ order }: PartRequest) => order,
  list: async (order, signal): Promise<{ id: string; name: string; qty: Amount; note: string | null }[]> =>
    (await fetchMechanicOrder(order, signal)).parts,
  same: (line, { called, body }) =>
    line.name === called && Number(line.qty) === Number(body.qty) && (line.note ?? '') === (body.note ?? ''),
  send: ({ job, body }, signal) => post<void>(`${PATH}/jobs/${pathId(job)}/parts`, body, { signal }),
});
