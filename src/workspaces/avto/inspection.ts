import { createsRecord } from '@/core/booked';
import { hasPerm, useAuthStore } from '@/core/session';
import { uploadLimit, uploadPart } from '@/core/upload';
import type { FilePart } from '@/platform/files';
import { fetchMechanicOrder } from './mechanic';
import { type AvtoInspectionItem, askedAt, fetchOrder, type InspectionChange, inspectionPath } from './serviceOrders';

// The checklist of a work order, in which the mechanic and the adviser write. What they set shows at once.

/** The order as its reader may see it. */
export const fetchInspected = (order: string, signal?: AbortSignal) =>
  (hasPerm(useAuthStore.getState().claims, 'avto.service') ? fetchOrder : fetchMechanicOrder)(order, signal);

/** A line's photos have no names, so after a lost answer the user is asked whether a new one is his. */
export const uploadInspectionPhoto = createsRecord({
  kind: 'avto_inspection_photo',
  of: ({ order, line }: { order: string; line: string; file: FilePart }) => ({ id: line, order }),
  list: async ({ id, order }, signal) => {
    const line = (await fetchInspected(order, signal)).inspection.find((one) => one.id === id);
    return (line?.photo_ids ?? []).map((photo) => ({ id: photo }));
  },
  same: () => false,
  send: ({ order, line, file }) => uploadPart<{ photo_ids: string[] }>(`${inspectionPath(order, line)}/photos`, file),
  limit: uploadLimit(),
});

/** What was set on this phone and may not be in the record yet. */
export type SetHere = {
  line: string;
  change: InspectionChange;
  /** On its way, on the phone, or when the server has taken it: the first record asked for later has it. */
  state: 'sending' | 'queued' | number;
};

const isSame = (a: Pick<SetHere, 'line' | 'change'>, b: Pick<SetHere, 'line' | 'change'>) =>
  a.line === b.line && 'status' in a.change === 'status' in b.change;
/** The newest of one field counts. */
export const withSet = (all: readonly SetHere[], one: SetHere): SetHere[] => [
  ...all.filter((other) => !isSame(other, one)),
  one,
];

/** The checklist with what the record does not have yet. */
export function asSet(lines: readonly AvtoInspectionItem[], all: readonly SetHere[]): AvtoInspectionItem[] {
  const at = askedAt(lines);
  const open = all.filter(({ state }) => typeof state !== 'number' || state >= at);
  return lines.map((line) =>
    Object.assign({ ...line }, ...open.filter((one) => one.line === line.id).map((one) => one.change)),
  );
}

type Unsent = Pick<SetHere, 'line' | 'change'> & { refused: boolean };
/** After a look into the queue: what has left it was sent, what the server has refused no longer shows. */
export function afterQueue(all: readonly SetHere[], unsent: readonly Unsent[], now: number): SetHere[] {
  const left = all.flatMap((one): SetHere[] => {
    if (one.state !== 'queued') return [one];
    const last = unsent.filter((job) => isSame(job, one)).at(-1);
    return last ? (last.refused ? [] : [one]) : [{ ...one, state: now }];
  });
  const waiting = unsent.filter(({ refused }) => !refused);
  return waiting
    .filter((job) => !left.some((one) => isSame(one, job)))
    .reduce((set, { line, change }) => withSet(set, { line, change, state: 'queued' }), left);
}
