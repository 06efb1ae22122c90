import { type Href, Redirect } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { ApiError } from '@/core/api';
import { useFeatureAllowed } from '@/core/features';
import { hasPerm, useAuthStore } from '@/core/session';
import { ActionGrid, ActionTile, type UrgentItem, UrgentRows } from '@/ui/hub';
import type { IconName } from '@/ui/icon';
import { PageScroll } from '@/ui/pageScroll';
import { useFresh } from '@/ui/useFresh';
import { fetchApprovals } from '@/workspaces/avto/approvals';
import { type AvtoRole, avtoRoleHome, avtoRoles } from '@/workspaces/avto/roles';
import { fetchAvtoSummary } from '@/workspaces/avto/settings';
import { fetchImport } from '@/workspaces/avto/shipments';

/** The owner's panel; everybody else goes on to where he works. */
export default function AvtoHome() {
  const roles = useAuthStore((s) => s.claims && avtoRoles(s.claims).join(' '));
  const [first, ...more] = (roles ?? '').split(' ') as AvtoRole[];
  if (!first || [first, ...more].includes('owner')) return <AvtoPanel />;
  return <Redirect href={avtoRoleHome(first) as Href} />;
}

/** Who may not see it has none of it. */
const orIf403 =
  <T,>(load: () => Promise<T>, none: T) =>
  () =>
    load().catch((e) => {
      if (e instanceof ApiError && e.status === 403) return none;
      throw e;
    });
const summaryOf = orIf403(fetchAvtoSummary, { aged: 0, aged_stock_days: 0 });
const alertsOf = orIf403(async () => (await fetchImport()).vehicles.filter((car) => car.alerts.length > 0).length, 0);
const pendingOf = orIf403(async () => (await fetchApprovals()).length, 0);

function AvtoPanel() {
  const { t } = useTranslation();
  const claims = useAuthStore((s) => s.claims);
  const allowed = useFeatureAllowed();
  const decides = hasPerm(claims, 'avto.approve', 'avto.sales') && allowed('/avto/approvals');
  const summary = useFresh(summaryOf);
  const board = useFresh(alertsOf);
  const approvals = useFresh(decides ? pendingOf : null);
  const calls = [summary, board, ...(decides ? [approvals] : [])];
  const alerts = board.error ? 0 : (board.data ?? 0);
  const pending = approvals.error ? 0 : (approvals.data ?? 0);

  const urgent: UrgentItem[] = [];
  const row = (to: string, icon: IconName, tint: UrgentItem['tint'], text: string) =>
    urgent.push({ to: to as UrgentItem['to'], icon, tint, text });
  const counts = summary.error ? null : summary.data;
  if (decides && pending > 0) {
    row('/avto/approvals', 'check-decagram-outline', 'orange', t('mobile.avto.approvals_waiting', { n: pending }));
  }
  if (alerts > 0) row('/avto/import', 'alert-circle-outline', 'red', t('mobile.hubu.avto_alerts', { n: alerts }));
  if (counts && counts.aged > 0) {
    const { aged, aged_stock_days: days } = counts;
    row(
      `/avto/cars?filter=stock&min_days=${days}`,
      'clock-alert-outline',
      'orange',
      t('avto.aged_n', { n: aged, d: days }),
    );
  }
  /** That nothing is urgent is known only when all have answered. */
  const sure = urgent.length > 0 || calls.every((call) => call.data !== null && !call.error);

  const roles = avtoRoles(claims);
  const may = (route: string, ...perms: string[]) => hasPerm(claims, ...perms) && allowed(route);
  const tile = (route: string, icon: IconName, label: string, badge = 0) => (
    <ActionTile icon={icon} label={label} to={route as Href} badge={badge} />
  );
  return (
    <PageScroll
      refreshing={calls.some((call) => call.refreshing)}
      onRefresh={() => Promise.all(calls.map((call) => call.reload(true)))}
    >
      <UrgentRows items={counts && sure ? urgent : null} />
      <ActionGrid>
        {tile('/avto/cars', 'car-outline', t('mobile.avto.tab_cars'))}
        {tile('/avto/import', 'ferry', t('mobile.avto.tab_import'), alerts)}
        {decides && tile('/avto/approvals', 'check-decagram-outline', t('mobile.avto.tab_approvals'), pending)}
        {may('/avto/dashboard', 'avto.costs') && tile('/avto/dashboard', 'chart-bar', t('lifeA.dash_title'))}
        {roles.includes('sales') && tile('/avto/sales', 'handshake-outline', t('mobile.avto.role_sales'))}
        {roles.includes('service') && tile('/avto/service', 'car-wrench', t('mobile.avto.role_service'))}
        {roles.includes('parts') && tile('/avto/parts', 'cog-box', t('mobile.avto.role_parts'))}
        {roles.includes('mechanic') && tile('/avto/mechanic', 'wrench-outline', t('mobile.avto.role_mechanic'))}
        {may('/avto/scrap', 'avto.view', 'avto.manage') && tile('/avto/scrap', 'car-off', t('lifeA.scrap_list'))}
        {may('/avto/used-parts', 'avto.parts', 'avto.manage') &&
          tile('/avto/used-parts', 'recycle', t('lifeA.used_title'))}
        {may('/avto/settings', 'avto.manage') && tile('/avto/settings', 'cog-outline', t('avto.settings_title'))}
      </ActionGrid>
    </PageScroll>
  );
}
