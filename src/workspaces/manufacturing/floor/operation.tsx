import { type ReactNode, useEffect, useEffectEvent, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across } from '@/ui/form';
import { joined } from '@/ui/format';
import { KeptNote } from '@/ui/keptNote';
import { Notice } from '@/ui/notice';
import { num } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { tellJob } from '@/ui/toldJobs';
import { useUnadded } from '@/ui/unadded';
import { Unsent } from '@/ui/unsent';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { usePoll } from '@/ui/usePoll';
import { useStay } from '@/ui/useStay';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { Sending } from '@/ui/working';
import { mfgErr } from '../errors';
import {
  actionId,
  copyOfOperation,
  dropFloorJob,
  type FloorJob,
  type FloorState,
  loadOperation,
  Outdated,
  RIGHTS,
  readFloorJob,
  sendFloorAction,
  sendMaterials,
} from '../floorActions';
import { type FloorOperator, useFloorStore } from '../floorStore';
import { createQualityCheck } from '../qualityChecks';
import type { FloorMaterials } from '../shopfloor';
import { FLOOR_WRITES } from '../unsent';
import { fetchOrderWorkOrders } from '../workOrders';
import { Facts, Hints, Instructions, Lots } from './facts';
import { MaterialsPanel } from './materials';
import { type Act, FinishPanel, LotPanel, PausePanel, RecordPanel } from './panels';
import { UnsentActions } from './queue';
import { FINISH, isLastOf, isUsedTyped, MATERIALS, RECORD } from './rules';

const EVERY = 15_000;
const MOVING = 300; // for so long a thumb still means what has stood there before the page moved
type Open = 'pause' | 'finish' | 'materials' | null;

type Props = {
  id: string;
  operator: FloorOperator;
  /** The work centre at which the operation is done, once it is known. */
  onCenter: (id: string) => void;
};

