import { MENU_MODULES, MENU_PERMS } from './accessTables';
import { barePath, type FeaturePath, pathAllowed, useFeaturesStore, workspaceAllowed } from './features';
import { type Claims, hasPerm, useAuthStore } from './session';

/** The row that owns a path: its own or that of the nearest path above it. */
export function longest<T>(table: Record<string, T>, path: string): T | null {
  for (let at = barePath(path); at; at = at.slice(0, at.lastIndexOf('/'))) {
    if (Object.hasOwn(table, at)) return table[at];
  }
  return null;
}

export const permsFor = (path: string) => longest(MENU_PERMS, path);

export function menuAllowed(claims: Claims | null, path: string): boolean {
  const perms = permsFor(path);
  return perms === null || hasPerm(claims, ...perms);
}

/** The office module of a path under "/manage". The reports belong to none. */
export function manageModuleOf(path: string): string | null {
  const [root, module] = path.split('?', 1)[0].split('/').filter(Boolean);
  return root === 'manage' && module && module !== 'reports' ? `/manage/${module}` : null;
}

export type AccessContext = {
  claims: Claims | null;
  moduleRoutes: readonly string[] | null;
  tenantModules: readonly string[] | null;
};

export function screenAllowed({ claims, moduleRoutes, tenantModules }: AccessContext, path: string): boolean {
  if (!menuAllowed(claims, path)) return false;
  const office = manageModuleOf(path);
  if (office && moduleRoutes && !moduleRoutes.includes(office)) return false;
  const modules = longest(MENU_MODULES, path);
  return !modules || !tenantModules || modules.some((m) => tenantModules.includes(m));
}

type Switches = AccessContext & { disabled: readonly string[]; paths: readonly FeaturePath[] };
const isOpen = (access: Switches, path: string) =>
  workspaceAllowed(path, access.moduleRoutes) &&
  pathAllowed(path, access.disabled, access.paths) &&
  screenAllowed(access, path);

/** For a screen: whether a tile or a link may be shown. */
export function useMenuAllowed() {
  const claims = useAuthStore((s) => s.claims);
  const disabled = useFeaturesStore((s) => s.disabled);
  const paths = useFeaturesStore((s) => s.paths);
  const moduleRoutes = useFeaturesStore((s) => s.moduleRoutes);
  const tenantModules = useFeaturesStore((s) => s.tenantModules);
  return (path: string) => isOpen({ claims, disabled, paths, moduleRoutes, tenantModules }, path);
}

/** The same at this moment, for what is no screen. */
export const isOpenNow = (path: string) =>
  isOpen({ ...useFeaturesStore.getState(), claims: useAuthStore.getState().claims }, path);
