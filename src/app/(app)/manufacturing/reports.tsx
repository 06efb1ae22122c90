import type { TFunction } from 'i18next';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ownName } from '@/i18n/ownName';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { decimal, joined, money, NONE, serverQty } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { periodRange } from '@/ui/periods';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { TypedDateField } from '@/ui/typedDateField';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import { PctBar, pct as pctText } from '@/workspaces/manufacturing/kit';
import { useOpenOrder } from '@/workspaces/manufacturing/openOrder';
import {
  type FloorReports,
  fetchFloorReports,
  fetchMfgReports,
  type MfgReports,
} from '@/workspaces/manufacturing/reports';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow } from '@/workspaces/reports/report/rows';

const KEY = 'mobile.mfg4.rep';
/** With the language's mark, as the hours and amounts beside them. */
const qty = (value: Parameters<typeof serverQty>[0]) => decimal(serverQty(value));
const pct = (value: Parameters<typeof pctText>[0]) => decimal(pctText(value));

/** What production has brought and cost, and how the shop floor has worked in a period. */
export default function MfgReportsScreen() {
  const { t, i18n } = useTranslation();
  const today = useToday();
  const openOrder = useOpenOrder();
  /** An end that was cleared is empty, and null while what is typed is no date. */
  const [days, setDays] = useState<{ from?: string | null; to?: string | null }>({});
  const { from, to } = { ...periodRange('month', today), ...days };
  const summary = useFresh(fetchMfgReports, { focus: false, errorText: mfgErr });
  const floor = useFresh(from !== null && to !== null ? () => fetchFloorReports(from, to) : null, {
    watch: `${from} ${to}`,
    focus: false,
    errorText: mfgErr,
  });
  const day = (name: 'from' | 'to', value: string | null) => (
    <View style={kit.fill}>
      <TypedDateField
        label={t(`${KEY}.date_${name}`)}
        value={value}
        onChange={(typed) => setDays((all) => ({ ...all, [name]: typed }))}
        invalidText={t('mobile.mfg2.bad_date')}
      />
    </View>
  );
  return (
    <ReportPage
      report={{
        error: summary.error,
        refreshing: summary.refreshing || floor.refreshing,
        reload: (pull) => Promise.all([summary.reload(pull), floor.reload(pull)]),
      }}
    >
      {summary.data && (
        <>
          {summaryCards(t, summary.data, openOrder)}
          <View style={s.floor}>
            <Text style={kit.heading} accessibilityRole="header">
              {t(`${KEY}.floor_title`)}
            </Text>
            <Text style={kit.muted}>{t(`${KEY}.floor_subtitle`)}</Text>
            <View style={s.days}>
              {day('from', from)}
              {day('to', to)}
            </View>
            {floor.data ? (
              floor.error && <ErrorLine text={floor.error} />
            ) : (
              <PageState inline error={floor.error} onRetry={() => floor.reload()} />
            )}
          </View>
          {floor.data && floorCards(t, i18n.language, floor.data, openOrder)}
        </>
      )}
    </ReportPage>
  );
}

type OpenOrder = ReturnType<typeof useOpenOrder>;
type Of<K extends keyof FloorReports> = FloorReports[K] extends readonly (infer Row)[] ? Row : never;

function summaryCards(
  t: TFunction,
  { quality, by_product, material_variance, shortages }: MfgReports,
  openOrder: OpenOrder,
) {
  const warn = (qty: string | number) => (numberOf(qty) > 0 ? TINT.orange.fg : undefined);
  const planned = t(`${KEY}.planned`);
  return (
    <>
      <Figures across={3}>
        <Figure label={t(`${KEY}.accepted`)} value={qty(quality.accepted)} color={TINT.green.fg} />
        <Figure label={t(`${KEY}.rejected`)} value={qty(quality.rejected)} color={warn(quality.rejected)} />
        <Figure label={t(`${KEY}.scrap`)} value={qty(quality.scrap)} color={warn(quality.scrap)} />
      </Figures>
      <Figures across={2}>
        <Figure label={t(`${KEY}.reject_rate`)} value={`${decimal(quality.reject_rate_pct)}%`} />
        <Figure label={t(`${KEY}.scrap_rate`)} value={`${decimal(quality.scrap_rate_pct)}%`} />
      </Figures>
      <Rows
        title={t(`${KEY}.by_product`)}
        rows={by_product}
        empty={t(`${KEY}.empty`)}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.product_name || NONE}
            value={money(one.cost)}
            facts={[
              [t(`${KEY}.orders`), String(one.orders)],
              [t(`${KEY}.produced`), qty(one.produced)],
              [t(`${KEY}.unit_cost`), one.unit_cost === null ? NONE : `${decimal(one.unit_cost, 4)} ₼`],
              [t(`${KEY}.scrap`), qty(one.scrap)],
            ]}
          />
        )}
      />
      <Rows
        title={t(`${KEY}.variance`)}
        rows={material_variance}
        empty={t(`${KEY}.empty`)}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.product_name || NONE}
            value={`${numberOf(one.variance) > 0 ? '+' : ''}${qty(one.variance)}`}
            tone={numberOf(one.variance) === 0 ? 'grey' : 'orange'}
            facts={[
              [planned, qty(one.planned)],
              [t(`${KEY}.actual`), qty(one.actual)],
            ]}
          />
        )}
      />
      <Rows
        title={t(`${KEY}.shortages`)}
        rows={shortages}
        empty={t(`${KEY}.no_shortage`)}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.product_name || NONE}
            sub={one.po_no}
            value={`−${qty(one.shortage)}`}
            tone="out"
            onPress={openOrder(one.po_id)}
          />
        )}
      />
    </>
  );
}

