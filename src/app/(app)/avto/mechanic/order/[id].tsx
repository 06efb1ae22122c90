import { type Href, useRouter } from 'expo-router';
import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { OutboxJob } from '@/core/outbox';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { decimal, joined, serverQty } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { hms } from '@/ui/runningTime';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { avtoErr } from '@/workspaces/avto/errors';
import { fetchMechanicOrder } from '@/workspaces/avto/mechanic';
import { runTimer, type TimerWrite, withWaiting } from '@/workspaces/avto/mechanicActions';
import { jobsNow } from '@/workspaces/avto/mechanicDay';
import { CarLines } from '@/workspaces/avto/service/carLines';
import { InspectionList } from '@/workspaces/avto/service/inspectionList';
import { JobClock, TimerButtons, useIsOver } from '@/workspaces/avto/service/jobClock';
import { WorkPill } from '@/workspaces/avto/service/pills';
import { useQueue } from '@/workspaces/avto/service/useQueue';
import { useWaitingPhotos } from '@/workspaces/avto/service/waitingPhotos';
import { isIssued, isWorkOver, type TimerAction } from '@/workspaces/avto/serviceOrders';

type Job = ReturnType<typeof jobsNow>[number];

/** A work order as the mechanic needs it: the job he came for, the others, the parts and the checklist. */
export default function MechanicOrder() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id = '', job: asked } = useParams();
  const requests = useAuthStore((s) => hasPerm(s.claims, 'avto.mechanic'));
  const load = async () => {
    const { answer, waiting } = await withWaiting(() => fetchMechanicOrder(id));
    return { order: answer, loadedAt: Date.now(), waiting };
  };
  const record = useFresh(load, { question: id, errorText: avtoErr });
  const queue = useQueue(record.reload);
  const shown = useRef(record.data);
  useEffect(() => {
    shown.current = record.data;
  });
  useHeader({ title: record.data?.order.wo_no ?? '' });

  const act = async (job: Job, action: TimerAction) => {
    const write: TimerWrite = { job_id: job.id, action, at: new Date().toISOString() };
    try {
      const result = await runTimer(job.id, action, joined(shown.current?.order.wo_no, job.name));
      if (result.kind === 'done') await record.reload();
      else if (result.kind === 'rejected') tell(result.message);
      else if (shown.current) record.setData({ ...shown.current, waiting: [...shown.current.waiting, write] }, id);
    } catch (e) {
      tell(avtoErr(e)); // the phone had no room for it
    }
  };

  const route = `/avto/mechanic/order/${id}`;
  return (
    <RecordPage record={record} waiting={useWaitingPhotos(id, route, record.reload)}>
      {({ order, loadedAt, waiting }) => {
        const jobs = jobsNow(order.jobs, asked, waiting, loadedAt);
        const job = jobs.find((one) => one.id === asked) ?? jobs.find(({ running_since }) => running_since);
        const editable = !isWorkOver(order.stage);
        const { id: wo, vehicle, mileage_km, complaint, parts, inspection } = order;
        const request = { pathname: '/avto/service/part', params: { wo, job: job?.id, title: job?.name } };
        return (
          <>
            <Panel>
              <CarLines car={vehicle} mileage={mileage_km} />
              {!!complaint && (
                <View>
                  <Text style={kit.muted}>{t('svcA.complaint')}</Text>
                  <Text style={kit.text}>{complaint}</Text>
                </View>
              )}
            </Panel>
            {job && (
              <TimerCard
                job={job}
                sending={isSending(queue, job.id, wo)}
                editable={editable}
                onAct={(action) => act(job, action)}
              />
            )}
            <Panel title={t('svcA.jobs')}>
              {jobs.map((one, i) => (
                <InnerRow
                  key={one.id}
                  first={i === 0}
                  title={one.name}
                  sub={joined(one.mechanic_name, t('svcA.norm_n', { n: decimal(Number(one.norm_hours)) }))}
                  right={<WorkPill status={one.work_status} />}
                />
              ))}
              {job && requests && editable && job.work_status !== 'done' && (
                <Button
                  look="soft"
                  icon="package-variant-closed"
                  label={t('svcA.request_part')}
                  onPress={() => router.navigate(request as Href)}
                />
              )}
            </Panel>
            {parts.length > 0 && (
              <Panel title={t('svcA.parts')}>
                {parts.map((part, i) => (
                  <InnerRow
                    key={part.id}
                    first={i === 0}
                    title={part.name}
                    sub={part.note ?? undefined}
                    value={isIssued(part) ? t('svcA.issued') : `${serverQty(part.qty)} · ${t('svcA.waiting')}`}
                    color={isIssued(part) ? TINT.green.fg : colors.warning}
                  />
                ))}
              </Panel>
            )}
            {inspection.length > 0 && (
              <Panel title={t('svcA.inspection')} gap={0}>
                <InspectionList order={order} route={route} editable={editable} reload={record.reload} />
              </Panel>
            )}
          </>
        );
      }}
    </RecordPage>
  );
}

type TimerProps = {
  job: Job;
  sending: boolean;
  editable: boolean;
  onAct: (action: TimerAction) => Promise<unknown>;
};

/** The big timer of the job that the mechanic came for. */
function TimerCard({ job, sending, editable, onAct }: TimerProps) {
  const { t } = useTranslation();
  const [busy, setBusy] = useState(false);
  const { name, norm_hours, work_status, clock } = job;
  const act = (action: TimerAction) => {
    setBusy(true);
    return onAct(action).finally(() => setBusy(false));
  };
  const over = useIsOver(clock, norm_hours);
  return (
    <Panel title={name} edge={over ? TINT.red.fg : TINT.blue.fg}>
      <JobClock clock={clock} norm={norm_hours} write={hms} style={s.clock} />
      <Text style={[kit.muted, s.centred]}>
        {joined(
          t('svcA.norm_n', { n: decimal(Number(norm_hours)) }),
          t(`svcA.ws_${work_status}`, { defaultValue: work_status }),
        )}
      </Text>
      {sending && <Text style={[kit.muted, s.centred, s.sending]}>{t('mobile.courier.sending')}</Text>}
      {editable && <TimerButtons status={work_status} size="l" busy={busy} onAct={act} />}
    </Panel>
  );
}

/** Whether something that was done here still waits to be sent. */
const isSending = (queue: readonly OutboxJob[], job: string, order: string) =>
  queue.some(({ payload }) => {
    const { job_id, wo_id } = JSON.parse(payload);
    return job_id === job || wo_id === order;
  });

const s = StyleSheet.create({
  clock: { fontSize: 44, textAlign: 'center' },
  centred: { textAlign: 'center' },
  sending: { color: colors.warning },
});
