import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { ToggleRow } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Rows } from '@/ui/longPage';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { usePoll } from '@/ui/usePoll';
import { useRecord } from '@/ui/useRecord';
import {
  closeDay,
  type DayCloseRecord,
  type DayCloseSummary,
  fetchDayHistory,
  fetchDaySummary,
} from '@/workspaces/restaurant/day';
import { restErr } from '@/workspaces/restaurant/errors';
import { RestaurantPage } from '@/workspaces/restaurant/restaurantPage';
import { useRestaurant } from '@/workspaces/restaurant/useRestaurant';

const EVERY = 20_000;
type Days = { now: DayCloseSummary | null; closed: DayCloseRecord[] };
const NONE: Days = { now: null, closed: [] };
const loadDays = async (rid: string): Promise<Days> => {
  const [now, closed] = await Promise.all([fetchDaySummary(rid), fetchDayHistory(rid)]);
  return { now, closed };
};

/** Dishes that are still being cooked hold nothing up. */
const isBlocked = (day: DayCloseSummary | null) => day !== null && (day.open_orders > 0 || day.unpaid_orders > 0);

/** The business day that runs, its end, and the days before. */
export default function DayClose() {
  const { t } = useTranslation();
  const place = useRestaurant();
  const { rid } = place;
  const days = useRecord(place.of(loadDays, NONE), {
    question: place.question(),
    errorText: restErr,
    terms: ({ now }) => [now?.business_date, now?.already_closed],
  });
  usePoll({ ...days, busy: days.loading }, EVERY);
  const closes = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.dayclose'));
  const [forcedDay, setForcedDay] = useState<string | null>(null); // the restaurant and day that the switch was set for

  const close = async ({ business_date }: DayCloseSummary, force: boolean) => {
    const agreed = await ask({
      title: t('mobile.rest2.day.close_day'),
      message: t('mobile.rest2.day.confirm', { date: business_date }),
      yes: t('mobile.rest2.day.close_day'),
      danger: true,
    });
    if (!agreed || !rid) return;
    await days.act(
      'close',
      ({ now }) => closeDay(rid, business_date, force && isBlocked(now)),
      () => setForcedDay(null),
    );
  };
  return (
    <RestaurantPage record={days}>
      {({ now, closed }) => {
        const day = place.question(now?.business_date);
        return (
          <>
            {now && (
              <Today
                now={now}
                closing={days.busy !== null}
                forced={isBlocked(now) && forcedDay === day}
                onForce={(on) => setForcedDay(on ? day : null)}
                onClose={closes ? close : null}
              />
            )}
            <Rows
              title={t('mobile.rest2.day.history')}
              rows={closed}
              row={(one, first) => <ClosedDay day={one} first={first} />}
              empty={t('mobile.rest2.day.no_history')}
            />
          </>
        );
      }}
    </RestaurantPage>
  );
}

type TodayProps = {
  now: DayCloseSummary;
  closing: boolean;
  forced: boolean;
  onForce: (on: boolean) => void;
  onClose: ((now: DayCloseSummary, force: boolean) => Promise<void>) | null;
};

function Today({ now, closing, forced, onForce, onClose }: TodayProps) {
  const { t } = useTranslation();
  const blocked = isBlocked(now);
  const left = (['open_orders', 'unpaid_orders', 'kitchen_pending'] as const).map((name) => (
    <Figure
      key={name}
      valueFirst
      size={22}
      value={String(now[name])}
      label={t(`mobile.rest2.day.${name}`)}
      fill={now[name] > 0 ? 'orange' : undefined}
    />
  ));
  return (
    <Panel
      title={`${t('mobile.rest2.day.business_date')}: ${now.business_date}`}
      right={
        <Pill
          label={t(now.already_closed ? 'mobile.rest2.day.closed' : 'mobile.rest2.day.open')}
          tone={now.already_closed ? 'green' : 'orange'}
        />
      }
    >
      <Figures across={3}>{left}</Figures>
      <Pair label={t('mobile.rest2.day.orders')} value={String(now.orders_count)} />
      <Pair label={t('mobile.rest2.day.guests')} value={String(now.guests)} />
      <Pair label={t('mobile.rest2.day.gross')} value={money(now.gross_sales)} bold="value" />
      <Pair label={t('mobile.rest2.day.net')} value={money(now.net_sales)} />
      <Pair label={t('mobile.rest2.day.cash')} value={money(now.cash_total)} />
      <Pair label={t('mobile.rest2.day.card')} value={money(now.card_total)} />
      <Pair label={t('mobile.rest2.day.service')} value={money(now.service_charge)} />
      <Pair label={t('mobile.rest2.day.tax')} value={money(now.tax_total)} />
      {!now.already_closed && onClose && (
        <>
          <Text style={[kit.muted, blocked && { color: colors.warning }]}>
            {t(blocked ? 'mobile.rest2.day.blocked' : 'mobile.rest2.day.ready')}
          </Text>
          {blocked && (
            <ToggleRow
              title={t('mobile.rest2.day.force')}
              subtitle={t('mobile.rest2.day.force_sub')}
              value={forced}
              onChange={onForce}
              disabled={closing}
            />
          )}
          <Button
            size="l"
            tone="green"
            icon="calendar-check-outline"
            label={t('mobile.rest2.day.close_day')}
            onPress={() => onClose(now, forced)}
            busy={closing}
            disabled={blocked && !forced}
          />
        </>
      )}
    </Panel>
  );
}

function ClosedDay({ day, first }: { day: DayCloseRecord; first: boolean }) {
  const { t } = useTranslation();
  return (
    <InnerRow
      first={first}
      title={day.business_date}
      sub={joined(
        `${t('mobile.rest2.day.orders')} ${day.orders_count}`,
        `${t('mobile.rest2.day.guests')} ${day.guests}`,
        `${t('mobile.rest2.day.cash')} ${money(day.cash_total)}`,
        `${t('mobile.rest2.day.card')} ${money(day.card_total)}`,
      )}
      subLines={4}
      value={money(day.gross_sales)}
    />
  );
}
