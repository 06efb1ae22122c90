import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ToggleRow } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { GroupedList, numbered } from '@/ui/groupedList';
import { MovementRow } from '@/ui/movementRow';
import { Panel } from '@/ui/panel';
import { type PickerOption, SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { fetchProductTimeline, type ProductMovement } from '@/workspaces/archive/archive';
import { SourceMark, useKindLabel, useOpenDocument } from '@/workspaces/archive/kit';
import { placesOf, shownPrice } from '@/workspaces/archive/timeline';

const PAGE = 100;

async function load(id: string, withArchive: boolean, place: string, offset: number) {
  const { items, total } = await fetchProductTimeline(id, withArchive, place, { offset, limit: PAGE });
  return { items: numbered(items, offset), total };
}

/** Everything that has come to and gone from a product's stock, with the balance after it. */
export default function ProductMovementsScreen() {
  const { t, i18n } = useTranslation();
  const { id, name } = useParams<{ id: string; name?: string }>();
  const [withArchive, setWithArchive] = useState(true);
  const [chosen, setChosen] = useState<{ place: string; places: PickerOption[] } | null>(null);
  const place = chosen?.place ?? '';
  const list = usePaged((offset) => load(id, withArchive, place, offset), `${id} ${withArchive} ${place}`, {
    focus: false,
  });
  // The rows of one place name no other, so its neighbours stay those of the list that it was chosen from.
  const places = chosen?.places ?? placesOf(list.items?.slice(0, PAGE).map(({ row }) => row) ?? [], i18n.language);
  return (
    <GroupedList
      list={list}
      keyOf={({ at }) => String(at)}
      row={({ row }, first) => <Movement row={row} first={first} />}
      lookOf={({ row }) => ({ tint: row.source === 'unexplained' ? 'orange' : undefined })}
      head={
        <>
          {name && <Text style={kit.heading}>{name}</Text>}
          <Panel>
            <SelectField
              title={t('mobile.arch3.tl.place')}
              options={[{ id: null, label: t('mobile.arch3.tl.all_places') }, ...places]}
              selectedId={chosen?.place ?? null}
              onSelect={(picked) => setChosen(picked === null ? null : { place: picked, places })}
            />
            <ToggleRow title={t('mobile.arch3.include')} value={withArchive} onChange={setWithArchive} />
            <Text style={kit.muted}>{t('mobile.arch3.tl.note')}</Text>
          </Panel>
        </>
      }
    />
  );
}

function Movement({ row, first }: { row: ProductMovement; first: boolean }) {
  const kindLabel = useKindLabel();
  const openDocument = useOpenDocument();
  const seesCost = useAuthStore((session) => hasPerm(session.claims, 'inventory.cost.view'));
  return (
    <MovementRow
      first={first}
      title={joined(kindLabel(row.reason), row.ref_doc_no)}
      notes={[
        joined(row.location_name, row.counterparty),
        row.from_name && row.to_name ? `${row.from_name} → ${row.to_name}` : null,
        row.source === 'unexplained' ? '—' : fmtDateTime(row.ts),
      ]}
      mark={<SourceMark source={row.source} />}
      out={row.direction !== 'in'}
      quantity={row.qty}
      price={shownPrice(row, seesCost)}
      balance={row.balance}
      onPress={openDocument(row.archive_document_id)}
    />
  );
}
