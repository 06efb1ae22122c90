import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { decimal, fmtDate, joined, money, NONE } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import {
  fetchGiftMargin,
  fetchGiftReport,
  GIFT_DIRECTIONS,
  GIFT_GROUPS,
  type GiftDirection,
  type GiftGroup,
  type GiftLine,
} from '@/workspaces/reports/gifts';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { PeriodBar, useReportDays } from '@/workspaces/reports/report/periodBar';
import { Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow, moodOf } from '@/workspaces/reports/report/rows';
import { useReport } from '@/workspaces/reports/report/useReport';

const VIEWS = ['gifts', 'margin'] as const;

/** Goods that were given or had free of charge, and what they leave of each product's margin. */
export default function GiftReport() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const costs = useAuthStore(({ claims }) => hasPerm(claims, 'inventory.cost.view'));
  const [chosen, setView] = useState<(typeof VIEWS)[number]>('gifts');
  const [days, setDays] = useReportDays('this_month');
  const [direction, setDirection] = useState<GiftDirection | null>(null);
  const [group_by, setGroup] = useState<GiftGroup>('customer');

  const view = costs ? chosen : 'gifts';
  const gifts = useReport(
    { ...days, direction: direction ?? ('all' as const), group_by },
    view === 'gifts' ? fetchGiftReport : null,
  );
  const margin = useReport(days, view === 'margin' ? fetchGiftMargin : null);
  const { data, asked } = gifts;
  const groupText = (by: GiftGroup) => t(`mobile.rep3.gift_by_${by}`);
  const figure = (n: Parameters<typeof numberOf>[0], text: typeof qty) => (numberOf(n) === 0 ? NONE : text(n));
  return (
    <ReportPage
      report={view === 'gifts' ? gifts : margin}
      filters={
        <>
          {costs && (
            <ChipSet
              tabs
              look="segment"
              options={VIEWS}
              value={view}
              onChange={setView}
              labelOf={(one) => t(`mobile.rep3.gift_tab_${one}`)}
            />
          )}
          <PeriodBar value={days} onChange={setDays} presets={['this_month', 'last_month']} />
          {view === 'gifts' && (
            <>
              <Pick
                label={t('mobile.rep3.gift_direction')}
                options={GIFT_DIRECTIONS.map((id) => ({ id, label: t(`mobile.rep3.gift_dir_${id}`) }))}
                value={direction}
                onChange={(id) => setDirection(id as GiftDirection | null)}
              />
              <ChipSet look="tint" options={GIFT_GROUPS} value={group_by} onChange={setGroup} labelOf={groupText} />
            </>
          )}
        </>
      }
    >
      {view === 'gifts' && data && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.gift_given_qty')} value={qty(data.given_qty)} />
            {data.given_cost !== null && (
              <Kpi label={t('mobile.rep3.gift_given_cost')} value={money(data.given_cost)} tone="out" />
            )}
            <Kpi label={t('mobile.rep3.gift_given_value')} value={money(data.given_list_value)} />
            <Kpi label={t('mobile.rep3.gift_received_qty')} value={qty(data.received_qty)} />
            <Kpi label={t('mobile.rep3.gift_received_value')} value={money(data.received_list_value)} tone="in" />
          </Kpis>
          {data.groups.length > 0 && (
            <Rows
              title={groupText(asked.group_by)}
              rows={data.groups}
              row={(one, first) => (
                <FactRow
                  first={first}
                  title={one.key}
                  value={money(one.list_value)}
                  facts={[[t('mobile.rep3.qty'), qty(one.qty)], costs && [t('mobile.rep3.cost'), money(one.cost)]]}
                />
              )}
            />
          )}
          <Rows
            title={t('mobile.rep3.gift_lines')}
            rows={data.rows}
            row={(one, first) => (
              <GiftRow of={one} first={first} costs={costs} onPress={open(one.doc_kind, one.doc_id)} />
            )}
            empty={t('mobile.rep3.gift_empty')}
          />
        </>
      )}
      {view === 'margin' && margin.data && (
        <>
          <Rows
            rows={margin.data}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.product_name || NONE}
                value={money(one.margin)}
                tone={moodOf(numberOf(one.margin))}
                facts={[
                  [t('mobile.rep3.gm_sold_qty'), qty(one.sold_qty)],
                  [t('mobile.rep3.gm_revenue'), money(one.revenue_net)],
                  [t('mobile.rep3.gm_sales_cost'), money(one.sales_cost)],
                  [t('mobile.rep3.gm_gift_qty'), figure(one.gift_qty, qty)],
                  [t('mobile.rep3.gm_gift_cost'), figure(one.gift_cost, money)],
                  ['%', one.margin_pct === null ? NONE : `${decimal(one.margin_pct)}%`],
                ]}
              />
            )}
            empty={t('mobile.rep3.gift_empty')}
          />
          <Text style={kit.muted}>{t('mobile.rep3.gm_hint')}</Text>
        </>
      )}
    </ReportPage>
  );
}

type GiftRowProps = { of: GiftLine; first: boolean; costs: boolean; onPress?: () => void };

function GiftRow({ of, first, costs, onPress }: GiftRowProps) {
  const { t } = useTranslation();
  const back = numberOf(of.returned_qty) > 0 ? ` (−${qty(of.returned_qty)})` : '';
  return (
    <FactRow
      first={first}
      title={of.product_name || NONE}
      sub={joined(fmtDate(of.date), of.doc_no, of.party_name, of.reason, of.rep_name)}
      badge={
        <Pill
          label={codeText('mobile.rep3.gift_dir_', of.direction)}
          tone={of.direction === 'given' ? 'pink' : 'green'}
        />
      }
      value={money(of.list_value)}
      facts={[
        [t('mobile.rep3.qty'), qty(of.qty) + back],
        costs && [t('mobile.rep3.cost'), money(of.cost)],
        of.gift_mode === 'none' && [t('mobile.rep3.gift_mode'), t('mobile.rep3.gift_mode_none')],
        of.not_on_po && [t('mobile.rep3.gift_mode'), t('mobile.rep3.gift_not_on_po')],
      ]}
      onPress={onPress}
    />
  );
}
