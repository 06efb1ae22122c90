import { api, post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { ToldError, UnsureError } from '@/core/sendOnce';
import { i18n } from '@/i18n/i18n';

export const USER_TYPES = ['manager', 'cashier', 'expeditor', 'courier', 'owner'] as const;
export type UserType = (typeof USER_TYPES)[number];

/** An account with which somebody of the company signs in. */
export type UserAccount = {
  id: string;
  role: UserType;
  name: string | null;
  phone: string | null;
  email: string | null;
  is_active: boolean;
  location_id?: string | null;
  role_ids?: string[];
  has_pin: boolean;
};
export type PermissionOverride = { permission: string; effect: 'grant' | 'revoke' };

const PATH = '/admin/users';
const at = (id: string) => `${PATH}/${pathId(id)}`;

export const fetchAdminUsers = (signal?: AbortSignal) => api<UserAccount[]>(PATH, { signal });
export async function fetchUser(id: string): Promise<UserAccount> {
  const found = (await fetchAdminUsers()).find((user) => user.id === id);
  if (!found) throw new ToldError(i18n.t('mobile.users_form.gone'));
  return found;
}

type Account = Pick<UserAccount, 'role' | 'name' | 'phone' | 'email' | 'is_active'> & { location_id: string | null };
/** Null keeps what is set. */
type Secrets = { pin: string | null; password: string | null };
export type UserInput = {
  account: Account;
  secrets: Secrets;
  /** Null leaves those that the account has, and a new one the usual ones of its type. */
  roles: string[] | null;
};

const createUser = createsRecord({
  kind: 'user_account',
  of: (_: Account & { role_ids?: string[] }) => 'all',
  list: (_, signal) => fetchAdminUsers(signal),
  same: (user, { role, name, phone, email }) =>
    user.role === role && user.name === name && user.phone === phone && user.email === email,
  send: async (body, signal, secrets: Secrets | undefined) => {
    const user = await post<UserAccount>(PATH, { ...body, ...secrets }, { signal });
    return { ...user, answered: true };
  },
});

async function changeUser(id: string, { account, secrets, roles }: UserInput) {
  await put<void>(at(id), { ...account, ...secrets });
  if (roles) await put<void>(`${at(id)}/roles`, { role_ids: roles });
}

/** An account found after a lost answer may have another PIN and password than those typed now: it gets them once more. */
const addUser = savesRecord(async ({ account, secrets, roles }: UserInput) => {
  const made = await createUser({ ...account, ...(roles && { role_ids: roles }) }, secrets);
  if (!('answered' in made)) throw new UnsureError('earlier', made, null, true);
}, changeUser);

/** Without an id a new one. */
export const saveUser = (id: string | undefined, input: UserInput) =>
  id ? changeUser(id, input) : addUser(null, input);

export const fetchPermissionOverrides = (id: string) => api<PermissionOverride[]>(`${at(id)}/permission-overrides`);
/** Replaces all that the user has. */
export const savePermissionOverrides = (id: string, overrides: PermissionOverride[]) =>
  put<void>(`${at(id)}/permission-overrides`, { overrides });
