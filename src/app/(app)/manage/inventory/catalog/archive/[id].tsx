import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money, serverQty } from '@/ui/format';
import { GroupedList, numbered } from '@/ui/groupedList';
import { InnerRow } from '@/ui/innerRow';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useLink } from '@/ui/useLink';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { fetchProductArchive, type ProductArchiveLine } from '@/workspaces/archive/archive';
import { archStyles, statusLabel, TypeTiles, typeLabel } from '@/workspaces/archive/kit';

async function load(id: string, offset: number) {
  const page = await fetchProductArchive(id, { offset });
  return { ...page, items: numbered(page.items, offset) };
}

/** The archived documents that hold a product. */
export default function ProductArchiveScreen() {
  const { t } = useTranslation();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const list = usePaged((offset) => load(id, offset), id, { focus: false });
  return (
    <GroupedList
      list={list}
      keyOf={({ at }) => String(at)}
      row={({ row }, first) => <Line line={row} first={first} />}
      head={
        <>
          {name && <Text style={kit.heading}>{name}</Text>}
          <Text style={kit.muted}>{t('archive.read_only_note')}</Text>
          <TypeTiles
            items={(list.page?.totals ?? []).map((one) => ({
              key: one.doc_type,
              title: joined(typeLabel(one.doc_type), String(one.lines)),
              value: serverQty(one.quantity),
              sub: money(one.total),
            }))}
          />
        </>
      }
    />
  );
}

function Line({ line, first }: { line: ProductArchiveLine; first: boolean }) {
  const link = useLink();
  return (
    <InnerRow
      first={first}
      title={`${typeLabel(line.doc_type)} ${line.doc_no ?? ''}`}
      sub={joined(fmtDate(line.doc_date), line.counterparty_name)}
      right={
        <View style={archStyles.end}>
          <Text style={kit.amount}>{money(line.line_total)}</Text>
          <Text style={kit.muted}>{`${serverQty(line.quantity)} × ${money(line.price)}`}</Text>
        </View>
      }
      onPress={link({ pathname: '/archive/[id]', params: { id: line.document_id } })}
    >
      {line.status === 'draft' && <Pill tone="grey" label={statusLabel('draft')} />}
    </InnerRow>
  );
}
