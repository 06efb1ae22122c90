import { useRouter } from 'expo-router';
import type { ParseKeys } from 'i18next';
import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { Figures } from '@/ui/figure';
import { moneyWhole, serverQty } from '@/ui/format';
import { Hub, type HubItem } from '@/ui/hub';
import { numberOf } from '@/ui/numbers';
import { StatCard } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { fetchMfgDashboard, type MfgDashboard } from '@/workspaces/manufacturing/reports';

const TILES: [screen: string, icon: HubItem['icon'], title: ParseKeys, perms?: string[]][] = [
  ['shopfloor', 'factory', 'mobile.mfg2.floor.title'],
  [
    'shopfloor/live',
    'monitor-dashboard',
    'mobile.mfg2.floor3.live.title',
    ['manufacturing.manage', 'manufacturing.plan'],
  ],
  ['production', 'clipboard-list-outline', 'mobile.mfg2.po.title'],
  ['planning', 'chart-gantt', 'mobile.mfg4.hub.planning'],
  ['boms', 'file-tree-outline', 'mobile.mfg2.bom.title'],
  ['routings', 'transit-connection-variant', 'mobile.mfg2.w3.routings'],
  ['work-centers', 'factory', 'mobile.mfg2.core.wc.title'],
  ['repacking', 'package-variant', 'mobile.mfg2.rp.title'],
  ['disassembly', 'call-split', 'mobile.mfg2.da.title'],
  ['quality', 'check-decagram-outline', 'mobile.mfg2.hub.quality'],
  ['maintenance', 'wrench-outline', 'mobile.mfg2.hub.maintenance'],
  ['subcontracting', 'truck-delivery-outline', 'mobile.mfg2.hub.subcontracting'],
  ['eco', 'swap-horizontal', 'mobile.mfg2.hub.eco'],
  ['mrp', 'chart-timeline-variant', 'mobile.mfg2.hub.mrp'],
  ['mps', 'calendar-week', 'mobile.mfg4.hub.mps'],
  ['scrap', 'delete-variant', 'mobile.mfg4.hub.scrap'],
  ['trace', 'barcode-scan', 'mobile.mfg4.hub.trace'],
  ['reports', 'chart-box-outline', 'mobile.mfg4.hub.reports'],
  ['settings', 'cog-outline', 'mobile.mfg4.hub.settings'],
];

/** What is being made, and the ways to all of the workspace. */
export default function ManufacturingHome() {
  const { t } = useTranslation();
  const sees = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.view'));
  const { data, error, refreshing, reload } = useFresh(sees ? fetchMfgDashboard : null);
  const items = TILES.map(([screen, icon, title, perms]) => ({
    href: `/manufacturing/${screen}` as HubItem['href'],
    icon,
    title: t(title),
    perms,
  }));
  return (
    <Hub
      label={t('mobile.mfg2.hub.title')}
      items={items}
      refreshing={refreshing}
      onRefresh={sees ? () => reload(true) : undefined}
    >
      {data && !error && <Numbers now={data} />}
    </Hub>
  );
}

function Numbers({ now }: { now: MfgDashboard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useMenuAllowed()('/manufacturing/production');
  const open = opens ? () => router.navigate('/manufacturing/production') : undefined;
  return (
    <Figures across={2}>
      <StatCard
        icon="progress-wrench"
        tint="orange"
        value={String(now.orders_in_progress)}
        label={t('mobile.mfg2.hub.in_progress')}
        onPress={open}
      />
      <StatCard
        icon="file-document-edit-outline"
        tint="grey"
        value={String(now.orders_draft)}
        label={t('mobile.mfg2.hub.drafts')}
        onPress={open}
      />
      <StatCard
        icon="check-circle-outline"
        tint="green"
        value={serverQty(now.units_produced_mtd)}
        label={t('mobile.mfg2.hub.units_mtd')}
      />
      <StatCard
        icon="cash"
        tint="purple"
        value={moneyWhole(numberOf(now.production_cost_mtd))}
        label={t('mobile.mfg2.hub.cost_mtd')}
      />
    </Figures>
  );
}
