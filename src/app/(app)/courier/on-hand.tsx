import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { money, upper } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { IconTile, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { fetchOnHand } from '@/workspaces/courier/calls';

/** What the courier carries: money and goods. */
export default function OnHandScreen() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchOnHand);
  if (!data) return <PageState error={error} onRetry={reload} />;
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <Panel>
        <View style={kit.row}>
          <IconTile icon="cash-multiple" tint="green" />
          <View style={kit.fill}>
            <Text style={kit.muted}>{upper(t('delivery.cash_on_hand'))}</Text>
            <Text style={{ ...fonts.display, fontSize: 26, color: colors.text }}>{money(data.cash_on_hand)}</Text>
          </View>
        </View>
      </Panel>
      <SectionLabel>{t('delivery.goods_on_him')}</SectionLabel>
      {data.goods.length === 0 ? (
        <Text style={kit.muted}>{t('mobile.courier.no_goods')}</Text>
      ) : (
        <Panel gap={0}>
          {data.goods.map((one, i) => (
            <InnerRow key={one.product_id} first={i === 0} title={one.name} value={String(Number(one.qty) || 0)} />
          ))}
        </Panel>
      )}
    </PageScroll>
  );
}
