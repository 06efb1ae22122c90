import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { addDays } from '@/ui/days';
import { fmtDate, joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { AddButton } from '@/ui/listKit';
import { Rows } from '@/ui/longPage';
import { Pill } from '@/ui/rows';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { type Tone, toneOf } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useRecord } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import {
  fetchReservations,
  fetchWaitlist,
  RESERVATION_STATUSES,
  type Reservation,
  setReservationStatus,
  setWaitlistStatus,
  WAITLIST_STATUSES,
  type WaitlistEntry,
} from '@/workspaces/restaurant/reservations';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';
import { type RowPage, useRowStep } from '@/workspaces/restaurant/useRowStep';

type Desk = { reservations: Reservation[]; waitlist: WaitlistEntry[] };
const NONE: Desk = { reservations: [], waitlist: [] };
const loadDesk =
  (day: string) =>
  async (rid: string): Promise<Desk> => {
    const [reservations, waitlist] = await Promise.all([fetchReservations(rid, day), fetchWaitlist(rid)]);
    return { reservations: [...reservations].sort((a, b) => a.res_time.localeCompare(b.res_time)), waitlist };
  };

const TONES: Partial<Record<string, Tone>> = {
  confirmed: 'blue',
  arrived: 'orange',
  seated: 'green',
  cancelled: 'red',
  no_show: 'red',
};
/** What the desk can move an entry to: the first ones that it isn't in. */
const others = (all: readonly string[], now: string, most: number) => all.filter((one) => one !== now).slice(0, most);

/** Who comes today, and who waits at the door. */
export default function Reservations() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const { rid } = place;
  const today = useToday();
  const [chosen, setChosen] = useState<string | null>(null);
  const day = chosen ?? today;
  const desk = useRecord(place.of(loadDesk(day), NONE), { question: place.question(day), errorText: restErr });
  const serves = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.pos'));
  const show = (next: string) => setChosen(next === today ? null : next);
  const common = { rid: serves ? rid : null, page: desk };
  return (
    <RestaurantPage
      record={desk}
      head={
        <>
          {serves && <AddButton label={t('mobile.rest2.res.new')} to="/restaurant/reservations/new" />}
          <StepBar label={fmtDate(day)} onStep={(by) => show(addDays(day, by))} onPress={() => setChosen(null)} />
        </>
      }
    >
      {({ reservations, waitlist }) => (
        <>
          <Rows
            title={t('mobile.rest2.res.reservations')}
            rows={reservations}
            row={(one, first) => <Booked key={one.id} of={one} first={first} {...common} />}
            empty={t('mobile.rest2.res.no_res')}
          />
          <Rows
            title={t('mobile.rest2.res.waitlist')}
            rows={waitlist}
            row={(one, first) => <Waiting key={one.id} of={one} first={first} {...common} />}
            empty={t('mobile.rest2.res.no_wait')}
          />
        </>
      )}
    </RestaurantPage>
  );
}

/** `rid` is null for those who only look. */
type RowProps<T> = { of: T; first: boolean; rid: string | null; page: RowPage };

function Booked({ of, rid, ...row }: RowProps<Reservation>) {
  const { t } = useTranslation();
  const { customer_name, guests, phone, occasion, res_date, res_time, status } = of;
  return (
    <Entry
      {...row}
      of={of}
      title={joined(res_time.slice(0, 5), customer_name, t('mobile.rest2.res.guests_n', { count: guests }))}
      sub={joined(phone, occasion)}
      tone={toneOf(TONES, status)}
      textOf={(code) => codeText('mobile.rest2.res.rstatus.', code)}
      steps={rid ? others(RESERVATION_STATUSES, status, 4) : []}
      list={(signal) => fetchReservations(rid ?? '', res_date, signal)}
      onStep={(next) => setReservationStatus(rid ?? '', of, next)}
    />
  );
}

function Waiting({ of, rid, ...row }: RowProps<WaitlistEntry>) {
  const { t } = useTranslation();
  const { customer_name, guests, est_wait_min, phone, status } = of;
  const wait = `~${est_wait_min} ${t('mobile.rest2.kds.min')}`;
  return (
    <Entry
      {...row}
      of={of}
      title={joined(customer_name, t('mobile.rest2.res.guests_n', { count: guests }), wait)}
      sub={phone ?? ''}
      tone={status === 'waiting' ? 'orange' : 'grey'}
      textOf={(code) => codeText('mobile.rest2.res.wstatus.', code)}
      steps={rid ? others(WAITLIST_STATUSES, status, 3) : []}
      list={(signal) => fetchWaitlist(rid ?? '', signal)}
      onStep={(next) => setWaitlistStatus(rid ?? '', of, next)}
    />
  );
}

type Guest = { id: string; status: string };
type EntryProps = {
  of: Guest;
  first: boolean;
  page: RowPage;
  title: string;
  sub: string;
  tone: Tone;
  textOf: (status: string) => string;
  steps: readonly string[];
  list: (signal: AbortSignal) => Promise<readonly Guest[]>;
  onStep: (status: string) => Promise<unknown>;
};

function Entry({ of, first, page, title, sub, tone, textOf, steps, list, onStep }: EntryProps) {
  // Any status may follow any other, so the server would also reopen what a colleague has just cancelled.
  const isAsSeen = async (signal: AbortSignal) =>
    (await list(signal)).some(({ id, status }) => id === of.id && status === of.status);
  const { busy, act } = useRowStep(page, of, isAsSeen);
  return (
    <View style={!first && kit.divided}>
      <InnerRow first title={title} lines={12} sub={sub} right={<Pill label={textOf(of.status)} tone={tone} />} />
      {steps.length > 0 && (
        <View style={[kit.wrap, { paddingBottom: 12 }]}>
          {steps.map((status) => (
            <Button
              key={status}
              size="s"
              look="soft"
              label={textOf(status)}
              busy={busy === status}
              disabled={busy !== null}
              onPress={() => act(status, () => onStep(status))}
            />
          ))}
        </View>
      )}
    </View>
  );
}
