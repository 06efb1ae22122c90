import { api, del, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

/** A key that lets another program use the company's data. */
export type ApiKey = {
  id: string;
  name: string;
  /** The short part of it that may be shown. */
  key_preview: string;
  last_used_at: string | null;
  revoked_at: string | null;
};
/** Only the answer that brings a new key holds the whole of it. */
export type NewApiKey = ApiKey & { plaintext_key?: string };

const PATH = '/admin/api-keys';

export const fetchApiKeys = (signal?: AbortSignal) => api<ApiKey[]>(PATH, { signal });
const fetchApiKey = async (id: string, signal: AbortSignal) =>
  (await fetchApiKeys(signal)).find((key) => key.id === id) ?? null;

/** A key found after a lost answer comes without its text, which nobody can get any more. */
export const createApiKey = createsRecord({
  kind: 'api_key',
  of: (_: string) => 'all',
  list: (_, signal): Promise<NewApiKey[]> => fetchApiKeys(signal),
  same: (key, name) => key.name === name,
  send: (name, signal) => post<NewApiKey>(PATH, { name }, { signal }),
});

export const revokeApiKey = changesState({
  kind: 'api_key_revocation',
  decides: false,
  of: (id: string) => id,
  read: fetchApiKey,
  reached: (key) => key === null || key.revoked_at !== null,
  send: (id, signal) => post<void>(`${PATH}/${pathId(id)}/revoke`, undefined, { signal }),
});

export const deleteApiKey = changesState({
  kind: 'api_key_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchApiKey,
  reached: (key) => key === null,
  send: (id, signal) => del<void>(`${PATH}/${pathId(id)}`, undefined, { signal }),
});
