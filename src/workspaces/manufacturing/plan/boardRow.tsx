import { useRouter } from 'expo-router';
import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { dmy, isoDay } from '@/ui/days';
import { fmtDate, joined, NONE, serverQty, uom } from '@/ui/format';
import { Grouped } from '@/ui/groupedList';
import { Icon } from '@/ui/icon';
import { InnerRow } from '@/ui/innerRow';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT, type Tone, toneOf } from '@/ui/theme';
import type { GanttBlock, GanttPayload } from '../board';
import { OrderButton, useOpenOrder } from '../openOrder';
import { poStatusText, woStatusText } from '../texts';
import { blockTone, conflictText, conflictType, isLate, isMovable, spanText } from './board';
import type { BoardRow } from './boardRows';

const CONFLICT_TONE: Partial<Record<string, Tone>> = { overload: 'red', material: 'orange' };

type Props = {
  row: BoardRow;
  /** The server's time. */
  now: string;
  centers: GanttPayload['work_centers'];
  /** Missing for somebody who may not move anything. */
  onMove?: (block: GanttBlock) => void;
};

/** One row of one of the board's cards. */
export function BoardRowView({ row, ...p }: Props) {
  if (row.type === 'hint') return <Hint />;
  return (
    <View style={row.first && s.first}>
      <Grouped first={row.first} last={row.last}>
        <Content row={row} {...p} />
      </Grouped>
    </View>
  );
}

function Hint() {
  const { t } = useTranslation();
  return <Text style={[kit.muted, s.first]}>{t('mobile.mfg4.gantt.tap_hint')}</Text>;
}

function Content({ row, now, centers, onMove }: Props) {
  const { t } = useTranslation();
  switch (row.type) {
    case 'day': {
      const { day } = row.day;
      const weekday = t(`mobile.mfg4.gantt.wd.${row.day.weekday as 0}`);
      return (
        <Title text={`${weekday} ${dmy(day)}`}>
          {day === isoDay(new Date(now)) && <Pill label={t('mobile.mfg4.gantt.legend.now')} tone="orange" />}
        </Title>
      );
    }
    case 'center':
      return <Text style={[kit.strong, s.center]}>{row.name}</Text>;
    case 'block':
      return <Block block={row.block} now={Date.parse(now)} onMove={onMove} />;
    case 'conflicts':
      return (
        <Title
          text={t('mobile.mfg4.gantt.conflict.title')}
          none={row.count === 0 && t('mobile.mfg4.gantt.conflict.none')}
        >
          {row.count > 0 && <Pill label={String(row.count)} tone="orange" />}
        </Title>
      );
    case 'conflict':
      return <Conflict conflict={row.conflict} centers={centers} />;
    case 'links':
      return (
        <Title
          text={t('mobile.mfg4.gantt.so_link.title')}
          none={row.count === 0 && t('mobile.mfg4.gantt.so_link.none')}
        />
      );
    case 'link':
      return <Link link={row.link} />;
    case 'orders':
      return (
        <Title
          text={t('mobile.mfg4.gantt.unscheduled.title')}
          none={t(`mobile.mfg4.gantt.unscheduled.${row.count === 0 ? 'none' : 'hint'}`)}
        />
      );
    case 'order':
      return <Unscheduled order={row.order} />;
  }
}

type TitleProps = { text: string; none?: string | false; children?: ReactNode };

const Title = ({ text, none, children }: TitleProps) => (
  <View style={s.title}>
    <View style={kit.row}>
      <Text style={[kit.heading, kit.fill]} accessibilityRole="header">
        {text}
      </Text>
      {children}
    </View>
    {none && <Text style={kit.muted}>{none}</Text>}
  </View>
);

type ConflictProps = Pick<Props, 'centers'> & { conflict: GanttPayload['conflicts'][number] };

/** What stands in the way; one that lacks material leads to its order. */
function Conflict({ conflict, centers }: ConflictProps) {
  const { type, po_id } = conflict;
  const open = useOpenOrder()(type === 'material' ? po_id : null);
  return (
    <Tap onPress={open} style={[s.conflict, kit.divided]}>
      <Text style={kit.text}>{conflictText(conflict, centers)}</Text>
      <Pill label={conflictType(type)} tone={toneOf(CONFLICT_TONE, type)} />
    </Tap>
  );
}

