import { isRefusal } from '@/core/api';
import { type Claims, hasPerm } from '@/core/session';
import { fetchPermissionCatalog, fetchRole } from '../roles';
import { fetchPermissionOverrides, fetchUser, type PermissionOverride, type UserAccount } from '../users';

export type Effect = PermissionOverride['effect'];
export type Overrides = ReadonlyMap<string, Effect>;
/** What the roles of a user give. */
export type Given = { all: boolean; codes: ReadonlySet<string> };

/** A role that is gone gives nothing; one that did not come must not look as if it gave nothing. */
async function fetchGiven(roleIds: readonly string[]): Promise<Given> {
  const roles = await Promise.all(
    roleIds.map((id) =>
      fetchRole(id).catch((e) => {
        if (isRefusal(e)) return null;
        throw e;
      }),
    ),
  );
  return {
    all: roles.some((role) => role?.has_wildcard),
    codes: new Set(roles.flatMap((role) => role?.permissions ?? [])),
  };
}

export async function fetchUserRights(id: string) {
  const fetchWho = async () => {
    const user = await fetchUser(id);
    return { user, given: await fetchGiven(user.role_ids ?? []) };
  };
  const [groups, overrides, who] = await Promise.all([
    fetchPermissionCatalog(),
    fetchPermissionOverrides(id),
    fetchWho(),
  ]);
  return { groups, overrides, ...who };
}

/** By permission: each is a field of its own, so that a colleague's change of it shows. Without one the roles count. */
export type OverrideForm = Partial<Record<string, Effect>>;
export const overrideForm = (overrides: readonly PermissionOverride[]): OverrideForm =>
  Object.fromEntries(overrides.map(({ permission, effect }) => [permission, effect]));
export const overridesOf = (form: OverrideForm): Overrides =>
  new Map(Object.entries(form).flatMap(([code, effect]) => (effect ? [[code, effect]] : [])));

export const fromRole = ({ all, codes }: Given, code: string) => all || codes.has(code);
export const inForce = (given: Given, overrides: Overrides, code: string) =>
  overrides.has(code) ? overrides.get(code) === 'grant' : fromRole(given, code);

const isOwner = (me: Claims | null) => me?.role === 'owner';
/** Why this user's rights can't be changed: they are one's own, or an owner's. */
export function lockOf(me: Claims | null, user: UserAccount): 'self' | 'owner' | null {
  if (isOwner(me)) return null;
  if (me?.sub === user.id) return 'self';
  return user.role === 'owner' ? 'owner' : null;
}
/** Nobody gives away what they don't have. */
export const mayGrant = (me: Claims | null, code: string) => isOwner(me) || hasPerm(me, code);
