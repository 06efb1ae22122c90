import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { telUrl } from '@/core/phone';
import { codeText } from '@/i18n/codeText';
import { openLink } from '@/platform/links';
import { Button } from '@/ui/button';
import { ChoiceChips } from '@/ui/form';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Tone, toneOf } from '@/ui/theme';
import { usePoll } from '@/ui/usePoll';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { DELIVERY_STAGES, fetchDeliveryBoard, setDeliveryStatus } from '@/workspaces/restaurant/kitchen';
import { isGone } from '@/workspaces/restaurant/order/rules';
import type { RestaurantOrder } from '@/workspaces/restaurant/orders';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { modeText } from '@/workspaces/restaurant/texts';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const EVERY = 15_000;
const MODES = ['takeaway', 'delivery'] as const;
type Stage = (typeof DELIVERY_STAGES)[number];
const TONES: Partial<Record<string, Tone>> = {
  preparing: 'orange',
  ready: 'blue',
  dispatched: 'purple',
  delivered: 'green',
  cancelled: 'red',
};
const stageText = (stage: string) => codeText('mobile.rest2.del.status.', stage);

/** Where a delivery goes from here. What guests fetch themselves has no stages. */
function nextStage({ order_mode, delivery_status }: RestaurantOrder): Stage | null {
  const at = DELIVERY_STAGES.indexOf(delivery_status as Stage);
  return order_mode === 'delivery' && at >= 0 ? (DELIVERY_STAGES[at + 1] ?? null) : null;
}

/** The orders that leave the house, and how far they are. */
export default function DeliveryBoard() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const board = useRecord(place.of(fetchDeliveryBoard, []), { question: place.question(), errorText: restErr });
  usePoll({ ...board, busy: board.loading }, EVERY);
  const [mode, setMode] = useState<(typeof MODES)[number]>('delivery');
  const of = (wanted: string) => (board.data ?? []).filter(({ order_mode }) => order_mode === wanted);
  return (
    <RestaurantPage
      record={board}
      head={
        <ChoiceChips
          options={MODES}
          selected={mode}
          onSelect={setMode}
          labelOf={(one) => `${modeText(one)} (${of(one).length})`}
        />
      }
      empty={t('mobile.rest2.del.empty')}
    >
      {() =>
        of(mode).map((order) => (
          <Leaving
            key={order.id}
            order={order}
            busy={board.busy === order.id}
            onMove={(stage) => board.act(order.id, () => setDeliveryStatus(order.id, stage))}
          />
        ))
      }
    </RestaurantPage>
  );
}

type LeavingProps = { order: RestaurantOrder; busy: boolean; onMove: (stage: Stage) => Promise<unknown> };

function Leaving({ order, busy, onMove }: LeavingProps) {
  const { t } = useTranslation();
  const { order_no, delivery_status, customer_name, customer_phone, delivery_address, lines, total } = order;
  const next = nextStage(order);
  const dishes = lines.filter((line) => !isGone(line)).map(({ qty, name }) => `${serverQty(qty)}× ${name}`);
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{order_no || NONE}</Text>
        {delivery_status && <Pill label={stageText(delivery_status)} tone={toneOf(TONES, delivery_status)} />}
      </View>
      <Text style={kit.title}>{joined(customer_name || NONE, customer_phone)}</Text>
      {delivery_address ? <Text style={kit.muted}>{delivery_address}</Text> : null}
      <Text style={kit.text}>{dishes.join(', ')}</Text>
      <View style={kit.row}>
        <Text style={[kit.amount, kit.fill]}>{money(total)}</Text>
        {customer_phone ? (
          <Button
            leads
            look="soft"
            tone="grey"
            icon="phone"
            label={t('mobile.rest2.del.call')}
            onPress={async () => void (await openLink(telUrl(customer_phone)))}
          />
        ) : null}
      </View>
      {next && <Button icon="arrow-right" label={stageText(next)} busy={busy} onPress={() => onMove(next)} />}
    </Panel>
  );
}
