import { api, del, type PageResult, post, put } from '../api';
import { changesState, createsRecord, savesRecord } from '../booked';
import { pathId } from '../paths';

export type UomInput = {
  code: string;
  name_az: string | null;
  name_ru?: string | null;
  active: boolean;
  /** Such as 1.5 kg. */
  allows_decimal?: boolean;
};
/** A unit of measure. */
export type Uom = UomInput & { id: string };

const items = async <T>(path: string, signal?: AbortSignal) => (await api<PageResult<T>>(path, { signal })).items;

export const fetchUoms = (signal?: AbortSignal) => items<Uom>('/uoms?limit=200', signal);

const createUom = createsRecord({
  kind: 'unit_of_measure',
  of: (_: UomInput) => 'all',
  list: (_, signal) => fetchUoms(signal),
  same: (unit, { code, name_az }) => unit.code === code && unit.name_az === name_az,
  name: (unit) => unit.code,
  send: (body, signal) => post<Uom>('/uoms', body, { signal }),
});
export const saveUom = savesRecord(createUom, (id, body) => put<void>(`/uoms/${pathId(id)}`, body));
export const deleteUom = changesState({
  kind: 'unit_of_measure_deletion',
  decides: false,
  of: (id: string) => id,
  read: async (id, signal) => (await fetchUoms(signal)).find((unit) => unit.id === id) ?? null,
  reached: (unit) => unit === null,
  send: (id, signal) => del<void>(`/uoms/${pathId(id)}`, undefined, { signal }),
});
