import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { decimal, joined, NONE } from '@/ui/format';
import { FilterChips } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { type BomRow, fetchBoms } from '@/workspaces/manufacturing/boms';
import { BOM_TONE, bomStatusText } from '@/workspaces/manufacturing/texts';

const FILTERS = ['all', 'draft', 'active', 'archived'] as const;

/** The recipes by which the company makes its products. */
export default function Boms() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<(typeof FILTERS)[number]>('all');
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'bom.create'));
  return (
    <DataList
      key={status}
      load={() => fetchBoms(status === 'all' ? {} : { status })}
      keyExtractor={({ id }) => id}
      searchText={({ bom_no, product_name, name }) => `${bom_no} ${product_name ?? ''} ${name}`}
      renderItem={(bom) => <Row bom={bom} />}
      emptyText={t('mobile.mfg2.bom.empty')}
      add={writes ? { label: t('mobile.mfg2.m1.bom.new'), to: '/manufacturing/boms/new' } : null}
      header={
        <FilterChips
          options={FILTERS.map((key) => ({ key, label: key === 'all' ? t('mobile.mfg2.all') : bomStatusText(key) }))}
          value={status}
          onChange={setStatus}
        />
      }
    />
  );
}

function Row({ bom }: { bom: BomRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, estimated_cost_per_unit: cost } = bom;
  return (
    <ListRow
      icon="file-tree-outline"
      tint="blue"
      title={joined(bom.product_name || NONE, bom.is_default && t('mobile.mfg2.bom.default'))}
      subtitle={joined(
        `${bom.bom_no} · v${bom.version}`,
        bom.name,
        t('mobile.mfg2.bom.components_n', { count: bom.line_count }),
      )}
      subLines={3}
      value={cost === null ? undefined : `${decimal(cost, 4)} ₼`}
      badge={{ label: bomStatusText(bom.status), tone: toneOf(BOM_TONE, bom.status) }}
      onPress={() => router.navigate({ pathname: '/manufacturing/boms/[id]', params: { id } })}
    />
  );
}
