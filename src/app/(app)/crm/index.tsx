import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { useFeaturesStore } from '@/core/features';
import { Hub, type HubItem, type UrgentItem } from '@/ui/hub';
import { useFresh } from '@/ui/useFresh';
import { urgentOf } from '@/workspaces/crm/day';
import { fetchMyDay } from '@/workspaces/crm/reports';
import { TimerCard } from '@/workspaces/projects/timerCard';

const CUSTOMERS = '/manage/customers';
const TILES: [href: string, icon: HubItem['icon'], title: ParseKeys][] = [
  ['/crm/day', 'calendar-today', 'crm.day.today'],
  ['/crm/leads', 'account-search-outline', 'crm.leads'],
  ['/crm/deals', 'handshake-outline', 'crm.deal.title'],
  ['/crm/numbers', 'chart-box-outline', 'mobile.crm.numbers'],
  ['/crm/reports', 'chart-bar', 'mgmt.crm.title'],
  ['/crm/campaigns', 'bullhorn-variant-outline', 'mobile.crm2.camp.title'],
  [CUSTOMERS, 'account-group-outline', 'modules.customers.name'],
  ['/crm/settings', 'cog-outline', 'crm.settings'],
];

/** What sales work waits, and the ways to all of it. */
export default function CrmHome() {
  const { t } = useTranslation();
  const hasCustomers = useFeaturesStore(({ moduleRoutes }) => moduleRoutes?.includes(CUSTOMERS));
  const { data, error, refreshing, reload } = useFresh(fetchMyDay);
  const urgent: UrgentItem[] | null =
    data && !error
      ? urgentOf(data).map(({ section, n, text, icon, tint }) => ({
          ...{ icon, tint, text: t(text, { n }) },
          to: `/crm/day?section=${section}`,
        }))
      : null;
  const items = TILES.filter(([href]) => href !== CUSTOMERS || hasCustomers).map(([href, icon, title]) => ({
    href: href as HubItem['href'],
    icon,
    title: t(title),
  }));
  return (
    <Hub items={items} urgent={urgent} refreshing={refreshing} onRefresh={() => reload(true)}>
      <TimerCard onlyRunning />
    </Hub>
  );
}
