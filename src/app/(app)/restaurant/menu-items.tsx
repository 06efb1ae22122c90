import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { Toggle } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { restErr } from '@/workspaces/restaurant/errors';
import {
  fetchMenuCategories,
  fetchMenuItems,
  type MenuCategory,
  type MenuItem,
  setItemAvailability,
} from '@/workspaces/restaurant/menu';
import { shownCategories, useMenuFinder } from '@/workspaces/restaurant/menuFinder';

const NO_CATEGORIES: MenuCategory[] = [];
const NO_DISHES: MenuItem[] = [];

/** The dishes of the menu, and which of them are sold out. */
export default function MenuItems() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'restaurant.menu.manage'));
  const load = async () => {
    const [categories, items] = await Promise.all([fetchMenuCategories(), fetchMenuItems()]);
    return { categories: shownCategories(categories), items: items.filter(({ active }) => active || manages) };
  };
  const { data, error, refreshing, reload } = useFresh(load, { errorText: restErr, watch: String(manages) });
  const { head, found } = useMenuFinder(data?.items ?? NO_DISHES, data?.categories ?? NO_CATEGORIES);
  return (
    <ListFrame
      items={data && found}
      keyOf={({ id }) => id}
      row={(dish) => <Dish dish={dish} manages={manages} reload={reload} />}
      head={
        <>
          {manages && (
            <>
              <AddButton
                label={t('mobile.rest2.mi.new')}
                to={{ pathname: '/restaurant/menu-item/[id]', params: { id: 'new' } }}
              />
              <Button
                leads
                look="soft"
                tone="grey"
                icon="shape-outline"
                label={t('mobile.rest2.cat.manage')}
                onPress={() => router.navigate('/restaurant/menu-categories')}
              />
            </>
          )}
          {data && head}
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.rest2.menu.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

type DishProps = { dish: MenuItem; manages: boolean; reload: () => unknown };

function Dish({ dish, manages, reload }: DishProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, name, available, allergens } = dish;
  const { busy, refusal, act } = useRowAction(reload, { title: '', row: dish, errorText: restErr });
  const [wanted, want] = useState(available);
  const change = (on: boolean) => {
    want(on);
    return act('availability', () => setItemAvailability(id, on));
  };
  return (
    <View style={[kit.card, s.dish]}>
      <Tap
        onPress={
          manages ? () => router.navigate({ pathname: '/restaurant/menu-item/[id]', params: { id } }) : undefined
        }
        style={s.texts}
      >
        <Text style={[kit.title, !available && s.off]} numberOfLines={2}>
          {name}
        </Text>
        <Text style={kit.muted}>{joined(dish.code, dish.category_name, dish.kitchen_station)}</Text>
        {!!allergens && <Text style={s.allergens}>⚠ {allergens}</Text>}
        {!available && <Text style={s.out}>{t('mobile.rest2.menu.sold_out')}</Text>}
        {refusal && <ErrorLine text={refusal} />}
      </Tap>
      <View style={s.end}>
        <Text style={kit.amount}>{money(dish.price)}</Text>
        <Toggle
          title={`${name}: ${t('mobile.rest2.menu.available')}`}
          value={busy ? wanted : available}
          disabled={busy !== null}
          onChange={change}
        />
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  dish: { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 14, borderRadius: 14 },
  texts: { flex: 1, justifyContent: 'center', gap: 2, minHeight: 60, paddingVertical: 10 },
  off: { color: colors.textMuted },
  allergens: { ...fonts.bodyMedium, fontSize: 13, color: colors.warning },
  out: { ...fonts.bodyBold, fontSize: 13, color: colors.danger },
  end: { alignItems: 'flex-end', gap: 6, paddingVertical: 10 },
});
