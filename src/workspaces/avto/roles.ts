import type { ParseKeys } from 'i18next';
import { type Claims, hasPerm } from '@/core/session';
import type { IconName } from '@/ui/icon';

// Who works in a dealership, and the screens that each of them moves between.

type Holds = (claims: Claims | null) => boolean;
const owns: Holds = (claims) => hasPerm(claims, 'avto.view', 'avto.manage');
const decides: Holds = (claims) => hasPerm(claims, 'avto.approve', 'avto.sales');
const sells: Holds = (claims) => hasPerm(claims, 'avto.sales');
const serves: Holds = (claims) => hasPerm(claims, 'avto.service');
const keepsParts: Holds = (claims) => hasPerm(claims, 'avto.parts');
const repairs: Holds = (claims) => hasPerm(claims, 'avto.mechanic');

type AvtoTab = { key: string; icon: IconName; label: ParseKeys; route: string; holds: Holds };

export const AVTO_ROLES = [
  {
    role: 'owner',
    label: 'mobile.avto.role_owner',
    icon: 'car-outline',
    holds: owns,
    home: '/avto',
    tabs: [
      { key: 'panel', icon: 'view-dashboard-outline', label: 'mobile.avto.tab_panel', route: '/avto', holds: owns },
      { key: 'cars', icon: 'car-outline', label: 'mobile.avto.tab_cars', route: '/avto/cars', holds: owns },
      { key: 'import', icon: 'ferry', label: 'mobile.avto.tab_import', route: '/avto/import', holds: owns },
      {
        key: 'approvals',
        icon: 'check-decagram-outline',
        label: 'mobile.avto.tab_approvals',
        route: '/avto/approvals',
        holds: decides,
      },
    ],
  },
  {
    role: 'sales',
    label: 'mobile.avto.role_sales',
    icon: 'handshake-outline',
    holds: sells,
    home: '/avto/sales',
    tabs: [
      {
        key: 's_leads',
        icon: 'account-multiple-outline',
        label: 'mobile.avto.tab_s_leads',
        route: '/avto/sales',
        holds: sells,
      },
      {
        key: 's_drives',
        icon: 'steering',
        label: 'mobile.avto.tab_s_drives',
        route: '/avto/sales/drives',
        holds: sells,
      },
      {
        key: 's_deals',
        icon: 'file-sign',
        label: 'mobile.avto.tab_s_deals',
        route: '/avto/sales/deals',
        holds: sells,
      },
    ],
  },
  {
    role: 'service',
    label: 'mobile.avto.role_service',
    icon: 'car-wrench',
    holds: serves,
    home: '/avto/service',
    tabs: [
      {
        key: 'plan',
        icon: 'calendar-clock',
        label: 'mobile.avto.tab_plan',
        route: '/avto/service',
        holds: serves,
      },
      {
        key: 'reception',
        icon: 'clipboard-plus-outline',
        label: 'mobile.avto.tab_reception',
        route: '/avto/service/reception',
        holds: serves,
      },
      {
        key: 'orders',
        icon: 'clipboard-text-outline',
        label: 'mobile.avto.tab_orders',
        route: '/avto/service/orders',
        holds: serves,
      },
      {
        key: 'reminders',
        icon: 'bell-ring-outline',
        label: 'mobile.avto.tab_reminders',
        route: '/avto/service/reminders',
        holds: serves,
      },
    ],
  },
  {
    role: 'parts',
    label: 'mobile.avto.role_parts',
    icon: 'cog-box',
    holds: keepsParts,
    home: '/avto/parts',
    tabs: [
      {
        key: 'p_search',
        icon: 'magnify',
        label: 'mobile.avto.tab_p_search',
        route: '/avto/parts',
        holds: keepsParts,
      },
      {
        key: 'p_counter',
        icon: 'cash-register',
        label: 'mobile.avto.tab_p_counter',
        route: '/avto/parts/counter',
        holds: keepsParts,
      },
      {
        key: 'p_stock',
        icon: 'warehouse',
        label: 'mobile.avto.tab_p_stock',
        route: '/avto/parts/stock',
        holds: keepsParts,
      },
      {
        key: 'p_order',
        icon: 'truck-delivery-outline',
        label: 'mobile.avto.tab_p_order',
        route: '/avto/parts/order',
        holds: keepsParts,
      },
    ],
  },
  {
    role: 'mechanic',
    label: 'mobile.avto.role_mechanic',
    icon: 'wrench-outline',
    holds: repairs,
    home: '/avto/mechanic',
    tabs: [],
  },
] as const satisfies readonly {
  role: string;
  label: ParseKeys;
  icon: IconName;
  holds: Holds;
  home: string;
  tabs: readonly AvtoTab[];
}[];

export type AvtoRole = (typeof AVTO_ROLES)[number]['role'];
/** `my_jobs` is the mechanic's list, whose role has no tabs. */
export type AvtoTabKey = (typeof AVTO_ROLES)[number]['tabs'][number]['key'] | 'my_jobs';

const rowOf = (role: AvtoRole) => AVTO_ROLES.find((row) => row.role === role) ?? AVTO_ROLES[0];

/** The roles whose permissions the user holds, in the order of the table. */
export const avtoRoles = (claims: Claims | null): AvtoRole[] =>
  AVTO_ROLES.filter((row) => row.holds(claims)).map((row) => row.role);

export const avtoRoleHome = (role: AvtoRole) => rowOf(role).home;

/** What the top of a screen offers: the other roles, and the tabs of the role to which the screen belongs. */
export function avtoTabs(active: AvtoTabKey, claims: Claims | null, allowed: (path: string) => boolean) {
  const own = AVTO_ROLES.find((row) => row.tabs.some((tab) => tab.key === active)) ?? rowOf('mechanic');
  const tabs: readonly (AvtoTab & { key: AvtoTabKey })[] = own.tabs;
  return {
    role: own.role,
    roles: AVTO_ROLES.filter((row) => row.holds(claims) && allowed(row.home)),
    tabs: tabs.filter((tab) => tab.holds(claims) && allowed(tab.route)),
  };
}
