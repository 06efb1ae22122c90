import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { Button } from '@/ui/button';
import { KV } from '@/ui/cards';
import { DayPicker } from '@/ui/dayPicker';
import { ask } from '@/ui/dialog';
import { fmtTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { MoneyField } from '@/ui/numberField';
import { dotted, numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { canClose, closeCourierDay, fetchCloseDesks } from '@/workspaces/delivery/cash';
import { useClosedText } from '@/workspaces/delivery/closeForm';
import { DeskField } from '@/workspaces/delivery/deskField';
import { type CourierDayReport, fetchCourierDay } from '@/workspaces/delivery/reports';
import { deliveryError, useDeliveryText } from '@/workspaces/delivery/text';

const plain = (n: Amount) => String(Number(n) || 0);

export default function CourierReportScreen() {
  const { dl } = useDeliveryText();
  const now = useToday();
  const [chosen, setDay] = useState<string | null>(null); // null: today, also after midnight
  const day = chosen ?? now;
  const [desk, setDesk] = useState<string | null>(null);
  const desks = useFresh(fetchCloseDesks, { focus: false }).data ?? [];
  const { data, error, refreshing, reload } = useFresh(() => fetchCourierDay(day), {
    question: day,
    errorText: deliveryError,
  });
  const [closed, setClosed] = useState<string | null>(null);
  const action = useAction(deliveryError);
  // What a close has left on a courier, until the report shows it: the same money is not offered again.
  const [left, setLeft] = useState<Record<string, Amount>>({});
  const [before, setBefore] = useState(data);
  if (before !== data) {
    setBefore(data);
    setLeft({});
  }
  const closedText = useClosedText();

  const close = (courier: string, amount: string) => {
    setClosed(null);
    return action.run(courier, async () => {
      const result = await closeCourierDay(courier, dotted(amount), undefined, desk);
      setClosed(closedText(result));
      setLeft((now) => ({ ...now, [courier]: result.cash_on_hand }));
      await reload();
    });
  };
  const nameOf = (courier: string) => data?.couriers.find((row) => row.courier_id === courier)?.name ?? '—';
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)}>
      <DayPicker value={day} onChange={(picked) => setDay(picked === now ? null : picked)} todayLabel={dl('today')} />
      <DeskField desks={desks} value={desk} onChange={setDesk} />
      <Text style={kit.muted}>{dl('close_desk_hint')}</Text>
      {closed && <Notice tone="green" text={closed} />}
      {action.error && <Notice tone="red" text={action.error} />}
      {error && <Notice tone="red" text={error} />}
      {!data && !error && <PageState inline />}
      {data?.couriers.length === 0 && <Text style={kit.muted}>{dl('no_couriers')}</Text>}
      {data?.couriers.map((row) => (
        <CourierCard
          key={row.courier_id}
          row={{ ...row, cash_on_hand: left[row.courier_id] ?? row.cash_on_hand }}
          busy={action.busy}
          onClose={(sum) => close(row.courier_id, sum)}
        />
      ))}
      {data && data.handovers.length > 0 && (
        <>
          <SectionLabel>{dl('handovers')}</SectionLabel>
          <Panel>
            {data.handovers.map((one) => (
              <Text key={one.id} style={kit.text}>
                {`${fmtTime(one.at)} · ${nameOf(one.courier_id)} · ${money(one.amount)} / ${money(one.expected)}`}
              </Text>
            ))}
          </Panel>
        </>
      )}
    </PageScroll>
  );
}

type CardProps = {
  row: CourierDayReport['couriers'][number];
  busy: string | null;
  onClose: (amount: string) => Promise<boolean>;
};

function CourierCard({ row, busy, onClose }: CardProps) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const [typed, setTyped] = useState('');
  const amount = typed.trim() ? typed : String(row.cash_on_hand);
  const close = async () => {
    const sure = await ask({
      title: dl('close_day'),
      message: `${row.name ?? ''} · ${money(numberOf(amount))}`,
      yes: dl('confirm'),
      no: t('common.cancel'),
    });
    if (sure && (await onClose(amount))) setTyped('');
  };
  const moved = [
    `${dl('taken')} ${plain(row.taken)}`,
    `${dl('delivered')} ${plain(row.delivered)}`,
    `${dl('returned')} ${plain(row.returned)}`,
    `${dl('on_him')} ${plain(row.on_hand)}`,
  ];
  return (
    <Panel>
      <View style={kit.row}>
        <Text style={[kit.heading, kit.fill]}>{row.name ?? '—'}</Text>
        <Button
          look="soft"
          label={dl('courier_cash_open')}
          onPress={() => router.navigate({ pathname: '/manage/delivery/cash/[id]', params: { id: row.courier_id } })}
        />
      </View>
      {row.returns_not_restocked > 0 && (
        <Text style={{ color: colors.warning }}>{dl('returns_pending', { n: row.returns_not_restocked })}</Text>
      )}
      <Text style={kit.muted}>{moved.join(' · ')}</Text>
      <KV label={dl('cash')} value={money(row.cash)} />
      <KV label={dl('card')} value={money(row.card)} />
      <KV label={dl('handed_in')} value={money(row.handed_in)} />
      <KV label={dl('cash_on_hand')} value={money(row.cash_on_hand)} strong />
      <MoneyField
        label={dl('cash_received')}
        value={typed}
        onChange={setTyped}
        comma="keep"
        placeholder={String(row.cash_on_hand)}
        editable={busy === null}
      />
      <Button
        label={dl('close_day')}
        busy={busy === row.courier_id}
        disabled={!canClose(amount) || (busy !== null && busy !== row.courier_id)}
        onPress={close}
      />
    </Panel>
  );
}
