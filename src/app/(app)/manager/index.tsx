import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { Notice } from '@/ui/notice';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { apiFilters, fromParams, toParams } from '@/ui/periodFilter';
import { kit } from '@/ui/styles';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { type DrillKind, fetchManagerSummary, type ManagerSummary } from '@/workspaces/manager/dashboard';
import { SummaryCards } from '@/workspaces/manager/dashboard/cards';
import { goOn } from '@/workspaces/manager/dashboard/filter';
import { FilterBar } from '@/workspaces/manager/dashboard/filterBar';
import { managerErr } from '@/workspaces/manager/dashboard/rules';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';

const isEmpty = ({ deposit, actual_sales, collected, customer_debt, approved_pending }: ManagerSummary) =>
  [deposit.value, actual_sales.gross, collected.amount, customer_debt.total, approved_pending?.total ?? 0].every(
    (amount) => Number(amount) === 0,
  );

export default function ManagerHome() {
  const { t } = useTranslation();
  const router = useRouter();
  const params = useParams();
  const ofCustomer = params.lock === 'customer';
  const today = useToday();
  const [chosen, choose] = useState(() => ({ filter: fromParams(params), day: today }));
  const filter = goOn(chosen.filter, chosen.day, today);
  const asked = apiFilters(filter);
  const { data, error, refreshing, reload } = useFresh(() => fetchManagerSummary(asked), {
    question: JSON.stringify(asked), // no figures of one month under another
    focus: false,
    errorText: managerErr,
  });
  useHeader({ title: ofCustomer ? filter.customer_name || t('mgrdash.customer') : t('mgrdash.title') });
  const open = (kind: DrillKind) => router.push({ pathname: '/manager/[kind]', params: { ...toParams(filter), kind } });
  return (
    <View style={kit.page}>
      <View style={styles.head}>
        {!ofCustomer && <ManagerTabs active="figures" />}
        <FilterBar
          value={filter}
          onChange={(next) => choose({ filter: next, day: today })}
          locked={ofCustomer ? ['customer'] : []}
        />
        {data && error && <ErrorLine text={error} />}
      </View>
      <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
        {data ? (
          <>
            {(filter.customer_id || filter.store_id) && isEmpty(data) && (
              <Notice tone="grey" icon="information-outline" text={t('monthend.no_data_selection')} />
            )}
            <SummaryCards summary={data} onOpen={open} />
            <Text style={kit.muted}>{t('mgrdash.note', { as_of: data.as_of })}</Text>
          </>
        ) : (
          <PageState inline error={error} onRetry={reload} />
        )}
      </PageScroll>
    </View>
  );
}

const styles = StyleSheet.create({ head: { gap: 10, paddingHorizontal: 16, paddingVertical: 8 } });
