import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { Figure, Figures } from '@/ui/figure';
import { joined, NONE, serverQty, uom } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { TINT, toneOf } from '@/ui/theme';
import { Track } from '@/ui/track';
import type { FloorState } from '../floorActions';
import { useOpenOrder } from '../openOrder';
import { WO_TONE, woStatusText } from '../texts';
import { WorkClock } from './clock';
import { type Steps, usedOf } from './rules';

/** What the operator should know before he goes on. */
export function Hints({ state: { wo }, last }: { state: FloorState; last: boolean }) {
  const { t } = useTranslation();
  const { status, blocked_by: blocked } = wo;
  if (blocked && (status === 'pending' || status === 'ready')) {
    return <Notice tone="orange" text={t('mobile.mfg2.floor3.blocked_long', blocked)} />;
  }
  const isReceived = wo.po_status === 'completed' || wo.po_status === 'closed';
  return status === 'done' && last && !isReceived ? (
    <Notice tone="blue" text={t('mobile.mfg2.floor3.manager_receives')} />
  ) : null;
}

/** What is made, how much of it there is, and how long it has taken. */
export function Facts({ state, steps }: { state: FloorState; steps: Steps }) {
  const { t } = useTranslation();
  const { wo } = state;
  const openOrder = useOpenOrder()(wo.po_id);
  const planned = numberOf(wo.planned_qty);
  const share = planned > 0 ? Math.min(1, numberOf(wo.done_qty) / planned) : 0;
  const max = Math.max(0, ...steps.map(({ seq }) => seq)) || wo.seq;
  const isDown = wo.open_log?.kind === 'downtime';
  const unit = uom(wo.uom);
  return (
    <Panel gap={10}>
      <View>
        <Text style={[kit.heading, { fontSize: 21 }]} numberOfLines={2}>
          {wo.product_name || NONE}
        </Text>
        <Pill
          label={isDown ? t('mobile.mfg2.floor.state_downtime') : woStatusText(wo.status)}
          tone={isDown ? 'red' : toneOf(WO_TONE, wo.status)}
        />
      </View>
      <Text style={kit.text}>{joined(t('mobile.mfg2.floor.op_of', { seq: wo.seq, max }), wo.name)}</Text>
      <Text style={kit.muted}>
        {joined(
          [wo.work_center_code, wo.work_center_name].filter(Boolean).join(' '),
          wo.operator_name && `${t('mobile.mfg2.floor.last_operator')}: ${wo.operator_name}`,
        )}
      </Text>
      {openOrder && <Button look="soft" size="s" leads label={t('mobile.mfg2.floor.open_order')} onPress={openOrder} />}
      <Figures across={3}>
        <Figure label={t('mobile.mfg2.floor.plan')} value={serverQty(wo.planned_qty)} sub={unit} size={24} />
        <Figure
          label={t('mobile.mfg2.floor.fact')}
          value={serverQty(wo.done_qty)}
          sub={unit}
          size={24}
          color={TINT.green.fg}
        />
        <Figure
          label={t('mobile.mfg2.floor.scrap')}
          value={serverQty(wo.scrap_qty ?? 0)}
          sub={unit}
          size={24}
          color={numberOf(wo.scrap_qty) > 0 ? TINT.red.fg : undefined}
        />
      </Figures>
      <WorkClock state={state} />
      <View style={kit.row}>
        <View style={kit.fill}>
          <Track share={share} color={TINT.green.fg} />
        </View>
        <Text style={kit.strong}>{`${Math.round(share * 100)}%`}</Text>
      </View>
    </Panel>
  );
}

type InstructionProps = { state: FloorState; onCheck: (open: (check: string) => void) => Promise<unknown> };
export function Instructions({ state: { wo }, onCheck }: InstructionProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const checks = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.quality', 'manufacturing.shopfloor'));
  const { doc_url: url } = wo;
  const isHere = ({ for_this_op: here, operation_seq: seq }: (typeof wo.materials)[number]) =>
    here ?? (seq === null || seq === undefined || seq === wo.seq);
  const materials = wo.materials.filter(isHere);
  const open = (id: string) => router.navigate({ pathname: '/manufacturing/quality/checks/[id]', params: { id } });
  return (
    <Panel title={t('mobile.mfg2.floor.instructions')} gap={10}>
      <Text style={wo.instructions ? kit.text : kit.muted}>
        {wo.instructions || t('mobile.mfg2.floor.no_instructions')}
      </Text>
      {url && /^https?:\/\//i.test(url) && (
        <Button
          look="soft"
          leads
          icon="file-document-outline"
          label={t('mobile.mfg2.floor.open_doc')}
          onPress={() => openLink(url)}
        />
      )}
      {wo.quality_point_id && checks && (
        <Button
          tone="teal"
          icon="check-decagram-outline"
          label={t('mobile.mfg2.floor.quality_check')}
          onPress={() => onCheck(open)}
        />
      )}
      {materials.length > 0 && (
        <>
          <Text style={kit.strong}>{t('mobile.mfg2.floor.materials')}</Text>
          {materials.map((line) => (
            <View key={line.material_id} style={kit.row}>
              <Text style={[kit.text, kit.fill]}>{line.name || NONE}</Text>
              <Text style={kit.amount}>
                {`${serverQty(usedOf(line))} / ${serverQty(line.required_qty)} ${uom(line.uom)}`}
              </Text>
            </View>
          ))}
        </>
      )}
    </Panel>
  );
}

/** The batches of material that went into it. */
export function Lots({ state: { wo } }: { state: FloorState }) {
  const { t } = useTranslation();
  if (wo.lots.length === 0) return null;
  return (
    <Panel title={t('mobile.mfg2.floor.lots_used')}>
      {wo.lots.map((lot) => (
        <View key={lot.id} style={kit.row}>
          <Text style={[kit.text, kit.fill]}>{joined(lot.product_name || NONE, lot.lot_no)}</Text>
          <Text style={kit.amount}>{serverQty(lot.qty)}</Text>
        </View>
      ))}
    </Panel>
  );
}
