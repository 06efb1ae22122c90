import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchLocationBalances } from '@/core/company/moneyPlaces';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { fmtDateTime, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { IconTile, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchCashBalances, fetchCashMovements } from '@/workspaces/finance/cash';
import { finErr } from '@/workspaces/finance/errors';
import { byKind, Flow } from '@/workspaces/finance/places';

async function load() {
  const [balances, places, movements] = await Promise.all([
    fetchCashBalances(),
    fetchLocationBalances().catch(() => []),
    fetchCashMovements(),
  ]);
  return { ...balances, places: byKind(places), movements };
}

const below = (amount: string | number) => (Number(amount) < 0 ? colors.danger : undefined);

/** How much money there is and where it lies. */
export default function CashScreen() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(load, { errorText: finErr });
  if (!data) return <PageState error={error} onRetry={reload} />;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={error}>
      <Figure
        caps
        lead={<IconTile icon="wallet-outline" tint="green" />}
        label={t('mobile.fin2.cash.total')}
        value={money(data.total)}
        size={28}
      />
      <Figures across={2} caps>
        {data.accounts.map(({ account, balance }) => (
          <Figure key={account} label={codeText('accounts.', account)} value={money(balance)} color={below(balance)} />
        ))}
      </Figures>
      {data.places.length > 0 && (
        <View>
          <SectionLabel>{t('mobile.fin2.cash.by_location')}</SectionLabel>
          <Text style={kit.muted}>{t('mobile.fin2.cash.by_location_hint')}</Text>
        </View>
      )}
      {data.places.map(({ kind, places }) => (
        <Panel key={kind} title={t(`mobile.fin2.node.${kind}`)} gap={2}>
          {places.map(({ id, name, balance }) => (
            <Pair key={id} label={name} value={money(balance)} bold="value" color={below(balance)} />
          ))}
        </Panel>
      ))}
      <SectionLabel>{t('mobile.fin2.cash.movements')}</SectionLabel>
      {data.movements.length === 0 ? (
        <Text style={kit.muted}>{t('mobile.fin2.cash.no_movements')}</Text>
      ) : (
        <Panel pad={0} gap={0}>
          {data.movements.map(({ id, kind, ts, account, direction, amount }, i) => (
            <InnerRow
              key={`${kind} ${id}`}
              first={i === 0}
              lines={1}
              title={codeText('mobile.fin2.cash.kind.', kind, kind.replaceAll('_', ' '))}
              sub={joined(fmtDateTime(ts), codeText('accounts.', account))}
              right={<Flow amount={amount} comesIn={direction === 'in'} />}
            />
          ))}
        </Panel>
      )}
    </PageScroll>
  );
}
