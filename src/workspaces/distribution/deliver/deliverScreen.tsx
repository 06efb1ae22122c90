import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ApiError } from '@/core/api';
import { Button } from '@/ui/button';
import { errorText } from '@/ui/errors';
import { Field } from '@/ui/form';
import { fmtDate, joined, money, qty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { numberOf, roundQty } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useDepositFlowBase } from '../flow';
import { type ConsignmentPlacement, fetchDeposits, fetchInTransit, type Shortfall } from '../settlements';
import { type Taken, takenOf } from './taken';

type OnItsWay = ConsignmentPlacement & { store_id: string };
/** What the store takes of one delivery, by line, and why not all of it. */
type Short = { id: string; taken: Taken; reason: string };

const AT_ONCE = 6; // stores asked together

/** All that is on its way to the stores, the oldest first. What can't be read is told, and the rest is there. */
async function load(customer?: string) {
  const stores = (await fetchDeposits('in_transit', customer)).rows.map((row) => row.store_id);
  const found: OnItsWay[] = [];
  let failure: unknown = null;
  const askOn = async () => {
    for (let store_id = stores.shift(); store_id; store_id = stores.shift()) {
      try {
        for (const one of await fetchInTransit(store_id)) found.push({ ...one, store_id });
      } catch (e) {
        if (!(e instanceof ApiError && e.status === 403)) failure = e;
      }
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, askOn));
  found.sort((a, b) => (a.placement_date ?? '').localeCompare(b.placement_date ?? ''));
  return { found, failure };
}

/** Goods on their way to the customers' shops: the store takes them, all or a part, and signs. */
export function DeliverScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const base = useDepositFlowBase();
  const { customer } = useParams<{ customer?: string }>();
  const { data, error, refreshing, reload } = useFresh(() => load(customer), { question: customer });
  const missing = data?.failure ? errorText(data.failure) : null;
  const [short, setShort] = useState<Short | null>(null);
  const [fault, setFault] = useState<string | null>(null);

  const confirm = (placement: OnItsWay) => {
    const { units, left } = takenOf(placement, short?.id === placement.id ? short.taken : null);
    let part: Shortfall | null = null;
    setFault(null);
    if (left.length > 0) {
      const reason = short?.reason.trim();
      if (units <= 0) return setFault(t('mobile.field.less_none'));
      if (!reason) return setFault(t('mobile.field.less_need_reason'));
      part = { lines: left.map((one) => ({ line_id: one.line.id, qty: String(one.qty) })), reason };
    }
    const params = { placement: placement.id, store: placement.store_id, deliver: '1' };
    router.navigate({ pathname: `${base}/sign`, params: { ...params, ...(part && { short: JSON.stringify(part) }) } });
  };
  return (
    <ListFrame
      items={data && (missing && data.found.length === 0 ? null : data.found)}
      keyOf={({ id }) => id}
      head={<Text style={kit.muted}>{t('mobile.field.deliver_hint')}</Text>}
      row={(placement) => (
        <PlacementCard
          placement={placement}
          short={short?.id === placement.id ? short : null}
          fault={short?.id === placement.id ? fault : null}
          onShort={(next) => {
            if (!next || next.id !== short?.id) setFault(null);
            setShort(next);
          }}
          onConfirm={() => confirm(placement)}
        />
      )}
      error={error ?? missing}
      errorAbove
      empty={t('mobile.dist.transit_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type CardProps = {
  placement: OnItsWay;
  short: Short | null;
  fault: string | null;
  onShort: (short: Short | null) => void;
  onConfirm: () => void;
};

function PlacementCard({ placement, short, fault, onShort, onConfirm }: CardProps) {
  const { t } = useTranslation();
  const { id, doc_no, lines = [] } = placement;
  const { units, value } = takenOf(placement, short?.taken);
  const unitsText = (n: number) => t('mobile.dist.units', { count: n, qty: qty(n) });
  return (
    <Panel
      title={`${doc_no || '—'} · ${fmtDate(placement.placement_date)}`}
      right={<Pill label={t('dist.place_status.in_transit')} tone="blue" />}
    >
      <Text style={kit.muted}>{joined(placement.customer_name, placement.location_name)}</Text>
      {lines.map((line) => {
        const most = numberOf(line.qty);
        const taken = short?.taken[line.id] ?? most;
        const name = line.product_name || '—';
        const step = (by: number) => {
          if (!short) return;
          const next = Math.min(most, Math.max(0, roundQty(taken + by)));
          onShort({ ...short, taken: { ...short.taken, [line.id]: next } });
        };
        return (
          <View key={line.id} style={kit.row}>
            <Text style={[kit.text, kit.fill]}>{name}</Text>
            {short ? (
              <>
                <Step icon="minus" name={`${name}: ${t('mobile.ui.less')}`} off={taken <= 0} onPress={() => step(-1)} />
                <Text
                  style={[kit.amount, taken < most && { color: colors.danger }]}
                >{`${qty(taken)} / ${qty(most)}`}</Text>
                <Step
                  icon="plus"
                  name={`${name}: ${t('mobile.ui.more')}`}
                  off={taken >= most}
                  onPress={() => step(1)}
                />
              </>
            ) : (
              <Text style={kit.amount}>{unitsText(most)}</Text>
            )}
          </View>
        );
      })}
      {short && (
        <>
          <Field
            label={t('mobile.field.less_reason')}
            required
            value={short.reason}
            onChangeText={(reason) => onShort({ ...short, reason })}
            maxLength={500}
          />
          <Text style={kit.muted}>{t('mobile.field.less_hint')}</Text>
          {fault && <Text style={kit.error}>{fault}</Text>}
        </>
      )}
      <View style={[kit.row, s.sum]}>
        <Text style={[kit.muted, kit.fill]}>
          {placement.source_location_name ? t('mobile.field.from_wh', { wh: placement.source_location_name }) : ''}
        </Text>
        <Text style={kit.amount}>{`${unitsText(units)} · ${money(value)}`}</Text>
      </View>
      <Button icon="pen" label={t('mobile.field.confirm_delivery')} onPress={onConfirm} />
      {lines.length > 0 && (
        <Tap onPress={() => onShort(short ? null : { id, taken: {}, reason: '' })} style={s.link}>
          <Text style={kit.link}>{t(short ? 'mobile.field.less_all_taken' : 'mobile.field.less_taken')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

type StepProps = { icon: 'minus' | 'plus'; name: string; off: boolean; onPress: () => void };
const Step = ({ icon, name, off, onPress }: StepProps) => (
  <Tap name={name} disabled={off} onPress={onPress} style={s.step}>
    <Icon name={icon} size={20} color={off ? colors.textMuted : colors.primary} />
  </Tap>
);

const s = StyleSheet.create({
  sum: { paddingTop: 4 },
  link: { minHeight: 40, alignItems: 'center', justifyContent: 'center' },
  step: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
});
