import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { Figures } from '@/ui/figure';
import { fmtDate, money, qty } from '@/ui/format';
import { ListRow, StatCard } from '@/ui/rows';
import { fetchGoodsReceived, type GoodsReceivedSummary } from '@/workspaces/purchasing/received';

export default function GoodsReceivedScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const [summary, setSummary] = useState<GoodsReceivedSummary | null>(null);
  const loadPage = async (offset: number) => {
    const page = await fetchGoodsReceived(offset);
    if (offset === 0) setSummary(page.summary ?? null);
    return page;
  };
  return (
    <DataList
      loadPage={loadPage}
      keyExtractor={(row) => row.id}
      header={
        summary && (
          <Figures across={2}>
            <StatCard
              icon="package-down"
              tint="green"
              value={String(summary.receipts_count)}
              label={t('mobile.pur2.gr.count')}
            />
            <StatCard
              icon="cash"
              tint="purple"
              value={money(summary.total_cost)}
              label={t('mobile.pur2.gr.total_cost')}
            />
          </Figures>
        )
      }
      searchText={(row) => [row.product_name, row.barcode, row.po_doc_no, row.supplier_name].filter(Boolean).join(' ')}
      emptyText={t('mobile.pur2.gr.empty')}
      renderItem={(row) => (
        <ListRow
          icon="package-down"
          tint="green"
          title={row.product_name}
          subtitle={[fmtDate(row.when), row.po_doc_no, row.supplier_name, row.location_name]
            .filter(Boolean)
            .join(' · ')}
          value={`${qty(Number(row.qty))} · ${money(row.total_cost)}`}
          onPress={row.po_id ? () => router.navigate(`/manage/purchasing/orders/${row.po_id}`) : undefined}
        />
      )}
    />
  );
}
