import { useFocusEffect } from 'expo-router';
import { useCallback, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { onForeground } from '@/core/foreground';
import { openSettings } from '@/platform/links';
import { getPermission } from '@/platform/push';
import { FitText } from '@/ui/fitText';
import { Notice } from '@/ui/notice';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { REORDER_STATUSES, type ReorderCounters, type ReorderStatus } from '../orderControl';
import { REORDER_TONE } from './rules';

/** Whoever has switched off the phone's notifications hears of no late customer. */
export function PushOffNotice() {
  const { t } = useTranslation();
  const [off, setOff] = useState(false);
  useFocusEffect(
    useCallback(() => {
      const ask = () =>
        getPermission().then(
          ({ granted }) => setOff(!granted),
          () => {},
        );
      ask();
      return onForeground(ask); // from the phone's settings, say
    }, []),
  );
  if (!off) return null;
  return (
    <Notice tone="orange" icon="bell-off-outline" onPress={openSettings}>
      <Text style={s.strong}>{t('mobile.oc.push_off')}</Text>
      <Text style={s.text}>{t('mobile.oc.push_off_hint')}</Text>
      <Text style={s.link}>{t('mobile.oc.open_settings')}</Text>
    </Notice>
  );
}

type Props = {
  counters: ReorderCounters | undefined;
  status: ReorderStatus | null;
  onChange: (status: ReorderStatus | null) => void;
};

/** How many customers there are of each status; a press shows these alone. */
export function StatusTiles({ counters, status, onChange }: Props) {
  const { t } = useTranslation();
  return (
    <View style={s.tiles}>
      {REORDER_STATUSES.map((one) => {
        const on = one === status;
        const { fg, bg } = TINT[REORDER_TONE[one]];
        const ink = on ? colors.primaryText : fg;
        const label = t(`mobile.oc.c_${one}`);
        const count = counters?.[one] ?? '–';
        return (
          <Tap
            key={one}
            name={`${label}: ${count}`}
            on={on}
            onPress={() => onChange(on ? null : one)}
            style={[s.tile, { backgroundColor: on ? fg : bg }]}
          >
            <FitText style={[s.count, { color: ink }]}>{String(count)}</FitText>
            <Text style={[s.label, { color: ink }]} numberOfLines={2}>
              {label}
            </Text>
          </Tap>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  strong: { ...fonts.bodyBold, fontSize: 15, color: colors.text },
  text: { ...fonts.body, fontSize: 14, color: colors.text },
  link: { ...fonts.bodyBold, fontSize: 14.5, color: colors.primary },
  tiles: { flexDirection: 'row', gap: 8 },
  tile: {
    flex: 1,
    minHeight: 76,
    alignItems: 'center',
    gap: 2,
    paddingHorizontal: 2,
    paddingTop: 10,
    paddingBottom: 8,
    borderRadius: 14,
  },
  count: { ...fonts.bodyBold, fontSize: 21 },
  label: { ...fonts.bodyMedium, fontSize: 12, textAlign: 'center' },
});
