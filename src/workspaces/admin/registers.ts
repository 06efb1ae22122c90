import { api, del, patch, post } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

type RegisterInput = {
  name: string;
  location_id: string | null;
  /** A phone bound to it opens the till, and only the till. */
  pos_locked: boolean;
  active: boolean;
};
export type CashRegister = RegisterInput & { id: string };

const PATH = '/registers';
const at = (id: string) => `${PATH}/${pathId(id)}`;
export const fetchRegisters = (signal?: AbortSignal) => api<CashRegister[]>(`${PATH}?active_only=false`, { signal });

const createRegister = createsRecord({
  kind: 'cash_register',
  of: (_: RegisterInput) => 'all',
  list: (_, signal) => fetchRegisters(signal),
  same: (register, { name, location_id }) => register.name === name && register.location_id === location_id,
  send: ({ active: _, ...body }, signal) => post<unknown>(PATH, body, { signal }),
});
export const saveRegister = savesRecord(createRegister, (id, body) => patch<unknown>(at(id), body));
export const deleteRegister = changesState({
  kind: 'cash_register_deletion',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchRegisters(signal)).find((register) => register.id === id) ?? null,
  reached: (register) => register === null,
  send: (id, signal) => del<void>(at(id), undefined, { signal }),
});