/** One operation of a production order, as the operator at the terminal works on it. */
export function FloorOperation({ id, operator, onCenter }: Props) {
  const { t } = useTranslation();
  const token = operator.token ?? null;
  const [told, tell] = useState<string | null>(null);
  const [over, setOver] = useState<string | null>(null); // the operator's pass that has run out
  const [panel, openPanel] = useState<Open>(null);
  const [record, setRecord] = useState(() => ({ ...RECORD }));
  const [finish, setFinish] = useState(() => ({ ...FINISH }));
  const [materials, setMaterials] = useState(() => ({ ...MATERIALS }));
  useUnadded(t('mobile.mfg2.floor3.materials_btn'), isUsedTyped(materials));
  // The finish proposes all that are left as good ones.
  useUnadded(
    t('mobile.mfg2.floor.record'),
    record.scrap.trim() !== '' && num(record.scrap) !== 0 && !(num(finish.scrap) > 0),
  );
  /** After his own finish: he has said how many there are. */
  const forgetTyped = () => {
    setRecord({ ...RECORD });
    setFinish({ ...FINISH });
  };
  const isUnsure = useRef(false); // whether the last action was a finish that may be booked
  const { busy, error, setError, run } = useAction(mfgErr);
  useStay(busy !== null);
  useEffect(() => {
    if (token) setError(null); // he has entered his PIN again
  }, [token, setError]);
  const page = useRef<ScrollView>(null);
  const place = useRef(0); // to which the page has last moved by itself
  const [moves, setMoves] = useState(false);
  const showAt = (y: number) => {
    page.current?.scrollTo({ y });
    setMoves(y !== place.current);
    place.current = y;
  };
  useEffect(() => {
    if (!moves) return;
    const timer = setTimeout(() => setMoves(false), MOVING);
    return () => clearTimeout(timer);
  }, [moves]);
  const showTold = useEffectEvent(() => showAt(0)); // with what has become of the operation
  useEffect(() => {
    if (told) showTold();
  }, [told]);

  const jobs = useUnsentJobs('floor_action')
    .map(readFloorJob)
    .filter(({ data }) => data.wo_id === id);
  const waits = jobs.filter(({ status }) => status === 'pending').map((job) => job.id);
  const isSent = waits.length === 0;
  useEffect(() => {
    if (isSent) tell((now) => (now === t('mobile.mfg2.floor3.queued') ? null : now));
  }, [isSent, t]);
  const noted = (e: unknown): never => {
    if (isRefusal(e) && e.status === 401) setOver(token);
    throw e;
  };
  const load = async (anew?: boolean) => {
    const state = await loadOperation(id, token, anew).catch(noted);
    onCenter(state.wo.work_center_id);
    if (state.wo.status === 'done' && isUnsure.current) {
      setError(null); // a finish without an answer has got through
      forgetTyped();
    }
    return state;
  };
  const fresh = useFresh(() => load(), {
    question: id,
    watch: [token, ...waits].join(),
    copy: () => copyOfOperation(id),
    errorText: mfgErr,
  });
  usePoll(fresh, EVERY);
  const { data: state, setData } = fresh;
  useHeader({ title: state?.wo.po_no ?? t('mobile.mfg2.floor.operation') });
  const order = state?.wo.po_id;
  const all = useFresh(order ? () => fetchOrderWorkOrders(order) : null, {
    question: order,
    watch: `${state?.wo.status} ${panel}`,
  });
  usePoll(all, EVERY);
  const steps = all.data ?? [];

  /** What a pull or a dropped action asks for: the server's own word, whatever waits here. */
  const [pulling, setPulling] = useState(false);
  const pull = async () => {
    setPulling(true);
    const turn = fresh.started();
    const now = await load(true).catch(() => null);
    if (now && fresh.started() === turn) setData(now, id); // else there is something newer
    setPulling(false);
  };

  /** Does something with the operation as it is shown, and shows what has come of it. */
  const change = async (
    name: string,
    work: (now: FloorState) => Promise<{ state: FloorState; told?: string | null }>,
  ) => {
    if (useFloorStore.getState().operator !== operator) return false; // this very touch has signed him out
    tell(null);
    setOver(null);
    return run(name, async () => {
      if (!state) return;
      try {
        const done = await work(state);
        isUnsure.current = false;
        setData(done.state, id);
        tell(done.told ?? null);
        if (done.state.wo.status === 'done') forgetTyped();
      } catch (e) {
        isUnsure.current = name === 'finish' && e instanceof UnsureError;
        if (e instanceof Outdated) {
          setData(e.now, id);
          all.reload();
        }
        noted(e);
      }
    });
  };
  const me = { operator_user_id: operator.user_id, operator_name: operator.name };
  const act: Act = ({ action, body }, form, done) =>
    change(action, async (now) => {
      const isNamed = action === 'record' && token; // by his token alone
      const sent = { action, body: isNamed ? body : { ...body, ...me } };
      const { state, queued } = await sendFloorAction(now, sent, operator, actionId(form), steps);
      if (panel !== 'finish' && !('lots' in body)) setFinish({ ...FINISH }); // it went by what was left before
      return { state, told: queued ? t('mobile.mfg2.floor3.queued') : done };
    });
  const saveMaterials = (body: Omit<FloorMaterials, 'client_action_id'>, form: object) =>
    change('materials', async (now) => ({
      state: await sendMaterials(now, body, token, actionId(form)),
      told: t('mobile.mfg2.floor3.materials_saved'),
    }));

  const refused = jobs.filter(({ status }) => status === 'failed');
  const head = (
    <>
      {token && over === token && <SignInAgain />}
      {told && <Notice tone="green" text={told} onClose={() => tell(null)} />}
      <UnsentActions jobs={jobs} />
      {state?.keptAt && waits.length === 0 && <KeptNote at={state.keptAt} />}
      {refused.map((job) => (
        <Refused key={job.id} job={job} onDrop={() => dropFloorJob(job.id).then(pull)} />
      ))}
    </>
  );
  if (!state) {
    return (
      <PageScroll ref={page}>
        {head}
        <PageState inline error={fresh.error} onRetry={() => fresh.reload()} />
      </PageScroll>
    );
  }

  const { wo } = state;
  const last = isLastOf(wo, steps);
  const isClosed = wo.status === 'done' || wo.status === 'cancelled';
  const close = () => openPanel(null);
  const common = { state, busy: busy !== null, act, onClose: close };
  return (
    <View style={kit.fill} pointerEvents={moves ? 'none' : 'auto'}>
      <PageScroll ref={page} error={error} refreshing={pulling} onRefresh={pull}>
        {head}
        <Hints state={state} last={last} />
        <Facts state={state} steps={steps} />
        {isClosed ? (
          <Closed
            typed={[record, finish]}
            used={wo.materials.map((one) => ({ name: one.name, qty: materials.used[one.material_id]?.qty.trim() }))}
          />
        ) : (
          <Workplace>
            <Sending value={busy !== null}>
              <Actions
                state={state}
                panel={panel}
                busy={busy}
                onOpen={(which) => {
                  if (which === 'finish' && panel === which) setFinish({ ...FINISH });
                  openPanel(panel === which ? null : which);
                }}
                onStart={() => {
                  close();
                  return act({ action: 'start', body: {} }, {});
                }}
              />
              {panel && (
                <Opened key={panel} showAt={showAt}>
                  {panel === 'pause' && <PausePanel {...common} />}
                  {panel === 'finish' && (
                    <FinishPanel
                      {...common}
                      form={finish}
                      setForm={setFinish}
                      steps={steps}
                      last={last}
                      refuse={setError}
                      onClose={() => {
                        setFinish({ ...FINISH });
                        close();
                      }}
                    />
                  )}
                  {panel === 'materials' && (
                    <MaterialsPanel
                      {...common}
                      form={materials}
                      setForm={setMaterials}
                      save={saveMaterials}
                      refuse={setError}
                      onClose={() => {
                        setMaterials({ ...MATERIALS });
                        close();
                      }}
                    />
                  )}
                </Opened>
              )}
              <RecordPanel {...common} form={record} setForm={setRecord} />
              <LotPanel {...common} refuse={setError} />
            </Sending>
          </Workplace>
        )}
        <Instructions
          state={state}
          onCheck={(open) =>
            run('check', async () => {
              const { quality_point_id: point_id, po_id, id: wo_id } = wo;
              if (point_id) open((await createQualityCheck({ point_id, po_id, wo_id })).id);
            })
          }
        />
        <Lots state={state} />
      </PageScroll>
    </View>
  );
}

