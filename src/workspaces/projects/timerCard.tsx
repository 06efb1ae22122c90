import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { readInstant } from '@/ui/days';
import { joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { IconTile } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { projectErr } from './texts';
import { fetchTimer, stopTimer } from './timer';

/** "1:05" after 65 minutes. */
export function elapsed(since: string, now: number): string {
  const minutes = Math.max(0, Math.floor((now - readInstant(since)) / 60_000)) || 0;
  return `${Math.floor(minutes / 60)}:${String(minutes % 60).padStart(2, '0')}`;
}

function Elapsed({ since }: { since: string }) {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), 15_000);
    return () => clearInterval(timer);
  }, []);
  return <Text style={{ ...fonts.bodyBold, fontSize: 24, color: colors.text }}>{elapsed(since, now)}</Text>;
}

/** The project timer while it runs, with the button that stops it. */
export function TimerCard({ onStopped }: { onStopped?: () => void }) {
  const { t } = useTranslation();
  const timer = useRecord(fetchTimer, { errorText: projectErr });
  const { data } = timer;
  if (!data) return null;
  const what = joined(data.project_name, data.note);
  return (
    <Panel edge={TINT.green.fg}>
      <View style={kit.row}>
        <IconTile icon="timer-outline" tint="green" />
        <View style={kit.fill}>
          <Elapsed since={data.started_at} />
          {!!what && (
            <Text style={kit.muted} numberOfLines={2}>
              {what}
            </Text>
          )}
        </View>
        <Button
          label={t('prj.time.stop')}
          tone="red"
          busy={timer.busy !== null}
          onPress={() => timer.act('stop', () => stopTimer(data), onStopped)}
        />
      </View>
      {timer.refusal && <Text style={kit.error}>{timer.refusal}</Text>}
    </Panel>
  );
}
