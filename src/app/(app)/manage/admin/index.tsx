/*
 * Builds the administration menu from a fixed list of tiles. On render the list is filtered by one
 * company setting, its title keys are translated, and the result goes to Hub together with the
 * permissions each tile names.
 */
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { fetchSettings } from '@/core/company/settings';
import { Hub, type HubItem } from '@/ui/hub';
import { useFresh } from '@/ui/useFresh';

const BRANCH_TYPES = '/manage/admin/branch-types';

/**
 * Titles are held as translation keys because the list is built when the module loads; translating
 * during render lets them follow the current language.
 */
type Tile = Omit<HubItem, 'title'> & { title: ParseKeys };
/**
 * The name becomes the last part of the path, so 'gifts' gives /manage/admin/gifts. The cast means
 * the compiler won't notice a name without a route. With no permissions passed, perms is an empty
 * array.
 */
const tile = (name: string, icon: HubItem['icon'], title: ParseKeys, ...perms: string[]): Tile => ({
  href: `/manage/admin/${name}` as HubItem['href'],
  icon,
  title,
  perms,
});
/**
 * Array order is display order. The last entry is written out because its path lies outside
 * /manage/admin.
 */
const TILES: Tile[] = [
  tile('users', 'account-multiple-outline', 'mobile.mgmt.hub_admin_users'),
  tile('audit', 'history', 'mobile.mgmt.hub_admin_audit'),
  tile('roles', 'shield-account-outline', 'mobile.mgmt.hub_admin_roles'),
  tile('registers', 'cash-register', 'mobile.mgmt.hub_admin_registers'),
  tile('settings', 'domain', 'mobile.mgmt.hub_admin_settings'),
  tile('gifts', 'gift-outline', 'mobile.admin_extra.hub_gifts', 'admin.config'),
  tile('fiscal', 'receipt-text-check-outline', 'mobile.admin_extra.hub_fiscal', 'admin.settings'),
  tile('regions', 'map-marker-radius-outline', 'mobile.mgmt.hub_admin_regions'),
  tile('branch-types', 'store-cog-outline', 'mobile.mgmt.hub_admin_branch-types'),
  tile('units', 'ruler', 'mobile.mgmt.hub_admin_units'),
  tile('currencies', 'currency-usd', 'mobile.mgmt.hub_admin_currencies'),
  tile('expense-categories', 'shape-outline', 'mobile.mgmt.hub_admin_expense-categories'),
  tile('sms', 'message-text-outline', 'mobile.mgmt.hub_admin_sms'),
  tile('api-keys', 'key-variant', 'mobile.mgmt.hub_admin_api-keys'),
  tile('backup', 'database-export-outline', 'mobile.mgmt.hub_admin_backup'),
  { href: '/security', icon: 'shield-lock-outline', title: 'mobile.admin_extra.hub_security' },
];

export default function AdminHub() {
  const { t } = useTranslation();
  const { data } = useFresh(() => fetchSettings());
  // The branch types tile needs customer branches switched on. While the settings are loading or
  // could not be loaded, data is undefined and the tile stays hidden.
  const tiles = TILES.filter(({ href }) => href !== BRANCH_TYPES || data?.customer_branches_enabled);
  return <Hub items={tiles.map((tile) => ({ ...tile, title: t(tile.title) }))} />;
}
