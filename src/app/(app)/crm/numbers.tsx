import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useServerStore } from '@/core/server';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { crmErr } from '@/workspaces/crm/errors';
import { ProjectsBlock, SalesBlock, SubscriptionsBlock } from '@/workspaces/crm/report/blocks';
import { fetchCrmNumbers, fetchSubscriptionNumbers } from '@/workspaces/crm/reports';
import { fetchPortfolio } from '@/workspaces/projects/portfolio';

/** Sales, subscriptions and projects at a glance: what the user may see of them, each part as soon as it comes. */
export default function CrmNumbers() {
  const { t } = useTranslation();
  const sales = useFresh(fetchCrmNumbers, { errorText: crmErr });
  const subscriptions = useFresh(fetchSubscriptionNumbers, { errorText: crmErr });
  const projects = useFresh(fetchPortfolio, { errorText: crmErr });
  const all = [sales, subscriptions, projects];
  const isThere = all.some(({ data }) => data !== null);
  const waits = all.some(({ data, busy }) => data === null && busy);
  const old = all.find(({ data, error }) => data !== null && error); // what failed at the first try doesn't show at all
  return (
    <PageScroll
      error={old?.error}
      refreshing={all.some(({ refreshing }) => refreshing)}
      onRefresh={() => {
        for (const part of all) part.reload(true);
      }}
    >
      {sales.data && (
        <>
          <SalesBlock of={sales.data} />
          <WebLink to="/crm/reports" />
        </>
      )}
      {subscriptions.data && (
        <>
          <SubscriptionsBlock of={subscriptions.data} />
          <WebLink to="/subs/reports" />
        </>
      )}
      {projects.data && (
        <>
          <ProjectsBlock of={projects.data} />
          <WebLink to="/projects/reports" />
        </>
      )}
      {waits && <PageState inline />}
      {!isThere && !waits && <Text style={[kit.muted, { textAlign: 'center' }]}>{t('mgmt.dash.nothing')}</Text>}
    </PageScroll>
  );
}

/** Opens the company's own site, which lies above its server. */
function WebLink({ to }: { to: string }) {
  const { t } = useTranslation();
  const base = useServerStore(({ baseUrl }) => baseUrl);
  if (!base) return null;
  return (
    <Button
      leads
      look="line"
      icon="open-in-new"
      label={t('mobile.crm.open_on_web')}
      onPress={() => openLink(base.replace(/\/api\/?$/, '') + to)}
    />
  );
}
