import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { decimal, joined } from '@/ui/format';
import { dec, numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { fetchRecipes } from '@/workspaces/restaurant/recipes';

/** What dishes are made of, and what that costs. */
export default function Recipes() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.menu.manage'));
  const to = (id: string) => ({ pathname: '/restaurant/recipes/[id]', params: { id } }) as const;
  return (
    <DataList
      load={() => fetchRecipes()}
      keyExtractor={({ id }) => id}
      searchText={({ code, name }) => `${code} ${name}`}
      renderItem={({ id, code, name, is_sub_recipe, yield_qty, yield_uom, cost_per_yield }) => (
        <ListRow
          icon="book-open-variant"
          tint={is_sub_recipe ? 'teal' : 'orange'}
          title={name}
          subtitle={joined(
            code,
            t(is_sub_recipe ? 'mobile.rest2.rec.sub' : 'mobile.rest2.rec.main'),
            `${dec(yield_qty)} ${yield_uom}`,
          )}
          value={`${decimal(numberOf(cost_per_yield), 4)} ₼`}
          onPress={manages ? () => router.navigate(to(id)) : undefined}
        />
      )}
      emptyText={t('mobile.rest2.rec.empty')}
      add={manages ? { label: t('mobile.rest2.rec.new'), to: to('new') } : null}
    />
  );
}
