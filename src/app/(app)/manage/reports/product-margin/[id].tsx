import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { tell } from '@/ui/dialog';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import type { Chosen } from '@/ui/listField';
import { Rows } from '@/ui/longPage';
import { dec, dotted, numberOf } from '@/ui/numbers';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { usePmFilters } from '@/workspaces/reports/margin/filterStore';
import { draftOrder, useDrafted, useMayOrder } from '@/workspaces/reports/margin/ordering';
import { buyersOf, CLASS_TONE, documentsOf, monthText } from '@/workspaces/reports/margin/rules';
import { SaleDocumentRow, SaleLineRow } from '@/workspaces/reports/margin/saleLines';
import { StockPanel } from '@/workspaces/reports/margin/stockPanel';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { fetchPmDetail, makeCallList, type PmDetail, pmOptions } from '@/workspaces/reports/productMargin';
import { pct, qty } from '@/workspaces/reports/report/format';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow, moodOf } from '@/workspaces/reports/report/rows';

const VIEWS = ['lines', 'docs'] as const;

/** One product: what it earned, who bought it, how long it lasts, and how much of it to order. */
export default function ProductMarginDetail() {
  const { t, i18n } = useTranslation();
  const { id = '' } = useParams();
  const f = usePmFilters((store) => store.f);
  const open = useOpenDocument();
  const options = useShared(pmOptions, { focus: true });
  const [view, setView] = useState<(typeof VIEWS)[number]>('lines');

  // An answer brings what the server suggests to order. What was typed since it was asked for stays.
  const asked = useRef(0);
  const [typed, setTyped] = useState({ text: '', at: 0 });
  const load = async () => {
    const at = ++asked.current;
    return { ...(await fetchPmDetail(id, f)), at };
  };
  const report = useFresh(load, { question: JSON.stringify([id, f]) });
  const { data } = report;
  useHeader(data ? { title: data.product.name } : {});
  const suggested = numberOf(data?.stock.suggested) > 0 ? dec(data?.stock.suggested) : '';
  const text = data && typed.at < data.at ? suggested : typed.text;

  const [asks, setAsks] = useState(false);
  const [supplier, setSupplier] = useState<Chosen | null>(null);
  const ordering = useRecord(null, { title: t('mobile.rep3.pm.po_failed') });
  const [ordered, setOrdered] = useState(0); // the answer by which was ordered: its advice is taken
  const showDraft = useDrafted(() => setAsks(true));
  const drafted: typeof showDraft = (draft) => {
    if (draft) {
      setOrdered(asked.current);
      report.reload();
    }
    showDraft(draft);
  };
  const { asks: looks, mayOrder } = useMayOrder();
  const order = async () => {
    if (await mayOrder(id))
      await ordering.act('order', () => draftOrder(id, dotted(text), asks ? supplier?.id : undefined), drafted);
  };
  const calling = useRecord(null, { title: t('mobile.rep3.pm.calls_failed') });
  const call = (customers: PmDetail['lost_customers']) =>
    calling.act(
      'call',
      () =>
        makeCallList(
          id,
          customers.map((one) => one.customer_id),
        ),
      ({ created, skipped }) => tell(t('mobile.rep3.pm.calls_done', { n: created, s: skipped })),
    );

  const costs = data?.with_cost ?? false;
  const month = (of: string) => monthText(of, i18n.language);
  const buyers = buyersOf(data?.customers ?? []);
  const lines = {
    title: t('mobile.rep3.pm.lines'),
    empty: t('mobile.rep3.pm.no_sales'),
    head: (
      <ChipSet options={VIEWS} value={view} onChange={setView} labelOf={(one) => t(`mobile.rep3.pm.view_${one}`)} />
    ),
  };
  return (
    <ReportPage
      report={{ ...report, reload: (pull) => Promise.all([report.reload(pull), options.reload()]) }}
      filters={<Text style={kit.muted}>{`${fmtDate(f.date_from)} – ${fmtDate(f.date_to)}`}</Text>}
    >
      {data && (
        <>
          <Figures of={data} />
          <Rows
            title={t('mobile.rep3.pm.months_chart')}
            rows={[...data.months, data.forecast]}
            bar={(one) =>
              'open' in one
                ? {
                    label: one.open ? t('mobile.rep3.pm.month_open', { month: month(one.month) }) : month(one.month),
                    value: numberOf(one.qty),
                    text: joined(qty(one.qty), money(one.sales)),
                  }
                : {
                    label: `${month(one.month)}*`,
                    value: numberOf(one.qty),
                    text: one.qty === null ? '?' : qty(one.qty),
                    highlight: true,
                  }
            }
            foot={<Text style={kit.muted}>{t('mobile.rep3.pm.months_hint')}</Text>}
          />
          <StockPanel
            of={data}
            order={
              options.data?.can_po
                ? {
                    ...{ text, asks, supplier, taken: data.at <= ordered },
                    busy: looks !== null || ordering.busy !== null,
                    onChange: (text) => setTyped({ text, at: asked.current }),
                    onSupplier: setSupplier,
                    onOrder: order,
                  }
                : undefined
            }
          />
          <Rows
            title={t('mobile.rep3.pm.who_bought')}
            rows={buyers.shown}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name || t('mobile.rep3.pm.retail')}
                sub={t('mobile.rep3.pm.c_last', { date: fmtDate(one.last) })}
                value={money(one.sales)}
                facts={[
                  [t('mobile.rep3.pm.c_qty'), qty(one.qty)],
                  costs && [t('mobile.rep3.pm.c_margin'), money(one.margin)],
                ]}
                onPress={open('customer', one.customer_id)}
              />
            )}
            empty={NONE}
            foot={
              buyers.others && (
                <FactRow
                  title={t('mobile.rep3.pm.other_customers', { count: buyers.others.count })}
                  value={money(buyers.others.sales)}
                  facts={[[t('mobile.rep3.pm.c_qty'), qty(buyers.others.qty)]]}
                />
              )
            }
          />
          <Rows
            title={t('mobile.rep3.pm.lost')}
            rows={data.lost_customers}
            row={(one, first) => (
              <FactRow
                first={first}
                title={one.name}
                sub={t('mobile.rep3.pm.c_last', { date: fmtDate(one.last) })}
                value={t('mobile.rep3.pm.pcs', { qty: qty(one.qty) })}
                onPress={open('customer', one.customer_id)}
              />
            )}
            empty={t('mobile.rep3.pm.no_lost')}
            foot={
              <>
                <Text style={kit.muted}>{t('mobile.rep3.pm.lost_hint')}</Text>
                {data.lost_customers.length > 0 && (
                  <Button
                    look="soft"
                    icon="phone-outline"
                    label={t('mobile.rep3.pm.call_list')}
                    onPress={() => call(data.lost_customers)}
                  />
                )}
              </>
            }
          />
          {view === 'lines' ? (
            <Rows
              {...lines}
              rows={data.lines}
              row={(one, first) => (
                <SaleLineRow of={one} first={first} costs={costs} onPress={open('sale', one.sale_id)} />
              )}
            />
          ) : (
            <Rows
              {...lines}
              rows={documentsOf(data.lines)}
              row={(one, first) => (
                <SaleDocumentRow of={one} first={first} costs={costs} onPress={open('sale', one.sale_id)} />
              )}
            />
          )}
        </>
      )}
    </ReportPage>
  );
}

