import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { AddButton } from '@/ui/listKit';
import { SearchList } from '@/ui/searchList';
import { kit } from '@/ui/styles';
import { useParams } from '@/ui/useParams';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { CarRow } from '@/workspaces/avto/car/carRow';
import { avtoErr } from '@/workspaces/avto/errors';
import type { Stage } from '@/workspaces/avto/stages';
import { type AvtoCar, fetchVehicles } from '@/workspaces/avto/vehicles';

/** The stages that each chip asks for. */
const CAR_FILTERS = {
  all: [],
  way: ['purchased', 'to_port', 'at_sea', 'at_port', 'customs'],
  stock: ['prep', 'for_sale', 'reserved'],
  sale: ['for_sale', 'reserved'],
  sold: ['sold'],
} as const satisfies Record<string, readonly Stage[]>;
type Filter = keyof typeof CAR_FILTERS;
const FILTERS = Object.keys(CAR_FILTERS) as Filter[];
const LABELS = {
  all: 'mobile.avto.f_all',
  way: 'avto.col_on_way',
  stock: 'avto.kpi_in_stock',
  sale: 'avto.st_for_sale',
  sold: 'avto.st_sold',
} as const;

export default function StockBoard() {
  const { filter = '', min_days = '' } = useParams();
  return <Board key={`${filter} ${min_days}`} filter={filter} minDays={Number(min_days) || 0} />;
}

/** All cars of the dealership, or those that have stood here for so many days. */
function Board({ filter, minDays }: { filter: string; minDays: number }) {
  const { t } = useTranslation();
  const manages = useAuthStore((s) => hasPerm(s.claims, 'avto.manage'));
  return (
    <SearchList
      load={(q, chosen) => fetchVehicles({ q, stages: CAR_FILTERS[chosen] })}
      rowsOf={(cars: AvtoCar[]) => (minDays ? cars.filter((car) => car.days_in_stock >= minDays) : cars)}
      keyOf={(car) => car.id}
      row={(car) => <CarRow car={car} />}
      filters={FILTERS}
      first={FILTERS.find((one) => one === filter) ?? 'all'}
      labelOf={(one) => t(LABELS[one])}
      placeholder={t('avto.search_ph')}
      input={{ autoCapitalize: 'characters' }}
      head={() => (
        <>
          <AvtoTabs active="cars" />
          {manages && <AddButton label={t('avto.buy_car').replace(/^\+\s*/, '')} to={'/avto/car/new' as never} />}
        </>
      )}
      note={minDays > 0 && <Text style={kit.muted}>{t('mobile.avto.min_days_note', { n: minDays })}</Text>}
      empty={t('avto.no_cars')}
      errorText={avtoErr}
    />
  );
}
