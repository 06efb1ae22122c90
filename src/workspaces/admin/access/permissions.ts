import { codeText } from '@/i18n/codeText';
import type { PermissionGroup } from '../roles';

export type Permission = PermissionGroup['permissions'][number];

export const permissionLabel = ({ code, label }: Permission) => codeText('rbac.perm.', code, label);
export const moduleLabel = (module: string) => codeText('rbac.module.', module);

/** One i for all: the words of a code's label can be of another language than the screen. */
const plain = (text: string) => text.replace(/[İIı]/g, 'i').toLowerCase();

/** The groups with what the search finds in a code or in its words; those with nothing left are out. */
export function findPermissions(
  groups: readonly PermissionGroup[],
  search: string,
  passes: (code: string) => boolean = () => true,
): PermissionGroup[] {
  const query = plain(search.trim());
  const fits = (one: Permission) =>
    passes(one.code) && [one.code, one.label, permissionLabel(one)].some((text) => plain(text).includes(query));
  return groups
    .map(({ module, permissions }) => ({ module, permissions: permissions.filter(fits) }))
    .filter(({ permissions }) => permissions.length > 0);
}

const LATIN: Record<string, string> = { ə: 'e', ı: 'i', ö: 'o', ü: 'u', ğ: 'g', ş: 's', ç: 'c' };

/** A new role's code: its name in plain letters, or one made of the time where those leave nothing. */
export function roleCode(name: string, now = Date.now()): string {
  const code = name
    .replace(/İ/g, 'i')
    .toLowerCase()
    .replace(/[əıöüğşç]/g, (letter) => LATIN[letter])
    .replace(/[^a-z0-9]+/g, '_')
    .replace(/^_|_$/g, '')
    .slice(0, 34);
  return code.length < 2 ? `role_${now.toString(36).slice(-5)}` : code;
}
