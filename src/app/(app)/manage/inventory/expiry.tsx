import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { GoodsSearchBox } from '@/ui/form';
import { fmtDate, joined, serverQty } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { PlaceField } from '@/ui/placeField';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { lotPlaces, shownLots } from '@/workspaces/inventory/expiry';
import { type ExpiryRow, fetchExpiry } from '@/workspaces/inventory/stock';

const WINDOWS = [7, 30, 60, 90, 180] as const;

/** What has run out of date, and what will soon. */
export default function ExpiryScreen() {
  const { t } = useTranslation();
  const [days, setDays] = useState<(typeof WINDOWS)[number]>(30);
  const [place, setPlace] = useState<{ id: string; name: string } | null>(null);
  const [query, setQuery] = useState('');
  const { data, error, refreshing, reload } = useFresh(() => fetchExpiry(days), {
    question: String(days),
    focus: false,
  });
  const shown = data && shownLots(data, place?.id, query);
  const places = lotPlaces(data ?? [], place);
  return (
    <ListFrame
      items={shown}
      keyOf={(row) => joined(row.product_id, row.location_id, row.lot_no, row.expiry_date)}
      row={(row) => <Lot row={row} />}
      head={
        <>
          <Text style={kit.muted}>{t('expiry.within_days')}</Text>
          <ChipSet
            options={WINDOWS}
            value={days}
            onChange={setDays}
            labelOf={(count) => t('mobile.inv2.exp.days', { count })}
            look="tint"
            scroll
          />
          {(places.length > 1 || place) && (
            <PlaceField
              title={t('expiry.col_location')}
              places={places}
              all={t('inventory.filter_all')}
              value={place?.id ?? null}
              onChange={(id) => setPlace(places.find((one) => one.id === id) ?? null)}
            />
          )}
          <GoodsSearchBox inset placeholder={t('mobile.mgmt.catalog_search')} value={query} onChangeText={setQuery} />
          {shown && <Text style={kit.muted}>{t('expiry.row_count', { count: shown.length })}</Text>}
        </>
      }
      error={data?.length ? null : error}
      empty={t('expiry.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

function Lot({ row }: { row: ExpiryRow }) {
  const { t } = useTranslation();
  const router = useRouter();
  const expired = row.status === 'expired';
  return (
    <ListRow
      icon="calendar-alert"
      tint={expired ? 'red' : 'orange'}
      title={row.product_name}
      subtitle={joined(
        row.location_name,
        row.lot_no && `${t('expiry.col_lot')}: ${row.lot_no}`,
        fmtDate(row.expiry_date),
      )}
      subLines={3}
      badge={
        expired
          ? { label: t('expiry.status_expired'), tone: 'red' }
          : { label: t('expiry.status_near', { days: row.days_left }), tone: 'orange' }
      }
      value={serverQty(row.remaining_qty)}
      onPress={() => router.navigate({ pathname: '/manage/inventory/product/[id]', params: { id: row.product_id } })}
    />
  );
}
