import { Stack, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { GroupedList } from '@/ui/groupedList';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { fetchSupplierArchive } from '@/workspaces/archive/archive';
import { ArchiveRow, TypeChips, TypeTiles, typeLabel } from '@/workspaces/archive/kit';

export default function SupplierArchiveScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const [type, setType] = useState('');
  const list = usePaged((offset) => fetchSupplierArchive(id, type || null, { offset }), `${id} ${type}`, {
    focus: false,
  });
  const { page } = list;
  const [totals, setTotals] = useState(page?.totals ?? []); // they stay while another type loads
  if (page && page.totals !== totals) setTotals(page.totals);
  return (
    <>
      <Stack.Screen options={{ title: name || t('mobile.arch3.supplier_title') }} />
      <GroupedList
        list={list}
        keyOf={(doc) => doc.id}
        row={(doc, first) => <ArchiveRow doc={doc} first={first} />}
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
      />
    </>
  );
}
