import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useStore } from 'zustand';
import { NONE, serverQty, uom } from '@/ui/format';
import { QtyField } from '@/ui/numberField';
import { dec, numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { fonts, TINT } from '@/ui/theme';
import type { RestaurantCountLine } from '../counts';
import type { TypedCount } from './typed';

type Props = {
  line: RestaurantCountLine;
  mine: TypedCount;
  /** Whether what the system expects is shown. */
  open: boolean;
  editable: boolean;
  locked: boolean;
  first: boolean;
};

/** A product of the count. What is typed here draws no other line. */
export function CountLine({ line, mine, open, editable, locked, first }: Props) {
  const { t } = useTranslation();
  const typed = useStore(mine.store, (all) => all[line.id]);
  const name = line.product_name || NONE;
  const diff = numberOf(line.variance);
  const text = typed ?? dec(line.counted_qty);
  const counted = line.counted_qty === null || line.counted_qty === undefined ? NONE : serverQty(line.counted_qty);
  return (
    <View style={[s.line, !first && kit.divided]}>
      <View style={kit.fill}>
        <Text style={kit.text}>{name}</Text>
        {open && (
          <Text style={kit.muted}>
            {`${t('mobile.rest2.count.system')}: ${serverQty(line.system_qty)}  `}
            <Text style={diff !== 0 && s.diff}>
              {`${t('mobile.rest2.count.variance')}: ${diff > 0 ? '+' : ''}${serverQty(line.variance)}`}
            </Text>
          </Text>
        )}
      </View>
      {editable ? (
        <>
          <View style={s.field}>
            <QtyField
              accessibilityLabel={`${name}: ${t('mobile.rest2.count.counted')}`}
              placeholder={t('mobile.rest2.count.counted')}
              style={s.input}
              terse
              value={text}
              onChange={(next) => mine.type(line.id, next)}
              editable={!locked}
            />
          </View>
          <Text style={[kit.muted, s.unit]}>{uom(line.unit)}</Text>
        </>
      ) : (
        <Text style={kit.amount}>{counted === NONE ? NONE : `${counted} ${uom(line.unit)}`}</Text>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 56, paddingVertical: 6 },
  diff: { ...fonts.bodyBold, color: TINT.orange.fg },
  field: { width: 100 },
  input: { textAlign: 'right' },
  unit: { minWidth: 26 },
});
