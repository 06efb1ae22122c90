import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ask } from '@/ui/dialog';
import { decimal, money, NONE } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useWorking } from '@/ui/working';
import { avtoErr } from '../errors';
import { JobClock, TimerButtons } from '../service/jobClock';
import { WorkPill } from '../service/pills';
import { jobClock } from '../serviceKit';
import {
  type AvtoMechanic,
  type AvtoServiceJob,
  type AvtoWorkOrder,
  advisorTimer,
  deleteJob,
  fetchMechanics,
  patchJob,
} from '../serviceOrders';
import { isOrderOpen } from './steps';

/** Does something with the order, and shows it as it is then. */
export type Act = (name: string, work: () => Promise<unknown>) => Promise<unknown>;
type Props = { order: AvtoWorkOrder; loadedAt: number; act: Act };

/** The jobs of a work order: who does them, and how long they take. */
export function OrderJobs({ order, loadedAt, act }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const mechanics = useFresh(fetchMechanics, { errorText: avtoErr });
  const [picking, setPicking] = useState<string | null>(null);
  const { id, jobs } = order;
  const open = isOrderOpen(order.stage);
  return (
    <Panel title={t('svcA.jobs')}>
      {jobs.length === 0 && <Text style={kit.text}>{NONE}</Text>}
      {jobs.map((job, i) => (
        <View key={job.id} style={[s.job, i > 0 && kit.divided]}>
          <Job
            job={job}
            order={id}
            loadedAt={loadedAt}
            open={open}
            act={act}
            onPick={() => setPicking(picking === job.id ? null : job.id)}
          >
            {open && picking === job.id && (
              <Mechanics
                of={mechanics}
                value={job.mechanic_id}
                onChange={(mechanic_id) => {
                  setPicking(null);
                  return act(`mechanic:${job.id}`, () => patchJob({ order: id, job: job.id, body: { mechanic_id } }));
                }}
              />
            )}
          </Job>
        </View>
      ))}
      {open && (
        <Button
          look="soft"
          icon="plus"
          label={t('svcA.add_job')}
          onPress={() => router.navigate({ pathname: '/avto/service/job', params: { wo: id } })}
        />
      )}
    </Panel>
  );
}

type MechanicsProps = {
  of: Pick<ReturnType<typeof useFresh<AvtoMechanic[]>>, 'data' | 'error' | 'reload'>;
  value: string | null;
  onChange: (id: string) => unknown;
};

/** Who can do a job. */
export function Mechanics({ of, value, onChange }: MechanicsProps) {
  const working = useWorking();
  const all = of.data;
  if (!all) return <PageState inline error={of.error} onRetry={() => of.reload()} />;
  return (
    <ChipSet
      options={all.map(({ id }) => id)}
      value={value ?? undefined}
      onChange={onChange}
      labelOf={(id) => all.find((one) => one.id === id)?.name ?? ''}
      disabled={working}
    />
  );
}

type JobProps = {
  job: AvtoServiceJob;
  order: string;
  loadedAt: number;
  open: boolean;
  act: Act;
  onPick: () => void;
  /** Under the line with the mechanic. */
  children: ReactNode;
};

function Job({ job, order, loadedAt, open, act, onPick, children }: JobProps) {
  const { t } = useTranslation();
  const working = useWorking();
  const { id, name, amount, approval, urgency, mechanic_id, mechanic_name, norm_hours, work_status } = job;
  const begun = job.actual_seconds > 0;
  const timed = open && approval === 'approved' && mechanic_id !== null;
  const remove = async () => {
    if (await ask({ title: t('svcA.job'), message: name, yes: t('avto.remove'), danger: true })) {
      await act(`remove:${id}`, () => deleteJob({ order, job: id }));
    }
  };
  const mechanic = (
    <Text style={mechanic_name || !open ? kit.text : kit.link}>
      {mechanic_name || !open ? `${t('svcA.mechanic')}: ${mechanic_name ?? NONE}` : t('svcA.pick_mechanic')}
    </Text>
  );
  return (
    <>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{name}</Text>
        {amount !== null && <Text style={kit.amount}>{money(amount)}</Text>}
        {open && !begun && <Bin name={`${t('avto.remove')}: ${name}`} disabled={working} onPress={remove} />}
      </View>
      <View style={kit.wrap}>
        {approval !== 'approved' && (
          <Pill label={codeText('svcA.ap_', approval)} tone={approval === 'pending' ? 'orange' : 'red'} />
        )}
        <WorkPill status={work_status} />
        {urgency !== 'normal' && (
          <Pill label={codeText('svcA.u_', urgency)} tone={urgency === 'urgent' ? 'red' : 'teal'} />
        )}
        {job.comeback && <Pill label={t('svcA.comeback')} tone="red" />}
      </View>
      <View style={s.line}>
        {open ? (
          <Tap onPress={onPick} style={s.mechanic}>
            {mechanic}
            <Icon name="chevron-down" size={18} color={colors.textMuted} />
          </Tap>
        ) : (
          mechanic
        )}
        <View style={s.time}>
          <JobClock clock={jobClock(job, loadedAt)} norm={norm_hours ?? 0} style={s.clock} />
          <Text style={kit.muted}>
            / {decimal(Number(norm_hours ?? 0))} {t('svcA.h')}
          </Text>
        </View>
      </View>
      {children}
      {timed && (
        <TimerButtons
          status={work_status}
          mayFinish={begun}
          onAct={(action) => act(`timer:${id}:${action}`, () => advisorTimer({ order, job: id, action }))}
        />
      )}
    </>
  );
}

const s = StyleSheet.create({
  job: { gap: 8, paddingVertical: 10 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12 },
  mechanic: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: 4, minHeight: 36 },
  time: { flexDirection: 'row', alignItems: 'baseline', gap: 4 },
  clock: { fontSize: 15.5, color: colors.text },
});
