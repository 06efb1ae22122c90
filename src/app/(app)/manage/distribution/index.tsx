import { useTranslation } from 'react-i18next';
import { useMenuAllowed } from '@/core/access';
import { ApiError } from '@/core/api';
import { useFeatureAllowed } from '@/core/features';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorText } from '@/ui/errors';
import { Hub, type HubItem, type UrgentItem } from '@/ui/hub';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { fetchSettlementCounts } from '@/workspaces/distribution/approvals';
import { fetchReturnRequests } from '@/workspaces/distribution/returnRequests';
import { fetchDeposits } from '@/workspaces/distribution/settlements';
import { fetchStores } from '@/workspaces/distribution/stores';

/** Not everybody may ask for everything; what one may not see is empty, what did not come is not. */
const ask = async <T,>(call: Promise<T>, none: T): Promise<{ got: T; failed?: unknown }> =>
  call.then(
    (got) => ({ got }),
    (e) => ({ got: none, ...(!(e instanceof ApiError && e.status === 403) && { failed: e }) }),
  );

async function load() {
  const [stores, deposits, counts, returns] = await Promise.all([
    ask(fetchStores(), []),
    ask(fetchDeposits('all'), { rows: [] }),
    ask(fetchSettlementCounts(), {}),
    ask(fetchReturnRequests('pending'), []),
  ]);
  return {
    pending: counts.got.pending_approval ?? 0,
    returns: returns.got.length,
    overdue: deposits.got.rows.filter((row) => Number(row.overdue_days) > 0).length,
    transit: stores.got.filter((store) => Number(store.in_transit_value) > 0).length,
    failed: [stores, deposits, counts, returns].find((one) => one.failed)?.failed,
  };
}

export default function DistributionHome() {
  const { t } = useTranslation();
  const offered = useFeatureAllowed();
  const allowed = useMenuAllowed();
  const claims = useAuthStore((session) => session.claims);
  const { data: work, refreshing, reload } = useFresh(load);

  const SETTLEMENTS = '/manage/distribution/settlements';
  const RETURNS = '/manage/distribution/return-requests';
  const rows: (UrgentItem & { n: number })[] = work
    ? [
        {
          n: offered(SETTLEMENTS) ? work.pending : 0,
          to: `${SETTLEMENTS}?filter=pending_approval`,
          text: t('mobile.hubu.counts_pending', { n: work.pending }),
          icon: 'timer-sand',
          tint: 'orange',
        },
        {
          n: allowed(RETURNS) ? work.returns : 0,
          to: RETURNS,
          text: t('mobile.dist4.rr_pending_n', { n: work.returns }),
          icon: 'package-variant-closed-remove',
          tint: 'orange',
        },
        {
          n: work.overdue,
          to: '/manage/distribution/stores?filter=overdue',
          text: t('mobile.field.u_counts_late', { n: work.overdue }),
          icon: 'calendar-alert',
          tint: 'red',
        },
        {
          n: work.transit,
          to: '/manage/distribution/stores?filter=transit',
          text: t('mobile.field.u_transit', { n: work.transit }),
          icon: 'truck-delivery-outline',
          tint: 'blue',
        },
      ]
    : [];
  const urgent = rows.filter(({ n }) => n > 0);

  const tile = (href: HubItem['href'], title: string, icon: HubItem['icon'], badge?: number): HubItem => ({
    href,
    title,
    icon,
    badge,
  });
  const items = [
    tile('/manage/distribution/stores', t('mobile.dist.stores'), 'storefront-outline'),
    {
      ...tile(SETTLEMENTS, t('cons.settle.title'), 'clipboard-check-outline', work?.pending),
      short: t('mobile.dist.settlements'),
    },
    tile(RETURNS, t('cons.rr.title'), 'package-variant-closed-remove', work?.returns),
    tile('/manage/distribution/deliver', t('mobile.field.a_deliver'), 'truck-delivery-outline'),
    tile('/manage/distribution/panel', t('mobile.dist4.panel.title'), 'view-dashboard-outline'),
    tile('/manage/distribution/report', t('cons.report.title'), 'chart-bar'),
    tile('/manage/distribution/exp-pay', t('mobile.exppay2.title'), 'account-cash-outline'),
    ...(['owner', 'admin'].includes(claims?.role ?? '')
      ? [tile('/manage/distribution/opening', t('mobile.dist4.open.title_short'), 'database-import-outline')]
      : []),
    ...(hasPerm(claims, 'consignment.opening.correct')
      ? [tile('/manage/distribution/opening-corrections', t('mobile.dist4.dad.title'), 'file-document-edit-outline')]
      : []),
    tile('/manage/distribution/settings', t('mobile.dist2.title'), 'cog-outline'),
  ];
  return (
    <Hub
      items={items}
      urgent={work && !(work.failed && urgent.length === 0) ? urgent : null}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    >
      {work?.failed ? <PageState inline error={errorText(work.failed)} onRetry={reload} /> : null}
    </Hub>
  );
}
