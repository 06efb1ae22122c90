import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type Category, fetchCategories } from '@/core/catalog';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { matches } from '@/ui/search';
import { useFresh } from '@/ui/useFresh';
import { categoryVisual } from '@/workspaces/catalog/categoryVisual';

function CategoryRow({ id, name, count }: { id: string; name: string; count: number }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      title={name}
      subtitle={t('mobile.mgmt.products_count', { count })}
      {...categoryVisual(name)}
      onPress={() => router.navigate({ pathname: '/manage/inventory/categories/[id]', params: { id } })}
    />
  );
}

export default function CategoriesList() {
  const { t } = useTranslation();
  const { data, error, refreshing, reload } = useFresh(fetchCategories, { errorText });
  const [query, setQuery] = useState('');
  const shown = data?.filter((c: Category) => matches(query, c.name)) ?? null;
  return (
    <ListFrame
      items={shown}
      keyOf={(c) => c.id}
      row={(c) => <CategoryRow id={c.id} name={c.name} count={c.product_count} />}
      error={error}
      errorAbove={shown !== null && shown.length > 0}
      empty={t('mobile.mgmt.no_categories')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <AddButton label={t('mobile.categories_form.new_title')} to="/manage/inventory/categories/new" />
          <SearchBox inset placeholder={t('mobile.mgmt.categories_search')} value={query} onChangeText={setQuery} />
        </>
      }
    />
  );
}
