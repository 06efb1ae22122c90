import { useState } from 'react';
import { Text, View } from 'react-native';
import { shareDownload } from '@/core/files';
import { Button } from '@/ui/button';
import { DayPicker } from '@/ui/dayPicker';
import { FieldLabel } from '@/ui/form';
import { decimal, fmtDate, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { deliveryErr, fileError } from '@/workspaces/delivery/errors';
import { fetchPlanReport, type PlanReport, planReportXlsxPath } from '@/workspaces/delivery/plan';
import { useDeliveryText } from '@/workspaces/delivery/text';

type Row = PlanReport['rows'][number];

export default function PlanReportScreen() {
  const { rt, dl, m } = useDeliveryText();
  const now = useToday();
  const [{ from, to }, setRange] = useState({ from: now, to: now });
  const valid = from <= to;
  const range = `${from} ${to}`;
  const [asked, setAsked] = useState(range); // its figures stay while the days are in the wrong order
  if (valid && asked !== range) setAsked(range);
  const { data, error, refreshing, reload } = useFresh(valid ? () => fetchPlanReport(from, to) : null, {
    question: valid ? range : asked,
    errorText: deliveryErr,
  });
  const file = useAction(fileError);
  const share = () =>
    file.run('file', () => shareDownload(planReportXlsxPath(from, to), `catdirici-hesabati-${from}-${to}.xlsx`));

  const head = (
    <>
      <FieldLabel>{rt('from')}</FieldLabel>
      <DayPicker value={from} onChange={(day) => setRange({ from: day, to })} todayLabel={dl('today')} />
      <FieldLabel>{rt('to')}</FieldLabel>
      <DayPicker value={to} onChange={(day) => setRange({ from, to: day })} todayLabel={dl('today')} />
      {!valid && <Notice tone="red" text={rt('bad_range')} />}
      {file.error && <Notice tone="red" text={file.error} />}
      {valid && (
        <Button look="soft" icon="microsoft-excel" label={m('share_excel')} busy={file.busy !== null} onPress={share} />
      )}
    </>
  );
  return (
    <ListFrame
      items={data?.rows ?? (valid ? null : [])}
      keyOf={(row) => `${row.date} ${row.courier_id}`}
      row={(row) => <CourierDay row={row} />}
      head={head}
      foot={data?.totals && data.rows.length > 0 && <Totals totals={data.totals} />}
      error={error}
      errorAbove
      empty={data ? rt('empty_report') : <View />}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function CourierDay({ row }: { row: Row }) {
  const { rt } = useDeliveryText();
  const reasons = Object.entries(row.reasons ?? {});
  return (
    <Panel title={row.courier_name || '—'} right={<Text style={kit.muted}>{fmtDate(row.date)}</Text>}>
      <Pair label={rt('r_orders')} value={String(row.orders)} />
      <Pair label={rt('state_delivered')} value={String(row.delivered)} />
      <Pair label={rt('state_returned')} value={String(row.not_delivered)} />
      {reasons.length > 0 && (
        <Text style={kit.muted}>
          {`${rt('r_reasons')}: ${reasons
            .map(([code, count]) => `${rt(`reason_${code}`, { defaultValue: code })} ${count}`)
            .join(', ')}`}
        </Text>
      )}
      <Pair label="km" value={Number(row.km) ? decimal(row.km ?? 0, 1) : '—'} none="hide" />
      <Pair label={rt('paid_cash')} value={money(row.cash)} />
      <Pair label={rt('paid_card')} value={money(row.card)} />
    </Panel>
  );
}

function Totals({ totals }: Pick<PlanReport, 'totals'>) {
  const { rt } = useDeliveryText();
  return (
    <Panel title={rt('total')}>
      <Pair label={rt('r_orders')} value={String(totals.orders)} bold="both" />
      <Pair label={rt('state_delivered')} value={String(totals.delivered)} />
      <Pair label={rt('state_returned')} value={String(totals.not_delivered)} />
      <Pair label="km" value={decimal(totals.km, 1)} none="hide" />
      <Pair label={rt('paid_cash')} value={money(totals.cash)} bold="both" />
      <Pair label={rt('paid_card')} value={money(totals.card)} bold="both" />
    </Panel>
  );
}
