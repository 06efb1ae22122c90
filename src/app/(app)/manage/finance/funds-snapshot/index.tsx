import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fetchLocationBalances } from '@/core/company/moneyPlaces';
import { DateRangeBar, useRange } from '@/ui/dateRangeBar';
import { Figure, Figures } from '@/ui/figure';
import { joined, money } from '@/ui/format';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { finErr } from '@/workspaces/finance/errors';
import { byKind, KIND_VISUAL } from '@/workspaces/finance/places';

/** What lay in each place at the end of a day. */
export default function FundsSnapshotScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const [range, setRange] = useRange();
  const { from, to } = range;
  const { data, error, refreshing, reload } = useFresh(() => fetchLocationBalances(to), {
    question: to,
    errorText: finErr,
  });
  const total = sumMoney((data ?? []).map((place) => place.balance));
  const share = (balance: number) => total !== 0 && `${((Math.abs(balance) / total) * 100).toFixed(1)}%`;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <DateRangeBar value={range} onChange={setRange} />
      {data ? (
        <>
          <Figures across={2}>
            <Figure label={t('mobile.fin2.fs.total')} value={money(total)} />
            <Figure label={t('mobile.fin2.fs.locations_count')} value={String(data.length)} />
          </Figures>
          {data.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.cl.empty')}</Text>}
          {byKind(data).flatMap(({ kind, places }) => [
            <SectionLabel key={kind}>{joined(t(`mobile.fin2.fs.kind_${kind}`), String(places.length))}</SectionLabel>,
            ...places.map(({ id, name, currency_code, balance }) => {
              const amount = numberOf(balance);
              return (
                <ListRow
                  key={id}
                  {...KIND_VISUAL[kind]}
                  title={name}
                  subtitle={joined(share(amount), currency_code)}
                  value={money(amount)}
                  valueColor={amount < 0 ? colors.danger : amount === 0 ? colors.textMuted : undefined}
                  onPress={() =>
                    router.navigate({ pathname: '/manage/finance/funds-snapshot/[id]', params: { id, name, from, to } })
                  }
                />
              );
            }),
          ])}
          <Text style={kit.muted}>{t('mobile.fin2.fs.hint')}</Text>
        </>
      ) : (
        <PageState inline error={error} onRetry={reload} />
      )}
    </PageScroll>
  );
}
