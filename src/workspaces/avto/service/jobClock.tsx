import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type StyleProp, StyleSheet, Text, type TextStyle, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { Button } from '@/ui/button';
import { hm, useClock } from '@/ui/runningTime';
import { fonts, TINT } from '@/ui/theme';
import { type Clock, clockSeconds, isOverNorm } from '../serviceKit';
import type { TimerAction, WorkStatus } from '../serviceOrders';

/** The seconds of a clock. Whoever uses it draws itself anew each second: a small component of its own, not a card. */
export const useSeconds = (clock: Clock): number => clockSeconds(clock, useClock(1000, clock.since !== null));

/** Whether a job has passed its norm. It draws anew only then. */
export function useIsOver({ seconds, since }: Clock, norm: Amount): boolean {
  const [now, setNow] = useState(Date.now);
  const over = isOverNorm(clockSeconds({ seconds, since }, now), norm);
  useEffect(() => {
    if (since === null || over || Number(norm) === 0) return;
    const at = since + (Number(norm) * 3600 - seconds + 1) * 1000;
    const timer = setTimeout(() => setNow(Date.now()), Math.max(0, at - Date.now()));
    return () => clearTimeout(timer);
  }, [since, seconds, norm, over]);
  return over;
}

type Props = {
  clock: Clock;
  /** Red above it; 0 is none. */
  norm?: Amount;
  write?: (seconds: number) => string;
  style?: StyleProp<TextStyle>;
};

/** A running time that redraws itself alone. */
export function JobClock({ clock, norm = 0, write = hm, style }: Props) {
  const seconds = useSeconds(clock);
  return <Text style={[s.time, style, isOverNorm(seconds, norm) && s.over]}>{write(seconds)}</Text>;
}

type ButtonsProps = {
  status: WorkStatus;
  /** Also while it doesn't run. */
  mayFinish?: boolean;
  busy?: boolean;
  size?: 'm' | 'l';
  onAct: (action: TimerAction) => unknown;
};

/** What can be done with the timer of a job; nothing once it is done. */
export function TimerButtons({ status, mayFinish, busy, size = 'm', onAct }: ButtonsProps) {
  const { t } = useTranslation();
  if (status === 'done') return null;
  const button = (action: TimerAction) => ({
    size,
    disabled: busy,
    style: s.button,
    onPress: async () => onAct(action),
  });
  return (
    <View style={s.buttons}>
      {status === 'running' ? (
        <>
          <Button {...button('pause')} look="soft" icon="pause" label={t('svcA.pause_short')} />
          <Button {...button('finish')} icon="check" label={t('svcA.finish_short')} />
        </>
      ) : (
        <>
          <Button {...button('start')} icon="play" label={t('svcA.start_short')} />
          {mayFinish && <Button {...button('finish')} look="soft" icon="check" label={t('svcA.finish_short')} />}
        </>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  time: { ...fonts.bodyBold, fontSize: 17, fontVariant: ['tabular-nums'] },
  over: { color: TINT.red.fg },
  buttons: { flexDirection: 'row', gap: 8 },
  button: { flex: 1 },
});
