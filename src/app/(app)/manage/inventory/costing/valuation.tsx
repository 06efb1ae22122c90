import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { ask } from '@/ui/dialog';
import { ToggleRow } from '@/ui/form';
import { unbroken } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { SelectField } from '@/ui/picker';
import { PlaceField, usePlaces } from '@/ui/placeField';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useLink } from '@/ui/useLink';
import { useRecord } from '@/ui/useRecord';
import { categoryOptions } from '@/workspaces/costing/categories';
import {
  COST_METHODS,
  type CostMethod,
  fetchCostCategories,
  fetchValuation,
  reconcileValuation,
  type ValuationReport,
  type ValuationRow,
} from '@/workspaces/costing/costing';
import { cfmt, costErr, costNumber, cqty, methodText } from '@/workspaces/costing/format';

export default function ValuationScreen() {
  const { t } = useTranslation();
  const may = useAuthStore((session) => hasPerm(session.claims, 'inventory.cost.view'));
  return may ? <Valuation /> : <Text style={s.none}>{t('mobile.inv2.no_permission')}</Text>;
}

const METHODS = ['all', ...COST_METHODS] as const;

function Valuation() {
  const { t } = useTranslation();
  const now = useToday();
  const [day, setDay] = useState(''); // untouched: today, also after midnight
  const [location_id, setPlace] = useState<string | null>(null);
  const [category_id, setCategory] = useState<string | null>(null);
  const [method, setMethod] = useState<'all' | CostMethod>('all');
  const [onlyProblems, setOnlyProblems] = useState(false);
  const places = usePlaces();
  const categories = useFresh(fetchCostCategories, { focus: false }).data ?? [];

  const filter = { on: day || now, location_id, category_id, method: method === 'all' ? null : method };
  const question = JSON.stringify(filter);
  const record = useRecord(() => fetchValuation(filter), {
    question,
    focus: false,
    errorText: costErr,
    terms: ({ gl_diff }) => gl_diff,
  });
  const { data } = record;
  const [told, setTold] = useState({ question: '', text: '' });
  const locked = record.busy !== null;

  const reconcile = async (report: ValuationReport) => {
    const agreed = await ask({
      title: t('mobile.inv2.cost.rep.reconcile'),
      message: t('mobile.inv2.cost.rep.reconcile_confirm', { diff: cfmt(report.gl_diff) }),
      yes: t('mobile.inv2.cost.rep.reconcile_yes'),
    });
    if (agreed) {
      await record.act(
        'reconcile',
        () => reconcileValuation(filter.on),
        () => setTold({ question, text: t('mobile.inv2.cost.rep.reconciled') }),
      );
    }
  };

  const rows = data && onlyProblems ? data.rows.filter((row) => row.flag) : data?.rows;
  return (
    <ListFrame
      items={rows ?? null}
      keyOf={(row) => row.product_id}
      row={(row) => <ValueRow row={row} />}
      head={
        <>
          <DateField
            label={t('mobile.inv2.cost.rep.date')}
            value={filter.on}
            onChange={(picked) => setDay(picked === now ? '' : picked)}
            disabled={locked}
          />
          <PlaceField
            title={t('mobile.inv2.cost.rep.warehouse')}
            places={places}
            all={t('mobile.inv2.cost.rep.all_warehouses')}
            value={location_id}
            onChange={setPlace}
            disabled={locked}
          />
          <SelectField
            title={t('mobile.inv2.cost.doc.category')}
            icon="tag-outline"
            options={[{ id: null, label: t('mobile.inv2.cost.rep.all_categories') }, ...categoryOptions(categories)]}
            selectedId={category_id}
            onSelect={setCategory}
            disabled={locked}
          />
          <ChipSet
            options={METHODS}
            value={method}
            onChange={setMethod}
            labelOf={(one) => (one === 'all' ? t('mobile.inv2.filter_all') : methodText(one, t))}
            look="tint"
            disabled={locked}
          />
          {data && <Problems report={data} only={onlyProblems} onOnly={setOnlyProblems} />}
          {data && (
            <Total
              report={data}
              notice={told.question === question ? told.text : ''}
              busy={locked}
              onReconcile={() => reconcile(data)}
            />
          )}
        </>
      }
      error={record.refusal ?? record.error}
      errorAbove
      empty={t('mobile.inv2.cost.rep.empty')}
      refreshing={record.refreshing}
      onRefresh={() => record.reload(true)}
    />
  );
}

