import { Stack, useLocalSearchParams, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ErrorLine } from '@/ui/errorLine';
import { fmtDate, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { usePaged } from '@/ui/usePaged';
import { fetchSupplierArchive } from '@/workspaces/archive/archive';
import { ArchiveRow, Grouped, MoreButton, TypeChips, TypeTiles, typeLabel } from '@/workspaces/archive/kit';

export default function SupplierArchiveScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name } = useLocalSearchParams<{ id: string; name?: string }>();
  const [type, setType] = useState('');
  const { items, total, page, error, moreError, refreshing, loadingMore, reload, loadMore } = usePaged(
    (offset) => fetchSupplierArchive(id, type || null, { offset }),
    `${id} ${type}`,
    { focus: false },
  );
  const [totals, setTotals] = useState(page?.totals ?? []); // they stay while another type loads
  if (page && page.totals !== totals) setTotals(page.totals);
  return (
    <>
      <Stack.Screen options={{ title: name || t('mobile.arch3.supplier_title') }} />
      <ListFrame
        items={items}
        keyOf={(doc) => doc.id}
        gap={0}
        row={(doc) => (
          <Grouped first={doc === items?.[0]} last={doc === items?.at(-1)}>
            <ArchiveRow doc={doc} first={doc === items?.[0]} />
          </Grouped>
        )}
        error={error}
        errorAbove
        empty={t('archive.empty')}
        refreshing={refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            <Text style={kit.muted}>{t('archive.read_only_note')}</Text>
            <TypeTiles
              items={totals.map((one) => ({
                key: one.doc_type,
                title: joined(typeLabel(one.doc_type), String(one.documents)),
                value: money(one.total),
                sub: one.first_date ? `${fmtDate(one.first_date)} – ${fmtDate(one.last_date)}` : undefined,
              }))}
              selected={type}
              onPick={(key) => setType(key === type ? '' : key)}
            />
            <TypeChips types={['purchase', 'purchase_return', 'payment_out']} value={type} onChange={setType} />
            <Tap onPress={() => router.navigate({ pathname: '/archive', params: { supplier_id: id } })}>
              <Text style={kit.link}>{t('mobile.arch3.open_full_list')}</Text>
            </Tap>
          </>
        }
        foot={
          <>
            {moreError && <ErrorLine text={moreError} />}
            <MoreButton shown={items?.length ?? 0} total={total} busy={loadingMore} onPress={loadMore} />
          </>
        }
      />
    </>
  );
}
