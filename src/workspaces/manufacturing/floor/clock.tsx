import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { type FloorState, minutesAt, ticks } from '../floorActions';

/** "1:01:30" after 61.5 minutes. */
export function clockText(minutes: number): string {
  const all = Math.max(0, Math.floor(Number((minutes * 60).toFixed(3))));
  const two = (n: number) => String(n % 60).padStart(2, '0');
  return `${Math.floor(all / 3600)}:${two(Math.floor(all / 60))}:${two(all)}`;
}

/** The minutes worked so far. Whoever uses it draws itself anew with them: a small component, not the screen. */
export function useMinutes(state: FloorState, every: number): number {
  const [now, setNow] = useState(Date.now);
  const runs = ticks(state);
  useEffect(() => {
    if (!runs) return;
    const tick = () => setNow(Date.now());
    tick();
    const timer = setInterval(tick, every);
    return () => clearInterval(timer);
  }, [runs, every]);
  return minutesAt(state, now);
}

/** How long an operation has been worked on, against its plan. */
export function WorkClock({ state }: { state: FloorState }) {
  const { t } = useTranslation();
  const minutes = useMinutes(state, 1_000);
  const planned = numberOf(state.wo.planned_minutes);
  const isOver = planned > 0 && minutes > planned;
  return (
    <View>
      <Text style={kit.muted}>{t('mobile.mfg2.floor.time')}</Text>
      <Text
        style={{
          ...fonts.bodyBold,
          fontSize: 34,
          fontVariant: ['tabular-nums'],
          color: isOver ? colors.danger : colors.text,
        }}
      >
        {clockText(minutes)}
      </Text>
      <Text style={kit.muted}>{`${t('mobile.mfg2.floor.planned_time')}: ${clockText(planned)}`}</Text>
    </View>
  );
}
