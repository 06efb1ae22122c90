import { useDeferredValue, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type FlatList, Text, View } from 'react-native';
import { shareCsv } from '@/core/csv';
import { today } from '@/ui/days';
import { ErrorLine } from '@/ui/errorLine';
import { Figure, Figures } from '@/ui/figure';
import { money, NONE, serverQty } from '@/ui/format';
import { FooterButton, Locked } from '@/ui/formScreen';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { TickLine } from '@/ui/tickBox';
import { useAction } from '@/ui/useAction';
import { useLink } from '@/ui/useLink';
import { useRecord } from '@/ui/useRecord';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { linesOf, orderPicked, orderTerms, proposalTable, usePicks } from '@/workspaces/avto/part/proposal';
import { ProposalCard } from '@/workspaces/avto/part/proposalCard';
import { type DraftOrder, fetchProposal, type Proposal, type ProposalRow } from '@/workspaces/avto/parts';
import { useBasketCount } from '@/workspaces/avto/partsBasket';

/** What has to be ordered again: the buyer corrects the proposal and makes draft orders of it. */
export default function PartsOrder() {
  const { t } = useTranslation();
  const page = useRef<FlatList>(null);
  const count = useBasketCount();
  const [all, setAll] = useState(false);
  const [created, setCreated] = useState<readonly DraftOrder[] | null>(null);
  const record = useRecord(() => fetchProposal(all), {
    question: String(all),
    errorText: avtoErr,
    terms: (proposal) => orderTerms(proposal.rows, usePicks.getState()),
    stays: true,
  });
  const table = useAction(avtoErr);
  const rows = record.data?.rows ?? [];
  const order = () =>
    record.act(
      'order',
      (now) => orderPicked(now.rows),
      (orders) => {
        setCreated(orders);
        page.current?.scrollToOffset({ offset: 0, animated: false }); // what has come of it stands above the parts
      },
    );
  const share = () =>
    table.run('csv', () =>
      shareCsv(`hisse-techizati-${today()}`, proposalTable(rows, usePicks.getState()), { quoteAll: true }),
    );
  return (
    <View style={kit.page}>
      <Locked on={record.sending}>
        <ListFrame
          ref={page}
          items={record.data?.rows ?? null}
          keyOf={(row) => row.product_id}
          row={(row) => <ProposalCard row={row} />}
          error={record.error ?? table.error}
          errorAbove
          empty={t('partsA.nothing_to_order')}
          refreshing={record.refreshing}
          onRefresh={() => record.reload(true)}
          head={
            <>
              <AvtoTabs active="p_order" basket={count} />
              {record.data && <Kpis kpis={record.data.kpis} />}
              {created && <Created orders={created} />}
              <View style={kit.row}>
                <View style={kit.fill}>
                  <SectionLabel>{t('partsA.proposal')}</SectionLabel>
                </View>
                {rows.length > 0 && (
                  <Tap onPress={share} style={[kit.row, { gap: 4 }]}>
                    <Icon name="file-excel-outline" size={20} color={colors.primary} />
                    <Text style={kit.link}>Excel</Text>
                  </Tap>
                )}
              </View>
              <TickLine label={t('partsA.show_all')} on={all} onChange={setAll} />
              <Text style={kit.muted}>{t('partsA.rule')}</Text>
            </>
          }
        />
      </Locked>
      {record.refusal && (
        <View style={{ paddingHorizontal: 16, paddingVertical: 8 }}>
          <ErrorLine text={record.refusal} />
        </View>
      )}
      {rows.length > 0 && <OrderButton rows={rows} busy={record.busy !== null} onPress={order} />}
    </View>
  );
}

type ButtonProps = { rows: readonly ProposalRow[]; busy: boolean; onPress: () => Promise<unknown> };

function OrderButton({ rows, busy, onPress }: ButtonProps) {
  const { t } = useTranslation();
  const lines = linesOf(rows, useDeferredValue(usePicks())); // of thousands of parts: what is typed shows first
  const n = new Set(lines.map((line) => line.supplier_id)).size;
  return <FooterButton label={t('partsA.create_pos', { n })} disabled={n === 0} busy={busy} onPress={onPress} />;
}

function Kpis({ kpis }: { kpis: Proposal['kpis'] }) {
  const { t } = useTranslation();
  const { stock_value, turnover, dead_stock_value, dead_stock_days: d, dead_stock_items: n, fill_rate_pct } = kpis;
  return (
    <Figures across={2}>
      <Figure label={t('partsA.kpi_stock_value')} value={money(stock_value)} sub={t('partsA.at_cost')} />
      <Figure
        label={t('partsA.kpi_turnover')}
        value={turnover === null ? NONE : `${serverQty(turnover)}×`}
        sub={t('partsA.per_year')}
      />
      <Figure label={t('partsA.kpi_dead')} value={money(dead_stock_value)} sub={t('partsA.dead_sub', { d, n })} />
      <Figure
        label={t('partsA.kpi_fill')}
        value={fill_rate_pct === null ? NONE : `${serverQty(fill_rate_pct)}%`}
        sub={t('partsA.fill_sub')}
      />
    </Figures>
  );
}

function Created({ orders }: { orders: readonly DraftOrder[] }) {
  const { t } = useTranslation();
  const open = useLink()('/manage/purchasing');
  return (
    <Notice tone="green">
      {orders.map(({ doc_no, lines: n }) => (
        <Text key={doc_no} style={kit.strong}>{`✓ ${doc_no} · ${t('partsA.lines_n', { n })}`}</Text>
      ))}
      <Text style={kit.text}>{t('mobile.avto.po_drafts')}</Text>
      {open && (
        <Tap role="link" onPress={open}>
          <Text style={kit.link}>{t('mobile.avto.open_purchasing')}</Text>
        </Tap>
      )}
    </Notice>
  );
}
