import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import type { Amount } from '@/core/amount';
import { Button } from '@/ui/button';
import { DayPicker } from '@/ui/dayPicker';
import { ask } from '@/ui/dialog';
import { fmtTime, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { dotted, numberOf } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { Sending } from '@/ui/working';
import { canClose, closeCourierDay, fetchCloseDesks } from '@/workspaces/delivery/cash';
import { isEarlier, ReceivedField, useClosedText } from '@/workspaces/delivery/closeForm';
import { DeskField } from '@/workspaces/delivery/deskField';
import { deliveryErr } from '@/workspaces/delivery/errors';
import { type CourierDayReport, fetchCourierDay } from '@/workspaces/delivery/reports';
import { useDeliveryText } from '@/workspaces/delivery/text';

const plain = (n: Amount) => String(Number(n) || 0);

export default function CourierReportScreen() {
  const { dl } = useDeliveryText();
  const now = useToday();
  const [chosen, setDay] = useState<string | null>(null); // null: today, also after midnight
  const day = chosen ?? now;
  const [desk, setDesk] = useState<string | null>(null);
  const desks = useFresh(fetchCloseDesks, { focus: false }).data ?? [];
  const record = useRecord(() => fetchCourierDay(day), {
    question: day,
    errorText: deliveryErr,
    terms: ({ couriers }, courier) => {
      const row = couriers.find(({ courier_id }) => courier_id === courier);
      return row && [row.cash_on_hand, row.returns_not_restocked]; // these goods go back into stock
    },
  });
  const { data, error, refreshing, reload } = record;
  const [typed, setTyped] = useState<Record<string, string>>({}); // by courier; another day leaves it
  const [last, setLast] = useState({ courier: '', closed: null as string | null });
  const closedText = useClosedText();

  const close = (courier: string, amount: string) => {
    setLast({ courier, closed: null });
    const empty = () => setTyped((all) => ({ ...all, [courier]: '' }));
    const send = () =>
      closeCourierDay(courier, dotted(amount), undefined, desk).catch((e) => {
        if (isEarlier(e)) empty();
        throw e;
      });
    return record.act(courier, send, (result) => {
      setLast({ courier, closed: closedText(result) });
      empty();
    });
  };
  const nameOf = (courier: string) => data?.couriers.find((row) => row.courier_id === courier)?.name ?? '—';
  return (
    <PageScroll refreshing={refreshing} onRefresh={() => reload(true)} error={data && error}>
      <DayPicker value={day} onChange={(picked) => setDay(picked === now ? null : picked)} todayLabel={dl('today')} />
      <DeskField desks={desks} value={desk} onChange={setDesk} />
      <Text style={kit.muted}>{dl('close_desk_hint')}</Text>
      {!data && <PageState inline error={error} onRetry={() => reload()} />}
      {data?.couriers.length === 0 && <Text style={kit.muted}>{dl('no_couriers')}</Text>}
      <Sending value={record.sending}>
        {data?.couriers.map((row) => {
          const { courier_id: id } = row;
          return (
            <CourierCard
              key={id}
              row={row}
              typed={typed[id] ?? ''}
              onType={(text) => setTyped((all) => ({ ...all, [id]: text }))}
              busy={record.busy === id}
              closed={last.courier === id ? last.closed : null}
              refusal={last.courier === id ? record.refusal : null}
              onClose={(sum) => close(id, sum)}
            />
          );
        })}
      </Sending>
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
  typed: string;
  onType: (text: string) => void;
  busy: boolean;
  /** What has come of his last close. */
  closed: string | null;
  refusal: string | null;
  onClose: (amount: string) => Promise<void>;
};

function CourierCard({ row, typed, onType, busy, closed, refusal, onClose }: CardProps) {
  const { t } = useTranslation();
  const { dl } = useDeliveryText();
  const router = useRouter();
  const amount = typed.trim() ? typed : String(row.cash_on_hand);
  const close = async () => {
    const sure = await ask({
      title: dl('close_day'),
      message: `${row.name ?? ''} · ${money(numberOf(amount))}`,
      yes: dl('confirm'),
      no: t('common.cancel'),
    });
    if (sure) await onClose(amount);
  };
  const moved = [
    `${dl('taken')} ${plain(row.taken)}`,
    `${dl('delivered')} ${plain(row.delivered)}`,
    `${dl('returned')} ${plain(row.returned)}`,
    `${dl('on_him')} ${plain(row.on_hand)}`,
  ];
  return (
    <Panel title={row.name ?? '—'}>
      {row.returns_not_restocked > 0 && (
        <Text style={{ color: colors.warning }}>{dl('returns_pending', { n: row.returns_not_restocked })}</Text>
      )}
      <Text style={kit.muted}>{moved.join(' · ')}</Text>
      <Pair label={dl('cash')} value={money(row.cash)} />
      <Pair label={dl('card')} value={money(row.card)} />
      <Pair label={dl('handed_in')} value={money(row.handed_in)} />
      <Pair label={dl('cash_on_hand')} value={money(row.cash_on_hand)} bold="both" />
      <ReceivedField
        value={typed}
        onChange={onType}
        placeholder={numberOf(row.cash_on_hand) < 0 ? undefined : String(row.cash_on_hand)}
      />
      {closed && <Notice tone="green" text={closed} />}
      {refusal && <Notice tone="red" text={refusal} />}
      <Button label={dl('close_day')} busy={busy} disabled={!canClose(amount)} onPress={close} />
      <Button
        look="soft"
        leads
        label={dl('courier_cash_open')}
        onPress={() => router.navigate({ pathname: '/manage/delivery/cash/[id]', params: { id: row.courier_id } })}
      />
    </Panel>
  );
}
