import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { numberOf } from '@/ui/numbers';
import { hms, useClock } from '@/ui/runningTime';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { type FloorState, minutesAt, ticks } from '../floorActions';

/** "1:01:30" after 61.5 minutes. */
export const clockText = (minutes: number): string => hms(Number((minutes * 60).toFixed(3)));

/** The minutes worked so far. Whoever uses it draws itself anew with them: a small component, not the screen. */
export const useMinutes = (state: FloorState, every: number): number => minutesAt(state, useClock(every, ticks(state)));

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
