import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDate, joined, unbroken } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, toneOf } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { type FaRow, STATUS_TONE } from '../assets';
import { amt, catLabel, fmtMonth, statusText } from '../texts';

/** By what the thing itself is known. */
const marksOf = ({ serial_no, plate_no, vin }: FaRow) => joined(serial_no, plate_no, vin && `VIN …${vin.slice(-6)}`);

/** In use, but nothing is depreciated yet. */
const isNew = ({ status, depreciation_start, accumulated }: FaRow) =>
  status === 'in_use' && !!depreciation_start && numberOf(accumulated) === 0;

type Props = {
  asset: FaRow;
  /** Whether it is chosen; undefined while none can be. */
  picked?: boolean;
  onPress: () => void;
};

export function AssetRow({ asset, picked, onPress }: Props) {
  const { t } = useTranslation();
  const { status, commissioning_date: since } = asset;
  const [place, marks] = [joined(catLabel(asset), asset.location, asset.responsible), marksOf(asset)];
  const picks = picked !== undefined;
  return (
    <Tap
      role={picks ? 'checkbox' : 'button'}
      on={picked}
      onPress={onPress}
      style={[kit.card, styles.row, picked && styles.picked]}
    >
      {picks && <TickBox on={picked} />}
      <View style={styles.texts}>
        <Text style={styles.number}>{asset.asset_no}</Text>
        <Text style={kit.title} numberOfLines={2}>
          {asset.name}
        </Text>
        {!!place && <Text style={kit.muted}>{place}</Text>}
        {!!marks && <Text style={kit.muted}>{marks}</Text>}
        {since && status !== 'not_in_use' && (
          <Text style={kit.muted}>{t('mobile.fa3.in_use_since', { date: fmtDate(since) })}</Text>
        )}
        {isNew(asset) ? (
          <Pill tone="orange" label={t('mobile.fa3.dep_from', { month: fmtMonth(asset.depreciation_start) })} />
        ) : (
          <Pill tone={toneOf(STATUS_TONE, status)} label={statusText(status)} />
        )}
      </View>
      <View style={styles.amounts}>
        <Text style={kit.amount}>{unbroken(amt(asset.nbv))}</Text>
        <Text style={kit.muted}>{unbroken(amt(asset.cost))}</Text>
      </View>
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10, paddingHorizontal: 14, paddingVertical: 10 },
  picked: { borderColor: colors.primary },
  texts: { flex: 1, gap: 2 },
  number: { ...fonts.mono, fontSize: 13, color: colors.textMuted },
  amounts: { alignItems: 'flex-end', gap: 2 },
});
