import { memo } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { serverQty, uom } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Stepper } from '@/ui/stepper';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import type { StockSource } from '../stockTransfers';

type Props = { item: StockSource['items'][number]; value: string; onChange: (id: string, text: string) => void };

/** Goods of the agent and how many of them go; a keystroke in another row leaves this one as it is. */
export const GoodsRow = memo(function GoodsRow({ item, value, onChange }: Props) {
  const { t } = useTranslation();
  const { product_id, name, qty, unit } = item;
  return (
    <View style={[kit.row, s.row]}>
      <View style={s.text}>
        <Text style={[kit.text, numberOf(value) > 0 && [kit.strong, { color: colors.primary }]]} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>{`${t('mobile.xfer.st_left', { n: serverQty(qty) })} ${uom(unit)}`.trim()}</Text>
      </View>
      <View style={s.stepper}>
        <Stepper
          name={name}
          value={value}
          onChange={(text) => onChange(product_id, text)}
          most={numberOf(qty)}
          placeholder="0"
        />
      </View>
    </View>
  );
});

const s = StyleSheet.create({
  row: { flexWrap: 'wrap', rowGap: 0 },
  text: { flexGrow: 1, flexShrink: 1, flexBasis: 120 }, // on a narrow phone the quantity goes below it
  stepper: { marginLeft: 'auto' },
});
