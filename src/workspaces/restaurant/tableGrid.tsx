import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT, toneOf } from '@/ui/theme';
import type { RestaurantTable } from './tables';
import { TABLE_TONE, tableStatusText } from './texts';

type Props<T> = { tables: readonly T[]; onPress?: (table: T) => void | Promise<unknown>; disabled?: boolean };

/** The tables side by side, in the colours of what goes on at them. */
export function TableGrid<T extends RestaurantTable>({ tables, onPress, disabled }: Props<T>) {
  const { t } = useTranslation();
  if (tables.length === 0) return <Text style={[kit.muted, s.none]}>{t('mobile.rest2.pos.no_tables')}</Text>;
  return (
    <View style={s.grid}>
      {tables.map((table) => {
        const { fg, bg } = TINT[toneOf(TABLE_TONE, table.status)];
        const status = tableStatusText(table.status);
        return (
          <View key={table.id} style={s.cell}>
            <Tap
              name={`${t('mobile.rest2.pos.table')} ${table.code}, ${status}`}
              onPress={onPress && (() => onPress(table))}
              disabled={disabled}
              style={[s.tile, { backgroundColor: bg, borderColor: fg }]}
            >
              <Text style={[s.code, { color: fg }]} numberOfLines={1}>
                {table.code}
              </Text>
              <Text style={[s.status, { color: fg }]} numberOfLines={1}>
                {status}
              </Text>
              <Text style={s.seats} numberOfLines={1}>
                {t('mobile.rest2.seats', { count: table.capacity })}
              </Text>
            </Tap>
          </View>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  none: { textAlign: 'center', paddingVertical: 14 },
  grid: { flexDirection: 'row', flexWrap: 'wrap', margin: -4 },
  cell: { width: '33.33%', padding: 4 },
  tile: {
    minHeight: 74,
    alignItems: 'center',
    justifyContent: 'center',
    padding: 6,
    borderWidth: 1.5,
    borderRadius: 12,
  },
  code: { ...fonts.bodyBold, fontSize: 17 },
  status: { ...fonts.bodyMedium, fontSize: 12.5 },
  seats: { ...fonts.body, fontSize: 12, color: colors.textMuted },
});
