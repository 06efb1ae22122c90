import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { joined } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useRecord } from '@/ui/useRecord';
import { autoPlan, fetchGantt, type GanttBlock } from '@/workspaces/manufacturing/board';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import {
  type BoardRange,
  type BoardView,
  daysOf,
  rangeFor,
  rangeLabel,
  step,
  VIEWS,
} from '@/workspaces/manufacturing/plan/board';
import { BoardRowView } from '@/workspaces/manufacturing/plan/boardRow';
import { rowsOf } from '@/workspaces/manufacturing/plan/boardRows';
import { PlanMoveSheet } from '@/workspaces/manufacturing/plan/moveSheet';

const LEGEND = {
  planned: 'blue',
  in_progress: 'purple',
  paused: 'orange',
  done: 'green',
  late: 'red',
  maintenance: 'grey',
} as const;

const keyOf = ({ start, end }: BoardRange) => `${start.toISOString()} ${end.toISOString()}`;
async function load(range: BoardRange) {
  const board = await fetchGantt(range.start.toISOString(), range.end.toISOString());
  return { board: { ...board, now: board.now ?? new Date().toISOString() }, of: keyOf(range) };
}

/** What is done when and where, and what stands in its way. */
export default function PlanningScreen() {
  const { t } = useTranslation();
  const plans = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan'));
  const [view, setView] = useState<BoardView>('week');
  const [anchor, setAnchor] = useState(() => new Date());
  const [center, setCenter] = useState<string | null>(null);
  const [moving, setMoving] = useState<GanttBlock | null>(null);
  const [done, setDone] = useState<string | null>(null);
  const range = rangeFor(view, anchor);
  const key = keyOf(range);
  const record = useRecord(() => load(range), {
    watch: key,
    focus: false,
    // Whether all was planned anew only the user can see.
    errorText: (e, action) =>
      action === 'auto' && !isRefusal(e) && !(e instanceof ToldError)
        ? t('mobile.common.booked.maybe')
        : mfgErr(e, action),
  });
  const board = record.data?.board;
  const centers = board?.work_centers ?? [];
  const days = board ? daysOf(board, range, center) : [];
  const plan = () => {
    setDone(null);
    return record.act('auto', autoPlan, ({ planned_orders }) =>
      setDone(t('mobile.mfg4.gantt.auto_done', { count: planned_orders })),
    );
  };
  const toToday = () => {
    const now = new Date();
    setAnchor(now);
    if (keyOf(rangeFor(view, now)) === key) record.reload();
  };
  return (
    <>
      <ListFrame
        items={board ? rowsOf(days, board, plans && board.blocks.length > 0) : null}
        keyOf={(row) => row.key}
        gap={0}
        row={(row) => (
          <BoardRowView row={row} now={board?.now ?? ''} centers={centers} onMove={plans ? setMoving : undefined} />
        )}
        head={
          <>
            <ChoiceChips
              options={VIEWS}
              selected={view}
              onSelect={setView}
              labelOf={(name) => t(`mobile.mfg4.gantt.view.${name}`)}
            />
            <View style={kit.row}>
              <Arrow
                icon="chevron-left"
                name={t('mobile.mfg4.gantt.prev')}
                onPress={() => setAnchor(step(view, anchor, -1))}
              />
              <Button look="soft" leads label={t('mobile.mfg4.gantt.today')} onPress={toToday} />
              <Arrow
                icon="chevron-right"
                name={t('mobile.mfg4.gantt.next')}
                onPress={() => setAnchor(step(view, anchor, 1))}
              />
              <Text style={[kit.strong, kit.fill, { textAlign: 'right' }]}>{rangeLabel(view, range)}</Text>
            </View>
            {plans && (
              <Button
                icon="auto-fix"
                label={t('mobile.mfg4.gantt.auto')}
                busy={record.busy === 'auto'}
                onPress={plan}
              />
            )}
            {centers.length > 1 && (
              <SelectField
                title={t('mobile.mfg4.gantt.work_center')}
                icon="factory"
                options={[
                  { id: null, label: t('mobile.mfg4.gantt.all_wcs') },
                  ...centers.map(({ id, code, name }) => ({ id, label: joined(code, name) })),
                ]}
                selectedId={center}
                onSelect={setCenter}
              />
            )}
            <View style={kit.wrap}>
              {(Object.keys(LEGEND) as (keyof typeof LEGEND)[]).map((name) => (
                <Pill key={name} label={t(`mobile.mfg4.gantt.legend.${name}`)} tone={LEGEND[name]} />
              ))}
            </View>
            {done && <Notice tone="green" text={done} onClose={() => setDone(null)} />}
            {record.refusal && <Notice tone="red" text={record.refusal} onClose={() => record.refuse(null)} />}
            {board && days.length === 0 && (
              <Nothing centers={centers.length} known={record.data?.of === key} error={record.error} />
            )}
          </>
        }
        error={record.error}
        errorAbove
        refreshing={record.refreshing}
        onRefresh={() => record.reload(true)}
      />
      <PlanMoveSheet
        block={moving && (board?.blocks.find(isSame(moving)) ?? moving)}
        centers={centers}
        onClose={() => setMoving(null)}
        reload={record.reload}
        onMoved={(text, id) => {
          setMoving((now) => (now?.id === id ? null : now)); // by now it may be another one
          setDone(text);
        }}
      />
    </>
  );
}

const isSame = (block: GanttBlock) => (one: GanttBlock) => one.id === block.id && one.kind === block.kind;

/** In place of the days. Only the answer for these days tells that they are free. */
function Nothing({ centers, known, error }: { centers: number; known: boolean; error: string | null }) {
  const { t } = useTranslation();
  if (centers > 0 && !known) return error ? null : <PageState inline />;
  return (
    <Text style={kit.muted}>{t(centers === 0 ? 'mobile.mfg4.gantt.no_wcs' : 'mobile.mfg4.gantt.empty_range')}</Text>
  );
}

const Arrow = ({ icon, name, onPress }: { icon: IconName; name: string; onPress: Press }) => (
  <Tap name={name} onPress={onPress}>
    <Icon name={icon} size={28} color={colors.primary} />
  </Tap>
);
