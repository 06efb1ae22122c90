import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { dmy } from '@/ui/days';
import { GoodsSearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { findInOverview, inOverviewOrder, lastAgainstNow } from './customerPrices';
import { fetchPriceOverview, type PriceOverview, type PriceOverviewRow } from './priceLists';
import { useOpen } from './useOpen';

type Props = { customerId: string; name?: string };

/** What one customer pays for each product, beside what he paid last. */
export function CustomerPrices({ customerId, name }: Props) {
  const { t } = useTranslation();
  const open = useOpen();
  const orders = useAuthStore((session) => hasPerm(session.claims, 'sales_orders.write'));
  const { data, error, refreshing, reload } = useFresh(() => fetchPriceOverview(customerId), {
    question: customerId,
    focus: false,
  });
  const [query, setQuery] = useState('');
  const rows = inOverviewOrder(data?.rows ?? []);
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  return (
    <View style={kit.page}>
      <ListFrame
        items={findInOverview(rows, query)}
        keyOf={(row) => row.product_id}
        row={(row) => <Row {...row} />}
        head={
          <>
            <Head name={name} {...data} />
            {rows.length > 0 && (
              <GoodsSearchBox inset placeholder={t('mobile.prices.search')} value={query} onChangeText={setQuery} />
            )}
          </>
        }
        empty={t(rows.length > 0 ? 'mobile.prices.search_empty' : 'mobile.prices.card_empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        foot={<Text style={kit.muted}>{t('mobile.prices.card_hint')}</Text>}
      />
      {orders && (
        <FooterButton
          label={t('mobile.prices.order_with')}
          onPress={() => open('/field/order', { customer: customerId, name: name ?? '' })}
        />
      )}
    </View>
  );
}

function Head({
  name,
  price_list_name: list,
  price_list_active: active,
}: Omit<PriceOverview, 'rows'> & { name?: string }) {
  const { t } = useTranslation();
  const inactive = active === false ? ` (${t('mobile.prices.inactive')})` : '';
  return (
    <Panel>
      {!!name && <Text style={kit.heading}>{name}</Text>}
      <View style={kit.row}>
        <Text style={kit.muted}>{t('mobile.prices.list_label')}</Text>
        <View style={kit.fill}>
          <Pill label={list ? list + inactive : t('mobile.prices.base')} tone={list && !inactive ? 'purple' : 'grey'} />
        </View>
      </View>
    </Panel>
  );
}

const LAST = { less: TINT.red.fg, more: colors.warning };

function Row(row: PriceOverviewRow) {
  const { t } = useTranslation();
  const { name, code, base_price, customer_price, last_price, last_date, source } = row;
  const last = lastAgainstNow(row);
  return (
    <View style={styles.row}>
      <View style={styles.texts}>
        <Text style={kit.strong} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>
          {[t('mobile.prices.base_short', { price: money(base_price) }), code].filter(Boolean).join(' · ')}
        </Text>
        <Text style={[kit.muted, last && { color: LAST[last] }]}>
          {last_price === null || last_price === undefined
            ? t('mobile.prices.first')
            : t('mobile.prices.last', { price: money(last_price), date: dmy(last_date) })}
        </Text>
      </View>
      <Text style={source === 'list' ? kit.amount : styles.base}>{money(customer_price)}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { ...kit.card, ...kit.row, borderRadius: 14, paddingHorizontal: 12, paddingVertical: 10 },
  texts: { flex: 1, gap: 2 },
  base: { ...kit.amount, fontWeight: '400', color: colors.textMuted },
});
