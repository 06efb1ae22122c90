import { type Href, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { addDays, dmy } from '@/ui/days';
import { joined } from '@/ui/format';
import { LongPage } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { StepBar } from '@/ui/stepBar';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { type Lane, lanesOf } from '@/workspaces/avto/service/plan';
import { PlanRow } from '@/workspaces/avto/service/planRow';
import { fetchPlan, fetchReminders } from '@/workspaces/avto/servicePlan';

const SOON = 30; // days

async function load(day: string) {
  const [plan, reminders] = await Promise.all([fetchPlan(day), fetchReminders('open', SOON)]);
  return { plan, due: reminders.filter((reminder) => reminder.due_soon).length };
}

/** One day of the workshop by its bays. */
export default function ServicePlan() {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const [chosen, choose] = useState<string | null>(null); // null: today, also after midnight
  const day = chosen ?? now;
  const { data, error, refreshing, reload } = useFresh(() => load(day), { question: day, errorText: avtoErr });
  const step = (by: number) => {
    const next = addDays(day, by);
    choose(next === now ? null : next);
  };
  const open = (to: Href) => () => router.navigate(to);
  const lanes = data && data.plan.bays.length > 0 ? lanesOf(data.plan, day) : [];
  return (
    <LongPage
      error={error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      waits={data === null}
      empty={t('svcA.no_bays')}
      head={
        <>
          <AvtoTabs active="plan" />
          <StepBar
            label={joined(dmy(day), day === now && t('mobile.avto.today'))}
            onStep={step}
            onPress={() => (chosen === null ? reload() : choose(null))}
          />
          <View style={s.buttons}>
            <Button
              icon="car-wrench"
              label={t('svcA.new_reception')}
              onPress={open('/avto/service/reception?new=1')}
              style={s.button}
            />
            <Button
              look="soft"
              icon="calendar-plus"
              label={t('svcA.new_booking')}
              onPress={open({ pathname: '/avto/service/booking', params: chosen ? { day } : {} })}
              style={s.button}
            />
          </View>
          {data && data.plan.unplanned_orders > 0 && (
            <Notice
              tone="orange"
              icon="alert-outline"
              text={t('svcA.unplanned_n', { n: data.plan.unplanned_orders })}
              onPress={open('/avto/service/orders')}
            />
          )}
          {data && data.due > 0 && (
            <Notice
              tone="orange"
              icon="bell-outline"
              text={t('mobile.avto.reminders_due_n', { n: data.due })}
              onPress={() => router.replace('/avto/service/reminders')}
            />
          )}
        </>
      }
    >
      {lanes.map((lane) => (
        <BayLane key={lane.bay?.id ?? ''} lane={lane} />
      ))}
    </LongPage>
  );
}

function BayLane({ lane: { bay, items } }: { lane: Lane }) {
  const { t } = useTranslation();
  const movable = useAuthStore((s) => hasPerm(s.claims, 'avto.service'));
  return (
    <View style={s.lane}>
      <SectionLabel>{bay?.name ?? t('mobile.avto.no_bay')}</SectionLabel>
      <Panel pad={0}>
        <View style={s.rows}>
          {items.length === 0 && <Text style={s.free}>{t('mobile.avto.lift_free')}</Text>}
          {items.map((item, i) => (
            <PlanRow key={`${item.type} ${item.id}`} item={item} first={i === 0} movable={movable} />
          ))}
        </View>
      </Panel>
    </View>
  );
}

const s = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: 10 },
  button: { flexGrow: 1, flexBasis: 140 },
  lane: { gap: 8 },
  rows: { paddingHorizontal: 14 },
  free: { ...kit.text, paddingVertical: 12, color: TINT.green.fg },
});