type BlockProps = { block: GanttBlock; now: number; onMove?: (block: GanttBlock) => void };

/** An operation, or the time that maintenance takes. */
function Block({ block, now, onMove }: BlockProps) {
  const { t } = useTranslation();
  const { fg, bg } = TINT[blockTone(block)];
  const { qty } = block;
  const isWork = block.kind !== 'maintenance';
  const moves = onMove && isMovable(block);
  const open = useOpenOrder()(isWork ? block.po_id : null);
  const isRunning = Date.parse(block.start) <= now && now <= Date.parse(block.end);
  return (
    <Tap onPress={moves ? () => onMove(block) : open} style={[s.block, { backgroundColor: bg, borderColor: fg }]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill, { color: fg }]}>{spanText(block)}</Text>
        {isRunning && <View style={s.running} />}
        {moves && <Icon name="calendar-edit" size={20} color={fg} />}
      </View>
      <Text style={kit.strong} numberOfLines={2}>
        {isWork
          ? joined(block.po_no, block.name)
          : `${t('mobile.mfg4.gantt.maintenance')}: ${joined(block.req_no, block.name)}`}
      </Text>
      {isWork && (
        <Text style={kit.muted}>
          {joined(
            block.product_name,
            qty !== null && qty !== undefined && `${serverQty(qty)} ${uom(block.uom)}`,
            woStatusText(block.status),
            isLate(block) && t('mobile.mfg4.gantt.legend.late'),
          )}
        </Text>
      )}
    </Tap>
  );
}

/** An order that a customer waits for. */
function Link({ link }: { link: GanttPayload['links'][number] }) {
  const { t } = useTranslation();
  const router = useRouter();
  const opens = useAuthStore(({ claims }) => hasPerm(claims, 'sales_orders.read', 'sales_orders.write'));
  const { so_id, due_date, planned_end } = link;
  const sale = link.so_no || t('mobile.mfg4.gantt.so_link.so');
  return (
    <InnerRow
      title={`${link.po_no} → ${sale}`}
      subLines={3}
      sub={joined(
        link.customer,
        due_date && t('mobile.mfg4.gantt.so_link.due', { date: fmtDate(due_date) }),
        planned_end && t('mobile.mfg4.gantt.so_link.ready', { date: fmtDate(planned_end) }),
      )}
    >
      {link.at_risk && <Pill label={t('mobile.mfg4.gantt.so_link.at_risk')} tone="red" />}
      <OrderButton id={link.po_id} no={link.po_no} />
      {opens && (
        <Button
          look="soft"
          tone="grey"
          leads
          icon="file-document-outline"
          label={sale}
          style={s.sale}
          onPress={() => router.navigate({ pathname: '/manage/sales/orders/[id]', params: { id: so_id } })}
        />
      )}
    </InnerRow>
  );
}

/** An order that has no place on the board. */
function Unscheduled({ order }: { order: GanttPayload['unscheduled'][number] }) {
  const { t } = useTranslation();
  const { due_date, has_operations } = order;
  const open = useOpenOrder();
  return (
    <InnerRow
      title={joined(order.po_no, order.product_name || NONE)}
      sub={joined(
        poStatusText(order.status),
        due_date && `${t('mobile.mfg4.gantt.unscheduled.due')}: ${fmtDate(due_date)}`,
      )}
      value={serverQty(order.planned_qty)}
      onPress={open(order.id)}
    >
      <Text style={[kit.muted, { color: TINT[has_operations ? 'green' : 'orange'].fg }]}>
        {t(`mobile.mfg4.gantt.unscheduled.${has_operations ? 'has_ops' : 'no_ops'}`)}
      </Text>
    </InnerRow>
  );
}

const s = StyleSheet.create({
  first: { marginTop: 10 },
  title: { gap: 4, paddingVertical: 12 },
  conflict: { gap: 4, paddingVertical: 9 },
  center: { paddingTop: 4, paddingBottom: 8 },
  block: { gap: 2, marginBottom: 10, paddingHorizontal: 10, paddingVertical: 8, borderLeftWidth: 4, borderRadius: 8 },
  running: { width: 10, height: 10, borderRadius: 5, backgroundColor: TINT.orange.fg },
  sale: { alignSelf: 'flex-start', marginTop: 6 },
});
