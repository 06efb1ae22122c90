import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { joined } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { LongPage, Rows } from '@/ui/longPage';
import { ReportRow } from '@/ui/reportCards';
import { SectionLabel } from '@/ui/rows';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { crmErr } from '@/workspaces/crm/errors';
import type { PricePlan } from '@/workspaces/crm/meta';
import { inOrder, planPrice, plansByKind } from '@/workspaces/crm/plans';
import { dealsMeta } from '@/workspaces/crm/setup';

const ITEM = '/crm/plans/item';

/** What offers and deals sell, by kind. */
export default function CrmPlans() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useShared(dealsMeta, { focus: true, errorText: crmErr });
  const groups = data && plansByKind(inOrder(data.plans));
  return (
    <LongPage
      waits={!groups}
      head={
        <>
          <AddButton label={t('crm.deal.plans.add')} to={ITEM} />
          <Text style={kit.muted}>{t('crm.deal.plans.sub')}</Text>
        </>
      }
      error={error}
      empty={t('crm.deal.plans.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    >
      {groups?.map(([kind, plans]) => [
        <SectionLabel key={kind}>{joined(codeText('crm.deal.kind.', kind), String(plans.length))}</SectionLabel>,
        <Rows key={`${kind} rows`} rows={plans} row={(plan, first) => <PlanRow plan={plan} first={first} />} />,
      ])}
    </LongPage>
  );
}

function PlanRow({ plan, first }: { plan: PricePlan; first: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, code, name, product, cycle, unit, is_active } = plan;
  const byUser = plan.per_user_price != null;
  return (
    <ReportRow
      first={first}
      title={joined(code, name)}
      sub={joined(
        byUser && planPrice(plan), // too long to stand beside the name
        ...[product, codeText('crm.deal.cycle.', cycle), unit, !is_active && t('mobile.mgmt.status_inactive')],
      )}
      subLines={4}
      value={byUser ? undefined : planPrice(plan)}
      onPress={() => router.navigate({ pathname: ITEM, params: { id } })}
    />
  );
}
