import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { money } from '@/ui/format';
import { Hub, type HubItem } from '@/ui/hub';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { SubsStatusPill } from '@/workspaces/subs/contract/statusPill';
import { SUBS_STATUSES } from '@/workspaces/subs/contracts';
import { subsErr } from '@/workspaces/subs/errors';
import { fetchSubsDashboard, type SubsDashboard } from '@/workspaces/subs/figures';

const READ = ['subs.view', 'subs.manage'];

export default function SubsHome() {
  const { t } = useTranslation();
  const sees = useAuthStore(({ claims }) => hasPerm(claims, ...READ));
  const items: HubItem[] = [
    { href: '/subs/contracts', icon: 'file-sign', title: t('mobile.subs4.contracts'), perms: READ },
    {
      ...{ href: '/subs/billing', icon: 'receipt-text-clock-outline', title: t('mobile.subs4.billing') },
      perms: ['subs.billing.run', 'subs.view'],
    },
    { href: '/subs/reports', icon: 'chart-line', title: t('mobile.subs4.reports'), perms: READ },
    { href: '/subs/settings', icon: 'cog-outline', title: t('mobile.subs4.settings'), perms: ['subs.manage'] },
  ];
  return (
    <Hub label={t('mobile.subs4.menu')} items={items}>
      {sees && <Dashboard />}
    </Hub>
  );
}

/** What the contracts bring, and where something is to be done. */
function Dashboard() {
  const { data, error, reload } = useFresh(fetchSubsDashboard, { errorText: subsErr });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  return (
    <>
      {error && <ErrorLine text={error} />}
      <Numbers of={data} />
    </>
  );
}

function Numbers({ of }: { of: SubsDashboard }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { overdue, due_7_days: due, renew_30 } = of;
  const count = (n: number) => t('mobile.subs4.contracts_n', { n });
  const list = (params: Record<string, string>) => () => router.navigate({ pathname: '/subs/contracts', params });
  return (
    <>
      <Figures across={2}>
        <Figure label={t('mobile.subs4.mrr')} value={money(of.mrr)} onPress={list({ status: 'active' })} />
        <Figure label={t('mobile.subs4.arr')} value={money(of.arr)} onPress={list({ status: 'active' })} />
        <Figure
          label={t('mobile.subs4.overdue_amount')}
          value={money(overdue.amount)}
          sub={count(overdue.contracts)}
          color={overdue.contracts ? colors.danger : undefined}
          onPress={list({ overdue: '1' })}
        />
        <Figure
          label={t('mobile.subs4.renewals')}
          value={String(renew_30)}
          color={renew_30 ? TINT.orange.fg : undefined}
          onPress={list({ renew: '30' })}
        />
        <Figure
          label={t('mobile.subs4.due_7')}
          value={money(due.total)}
          sub={count(due.contracts)}
          onPress={() => router.navigate('/subs/billing')}
        />
      </Figures>
      <View style={kit.wrap}>
        {SUBS_STATUSES.map((status) => (
          <Tap key={status} onPress={list({ status })} style={[kit.card, s.chip]}>
            <SubsStatusPill s={status} />
            <Text style={kit.strong}>{of.by_status[status] ?? 0}</Text>
          </Tap>
        ))}
      </View>
    </>
  );
}

const s = StyleSheet.create({
  chip: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 40, paddingHorizontal: 10, borderRadius: 12 },
});
