import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { ChoiceRow } from '@/ui/choiceRow';
import { joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { IconTile } from '@/ui/rows';
import { RunningTime } from '@/ui/runningTime';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from './errors';
import { hrs } from './hours';
import { fetchTimer, type ProjectTimer, stopTimer } from './timer';
import { stopBesideWeek } from './week/sync';

type Props = {
  /** Shows nothing unless a timer runs; otherwise it leads to starting one. */
  onlyRunning?: boolean;
  onStopped?: () => void;
  /** On the screen that starts one, where the card can't lead. */
  onStart?: () => Promise<unknown>;
};

/** The user's project timer, with the button that stops it. */
export function TimerCard({ onlyRunning, onStopped, onStart }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const record = useRecord(async () => ({ timer: await fetchTimer() }), {
    errorText: projectErr,
    terms: ({ timer }) => timer?.started_at ?? null, // stopped elsewhere, another one may run by now
  });
  const [added, setAdded] = useState<string | null>(null); // hours; empty when only the server knows
  if (!record.data) return null;
  const { timer } = record.data;
  if (!timer) {
    if (onlyRunning) return null;
    const booked = added === '' ? t('mobile.prj.timer_stopped') : added && t('mobile.prj.timer_added', { h: added });
    return (
      <ChoiceRow
        icon="timer-play-outline"
        tint="purple"
        label={t('mobile.prj.start_timer')}
        sub={booked ?? t('mobile.prj.timer_hint')}
        subTone={booked ? 'green' : undefined}
        onPress={() => (onStart ? onStart() : router.navigate('/projects/timer'))}
      />
    );
  }

  const stop = () => {
    setAdded(null);
    return record.act(
      'stop',
      () => stopBesideWeek(() => stopTimer(timer)),
      (answer) => {
        setAdded(answer && 'hours' in answer ? hrs(answer.hours) : '');
        record.setData({ timer: null });
        onStopped?.();
      },
    );
  };
  return <RunningCard timer={timer} busy={record.busy !== null} refusal={record.refusal} onStop={stop} />;
}

type RunningProps = { timer: ProjectTimer; busy: boolean; refusal: string | null; onStop: () => Promise<unknown> };

function RunningCard({ timer, busy, refusal, onStop }: RunningProps) {
  const { t } = useTranslation();
  const what = joined(timer.project_name, timer.note);
  return (
    <Panel edge={TINT.green.fg}>
      <View style={kit.row}>
        <IconTile icon="timer-outline" tint="green" />
        <View style={kit.fill}>
          <RunningTime since={timer.started_at} every={15_000} style={s.time} />
          {!!what && (
            <Text style={kit.muted} numberOfLines={2}>
              {what}
            </Text>
          )}
        </View>
        <Button label={t('prj.time.stop')} tone="red" busy={busy} spin="label" onPress={onStop} />
      </View>
      {refusal && <Text style={kit.error}>{refusal}</Text>}
    </Panel>
  );
}

const s = StyleSheet.create({
  time: { ...fonts.bodyBold, fontSize: 24, color: colors.text },
});
