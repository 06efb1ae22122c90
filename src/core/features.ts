import { create } from 'zustand';
import { api, keptAnswer } from './api';
import { query } from './paths';
import { useAuthStore } from './session';

export type HomeModule = {
  code: string;
  name_key: string;
  desc_key: string;
  icon: string;
  route: string;
  order: number;
};
/** A route prefix and the key of the feature that owns it. */
export type FeaturePath = readonly [prefix: string, feature: string];
export type HomePayload = {
  user: { name: string | null };
  tenant: { name: string };
  branch: { name: string } | null;
  modules: HomeModule[];
  disabled_features?: string[] | null;
  feature_paths?: FeaturePath[] | null;
  tenant_modules?: string[] | null;
  courier_label?: string | null;
};
export type HomeActivityItem = {
  type: string;
  id: string;
  route: string;
  doc_no: string | null;
  title: string | null;
  amount: string | number | null;
};

const HOME = '/mobile/home';
export const fetchHome = () => api<HomePayload>(HOME);
export const fetchActivity = (limit = 4, before?: string) =>
  api<{ items?: HomeActivityItem[] | null }>(`/mobile/activity${query({ limit, before })}`);

type Switches = {
  disabled: readonly string[];
  paths: readonly FeaturePath[];
  moduleRoutes: readonly string[] | null; // null until the home payload has come
  tenantModules: readonly string[] | null; // null: the company restricts nothing
  courierLabel: string;
};
type FeaturesState = Switches & {
  set: (
    disabled: readonly string[] | null | undefined,
    paths: readonly FeaturePath[] | null | undefined,
    moduleRoutes: readonly string[] | null,
    tenantModules: readonly string[] | null | undefined,
  ) => void;
  setCourierLabel: (label?: string | null) => void;
  refresh: () => Promise<void>;
  reset: () => void;
};

const START: Switches = { disabled: [], paths: [], moduleRoutes: null, tenantModules: null, courierLabel: 'courier' };

// The route guard asks these lists at every step, so an entry that makes no sense must not get into them.
const isText = (value: unknown): value is string => typeof value === 'string';
const isPair = (value: unknown): value is FeaturePath =>
  Array.isArray(value) && value.length === 2 && value.every(isText);

/** What the company and the user's role open, as the last home payload said it. */
export const useFeaturesStore = create<FeaturesState>()((set) => ({
  ...START,
  set: (disabled, paths, moduleRoutes, tenantModules) =>
    set({
      disabled: disabled ?? [],
      paths: (paths ?? []).filter(isPair),
      moduleRoutes: moduleRoutes?.filter(isText) ?? null,
      tenantModules: tenantModules ?? null,
    }),
  setCourierLabel: (label) => set({ courierLabel: label ?? 'courier' }),
  refresh: async () => {
    keptHome();
    await loadHome().catch(() => {}); // the last known switches go on
  },
  reset: () => set(START),
}));

const user = () => useAuthStore.getState().claims?.sub;

function takeOver(home: HomePayload) {
  const { set, setCourierLabel } = useFeaturesStore.getState();
  const routes = home.modules.map((m) => m.route);
  set(home.disabled_features, home.feature_paths, routes, home.tenant_modules);
  setCourierLabel(home.courier_label);
}

/** Fetches the home payload and takes its switches over, unless its user has left meanwhile. */
export async function loadHome(): Promise<HomePayload> {
  const asked = user();
  const home = await fetchHome();
  if (user() === asked) takeOver(home);
  return home;
}

/** The home payload as the phone has it. Its switches count until the server has answered. */
export async function keptHome(): Promise<HomePayload | null> {
  const asked = user();
  const home = await keptAnswer<HomePayload>(HOME);
  if (home && user() === asked && useFeaturesStore.getState().moduleRoutes === null) takeOver(home);
  return home;
}

// ---------------------------------------------------------------- what a path needs

const withoutQuery = (path: string) => path.split('?', 1)[0];
export const barePath = (path: string) => withoutQuery(path).split('#', 1)[0];
export const isUnder = (path: string, root: string) => path === root || path.startsWith(`${root}/`);
const pieces = (path: string) => path.split('/').filter(Boolean);

