import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { textOf } from '@/i18n/i18n';
import { ownName } from '@/i18n/ownName';
import { joined, NONE, serverQty } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';
import { Track } from '@/ui/track';
import type { FloorLive } from './shopfloor';

type MachineNow = FloorLive['machines'][number];
type Job = MachineNow['jobs'][number];
type Open = (order: string) => (() => void) | undefined;

export const STATE_TONE = { working: 'green', paused: 'orange', idle: 'grey' } as const;

/** "2 h 15 min" */
export function minutesText(minutes: Amount): string {
  const all = Math.round(numberOf(minutes));
  const m = all % 60;
  return all >= 60
    ? textOf('mobile.mfg2.floor3.live.h_m', { h: Math.floor(all / 60), m })
    : textOf('mobile.mfg2.floor3.live.m', { m });
}

/** What a work centre does, and what it has brought today. */
export function Machine({ machine, now, open }: { machine: MachineNow; now: number; open: Open }) {
  const { t } = useTranslation();
  const { state, jobs, today } = machine;
  const tone = STATE_TONE[state];
  return (
    <Panel
      title={joined(machine.code, machine.name)}
      right={<Pill label={t(`mobile.mfg2.floor3.live.state_${state}`)} tone={tone} />}
      edge={TINT[tone].fg}
      gap={10}
    >
      {jobs.length === 0 && (
        <Text style={kit.muted}>{t('mobile.mfg2.floor3.live.no_job', { count: machine.queue })}</Text>
      )}
      {jobs.map((job) => (
        <JobNow key={job.wo_id} job={job} now={now} onPress={open(job.po_id)} />
      ))}
      <Text style={kit.muted}>
        {t('mobile.mfg2.floor3.live.today', {
          good: serverQty(today.good),
          scrap: serverQty(today.scrap),
          down: minutesText(today.downtime_min),
        })}
      </Text>
    </Panel>
  );
}

function JobNow({ job, now, onPress }: { job: Job; now: number; onPress?: () => void }) {
  const { t, i18n } = useTranslation();
  const { since, scrap_qty: scrap } = job;
  const reason = ownName(i18n.language, job.reason_az, job.reason_ru, job.reason_en);
  return (
    <Tap onPress={onPress} style={{ gap: 3 }}>
      <Text style={kit.strong}>{joined(job.po_no, `${job.seq} ${job.operation}`)}</Text>
      <Text style={kit.muted} numberOfLines={1}>
        {job.product_name || NONE}
      </Text>
      <Text style={kit.text}>
        {joined(
          job.operator_name || t('mobile.mfg2.floor3.live.no_operator'),
          since && minutesText(Math.max(0, now - Date.parse(since)) / 60_000),
        )}
      </Text>
      {job.status === 'paused' && (
        <Text style={[kit.text, { color: colors.warning }]}>{reason || t('mobile.mfg2.floor3.live.no_reason')}</Text>
      )}
      <Text style={kit.muted}>
        {joined(
          `${serverQty(job.done_qty)} / ${serverQty(job.planned_qty)}`,
          numberOf(scrap) > 0 && t('mobile.mfg2.floor3.live.scrap', { qty: serverQty(scrap) }),
        )}
      </Text>
    </Tap>
  );
}

type ProgressProps = { order: FloorLive['orders'][number]; onPress?: () => void };
/** How far an order has come. */
export function OrderProgress({ order, onPress }: ProgressProps) {
  const { t } = useTranslation();
  const { ops_done: done, ops_total: total, current, scrap_qty: scrap, downtime_min: down } = order;
  return (
    <Tap onPress={onPress} style={{ gap: 5 }}>
      <Text style={kit.strong}>{joined(order.po_no, order.product_name || NONE)}</Text>
      <Text style={kit.muted}>
        {joined(
          t('mobile.mfg2.floor3.live.ops', { done, total: total || 0 }),
          current && `${current.seq} ${current.name}`,
          numberOf(scrap) > 0 && t('mobile.mfg2.floor3.live.scrap', { qty: serverQty(scrap) }),
          numberOf(down) > 0 && t('mobile.mfg2.floor3.live.down', { time: minutesText(down) }),
        )}
      </Text>
      <Track share={total ? done / total : 0} color={TINT.green.fg} height={5} />
    </Tap>
  );
}
