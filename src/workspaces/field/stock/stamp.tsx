import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { toLocalDateTime } from '@/ui/days';
import { Icon } from '@/ui/icon';
import { useClock } from '@/ui/runningTime';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { isStale } from './groups';

const LOOK = 30_000;

type Props = {
  asOf: string;
  count: number;
  /** Whether old figures are marked. */
  ages?: boolean;
};

/** From when the figures are, and how many goods there are. */
export function StockStamp({ asOf, count, ages }: Props) {
  const { t } = useTranslation();
  const now = useClock(LOOK);
  const stale = ages === true && isStale(asOf, now);
  const time = toLocalDateTime(asOf).slice(11);
  return (
    <View style={[s.stamp, stale && s.stale]}>
      <Icon
        name={stale ? 'clock-alert-outline' : 'clock-outline'}
        size={18}
        color={stale ? TINT.orange.fg : colors.textMuted}
      />
      <Text style={[kit.muted, kit.fill, stale && [kit.strong, s.old]]}>
        {stale ? t('mobile.field.stock_stale', { time }) : t('mobile.field.stock_updated', { time })}
      </Text>
      <Text style={kit.muted}>{t('mobile.field.stock_count', { count })}</Text>
    </View>
  );
}

const s = StyleSheet.create({
  stamp: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 28 },
  stale: { padding: 10, borderRadius: 12, backgroundColor: TINT.orange.bg },
  old: { fontSize: 14, color: colors.warning },
});
