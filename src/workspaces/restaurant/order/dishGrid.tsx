import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { MenuCategory, MenuItem } from '../menu';
import { useMenuFinder } from '../menuFinder';

type Props = {
  dishes: readonly MenuItem[];
  categories: readonly MenuCategory[];
  onPick: (dish: MenuItem) => void | Promise<unknown>;
  /** One is being added. */
  busy: boolean;
};

/** Finds dishes and shows two a row; only the rows in view are drawn. A letter draws nothing else of the page. */
export function DishGrid({ dishes, categories, onPick, busy }: Props) {
  const { t } = useTranslation();
  const { head, found } = useMenuFinder(dishes, categories);
  const rows = found.flatMap((_, i) => (i % 2 ? [] : [found.slice(i, i + 2)]));
  return (
    <ListFrame
      items={rows}
      keyOf={([first]) => first.id}
      head={head}
      empty={t('mobile.rest2.menu.empty')}
      row={(pair) => (
        <View style={s.row}>
          {pair.map((dish) => (
            <Dish key={dish.id} dish={dish} onPick={onPick} busy={busy} />
          ))}
          {pair.length === 1 && <View style={kit.fill} />}
        </View>
      )}
    />
  );
}

function Dish({ dish, onPick, busy }: Pick<Props, 'onPick' | 'busy'> & { dish: MenuItem }) {
  const { t } = useTranslation();
  const { name, price, available, modifier_group_ids } = dish;
  return (
    <Tap
      onPress={() => onPick(dish)}
      disabled={!available || busy}
      style={[kit.card, s.dish, (!available || busy) && s.off]}
    >
      <Text style={[kit.title, s.name]} numberOfLines={2}>
        {name}
      </Text>
      <Text style={kit.amount}>{money(price)}</Text>
      {!available && <Text style={s.out}>{t('mobile.rest2.menu.sold_out')}</Text>}
      {available && modifier_group_ids.length > 0 && <Text style={kit.muted}>{t('mobile.rest2.menu.has_mods')}</Text>}
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', gap: 10 },
  dish: { flex: 1, minHeight: 84, gap: 4, padding: 12 },
  name: { flexGrow: 1 },
  off: { opacity: 0.5 },
  out: { ...fonts.bodyBold, fontSize: 13, color: colors.danger },
});
