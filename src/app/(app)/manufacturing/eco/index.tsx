import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, NONE } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { type Eco, fetchEcos } from '@/workspaces/manufacturing/ecos';
import { ECO_TONE, ecoStatusText } from '@/workspaces/manufacturing/texts';

/** The orders to change recipes that are in use. */
export default function Ecos() {
  const { t } = useTranslation();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.eco', 'bom.create'));
  return (
    <DataList
      load={() => fetchEcos()}
      keyExtractor={({ id }) => id}
      searchText={({ eco_no, title, product_name }) => `${eco_no} ${title} ${product_name ?? ''}`}
      renderItem={(eco) => <Row eco={eco} />}
      emptyText={t('mobile.mfg2.ro.eco_empty')}
      add={writes ? { label: t('mobile.mfg2.pln.eco.new_title'), to: '/manufacturing/eco/new' } : null}
    />
  );
}

function Row({ eco }: { eco: Eco }) {
  const router = useRouter();
  const { id, bom_label, new_bom_label } = eco;
  const tone = toneOf(ECO_TONE, eco.status);
  return (
    <ListRow
      icon="swap-horizontal"
      tint={tone}
      title={joined(eco.eco_no, eco.title)}
      subLines={4}
      subtitle={joined(
        eco.product_name,
        (bom_label || new_bom_label) && `${bom_label || NONE} → ${new_bom_label || NONE}`,
        fmtDate(eco.created_at),
      )}
      badge={{ label: ecoStatusText(eco.status), tone }}
      onPress={() => router.navigate({ pathname: '/manufacturing/eco/[id]', params: { id } })}
    />
  );
}
