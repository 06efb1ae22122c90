import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { DataList } from '@/ui/dataList';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { FilterSheet } from '@/ui/filterSheet';
import { fmtDate, serverQty, uom } from '@/ui/format';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { useHeader } from '@/ui/useHeader';
import { PlaceField, usePlaces } from '@/workspaces/inventory/placeField';
import { fetchStockTransfers, type StockTransfer } from '@/workspaces/inventory/transfers';

const STATUSES = ['all', 'draft', 'confirmed', 'cancelled'] as const;

const ALL = { location_id: null as string | null, date_from: '', date_to: '' };

export default function TransfersList() {
  const { t } = useTranslation();
  const may = useAuthStore((session) => hasPerm(session.claims, 'stock.adjust'));
  const [status, setStatus] = useState<(typeof STATUSES)[number]>('all');
  const [filter, setFilter] = useState(ALL);
  const [open, setOpen] = useState(false);
  const set = (change: Partial<typeof ALL>) => setFilter((now) => ({ ...now, ...change }));
  const places = usePlaces();

  const { location_id, date_from, date_to } = filter;
  const wrong = date_from !== '' && date_to !== '' && date_from > date_to;
  const sent = wrong ? { location_id } : filter;
  const warning = wrong && <ErrorLine text={t('mobile.inv2.f.range_invalid')} />;

  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="filter-outline"
          label={t('mobile.mgmt.filters')}
          dot={Object.values(filter).some(Boolean)}
          onPress={() => setOpen(true)}
        />
      </HeaderActions>
    ),
  });

  return (
    <View style={kit.page}>
      <DataList
        key={JSON.stringify([status, sent])}
        load={() => fetchStockTransfers(status === 'all' ? null : status, sent)}
        keyExtractor={({ id }) => id}
        renderItem={(row) => <Row row={row} />}
        emptyText={t('mobile.mgmt.empty_transfers')}
        searchText={(row) =>
          [row.doc_no, row.product_name, row.from_location_name, row.to_location_name].map((one) => one ?? '').join(' ')
        }
        add={may ? { label: t('mobile.inv2.tr.new'), to: '/manage/inventory/transfers/new' } : null}
        header={
          <>
            <ChipSet
              options={STATUSES}
              value={status}
              onChange={setStatus}
              labelOf={(one) => t(one === 'all' ? 'mobile.inv2.filter_all' : `mobile.inv2.tr.status_${one}`)}
              look="tint"
              tabs
            />
            {warning}
          </>
        }
      />
      <FilterSheet visible={open} onClose={() => setOpen(false)} onClear={() => setFilter(ALL)}>
        <PlaceField
          title={t('inventory.filter_location')}
          captioned
          places={places}
          all={t('inventory.filter_all')}
          value={location_id}
          onChange={(id) => set({ location_id: id })}
        />
        <DateField
          clearable
          label={t('inventory.filter_date_from')}
          value={date_from}
          onChange={(day) => set({ date_from: day })}
        />
        <DateField
          clearable
          label={t('inventory.filter_date_to')}
          value={date_to}
          onChange={(day) => set({ date_to: day })}
        />
        {warning}
      </FilterSheet>
    </View>
  );
}

function Row({ row }: { row: StockTransfer }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, status, product_name, transfer_date, from_location_name, to_location_name } = row;
  const way = `${from_location_name || '?'} → ${to_location_name || '?'}`;
  return (
    <ListRow
      icon="truck-outline"
      tint="blue"
      title={product_name || '—'}
      subLines={4} // where it goes stands last
      subtitle={`${doc_no ?? ''} · ${fmtDate(transfer_date)} · ${way}`}
      badge={{ label: t(`mobile.inv2.tr.status_${status}`), tone: statusTone(status) }}
      value={`${serverQty(row.qty)} ${uom(row.unit)}`.trim()}
      onPress={() => router.navigate({ pathname: '/manage/inventory/transfers/[id]', params: { id } })}
    />
  );
}
