import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { joined, money, NONE, serverQty } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { fetchRoutings, type Routing } from '@/workspaces/manufacturing/routings';

/** By which operations the company's products are made. */
export default function Routings() {
  const { t } = useTranslation();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan', 'bom.update', 'bom.create'));
  return (
    <DataList
      load={() => fetchRoutings()}
      keyExtractor={({ id }) => id}
      searchText={({ name, product_name }) => `${name} ${product_name ?? ''}`}
      renderItem={(routing) => <Row routing={routing} />}
      emptyText={t('mobile.mfg2.pln.routing.none')}
      add={
        writes
          ? {
              label: t('mobile.mfg2.pln.routing.new'),
              to: { pathname: '/manufacturing/routings/[id]', params: { id: 'new' } },
            }
          : null
      }
    />
  );
}

function Row({ routing }: { routing: Routing }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, active } = routing;
  return (
    <ListRow
      icon="transit-connection-variant"
      tint={active ? 'blue' : 'grey'}
      title={joined(routing.product_name || NONE, routing.name)}
      lines={3}
      subtitle={joined(
        routing.is_default && t('mobile.mfg2.pln.routing.default'),
        t('mobile.mfg2.w3.ops_n', { count: routing.operations.length }),
        `${serverQty(routing.total_minutes)} ${t('mobile.mfg2.pln.routing.min')}`,
      )}
      value={money(sumMoney([routing.labor_cost, routing.machine_cost]))}
      badge={active ? null : { label: t('mobile.mfg2.qual.inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manufacturing/routings/[id]', params: { id } })}
    />
  );
}
