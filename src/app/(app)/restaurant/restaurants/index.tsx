import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { joined, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchRestaurants } from '@/workspaces/restaurant/restaurants';

/** All restaurants of the company, also those that have closed. */
export default function Restaurants() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.settings.manage'));
  const open = (id: string) =>
    router.navigate({ pathname: manages ? '/restaurant/restaurants/[id]' : '/restaurant/floor/[id]', params: { id } });
  return (
    <DataList
      load={fetchRestaurants}
      keyExtractor={({ id }) => id}
      searchText={({ code, name }) => `${code} ${name}`}
      emptyText={t('mobile.rest2.adm.empty')}
      add={
        manages
          ? {
              label: t('mobile.rest2.adm.new'),
              to: { pathname: '/restaurant/restaurants/[id]', params: { id: 'new' } },
            }
          : null
      }
      renderItem={({ id, name, code, restaurant_type, service_charge_pct: share, active }) => (
        <ListRow
          icon="storefront-outline"
          tint={active ? 'purple' : 'grey'}
          title={name}
          subtitle={joined(
            code,
            restaurant_type && codeText('mobile.rest2.adm.type.', restaurant_type),
            share !== null && `${t('mobile.rest2.adm.service_short')} ${serverQty(share)}%`,
          )}
          badge={active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
          onPress={() => open(id)}
        />
      )}
    />
  );
}