/** The feature that owns a path: the one with the longest prefix of whole pieces. */
export function featureForPath(path: string, paths: readonly FeaturePath[]): string | null {
  const bare = barePath(path);
  const looked = isUnder(bare, '/order-control') ? bare.replace('/order-control', '/manager/reorder') : bare;
  let owner: FeaturePath | null = null;
  for (const pair of paths) if (isUnder(looked, pair[0]) && pair[0].length > (owner?.[0].length ?? 0)) owner = pair;
  return owner?.[1] ?? null;
}

export function pathAllowed(path: string, disabled: readonly string[], paths: readonly FeaturePath[]): boolean {
  if (disabled.length === 0) return true;
  const feature = featureForPath(path, paths);
  return feature === null || !disabled.includes(feature);
}

export function useFeatureAllowed() {
  const disabled = useFeaturesStore((s) => s.disabled);
  const paths = useFeaturesStore((s) => s.paths);
  return (path: string) => pathAllowed(path, disabled, paths);
}

export const WORKSPACE_ROOTS = ['/manager', '/field', '/courier', '/service', '/manufacturing', '/restaurant'];

/** Screens under "/field" that other workspaces open too. */
export const SHARED_FIELD_SCREENS = [
  'order',
  'pay',
  'return',
  'return-kind',
  'qaytarma',
  'new',
  'deposit-return',
  'pin',
  'orders',
  'prices',
  'payments',
  'payment',
  'payment-approvals',
  'settle',
  'sign',
  'deliver',
];
const RECORD_ID = /^[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}$/i;
export const isRecordId = (text: string) => RECORD_ID.test(text);

export function isSharedCustomerScreen(path: string): boolean {
  const [root, screen, ...rest] = pieces(path);
  if (root !== 'field' || screen === undefined) return false;
  if (rest.length === 0) return isRecordId(screen) || SHARED_FIELD_SCREENS.includes(screen);
  return rest.length === 1 && screen === 'orders';
}

export function workspaceAllowed(path: string, moduleRoutes: readonly string[] | null): boolean {
  if (moduleRoutes === null) return true;
  const bare = withoutQuery(path);
  if (isSharedCustomerScreen(bare)) return true;
  const root = WORKSPACE_ROOTS.find((r) => isUnder(bare, r));
  return root === undefined || moduleRoutes.some((route) => isUnder(route, root));
}

/** Where the entry path of a switched-off feature leads instead: the nearest open screen of the same group below it. */
export function fallbackFor(path: string, disabled: readonly string[], paths: readonly FeaturePath[]): string | null {
  const key = featureForPath(path, paths);
  const entry = withoutQuery(path);
  if (key === null || !paths.some(([prefix, feature]) => feature === key && prefix === entry)) return null;
  const group = (feature: string) => feature.split('.', 1)[0];
  const open = paths.filter(
    ([prefix, feature]) =>
      group(feature) === group(key) && !disabled.includes(feature) && prefix.startsWith(`${entry}/`),
  );
  const deepest = open.filter(
    ([prefix, feature]) =>
      !open.some(([other, owner]) => owner === feature && other !== prefix && other.startsWith(prefix)),
  );
  const [first] = deepest.map(([prefix]) => prefix).sort((a, b) => a.length - b.length || a.localeCompare(b));
  return first ?? null;
}

const DELIVERER_KEYS: Record<string, string> = {
  'mobile.delivery.live': 'mobile.delivery.live_deliverer',
  'mobile.delivery.reassign': 'mobile.delivery.reassign_deliverer',
  'delivery.no_couriers': 'mobile.delivery.no_deliverers',
  'modules.delivery.desc': 'modules.delivery.desc_deliverer',
};

/** The text key under the company's own word for the people who deliver. */
export function courierKey(key: string, label: string): string {
  if (label !== 'deliverer') return key;
  return DELIVERER_KEYS[key] ?? key.replace(/^modules\.courier\./, 'modules.deliverer.');
}

/** Whether the company has bought a module, such as "field". A server that sends no list has them all. */
export const useCompanyModule = (name: string) =>
  useFeaturesStore(({ tenantModules }) => !tenantModules || tenantModules.includes(name));
