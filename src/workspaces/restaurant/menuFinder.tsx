import { useDeferredValue, useMemo, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { fold } from '@/ui/search';
import type { MenuCategory, MenuItem } from './menu';

/** The categories as the menu lists them. */
export const inOrder = (all: readonly MenuCategory[]) => [...all].sort((a, b) => a.sort_order - b.sort_order);
/** Those in use. */
export const shownCategories = (all: readonly MenuCategory[]) => inOrder(all).filter(({ active }) => active);

/** The whole of what is typed stands in the name, a blank and the code. */
export function findDishes<T extends Pick<MenuItem, 'name' | 'code' | 'category_id'>>(items: readonly T[]) {
  const texts = items.map(({ name, code }) => fold(`${name} ${code}`));
  return (typed: string, category: string | null) => {
    const query = fold(typed);
    return items.filter((item, i) => (!category || item.category_id === category) && texts[i].includes(query));
  };
}

/**
 * The dishes of the menu by search and category: `head` stands above the list, `found` are its rows. Categories as of
 * `shownCategories`.
 */
export function useMenuFinder<T extends MenuItem>(items: readonly T[], categories: readonly MenuCategory[]) {
  const { t } = useTranslation();
  const [query, setQuery] = useState('');
  const [picked, pick] = useState<string | null>(null);
  const find = useMemo(() => findDishes(items), [items]); // folds the names once, not at each letter
  const sought = useDeferredValue(query); // what is typed shows first
  const category = categories.find(({ id }) => id === picked)?.id ?? null;
  const nameOf = (id: string | null) => categories.find((one) => one.id === id)?.name ?? t('mobile.rest2.all');
  const head = (
    <>
      <SearchBox
        placeholder={t('mobile.rest2.menu.search')}
        clear={t('mobile.inv2.clear')}
        value={query}
        onChangeText={setQuery}
      />
      <ChipSet
        scroll
        look="tint"
        options={[null, ...categories.map(({ id }) => id)]}
        value={category}
        onChange={pick}
        labelOf={nameOf}
      />
    </>
  );
  return { head, found: find(sought, category) };
}
