import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { FieldLabel } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TINT } from '@/ui/theme';
import { RadioMark } from '@/ui/tickBox';
import { TypedDateField } from '@/ui/typedDateField';
import { useRowAction } from '@/ui/useRecord';
import { type GanttBlock, isInPlace, moveWorkOrder } from '../board';
import { mfgErr } from '../errors';
import { OrderButton } from '../openOrder';
import type { WorkCenter } from '../workCenters';

type MoveProps = {
  block: GanttBlock;
  centers: readonly WorkCenter[];
  onClose: () => void;
  /** Gets what to tell: the operation, its new time and its work centre. */
  onMoved: (text: string, id: string) => void;
  reload: () => unknown;
};

/** Moves an operation to another time, or to another work centre. */
export const PlanMoveSheet = ({ block, ...p }: Omit<MoveProps, 'block'> & { block: GanttBlock | null }) => (
  <BottomSheet visible={block !== null} title={block ? joined(block.po_no, block.name) : ''} onClose={p.onClose}>
    {block && <Move key={block.id} block={block} {...p} />}
  </BottomSheet>
);

const NUDGES = { minus_1h: -60, minus_30m: -30, plus_30m: 30, plus_1h: 60, plus_1d: 1440 } as const;

function Move({ block, centers, onClose, onMoved, reload }: MoveProps) {
  const { t } = useTranslation();
  const { busy, refusal, refuse, act } = useRowAction(reload, {
    title: '',
    row: block,
    errorText: mfgErr,
    still: (signal) => isInPlace(block, signal), // the call only names where it goes
  });
  /** What nobody has changed here stays as the board has it. */
  const [typed, setTyped] = useState<string | null>();
  const [chosen, choose] = useState<string | null>(null);
  const at = typed === undefined ? block.start : typed;
  const center = chosen ?? block.work_center_id;
  const own = centers.find(({ id }) => id === block.work_center_id);
  const nudge = (minutes: number) => setTyped(new Date(Date.parse(at || block.start) + minutes * 60_000).toISOString());
  const save = async () => {
    if (!at) return refuse(t('mobile.mfg2.w3.bad_datetime'));
    const moved = center === block.work_center_id ? null : center;
    if (!moved && Date.parse(at) === Date.parse(block.start)) return onClose();
    const wc = centers.find(({ id }) => id === center)?.name ?? '';
    const done = t('mobile.mfg4.gantt.moved', { name: joined(block.po_no, block.name), time: fmtDateTime(at), wc });
    await act(
      'move',
      () => moveWorkOrder(block.id, at, moved),
      () => onMoved(done, block.id),
    );
  };
  return (
    <>
      <Text style={kit.muted}>
        {joined(
          `${t('mobile.mfg4.gantt.now_planned')}: ${fmtDateTime(block.start)} – ${fmtDateTime(block.end)}`,
          own?.name,
        )}
      </Text>
      <TypedDateField
        withTime
        label={t('mobile.mfg4.gantt.new_start')}
        value={at}
        onChange={setTyped}
        invalidText={t('mobile.mfg2.w3.bad_datetime')}
      />
      <View style={kit.wrap}>
        {(Object.keys(NUDGES) as (keyof typeof NUDGES)[]).map((name) => (
          <Button
            key={name}
            look="soft"
            tone="grey"
            label={t(`mobile.mfg4.gantt.nudge.${name}`)}
            onPress={() => nudge(NUDGES[name])}
          />
        ))}
      </View>
      <View accessibilityRole="radiogroup">
        <FieldLabel>{t('mobile.mfg4.gantt.work_center')}</FieldLabel>
        {centers.map(({ id, code, name }, i) => (
          <Tap key={id} role="radio" on={id === center} onPress={() => choose(id)}>
            <InnerRow first={i === 0} title={joined(code, name)} lead={<RadioMark on={id === center} />}>
              {id === own?.alternative_id && (
                <Text style={[kit.muted, { color: TINT.green.fg }]}>{t('mobile.mfg4.gantt.alt_badge')}</Text>
              )}
              {id === block.work_center_id && <Text style={kit.muted}>{t('mobile.mfg4.gantt.current_wc')}</Text>}
            </InnerRow>
          </Tap>
        ))}
      </View>
      <Text style={kit.muted}>{t('mobile.mfg4.gantt.follow_hint')}</Text>
      <OrderButton id={block.po_id} no={block.po_no} onOpen={onClose} />
      <SheetFoot>
        {refusal && <Notice tone="red" text={refusal} onClose={() => refuse(null)} />}
        <Button
          size="l"
          icon="calendar-clock"
          label={t('mobile.mfg4.gantt.move_save')}
          busy={busy !== null}
          onPress={save}
        />
      </SheetFoot>
    </>
  );
}
