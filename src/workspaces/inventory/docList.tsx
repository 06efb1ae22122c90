import { type ReactElement, type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { DataList } from '@/ui/dataList';
import { DateField } from '@/ui/dateField';
import { ErrorLine } from '@/ui/errorLine';
import { FilterSheet } from '@/ui/filterSheet';
import { HeaderActions, HeaderSquare } from '@/ui/header';
import { PlaceField, usePlaces } from '@/ui/placeField';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';

type Filter = { date_from: string; date_to: string; location_id: string | null };
export const NO_FILTER: Filter = { date_from: '', date_to: '', location_id: null };

type Props<R, S extends string, F extends Filter> = {
  statuses: readonly S[];
  statusText: (status: S) => string;
  /** What the filter holds when nothing is chosen. */
  start: F;
  placeTitle: string;
  loadPlaces?: Parameters<typeof usePlaces>[0];
  load: (filter: F & { status: S | null }) => Promise<R[]>;
  row: (row: R) => ReactElement;
  search: (row: R) => (string | null | undefined)[];
  empty: string;
  add: Parameters<typeof DataList>[0]['add'];
  /** Further buttons of the header. */
  actions?: (filter: F & { status: S | null }) => ReactNode;
  head?: (filter: F & { status: S | null }) => ReactNode;
  /** Further fields of the filter. */
  fields?: (filter: F, set: (change: Partial<F>) => void) => ReactNode;
};

/** The documents that move goods: by their status, their place and their days. */
export function DocList<R extends { id: string }, S extends string, F extends Filter>(p: Props<R, S, F>) {
  const { t } = useTranslation();
  const [status, setStatus] = useState<S | 'all'>('all');
  const [filter, setFilter] = useState(p.start);
  const [open, setOpen] = useState(false);
  const set = (change: Partial<F>) => setFilter((now) => ({ ...now, ...change }));
  const places = usePlaces(p.loadPlaces);

  const { date_from, date_to, location_id } = filter;
  const wrong = date_from !== '' && date_to !== '' && date_from > date_to;
  const warning = wrong && <ErrorLine text={t('mobile.inv2.f.range_invalid')} />;
  const days = wrong && { date_from: '', date_to: '' };
  const asked = { ...filter, ...days, status: status === 'all' ? null : status };

  useHeader({
    headerRight: () => (
      <HeaderActions>
        <HeaderSquare
          icon="filter-outline"
          label={t('mobile.mgmt.filters')}
          dot={Object.values(filter).some(Boolean)}
          onPress={() => setOpen(true)}
        />
        {p.actions?.(asked)}
      </HeaderActions>
    ),
  });

  return (
    <View style={kit.page}>
      <DataList
        key={JSON.stringify(asked)}
        load={() => p.load(asked)}
        keyExtractor={({ id }) => id}
        renderItem={p.row}
        emptyText={p.empty}
        searchText={(row) =>
          p
            .search(row)
            .map((text) => text ?? '')
            .join(' ')
        }
        add={p.add}
        header={
          <>
            <ChipSet
              options={['all', ...p.statuses]}
              value={status}
              onChange={setStatus}
              labelOf={(one) => (one === 'all' ? t('mobile.inv2.filter_all') : p.statusText(one as S))}
              look="tint"
              tabs
            />
            {p.head?.(asked)}
            {warning}
          </>
        }
      />
      <FilterSheet visible={open} onClose={() => setOpen(false)} onClear={() => setFilter(p.start)}>
        {(['date_from', 'date_to'] as const).map((end) => (
          <DateField
            key={end}
            clearable
            label={t(end === 'date_from' ? 'mobile.inv2.f.from' : 'mobile.inv2.f.to')}
            value={filter[end]}
            onChange={(day) => set({ [end]: day } as Partial<F>)}
          />
        ))}
        {warning}
        <PlaceField
          title={p.placeTitle}
          captioned
          places={places}
          all={t('mobile.inv2.filter_all')}
          value={location_id}
          onChange={(id) => set({ location_id: id } as Partial<F>)}
        />
        {p.fields?.(filter, set)}
      </FilterSheet>
    </View>
  );
}
