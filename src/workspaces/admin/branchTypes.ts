import { api, patch, post } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

type BranchTypeInput = { name: string; active: boolean };
/** A kind of shop that a business has. */
export type BranchType = BranchTypeInput & { id: string; branches: number };

const PATH = '/admin/branch-types';
export const fetchBranchTypes = (signal?: AbortSignal) => api<BranchType[]>(PATH, { signal });

const createBranchType = createsRecord({
  kind: 'branch_type',
  of: (_: BranchTypeInput) => 'all',
  list: (_, signal) => fetchBranchTypes(signal),
  same: (type, { name }) => type.name === name,
  send: ({ name }, signal) => post<unknown>(PATH, { name }, { signal }),
});
export const saveBranchType = savesRecord(createBranchType, (id, body) =>
  patch<unknown>(`${PATH}/${pathId(id)}`, body),
);
