import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { fmtDateTime, joined, NONE, serverQty, uom } from '@/ui/format';
import { KeptNote } from '@/ui/keptNote';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT, toneOf } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { mfgErr } from '../errors';
import { copyOfQueue, loadQueue, readFloorJob } from '../floorActions';
import { type FloorOperator, useFloorStore } from '../floorStore';
import type { QueueItem } from '../shopfloor';
import { WO_TONE, woStatusText } from '../texts';

const EVERY = 20_000;
const SHOWN = 3; // materials
const EDGE: Partial<Record<string, string>> = { in_progress: TINT.green.fg, paused: TINT.orange.fg };

type Props = { center: string; operator: FloorOperator; onChangeCenter: () => void };

/** What is to be done at a work centre. */
export function FloorQueue({ center, operator, onChangeCenter }: Props) {
  const router = useRouter();
  const { t } = useTranslation();
  const token = operator.token ?? null;
  const jobs = useUnsentJobs('floor_action');
  const fresh = useFresh(() => loadQueue(center, token), {
    question: center,
    watch: String(jobs.filter(({ status }) => status === 'pending').length),
    copy: () => copyOfQueue(center),
    errorText: mfgErr,
  });
  usePoll(fresh, EVERY);
  const { data, error, refreshing, reload } = fresh;
  const open = (id: string) => router.navigate({ pathname: '/manufacturing/shopfloor/[woId]', params: { woId: id } });
  return (
    <ListFrame
      items={data?.items ?? null}
      keyOf={(item) => item.id}
      row={(item) => <Waiting item={item} onPress={() => open(item.id)} />}
      head={
        <>
          <Place
            name={data ? joined(data.work_center.code, data.work_center.name) : '…'}
            operator={operator.name}
            onChangeCenter={onChangeCenter}
          />
          <UnsentActions jobs={jobs} onOpen={open} />
          {data?.keptAt && <KeptNote at={data.keptAt} />}
          <SectionLabel>{t('mobile.mfg2.floor.queue')}</SectionLabel>
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.mfg2.floor.queue_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Place({ name, operator, onChangeCenter }: { name: string; operator: string; onChangeCenter: () => void }) {
  const { t } = useTranslation();
  const router = useRouter();
  const signOut = useFloorStore((floor) => floor.setOperator);
  const opensLive = useMenuAllowed()('/manufacturing/shopfloor/live');
  const leads = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.manage', 'manufacturing.plan'));
  return (
    <Panel gap={10}>
      <View>
        <Text style={kit.muted}>{t('mobile.mfg2.floor.wc')}</Text>
        <Text style={[kit.heading, { fontSize: 21 }]}>{name}</Text>
        <Text style={kit.muted}>{`${t('mobile.mfg2.floor.operator')}: ${operator}`}</Text>
      </View>
      <View style={[kit.row, { alignItems: 'stretch' }]}>
        <Button
          look="soft"
          tone="grey"
          label={t('mobile.mfg2.floor.change_wc')}
          onPress={onChangeCenter}
          style={kit.fill}
        />
        <Button
          look="soft"
          tone="grey"
          style={kit.fill}
          icon="logout"
          label={t('mobile.mfg2.floor3.sign_out')}
          onPress={() => signOut(null)}
        />
      </View>
      {leads && opensLive && (
        <Button
          tone="teal"
          icon="monitor-dashboard"
          label={t('mobile.mfg2.floor3.live.title')}
          onPress={() => router.navigate('/manufacturing/shopfloor/live')}
        />
      )}
    </Panel>
  );
}

type UnsentProps = { jobs: ReturnType<typeof useUnsentJobs>; onOpen?: (operation: string) => void };
/** Whether the server has what was done here. `onOpen` leads to what it has refused. */
export function UnsentActions({ jobs, onOpen }: UnsentProps) {
  const { t } = useTranslation();
  const online = useSyncStore((sync) => sync.online);
  const refused = jobs.filter(({ status }) => status === 'failed');
  const count = jobs.length - refused.length;
  return (
    <>
      {!online && <Notice tone="orange" icon="wifi-off" text={t('mobile.mfg2.floor3.offline')} />}
      {count > 0 && (
        <Notice tone="blue" icon="cloud-upload-outline" text={t('mobile.mfg2.floor3.waiting', { count })} />
      )}
      {onOpen && refused.length > 0 && (
        <Notice
          tone="red"
          icon="cloud-alert-outline"
          text={t('mobile.mfg2.floor3.refused', { replace: { count: refused.length } })}
          onPress={() => onOpen(readFloorJob(refused[0]).data.wo_id)}
        />
      )}
    </>
  );
}

function Waiting({ item, onPress }: { item: QueueItem; onPress: () => void }) {
  const { t } = useTranslation();
  const { status, materials, blocked_by: blocked, planned_minutes: minutes, planned_start: start } = item;
  const isOpen = status === 'in_progress' || status === 'paused';
  const why = isOpen
    ? null
    : !item.startable
      ? t('mobile.mfg2.floor.not_startable')
      : blocked && t('mobile.mfg2.floor3.blocked', blocked);
  const shown = materials.slice(0, SHOWN).map((one) => `${one.name} ${serverQty(one.required_qty)} ${uom(one.uom)}`);
  return (
    <Panel title={joined(item.po_no, item.product_name || NONE)} edge={EDGE[status]} gap={4} onPress={onPress}>
      <Text style={kit.text}>{joined(t('mobile.mfg2.floor.op_label', { seq: item.seq }), item.name)}</Text>
      <Text style={kit.muted}>
        {joined(
          `${serverQty(item.done_qty)} / ${serverQty(item.planned_qty)} ${uom(item.uom)}`,
          numberOf(minutes) > 0 && t('mobile.mfg2.floor3.plan_min', { min: serverQty(minutes) }),
          start && `${t('mobile.mfg2.floor.planned_start')} ${fmtDateTime(start)}`,
        )}
      </Text>
      {materials.length > 0 && (
        <Text style={kit.muted}>
          {`${t('mobile.mfg2.floor.materials')}: ${shown.join(', ')}${materials.length > SHOWN ? ' …' : ''}`}
        </Text>
      )}
      <View style={kit.wrap}>
        <Pill label={woStatusText(status)} tone={toneOf(WO_TONE, status)} />
        {why && <Pill label={why} tone="orange" />}
      </View>
    </Panel>
  );
}