function Figures({ of: { row, with_cost } }: { of: PmDetail }) {
  const { t } = useTranslation();
  const [back, gifts] = [numberOf(row?.ret_qty), numberOf(row?.gift_qty)];
  const change = row?.change_pct ?? null;
  return (
    <Kpis>
      <Kpi
        wide
        label={t('mobile.rep3.pm.k_sales')}
        value={money(row?.sales ?? 0)}
        tone={change === null ? null : moodOf(numberOf(change))}
        sub={change === null ? undefined : pct(change, true)}
      />
      {with_cost && (
        <>
          <Kpi label={t('mobile.rep3.pm.k_margin')} value={money(row?.margin ?? 0)} />
          <Kpi label={t('mobile.rep3.pm.k_margin_pct')} value={pct(row?.margin_pct)} />
        </>
      )}
      <Kpi
        label={t('mobile.rep3.pm.k_qty')}
        value={qty(row?.qty ?? 0)}
        sub={joined(
          back !== 0 && t('mobile.rep3.pm.returned', { qty: qty(back) }),
          gifts !== 0 && `${t('mobile.rep3.pm.c_gift_qty')}: ${qty(gifts)}`,
        )}
      />
      <Kpi label={t('mobile.rep3.pm.k_customers')} value={String(row?.customers ?? 0)} />
      {with_cost && row?.group && (
        <Kpi
          label={t('mobile.rep3.pm.c_group')}
          value={joined(t(`mobile.rep3.pm.group.${row.group}`), row.abc || NONE)}
          tone={CLASS_TONE[row.group]}
        />
      )}
    </Kpis>
  );
}