type ProblemsProps = { report: ValuationReport; only: boolean; onOnly: (only: boolean) => void };

function Problems({ report, only, onOnly }: ProblemsProps) {
  const { t } = useTranslation();
  const { zero_cost_count: zero, negative_count: negative } = report;
  const sound = zero + negative === 0;
  if (sound && !only) return null; // a filter that is on can always be put off
  const texts = [
    zero > 0 && t('mobile.inv2.cost.rep.val_zero', { n: zero }),
    negative > 0 && t('mobile.inv2.cost.rep.val_neg', { n: negative }),
    t('mobile.inv2.cost.rep.val_fix'),
  ];
  return (
    <>
      {!sound && <Notice tone="orange" icon="alert-outline" text={texts.filter(Boolean).join(' ')} />}
      <ToggleRow title={t('mobile.inv2.cost.rep.only_problems')} value={only} onChange={onOnly} />
    </>
  );
}

type TotalProps = { report: ValuationReport; notice: string; busy: boolean; onReconcile: () => Promise<unknown> };

/** What all goods are worth, against the inventory account of the ledger. */
function Total({ report, notice, busy, onReconcile }: TotalProps) {
  const { t } = useTranslation();
  const may = useAuthStore((session) => hasPerm(session.claims, 'cost.settings'));
  const { gl_balance } = report;
  const compared = gl_balance !== null && gl_balance !== undefined;
  const agrees = costNumber(report.gl_diff) === 0;
  const [gl, diff] = [cfmt(gl_balance), cfmt(report.gl_diff)];
  return (
    <Panel>
      <Text style={kit.muted}>{t('mobile.inv2.cost.rep.total')}</Text>
      <Text style={s.total}>{unbroken(`${cfmt(report.total)} ₼`)}</Text>
      {!compared && <Text style={kit.muted}>{t('mobile.inv2.cost.rep.gl_filtered')}</Text>}
      {compared && (
        <Text style={[s.ledger, { color: agrees ? TINT.green.fg : colors.danger }]}>
          {unbroken(agrees ? t('mobile.inv2.cost.rep.gl_ok', { gl }) : t('mobile.inv2.cost.rep.gl_diff', { gl, diff }))}
        </Text>
      )}
      {compared && !agrees && may && (
        <Button label={t('mobile.inv2.cost.rep.reconcile')} busy={busy} onPress={onReconcile} />
      )}
      {notice !== '' && <Text style={kit.muted}>{notice}</Text>}
    </Panel>
  );
}

function ValueRow({ row }: { row: ValuationRow }) {
  const { t } = useTranslation();
  const link = useLink();
  const { product_id, name, method, qty, unit_cost, value, category, flag } = row;
  const cost = `${methodText(method, t)} · ${cqty(qty)} × ${cfmt(unit_cost)}`;
  return (
    <ListRow
      icon="cube-outline"
      tint={flag ? 'orange' : 'green'}
      title={name}
      lines={3}
      subtitle={category ? `${cost} · ${category}` : cost}
      badge={flag ? { label: t(`mobile.inv2.cost.rep.flag_${flag}`), tone: 'orange' } : null}
      value={cfmt(value)}
      valueColor={costNumber(value) < 0 ? colors.danger : undefined}
      onPress={link({ pathname: '/manage/inventory/catalog/cost/[id]', params: { id: product_id } })}
    />
  );
}

const s = StyleSheet.create({
  none: { ...kit.muted, flex: 1, padding: 32, textAlign: 'center', backgroundColor: colors.bg },
  total: { ...kit.heading, fontSize: 26 },
  ledger: { ...kit.text, fontWeight: '500' },
});
