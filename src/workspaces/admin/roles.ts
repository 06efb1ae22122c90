import { api, del, post, put } from '@/core/api';
import { changesState, createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';

/** A named set of permissions. */
export type Role = {
  id: string;
  code: string;
  name_az: string;
  description: string | null;
  active: boolean;
  permission_count: number;
  member_count: number;
  /** Built in: it can't be deleted. */
  is_system: boolean;
  /** Holds "*", every permission. */
  has_wildcard: boolean;
  /** Only the single record tells them. */
  permissions?: string[];
};
export type PermissionGroup = { module: string; permissions: { code: string; label: string }[] };

const PATH = '/admin/roles';
const at = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchRoles = (signal?: AbortSignal) => api<Role[]>(PATH, { signal });
export const fetchRole = (id: string, signal?: AbortSignal) => api<Role>(at(id), { signal });
export const fetchPermissionCatalog = () => api<PermissionGroup[]>('/admin/permissions');

export type RoleInput = {
  /** Only a new role gets one. */
  code?: string;
  name_az: string;
  description: string | null;
  active: boolean;
  /** Left out for a role that holds every permission. */
  permissions?: string[];
};

const createRole = createsRecord({
  kind: 'role',
  of: (_: RoleInput) => 'all',
  list: (_, signal) => fetchRoles(signal),
  same: (role, sent) => role.code === sent.code && role.name_az === sent.name_az,
  name: (role) => role.name_az,
  send: (body, signal) => post<Role>(PATH, body, { signal }),
});

export const saveRole = savesRecord(createRole, (id, { code: _, ...body }) => put<void>(at(id), body));

export const deleteRole = changesState({
  kind: 'role_deletion',
  decides: false,
  of: (id: string) => id,
  read: fetchRole,
  reached: (role) => role === null,
  send: (id, signal) => del<void>(at(id), undefined, { signal }),
});
