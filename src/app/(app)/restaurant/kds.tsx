import { useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { isRefusal, serverNow } from '@/core/api';
import { timeLimit } from '@/core/timeLimit';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { readInstant } from '@/ui/days';
import { Field } from '@/ui/form';
import { serverQty } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { usePoll } from '@/ui/usePoll';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import { fetchKds, type KdsTicket, setLineStatus } from '@/workspaces/restaurant/kitchen';
import { fetchMenuCategories, fetchMenuItems } from '@/workspaces/restaurant/menu';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { lineStatusText } from '@/workspaces/restaurant/texts';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';
import { type RowPage, useRowStep } from '@/workspaces/restaurant/useRowStep';

const EVERY = 5_000;
const LONGEST = 12_000; // the kitchen has to know soon that nothing new arrives
const AGAIN = 30_000; // for the stations, while they could not be read
const MINUTE = 60_000;
const [LATE, TOO_LATE] = [10, 15]; // minutes

const STEPS = {
  sent: { next: 'preparing', label: 'mobile.rest2.kds.start', tone: 'orange' },
  preparing: { next: 'ready', label: 'mobile.rest2.kds.ready', tone: 'green' },
  ready: { next: 'served', label: 'mobile.rest2.kds.served', tone: 'blue' },
} as const;
const isStep = (status: string): status is keyof typeof STEPS => Object.hasOwn(STEPS, status);

/** The stations that the menu names, also on dishes that are off it. */
async function fetchStations(): Promise<string[]> {
  const both = await Promise.all([fetchMenuCategories(), fetchMenuItems()]);
  const names = both.flat().map(({ kitchen_station }) => kitchen_station);
  return [...new Set(names.filter((name): name is string => !!name?.trim()))].sort();
}

/** `at`: the server's time, by which the tickets are as old as they show. */
const loadTickets = (station: string) => async (rid: string) => {
  const tickets = await timeLimit(LONGEST, (signal) => fetchKds(rid, station, signal));
  return { tickets, at: serverNow() };
};

/** What the kitchen has to cook, for a screen that hangs there all evening. */
export default function KitchenDisplay() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const { rid } = place;
  const [typed, setStation] = useState('');
  const station = typed.trim();
  const kitchen = useRecord(place.of(loadTickets(station), { tickets: [], at: 0 }), {
    question: place.question(station),
    errorText: restErr,
  });
  usePoll({ ...kitchen, busy: kitchen.loading }, EVERY);
  const { data, refuse } = kitchen;
  const open = useRef<Step>(null); // the last one without an answer
  useEffect(() => {
    if (!data || !open.current) return;
    const { line_id, next } = open.current;
    const status = data.tickets.find((ticket) => ticket.line_id === line_id)?.status ?? 'served';
    if (status !== next) return;
    open.current = null;
    refuse(null); // "press again" would now be the next step
  }, [data, refuse]);
  const stations = useFresh(fetchStations, { focus: false });
  usePoll(stations, stations.error ? AGAIN : null);

  const names = stations.data ?? [];
  const head = (
    <>
      {names.length > 0 && (station === '' || names.includes(station)) ? (
        <ChipSet
          scroll
          look="tint"
          options={['', ...names]}
          value={station}
          onChange={setStation}
          labelOf={(name) => name || t('mobile.rest2.all')}
        />
      ) : (
        (stations.data || stations.error || station !== '') && (
          <Field
            placeholder={t('mobile.rest2.kds.station_ph')}
            accessibilityLabel={t('mobile.rest2.kds.station_ph')}
            value={typed}
            onChangeText={setStation}
            autoCapitalize="none"
          />
        )
      )}
      <Text style={kit.muted}>{t('mobile.rest2.kds.auto')}</Text>
    </>
  );
  return (
    <RestaurantPage record={kitchen} toldBelow head={head} empty={t('mobile.rest2.kds.empty')}>
      {({ tickets, at }) =>
        tickets.map((ticket) => (
          <Ticket
            key={ticket.line_id}
            ticket={ticket}
            at={at}
            rid={rid}
            page={kitchen}
            onOpen={(step) => {
              open.current = step;
            }}
          />
        ))
      }
    </RestaurantPage>
  );
}

type Step = { line_id: string; next: string };
type TicketProps = {
  ticket: KdsTicket;
  at: number;
  rid: string | null;
  page: RowPage;
  /** A step has got no answer. */
  onOpen: (step: Step) => void;
};

function Ticket({ ticket, at, rid, page, onOpen }: TicketProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowStep(page, ticket);
  const { line_id, table_code, order_no, status } = ticket;
  const age = Math.max(0, Math.round((at - readInstant(ticket.sent_at ?? '')) / MINUTE) || 0);
  const tone: Tone = age > TOO_LATE ? 'red' : age > LATE ? 'orange' : 'green';
  const step = isStep(status) ? STEPS[status] : null;
  const failed = (e: unknown) => {
    if (step && !isRefusal(e)) onOpen({ line_id, next: step.next });
    throw e;
  };
  return (
    <Panel edge={TINT[tone].fg} fill={age > LATE ? tone : undefined}>
      <Dish
        head={table_code ? `${t('mobile.rest2.pos.table')} ${table_code}` : (order_no ?? '')}
        age={age}
        name={`${serverQty(ticket.qty)} × ${ticket.name}`}
        modifiers={ticket.modifiers.join(', ')}
        notes={ticket.notes}
        allergens={ticket.allergens}
        status={lineStatusText(status)}
      />
      {step && rid && (
        <Button
          size="l"
          tone={step.tone}
          label={t(step.label)}
          busy={busy !== null}
          onPress={() => act(step.next, () => setLineStatus(rid, line_id, step.next).catch(failed))}
        />
      )}
    </Panel>
  );
}

type DishProps = {
  head: string;
  age: number;
  name: string;
  modifiers: string;
  notes: string | null;
  allergens: string | null;
  status: string;
};

/** Of plain texts, so that a load every few seconds draws only what has changed. */
function Dish({ head, age, name, modifiers, notes, allergens, status }: DishProps) {
  const { t } = useTranslation();
  return (
    <View style={s.dish}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{head}</Text>
        <Text style={[kit.amount, age > TOO_LATE && s.alarm]}>{`${age} ${t('mobile.rest2.kds.min')}`}</Text>
      </View>
      <Text style={s.name}>{name}</Text>
      {modifiers !== '' && <Text style={kit.text}>{modifiers}</Text>}
      {notes ? <Text style={[kit.text, s.notes]}>{`“${notes}”`}</Text> : null}
      {allergens ? (
        <View style={s.allergens}>
          <Icon name="alert-outline" size={20} color={colors.danger} />
          <Text style={[kit.strong, s.alarm, kit.fill]}>{allergens}</Text>
        </View>
      ) : null}
      <Text style={kit.muted}>{status}</Text>
    </View>
  );
}

const s = StyleSheet.create({
  dish: { gap: 4 },
  name: { ...fonts.bodyBold, fontSize: 21, color: colors.text },
  notes: { fontStyle: 'italic' },
  allergens: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  alarm: { color: colors.danger },
});
