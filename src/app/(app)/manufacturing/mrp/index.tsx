import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Bin } from '@/ui/bin';
import { ask } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { ChoiceChips } from '@/ui/form';
import { joined, NONE, serverQty } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Grouped } from '@/ui/groupedList';
import { HeaderSquare } from '@/ui/header';
import { InnerRow } from '@/ui/innerRow';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { toggledSet } from '@/ui/toggled';
import { useHeader } from '@/ui/useHeader';
import { useRecord, useRowAction } from '@/ui/useRecord';
import { mfgErr } from '@/workspaces/manufacturing/errors';
import {
  deleteReorderRule,
  fetchMrp,
  fetchReorderRules,
  generateReorderPos,
  type MrpRequirement,
  type MrpSummary,
  type ReorderRule,
} from '@/workspaces/manufacturing/mrp';
import { TickRow } from '@/workspaces/manufacturing/plan/tickRow';

const TABS = ['requirements', 'rules'] as const;

/** Whether it can be ordered: by whom is known, and nobody has done so yet. */
const isEligible = (row: MrpRequirement) =>
  !!row.preferred_supplier_id && !row.has_open_po && numberOf(row.suggested_qty) > 0;
const load = async () => {
  const [summary, rules] = await Promise.all([fetchMrp(), fetchReorderRules()]);
  return { summary, rules };
};
/** Of each rule that is ordered for: how much, from whom, and whether that is still to be done. */
const termsOf = ({ rows }: MrpSummary, ids: ReadonlySet<string>) =>
  rows
    .filter(({ rule_id }) => ids.has(rule_id))
    .map((row) => [row.rule_id, numberOf(row.suggested_qty), row.preferred_supplier_id, isEligible(row)]);

/** What has fallen below its minimum, and the rules that say so. */
export default function Mrp() {
  const { t } = useTranslation();
  const router = useRouter();
  const orders = useAuthStore(({ claims }) => hasPerm(claims, 'po.write'));
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.settings.manage'));
  const [tab, setTab] = useState<(typeof TABS)[number]>('requirements');
  const [ticks, setTicks] = useState<ReadonlySet<string>>(new Set());
  const [made, setMade] = useState<string | null>(null);
  const record = useRecord(load, { errorText: mfgErr, terms: ({ summary }) => termsOf(summary, ticks) });
  const { data } = record;
  useHeader({
    headerRight: () => (
      <HeaderSquare icon="sitemap-outline" label="MRP" onPress={() => router.navigate('/manufacturing/mrp/run')} />
    ),
  });
  const rows = data?.summary.rows ?? [];
  const eligible = rows.filter(isEligible);
  const chosen = eligible.filter(({ rule_id }) => ticks.has(rule_id)).map(({ rule_id }) => rule_id);
  const order = () => {
    setMade(null);
    return record.act(
      'order',
      () => generateReorderPos(chosen),
      (count) => {
        setTicks(new Set());
        setMade(count === null ? t('mobile.mfg2.m1.mrp.pos_there') : t('mobile.mfg2.m1.mrp.pos_created', { count }));
      },
    );
  };
  const frame = {
    gap: 0,
    error: record.error,
    errorAbove: true,
    refreshing: record.refreshing,
    onRefresh: () => record.reload(true),
    head: (
      <>
        {tab === 'rules' && manages && <AddButton label={t('mobile.hubu.mrp_rule_new')} to="/manufacturing/mrp/rule" />}
        {made && <Notice tone="green" text={made} onClose={() => setMade(null)} />}
        {data && <Summary summary={data.summary} eligible={eligible.length} />}
        <ChoiceChips
          options={TABS}
          selected={tab}
          onSelect={setTab}
          labelOf={(name) => t(`mobile.mfg2.m1.mrp.${name}`)}
        />
      </>
    ),
  };
  return (
    <View style={kit.page}>
      {tab === 'rules' ? (
        <ListFrame
          {...frame}
          items={data?.rules ?? null}
          keyOf={({ id }) => id}
          empty={t('mobile.mfg2.m1.mrp.no_rules')}
          row={(rule) => (
            <Grouped first={rule === data?.rules[0]} last={rule === data?.rules.at(-1)}>
              <RuleRow rule={rule} first={rule === data?.rules[0]} deletes={manages} reload={record.reload} />
            </Grouped>
          )}
        />
      ) : (
        <ListFrame
          {...frame}
          items={data && rows}
          keyOf={({ rule_id }) => rule_id}
          empty={t('mobile.mfg2.m1.mrp.all_ok')}
          row={(row) => (
            <Grouped first={row === rows[0]} last={row === rows.at(-1)}>
              <Requirement
                row={row}
                first={row === rows[0]}
                ticks={orders}
                on={chosen.includes(row.rule_id)}
                onTick={() => setTicks(toggledSet(ticks, row.rule_id))}
              />
            </Grouped>
          )}
        />
      )}
      {record.refusal && <Notice tone="red" text={record.refusal} onClose={() => record.refuse(null)} />}
      {tab === 'requirements' && orders && rows.length > 0 && (
        <FooterButton
          icon="cart-plus"
          label={`${t('mobile.mfg2.m1.mrp.generate')} (${chosen.length})`}
          disabled={chosen.length === 0}
          busy={record.busy !== null}
          onPress={order}
        />
      )}
    </View>
  );
}