/** Who or what has no name of its own in this language. */
const reasonOf = (t: TFunction, language: string, { reason_code, reason_az, reason_ru, reason_en }: Of<'downtime'>) =>
  ownName(language, reason_az, reason_ru, reason_en) || reason_code || t(`${KEY}.no_reason`);

function floorCards(t: TFunction, language: string, floor: FloorReports, openOrder: OpenOrder) {
  const { total, rows } = floor.oee;
  const empty = t(`${KEY}.empty`);
  const hours = (minutes: string | number) => decimal(numberOf(minutes) / 60, 1);
  const whole = (share: string | number) => String(Math.round(numberOf(share)));
  const longest = Math.max(1, ...floor.downtime.map(({ minutes }) => numberOf(minutes)));
  const center = ({ code, name }: { code: string; name: string }) => joined(code, name);
  return (
    <>
      <Figures across={2}>
        <Figure label={t(`${KEY}.oee`)} value={pct(total.oee)} />
        <Figure label={t(`${KEY}.availability`)} value={pct(total.availability)} />
        <Figure label={t(`${KEY}.performance`)} value={pct(total.performance)} />
        <Figure label={t(`${KEY}.quality_rate`)} value={pct(total.quality)} />
        <Figure
          label={t(`${KEY}.on_time`)}
          value={pct(floor.on_time.pct)}
          sub={t(`${KEY}.on_time_sub`, { on_time: floor.on_time.on_time, orders: floor.on_time.orders })}
        />
      </Figures>
      <Rows
        title={t(`${KEY}.oee_by_wc`)}
        rows={rows}
        empty={empty}
        row={(one, first) => (
          <View style={s.barred}>
            <FactRow
              first={first}
              title={center(one)}
              value={pct(one.oee)}
              facts={[
                ['A', pct(one.availability)],
                ['P', pct(one.performance)],
                ['Q', pct(one.quality)],
              ]}
            />
            <PctBar value={one.oee} target={one.target} />
            <Text style={kit.muted}>
              {joined(
                t(`${KEY}.vs_target`, { target: whole(one.target) }),
                t(`${KEY}.run_h`, { h: hours(one.run_min) }),
                t(`${KEY}.downtime_h`, { h: hours(one.downtime_min) }),
              )}
            </Text>
          </View>
        )}
      />
      <Rows
        title={t(`${KEY}.downtime`)}
        rows={floor.downtime}
        empty={empty}
        row={(one, first) => (
          <View style={s.barred}>
            <FactRow
              first={first}
              title={reasonOf(t, language, one)}
              sub={one.work_center ?? undefined}
              value={`${decimal(one.minutes, 0)} ${t(`${KEY}.min`)}`}
            />
            <PctBar value={(numberOf(one.minutes) / longest) * 100} />
          </View>
        )}
      />
      <Rows
        title={t(`${KEY}.load`)}
        rows={floor.load}
        empty={empty}
        row={(one, first) => (
          <View style={s.barred}>
            <FactRow
              first={first}
              title={center(one)}
              sub={`${qty(one.planned_hours)} / ${qty(one.available_hours)} ${t(`${KEY}.h`)}`}
              value={`${whole(one.load_pct)}%`}
              tone={numberOf(one.load_pct) > 100 ? 'out' : null}
            />
            <PctBar load value={one.load_pct} />
          </View>
        )}
      />
      <Rows
        title={t(`${KEY}.operators`)}
        rows={floor.operators}
        empty={empty}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.operator || t(`${KEY}.no_operator`)}
            value={`${decimal(one.hours, 1)} ${t(`${KEY}.h`)}`}
            facts={[
              [t(`${KEY}.good`), qty(one.good)],
              [t(`${KEY}.scrap_col`), qty(one.scrap)],
              [t(`${KEY}.operations`), String(one.operations)],
              [t(`${KEY}.per_hour`), qty(one.per_hour)],
            ]}
          />
        )}
      />
      <Rows
        title={t(`${KEY}.plan_vs_actual`)}
        rows={floor.plan_vs_actual}
        empty={empty}
        row={(one, first) => (
          <FactRow
            first={first}
            title={joined(one.po_no, one.product_name || NONE)}
            onPress={openOrder(one.po_id)}
            value={`${numberOf(one.diff) > 0 ? '+' : ''}${money(one.diff)} (${pct(one.diff_pct)})`}
            tone={numberOf(one.diff) === 0 ? null : numberOf(one.diff) > 0 ? 'out' : 'in'}
            facts={[
              [t(`${KEY}.qty`), qty(one.qty)],
              [t(`${KEY}.plan`), money(one.plan)],
              [t(`${KEY}.actual`), money(one.actual)],
            ]}
          />
        )}
      />
      <Rows
        title={t(`${KEY}.yield`)}
        rows={floor.yield}
        empty={empty}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.product_name || NONE}
            value={pct(one.yield_pct)}
            facts={[
              [t(`${KEY}.good`), qty(one.good)],
              [t(`${KEY}.total`), qty(one.total)],
            ]}
          />
        )}
      />
      <Rows
        title={t(`${KEY}.quality_by_point`)}
        rows={floor.quality}
        empty={empty}
        row={(one, first) => (
          <FactRow
            first={first}
            title={one.kind === 'order_qc' ? t(`${KEY}.order_qc`) : one.point || NONE}
            sub={one.kind === 'order_qc' ? t(`${KEY}.order_qc_hint`) : undefined}
            value={pct(one.pass_pct)}
            facts={(['pass', 'quarantine', 'fail', 'pending'] as const).map((result) => [
              t(`${KEY}.${result}`),
              qty(one[result]),
            ])}
          />
        )}
      />
    </>
  );
}

const s = StyleSheet.create({
  floor: { gap: 10, paddingTop: 12 },
  days: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
  barred: { gap: 6, paddingBottom: 12 },
});