const AROUND = 100; // points of a screen that its page leaves to others

/** What opens below its button comes into view, on a phone as on a tablet. */
function Opened({ showAt, children }: { showAt: (y: number) => void; children: ReactNode }) {
  const room = useWindowDimensions().height - AROUND;
  const isShown = useRef(false);
  return (
    <View
      onLayout={({ nativeEvent: { layout } }) => {
        if (isShown.current) return; // it grows while it is filled in
        isShown.current = true;
        showAt(Math.max(0, Math.min(layout.y - 8, layout.y + layout.height - room)));
      }}
    >
      {children}
    </View>
  );
}

/** For who may work at a terminal. */
function Workplace({ children }: { children: ReactNode }) {
  return useAuthStore(({ claims }) => hasPerm(claims, ...RIGHTS)) ? children : null;
}

function SignInAgain() {
  const { t } = useTranslation();
  const setOperator = useFloorStore((floor) => floor.setOperator);
  return <Button icon="dialpad" label={t('mobile.mfg2.floor.pin_title')} onPress={() => setOperator(null)} />;
}

/** It is in no books, so the card says all that it held. */
function Refused({ job, onDrop }: { job: FloorJob; onDrop: () => Promise<unknown> }) {
  const { t } = useTranslation();
  const { title, more = [], reason } = tellJob(FLOOR_WRITES, job);
  const drop = async () => {
    const sure = await ask({
      title: t('mobile.ui.left_discard_ask'),
      message: t('mobile.ui.left_discard_hint'),
      yes: t('mobile.mfg2.floor3.drop'),
      danger: true,
    });
    if (sure) await onDrop();
  };
  return (
    <Unsent
      title={title}
      text={joined(...more)}
      action={{ label: t('mobile.mfg2.floor3.drop'), icon: 'trash-can-outline', onPress: drop }}
    >
      <Text style={[kit.text, { color: TINT.red.fg }]}>{t('mobile.mfg2.floor3.refused_one', { error: reason })}</Text>
    </Unsent>
  );
}

type ActionProps = {
  state: FloorState;
  panel: Open;
  busy: string | null;
  onOpen: (which: Open) => void;
  onStart: () => Promise<unknown>;
};
function Actions({ state: { wo }, panel, busy, onOpen, onStart }: ActionProps) {
  const { t } = useTranslation();
  const { status } = wo;
  const isNew = status === 'pending' || status === 'ready';
  const look = (which: Open) => ({
    size: 'xl' as const,
    style: s.big,
    look: panel === which ? ('line' as const) : ('fill' as const),
    onPress: () => onOpen(which),
  });
  return (
    <View style={{ gap: 10 }}>
      <Across>
        <Button
          size="xl"
          style={s.big}
          tone="green"
          icon="play"
          label={t(status === 'paused' ? 'mobile.mfg2.floor.resume' : 'mobile.mfg2.floor.start')}
          busy={busy === 'start'}
          disabled={status === 'in_progress' || (isNew && !!wo.blocked_by)}
          onPress={onStart}
        />
        <Button
          {...look('pause')}
          tone="orange"
          icon="pause"
          label={t('mobile.mfg2.floor.pause')}
          disabled={status !== 'in_progress'}
        />
      </Across>
      <Across>
        <Button {...look('finish')} tone="blue" icon="flag-checkered" label={t('mobile.mfg2.floor.finish')} />
        <Button
          {...look('materials')}
          tone="teal"
          icon="package-variant-closed"
          label={t('mobile.mfg2.floor3.materials_btn')}
          disabled={isNew}
        />
      </Across>
    </View>
  );
}

type ClosedProps = { typed: { good: string | null; scrap: string }[]; used: { name: string; qty?: string }[] };
/** What was typed when a colleague finished it is in no books, so it stays. */
function Closed({ typed, used }: ClosedProps) {
  const { t } = useTranslation();
  const close = useClose('/manufacturing/shopfloor');
  const what = joined(
    ...typed.flatMap(({ good, scrap }) => [
      good && `${t('mobile.mfg2.floor.good')} ${good}`,
      scrap !== '0' && scrap && `${t('mobile.mfg2.floor.scrap')} ${scrap}`,
    ]),
    ...used.map(({ name, qty }) => qty && `${name} ${qty}`),
  );
  return (
    <Panel title={t('mobile.mfg2.floor.op_closed')} gap={12}>
      {what && <Notice tone="orange" text={t('mobile.mfg2.floor3.not_recorded', { what })} />}
      <Button size="l" tone="blue" leads label={t('mobile.mfg2.floor.back_queue')} onPress={close} />
    </Panel>
  );
}

const s = StyleSheet.create({
  /** The icon above the word, which has the whole width then: all four are read at arm's length. */
  big: { flexDirection: 'column', gap: 0 },
});
