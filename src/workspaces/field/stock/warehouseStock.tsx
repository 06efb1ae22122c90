import { type ReactNode, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { ownText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { joined, qty, serverQty, uom } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { type FieldInventoryPage, type FieldInventoryRow, fetchFieldInventory } from '../stock';
import { groupRows, type ProductStock } from './groups';
import { StockStamp } from './stamp';

const PAGE = 50;
const ALL = '';

type Loaded = { items: FieldInventoryRow[]; total?: number; count: number; as_of: string };

/** What the warehouses have, searched by the server. */
export function WarehouseStock({ head }: { head: ReactNode }) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const [warehouse, setWarehouse] = useState(ALL);
  const [places, setPlaces] = useState<FieldInventoryPage['warehouses']>([]);
  const asked = useDebounced(query.trim(), query.trim() ? 300 : 0);
  const question = JSON.stringify([asked, warehouse]);
  const asOf = useRef(''); // the oldest of the rows
  const next = useRef(new Map<string, number>()); // where the page after so many rows begins, as the server has said

  const load = async (known: number): Promise<Loaded> => {
    const offset = known && (next.current.get(`${question} ${known}`) ?? known);
    const page = await fetchFieldInventory({ q: asked, warehouseId: warehouse || undefined, offset, limit: PAGE });
    const { items, next_offset, total: count, as_of, warehouses } = page;
    const rows = known + items.length;
    if (next_offset !== null) next.current.set(`${question} ${rows}`, next_offset);
    if (known === 0) {
      setPlaces(warehouses);
      asOf.current = as_of;
    }
    return { items, total: next_offset === null ? 0 : undefined, count, as_of: asOf.current };
  };
  const { items, page, error, refreshing, loadingMore, reload, loadMore } = usePaged<FieldInventoryRow, Loaded>(
    load,
    question,
    { focus: false, errorText: ownText },
  );
  return (
    <ListFrame
      items={items && groupRows(items)}
      keyOf={({ key }) => key}
      row={(product) => <ProductRow product={product} />}
      head={
        <>
          {head}
          <SearchBox inset placeholder={t('mobile.field.stock_search')} value={query} onChangeText={setQuery} />
          {places.length > 1 && (
            <ChipSet
              options={[ALL, ...places.map(({ id }) => id)]}
              value={warehouse}
              onChange={setWarehouse}
              labelOf={(id) => (id === ALL ? t('mgrdash.all') : places.find((one) => one.id === id)?.name || id)}
              look="tint"
              scroll
            />
          )}
          {page?.as_of && <StockStamp asOf={page.as_of} count={page.count} ages />}
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.field.stock_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      onEnd={loadMore}
      more={loadingMore}
    />
  );
}

function ProductRow({ product: { rows, available, onHand } }: { product: ProductStock }) {
  const { t } = useTranslation();
  const [{ name, code, unit, warehouse_name, storage_location }] = rows;
  const several = rows.length > 1;
  const places = rows.map((row) => `${row.warehouse_name ?? ''} ${serverQty(row.available)}`.trim());
  return (
    <View style={[kit.card, kit.row, s.row]}>
      <View style={kit.fill}>
        <Text style={kit.strong} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted} numberOfLines={several ? 3 : 1}>
          {several ? joined(code, ...places) : joined(code, warehouse_name)}
        </Text>
        {!several && storage_location ? (
          <View style={s.bin}>
            <Icon name="map-marker-outline" size={15} color={colors.textMuted} />
            <Text style={kit.muted}>{storage_location}</Text>
          </View>
        ) : null}
      </View>
      <View style={s.figures}>
        <Text style={[s.qty, available <= 0 && { color: colors.danger }]}>
          {`${qty(available)} ${uom(unit)}`.trim()}
        </Text>
        <Text style={kit.muted}>{t('mobile.field.stock_available')}</Text>
        {onHand !== available && <Text style={kit.muted}>{t('mobile.field.stock_on_hand', { n: qty(onHand) })}</Text>}
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  row: { paddingHorizontal: 14, paddingVertical: 10 },
  bin: { flexDirection: 'row', alignItems: 'center', gap: 3 },
  figures: { alignItems: 'flex-end', maxWidth: '45%' },
  qty: { ...fonts.display, fontSize: 19, color: colors.text, fontVariant: ['tabular-nums'] },
});
