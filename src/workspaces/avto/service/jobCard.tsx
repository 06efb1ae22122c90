import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { decimal, fmtTime, joined } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import type { DayNow } from '../mechanicDay';
import { vehicleName } from '../serviceKit';
import type { TimerAction } from '../serviceOrders';
import { JobClock, TimerButtons } from './jobClock';
import { WorkPill } from './pills';

type Props = { job: DayNow['jobs'][number]; onAct: (action: TimerAction) => Promise<unknown> };

/** One of the mechanic's jobs: its time, its buttons, and the way to its order. */
export function JobCard({ job, onAct }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const [busy, setBusy] = useState(false);
  const { id, wo_id, wo_no, name, vehicle, bay_name, planned_start, norm_hours, work_status, clock } = job;
  const act = (action: TimerAction) => {
    setBusy(true);
    return onAct(action).finally(() => setBusy(false));
  };
  const open = () => router.navigate({ pathname: '/avto/mechanic/order/[id]', params: { id: wo_id, job: id } });
  return (
    <View style={[kit.card, s.card, work_status === 'running' && s.runs]}>
      <Tap onPress={open} style={s.facts}>
        <View style={s.head}>
          <Text style={[kit.heading, s.name]}>{name}</Text>
          <WorkPill status={work_status} />
        </View>
        <Text style={kit.text}>{vehicleName(vehicle)}</Text>
        <Text style={kit.muted}>{joined(wo_no, bay_name, planned_start && fmtTime(planned_start))}</Text>
        <View style={s.times}>
          <JobClock clock={clock} norm={norm_hours} />
          {Number(norm_hours) > 0 && (
            <Text style={kit.muted}>{t('svcA.norm_n', { n: decimal(Number(norm_hours)) })}</Text>
          )}
        </View>
      </Tap>
      <TimerButtons status={work_status} busy={busy} onAct={act} />
    </View>
  );
}

const s = StyleSheet.create({
  card: { padding: 14, gap: 12 },
  runs: { borderColor: TINT.blue.fg },
  facts: { gap: 4 },
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  name: { flexGrow: 1, flexShrink: 1, flexBasis: 150 },
  times: { flexDirection: 'row', alignItems: 'baseline', gap: 10 },
});
