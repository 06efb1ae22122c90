import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { money, NONE, serverQty, writeNumber } from '@/ui/format';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { unitText } from '../bom/units';
import { mfgErr } from '../errors';
import { fetchVariance, type PoVarianceReport } from '../productionOrders';
import { PlanActual } from './cost';
import { signed, toneOfDiff } from './costRules';
import type { OrderCard } from './rules';
import { differenceText, reasonFor, signedPct, unitDifference } from './varianceRules';

/** Why an order costs more or less than planned, for whoever asks: the server works it out anew each time. */
export function Variance({ order }: { order: OrderCard }) {
  const { t } = useTranslation();
  const begun = Number(order.accepted_qty) > 0 || order.materials.some((line) => Number(line.issued_qty) > 0);
  if (begun) return <Report order={order} />;
  return (
    <Panel title={t('mobile.mfg2.ord.var.title')}>
      <Text style={kit.muted}>{t('mobile.mfg2.ord.var.not_started')}</Text>
    </Panel>
  );
}

function Report({ order }: { order: OrderCard }) {
  const { data, error, reload } = useFresh(() => fetchVariance(order.id), {
    question: order.id,
    watch: String(order.reading),
    focus: false,
    errorText: mfgErr,
  });
  if (!data) return <PageState inline error={error} onRetry={() => reload()} />;
  const unit = unitText(order.uom);
  return (
    <>
      <KeyFigures report={data} unit={unit} />
      <ByType report={data} unit={unit} />
      <Kinds types={data.variance_types} />
      {data.entries.length > 0 && <Entries report={data} />}
    </>
  );
}

type Part = { report: PoVarianceReport; unit: string };
const cost = (value: Amount | null) => (value === null ? NONE : writeNumber(Number(value), { decimals: 4 }));

function KeyFigures({ report, unit }: Part) {
  const { t } = useTranslation();
  const { diff } = unitDifference(report);
  const { yield_pct, yield_norm_pct } = report;
  const isLow = Number(yield_pct) < Number(yield_norm_pct);
  const each = t('mobile.mfg2.ord.var.per_unit', { uom: unit });
  return (
    <Figures across={2}>
      <Figure label={t('mobile.mfg2.ord.var.kpi_planned_unit')} value={cost(report.planned_unit_cost)} sub={each} />
      <Figure
        label={t('mobile.mfg2.ord.var.kpi_actual_unit')}
        value={cost(report.actual_unit_cost)}
        sub={each}
        color={colors.primary}
      />
      <Figure
        label={t('mobile.mfg2.ord.var.kpi_diff')}
        value={diff === null ? NONE : signed(diff, 4)}
        sub={differenceText(report)}
        subLines={3}
        color={diff === null ? colors.textMuted : toneOfDiff(diff)}
      />
      <Figure
        label={t('mobile.mfg2.ord.var.kpi_yield')}
        value={yield_pct === null ? NONE : `${writeNumber(Number(yield_pct), { decimals: 1 })}%`}
        sub={t('mobile.mfg2.ord.var.yield_norm', { pct: serverQty(yield_norm_pct) })}
        color={yield_pct === null ? colors.textMuted : isLow ? colors.danger : TINT.green.fg}
      />
    </Figures>
  );
}

function ByType({ report, unit }: Part) {
  const { t } = useTranslation();
  const { diff_pct } = report;
  return (
    <Panel title={t('mobile.mfg2.ord.var.by_type')}>
      <Text style={kit.muted}>{t('mobile.mfg2.ord.var.basis', { qty: serverQty(report.basis_qty), uom: unit })}</Text>
      {report.rows.map(({ type, plan, actual, diff }) => (
        <PlanActual
          key={type}
          type={type}
          plan={plan}
          actual={actual}
          diff={Number(diff)}
          none={colors.text}
          why={reasonFor(type, diff, report.reasons)}
        />
      ))}
      <PlanActual
        type="total"
        plan={report.plan_total}
        actual={report.actual_total}
        diff={Number(report.diff_total)}
        none={colors.text}
        more={diff_pct === null ? '' : ` (${signedPct(diff_pct)})`}
      />
    </Panel>
  );
}

const KINDS = ['price', 'usage', 'efficiency'] as const;
function Kinds({ types }: { types: PoVarianceReport['variance_types'] }) {
  const { t } = useTranslation();
  return (
    <Panel title={t('mobile.mfg2.ord.var.types_title')}>
      {KINDS.map((kind) => (
        <Pair
          key={kind}
          bold="value"
          label={t(`mobile.mfg2.ord.var.vt_${kind}`)}
          sub={t(`mobile.mfg2.ord.var.vt_${kind}_hint`)}
          value={`${signed(Number(types[kind]))} ₼`}
          color={toneOfDiff(Number(types[kind]))}
        />
      ))}
      <Text style={kit.muted}>{t('mobile.mfg2.ord.var.types_note')}</Text>
    </Panel>
  );
}

function Entries({ report }: { report: PoVarianceReport }) {
  const { t } = useTranslation();
  const { entries, posting_enabled, standard_costing } = report;
  return (
    <Panel title={t('mobile.mfg2.ord.var.entries_title')}>
      {entries.map(({ side, account, label, amount }, i) => (
        <View key={`${i} ${account}`} style={kit.row}>
          <Pill
            label={t(side === 'dt' ? 'mobile.mfg2.ord.var.side_dt' : 'mobile.mfg2.ord.var.side_kt')}
            tone={side === 'dt' ? 'blue' : 'purple'}
          />
          <View style={kit.fill}>
            <Text style={kit.text}>{codeText('mobile.mfg2.ord.var.entry_', label)}</Text>
            <Text style={[kit.muted, fonts.mono]}>{account}</Text>
          </View>
          <Text style={kit.strong}>{money(amount)}</Text>
        </View>
      ))}
      <Text style={kit.muted}>
        {`${t(posting_enabled ? 'mobile.mfg2.ord.var.posting_on' : 'mobile.mfg2.ord.var.posting_off')} ${t(
          standard_costing ? 'mobile.mfg2.ord.var.standard_costing' : 'mobile.mfg2.ord.var.actual_costing',
        )}`}
      </Text>
    </Panel>
  );
}