function Summary({ summary, eligible }: { summary: MrpSummary; eligible: number }) {
  const { t } = useTranslation();
  const { tracked, below_min } = summary;
  return (
    <Figures across={3}>
      <Figure label={t('mobile.mfg2.m1.mrp.tracked')} value={String(tracked)} />
      <Figure
        label={t('mobile.mfg2.m1.mrp.below_min')}
        value={String(below_min)}
        color={below_min > 0 ? TINT.orange.fg : undefined}
      />
      <Figure
        label={t('mobile.mfg2.m1.mrp.eligible')}
        value={String(eligible)}
        color={eligible > 0 ? TINT.green.fg : undefined}
      />
    </Figures>
  );
}

function useLimits() {
  const { t } = useTranslation();
  return ({ min_level, max_level }: Pick<ReorderRule, 'min_level' | 'max_level'>) =>
    `${t('mobile.mfg2.m1.mrp.min')} ${serverQty(min_level)} / ${t('mobile.mfg2.m1.mrp.max')} ${serverQty(max_level)}`;
}

type RowProps = { row: MrpRequirement; first: boolean; ticks: boolean; on: boolean; onTick: () => void };

function Requirement({ row, first, ticks, on, onTick }: RowProps) {
  const { t } = useTranslation();
  const limits = useLimits();
  return (
    <TickRow
      ticks={ticks}
      on={on}
      onTick={isEligible(row) ? onTick : undefined}
      first={first}
      title={row.product_name || NONE}
      subLines={4}
      sub={joined(
        `${t('mobile.mfg2.ro.on_hand')} ${serverQty(row.on_hand)}`,
        limits(row),
        row.supplier_name || t('mobile.mfg2.m1.mrp.no_supplier'),
        row.has_open_po && t('mobile.mfg2.m1.mrp.open_po'),
      )}
      value={numberOf(row.suggested_qty) > 0 ? `+${serverQty(row.suggested_qty)}` : undefined}
    />
  );
}

type RuleProps = { rule: ReorderRule; first: boolean; deletes: boolean; reload: () => unknown };

function RuleRow({ rule, first, deletes, reload }: RuleProps) {
  const { t } = useTranslation();
  const limits = useLimits();
  const { busy, act } = useRowAction(reload, { title: t('common.error'), row: rule, errorText: mfgErr });
  const name = rule.product_name || NONE;
  const drop = async () => {
    const title = t('common.delete');
    if (await ask({ title, message: name, yes: title, danger: true }))
      await act('delete', () => deleteReorderRule(rule));
  };
  return (
    <InnerRow
      first={first}
      title={name}
      subLines={3}
      sub={joined(rule.location_name || t('mobile.mfg2.m1.mrp.all_wh'), limits(rule), rule.supplier_name)}
      right={deletes && <Bin name={`${t('common.delete')}: ${name}`} disabled={busy !== null} onPress={drop} />}
    />
  );
}
