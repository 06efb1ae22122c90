import { useRouter } from 'expo-router';
import { useState } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { useUiHidden } from '@/core/uiLayout';
import { Button } from '@/ui/button';
import { OneChip } from '@/ui/chipSet';
import { DayPicker } from '@/ui/dayPicker';
import { ask } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { Pill, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useToday } from '@/ui/useDay';
import { usePoll } from '@/ui/usePoll';
import { useRecord } from '@/ui/useRecord';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { type DayPlan, fetchPlan, movePlanRows, rebuildPlan, setPlanCourier } from '@/workspaces/delivery/plan';
import { CourierPlanCard } from '@/workspaces/delivery/planCourier';
import { PLAN_FINAL_STATES, PlanRowCard } from '@/workspaces/delivery/planRow';
import { useDeliveryText } from '@/workspaces/delivery/text';

const PLAN_POLL_MS = 30_000;

export default function PlanScreen() {
  const { dl, rt, m } = useDeliveryText();
  const router = useRouter();
  const hide = useUiHidden('delivery_plan');
  const now = useToday();
  const [chosen, setDay] = useState<string | null>(null); // null: today, also after midnight
  const day = chosen ?? now;
  const [ticks, setTicks] = useState({ day, keys: new Set<string>() });
  const keys = ticks.day === day ? ticks.keys : new Set<string>(); // they were of another day's orders
  const plan = useRecord(() => fetchPlan(day), {
    question: day,
    errorText: deliveryErr,
    terms: ({ rows }, action) =>
      action === 'move'
        ? rows.filter(({ key }) => keys.has(key)).map(({ key, state, courier_id }) => [key, state, courier_id])
        : undefined,
  });
  usePoll({ ...plan, busy: plan.loading }, day === now ? PLAN_POLL_MS : null);
  const { data, error, refreshing, reload, setData, busy, act } = plan;
  const [filter, setFilter] = useState<string | null>(null);
  const [chosenTarget, setTarget] = useState<string | null>(null);
  const [openKey, setOpenKey] = useState<string | null>(null);

  const select = (next: Iterable<string>) => setTicks({ day, keys: new Set(next) });
  const check = (key: string) =>
    setTicks((last) => {
      const next = new Set(last.day === day ? last.keys : null);
      if (!next.delete(key)) next.add(key);
      return { day, keys: next };
    });
  const unfold = (key: string) => setOpenKey((open) => (open === key ? null : key));
  /** The server answers with the plan of its own day. */
  const change = (name: string, send: () => Promise<DayPlan>) =>
    act(name, send, (answer) => {
      if (answer.today === data?.today) setData(answer, day);
      setTicks((last) => (last.day === day ? { day, keys: new Set() } : last));
    });
  const rebuild = async () => {
    const sure = await ask({ title: rt('rebuild'), message: rt('rebuild_hint'), yes: rt('rebuild'), no: dl('cancel') });
    if (sure) await change('rebuild', rebuildPlan);
  };

  const couriers = data?.couriers ?? [];
  const target = couriers.find((one) => one.id === chosenTarget)?.id ?? null; // this day's plan may be without him
  const rows = data ? data.rows.filter((row) => filter === null || row.courier_id === filter) : null;
  const open = (rows ?? []).filter((row) => !PLAN_FINAL_STATES.includes(row.state)).map((row) => row.key);
  const all = open.every((key) => keys.has(key));
  const lost = (data?.rows ?? []).filter((row) => row.state === 'no_pin');
  const moveTo = (courier: string | null) => change('move', () => movePlanRows([...keys], courier));

  const head = (
    <>
      <DayPicker value={day} onChange={(picked) => setDay(picked === now ? null : picked)} todayLabel={dl('today')} />
      <View style={kit.wrap}>
        {!hide('button.report') && (
          <Button
            size="s"
            look="soft"
            leads
            icon="chart-bar"
            label={rt('report')}
            onPress={() => router.navigate('/manage/delivery/plan/report')}
          />
        )}
        {!hide('button.settings') && (
          <Button
            size="s"
            look="soft"
            leads
            icon="cog-outline"
            label={rt('settings')}
            onPress={() => router.navigate('/manage/delivery/plan/settings')}
          />
        )}
        {data?.today && data.auto_plan && <Pill label={rt('system_plan')} tone="blue" />}
      </View>
      {data && (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={s.chips}>
          <OneChip
            look="pill"
            label={`${rt('all')} ${data.counts.total}`}
            on={filter === null}
            onPress={() => setFilter(null)}
          />
          {couriers.map((one) => (
            <View key={one.id} style={!one.active && s.off}>
              <OneChip
                look="pill"
                label={`${one.name || '—'} · ${one.orders}`}
                on={filter === one.id}
                onPress={() => setFilter(filter === one.id ? null : one.id)}
              />
            </View>
          ))}
        </ScrollView>
      )}
      {data?.today && !data.auto_plan && <Notice tone="orange" text={rt('auto_off')} />}
      {lost.length > 0 && (
        <Notice
          tone="red"
          text={`${rt('no_pin_title', { count: lost.length })} ${rt('no_pin_text')} ${lost
            .map((row) => `${row.customer_name || '—'}${row.doc_no ? ` (${row.doc_no})` : ''}`)
            .join(', ')}`}
        />
      )}
      {data?.editable && !hide('section.move_bar') && (
        <Panel>
          <Text style={kit.strong}>{rt('move_selected', { count: keys.size })}</Text>
          <SelectField
            title={rt('pick_courier')}
            placeholder={rt('pick_courier')}
            icon="moped-outline"
            options={couriers.map(({ id, name }) => ({ id, label: name || '—' }))}
            selectedId={target ?? undefined}
            onSelect={setTarget}
          />
          <View style={kit.row}>
            <Button
              style={kit.fill}
              label={rt('move')}
              busy={busy === 'move'}
              disabled={keys.size === 0 || !target}
              onPress={() => moveTo(target)}
            />
            <Button
              style={kit.fill}
              look="soft"
              label={rt('to_system')}
              busy={busy === 'move'}
              disabled={keys.size === 0}
              onPress={() => moveTo(null)}
            />
          </View>
          <Text style={kit.muted}>{rt('to_system_hint')}</Text>
          {open.length > 0 && (
            <Tap key={String(all)} onPress={() => select(all ? [] : open)}>
              <Text style={kit.link}>{m(all ? 'select_none' : 'select_all')}</Text>
            </Tap>
          )}
          {!hide('button.rebuild') && (
            <Button
              look="line"
              icon="refresh"
              label={rt(busy === 'rebuild' ? 'rebuilding' : 'rebuild')}
              busy={busy === 'rebuild'}
              onPress={rebuild}
            />
          )}
        </Panel>
      )}
      {rows && <SectionLabel>{joined(rt('title'), String(rows.length))}</SectionLabel>}
    </>
  );
  return (
    <ListFrame
      items={rows}
      keyOf={(row) => row.key}
      row={(row) => (
        <PlanRowCard
          r={row}
          hide={hide}
          selectable={!!data?.editable && !PLAN_FINAL_STATES.includes(row.state)}
          checked={keys.has(row.key)}
          onCheck={check}
          open={openKey === row.key}
          onToggle={unfold}
        />
      )}
      head={head}
      foot={
        data && (
          <View style={s.foot}>
            {!hide('field.provider_note') && ['straight', 'osrm'].includes(data.provider) && (
              <Text style={kit.muted}>{rt(`provider_${data.provider}`)}</Text>
            )}
            {!hide('section.courier_cards') &&
              couriers
                .filter((one) => filter === null || one.id === filter)
                .map((one) => (
                  <CourierPlanCard
                    key={one.id}
                    c={one}
                    day={day}
                    today={data.today}
                    editable={data.editable}
                    hide={hide}
                    onToggle={() => change('courier', () => setPlanCourier(one.id, !one.active))}
                  />
                ))}
          </View>
        )
      }
      error={plan.refusal ?? error}
      errorAbove
      empty={rt('empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const s = StyleSheet.create({ chips: { gap: 8 }, off: { opacity: 0.55 }, foot: { gap: 10 } });
