import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ownText } from '@/ui/errors';
import { decimal, uom } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchCarStock } from '../stock';
import { StockStamp } from './stamp';

/** What the agent has in the car. */
export function CarStockList({ head }: { head: ReactNode }) {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchCarStock, { focus: false, errorText: ownText });
  return (
    <ListFrame
      items={data?.items ?? null}
      keyOf={({ product_id }) => product_id}
      row={({ name, code, qty, unit }) => (
        <ListRow title={name} subtitle={code} value={`${decimal(qty)} ${uom(unit)}`.trim()} />
      )}
      head={
        <>
          {head}
          {data?.as_of && <StockStamp asOf={data.as_of} count={data.items.length} />}
          {data?.location_name && <Text style={kit.muted}>{data.location_name}</Text>}
        </>
      }
      error={error}
      errorAbove
      empty={
        <View style={s.empty}>
          <Text style={kit.heading}>{t('mobile.field.van_empty')}</Text>
          <Text style={[kit.text, s.centred]}>{t('mobile.field.van_empty_hint')}</Text>
        </View>
      }
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const s = StyleSheet.create({
  empty: { alignItems: 'center', gap: 8, padding: 28 },
  centred: { textAlign: 'center' },
});
