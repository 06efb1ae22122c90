import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { drainAll } from '@/core/sync';
import { within } from '@/core/timeLimit';
import { tell } from '@/ui/dialog';
import { decimal } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { UnsentJobs } from '@/ui/unsentJobs';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { fetchMyJobs, type MyJob } from '@/workspaces/avto/mechanic';
import { runTimer, type TimerWrite, waitingTimers, withWaiting } from '@/workspaces/avto/mechanicActions';
import { type DayNow, dayNow, dayWith, normOf } from '@/workspaces/avto/mechanicDay';
import { JobCard } from '@/workspaces/avto/service/jobCard';
import { useSeconds } from '@/workspaces/avto/service/jobClock';
import { useQueue } from '@/workspaces/avto/service/useQueue';
import type { Clock } from '@/workspaces/avto/serviceKit';
import type { TimerAction } from '@/workspaces/avto/serviceOrders';
import { AVTO_WRITES } from '@/workspaces/avto/unsent';

const EVERY = 60_000;
const QUEUE = 4_000;

/** Without an answer it is the last day, with what has been done since. */
async function loadDay(last: { current: DayNow | null }): Promise<DayNow> {
  if ((await waitingTimers()).length > 0) await within(QUEUE, drainAll()).catch(() => {});
  try {
    const { answer, waiting } = await withWaiting(fetchMyJobs);
    return waiting.reduce(dayWith, dayNow(answer, Date.now()));
  } catch (e) {
    if (!last.current) throw e;
    const waiting = await waitingTimers();
    return { ...waiting.reduce(dayWith, last.current), error: avtoErr(e) };
  }
}

/** A mechanic's jobs of the day with their timers, also in a dead spot. */
export default function MechanicJobs() {
  const { t } = useTranslation();
  const shown = useRef<DayNow>(null);
  const day = useFresh(() => loadDay(shown), { errorText: avtoErr });
  usePoll(day, EVERY);
  const queued = useQueue(day.reload).length;
  useEffect(() => {
    shown.current = day.data;
  });

  const act = async (job: MyJob, action: TimerAction) => {
    const write: TimerWrite = { job_id: job.id, action, at: new Date().toISOString() };
    try {
      const result = await runTimer(job.id, action, `${job.wo_no} · ${job.name}`, write.at);
      if (result.kind === 'done') day.setData(dayNow(result.data, Date.now()));
      else if (result.kind === 'rejected') tell(result.message);
      else if (shown.current) day.setData(dayWith(shown.current, write));
    } catch (e) {
      tell(avtoErr(e)); // the phone had no room for it
    }
  };

  const { data } = day;
  return (
    <ListFrame
      items={data?.jobs ?? null}
      keyOf={(job) => job.id}
      row={(job) => <JobCard job={job} onAct={(action) => act(job, action)} />}
      error={day.error ?? data?.error}
      errorAbove
      empty={t('svcA.no_jobs_today')}
      emptyIcon="car-wrench"
      refreshing={day.refreshing}
      onRefresh={() => day.reload(true)}
      head={
        <>
          <AvtoTabs active="my_jobs" />
          <UnsentJobs kinds={AVTO_WRITES} />
          {queued > 0 && <Notice tone="orange" icon="upload" text={t('mobile.avto.queued_n', { n: queued })} />}
          {data && <Worked name={data.name} clock={data.worked} norm={normOf(data.jobs)} />}
        </>
      }
    />
  );
}

/** Redraws itself alone. */
function Worked({ name, clock, norm }: { name: string; clock: Clock; norm: number }) {
  const { t } = useTranslation();
  const hours = decimal(useSeconds(clock) / 3600, 1);
  return (
    <Panel>
      <View style={kit.row}>
        <View style={kit.fill}>
          <Text style={kit.heading}>{name}</Text>
          <Text style={kit.muted}>{t('svcA.worked_today')}</Text>
        </View>
        <Text style={s.hours}>
          {hours} / {decimal(norm, 1)} {t('svcA.h')}
        </Text>
      </View>
    </Panel>
  );
}

const s = StyleSheet.create({ hours: { ...kit.amount, fontSize: 20 } });
