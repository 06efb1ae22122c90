import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { BottomSheet, SheetFoot } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { OneChip } from '@/ui/chipSet';
import { kit } from '@/ui/styles';
import type { MenuItem, Modifier, ModifierGroup } from '../menu';
import { priceChange } from '../texts';

/** "Pendir +1,50" */
export function modifierLabel({ name, price_delta }: Pick<Modifier, 'name' | 'price_delta'>): string {
  return [name, priceChange(price_delta)].filter(Boolean).join(' ');
}

type Props = {
  /** Null: closed. */
  dish: MenuItem | null;
  groups: readonly ModifierGroup[];
  onAdd: (dish: MenuItem, chosen: Modifier[]) => void;
  onClose: () => void;
};

/** Asks what a dish is to be served with. Which choices go together the server knows. */
export function ModifierSheet({ dish, groups, onAdd, onClose }: Props) {
  const [last, setLast] = useState(dish); // still named while the sheet slides away
  if (dish && dish !== last) setLast(dish);
  return (
    <BottomSheet visible={dish !== null} title={last?.name} onClose={onClose}>
      {dish && <Choices dish={dish} groups={groups} onAdd={onAdd} onClose={onClose} />}
    </BottomSheet>
  );
}

function Choices({ dish, groups, onAdd, onClose }: Props & { dish: MenuItem }) {
  const { t } = useTranslation();
  const [chosen, setChosen] = useState<Modifier[]>([]);
  const toggle = (one: Modifier) =>
    setChosen((all) => (all.some(({ id }) => id === one.id) ? all.filter(({ id }) => id !== one.id) : [...all, one]));
  return (
    <>
      {groups
        .filter(({ id }) => dish.modifier_group_ids.includes(id))
        .map((group) => (
          <View key={group.id} style={s.group}>
            <Text style={kit.title}>{group.required ? `${group.name} *` : group.name}</Text>
            <View style={kit.wrap}>
              {group.modifiers
                .filter(({ active }) => active !== false)
                .map((one) => (
                  <OneChip
                    key={one.id}
                    look="block"
                    role="checkbox"
                    wraps
                    label={modifierLabel(one)}
                    on={chosen.some(({ id }) => id === one.id)}
                    onPress={() => toggle(one)}
                  />
                ))}
            </View>
          </View>
        ))}
      <SheetFoot>
        <View style={kit.row}>
          <Button
            look="soft"
            tone="grey"
            size="l"
            label={t('mobile.common.cancel')}
            onPress={onClose}
            style={kit.fill}
          />
          <Button size="l" label={t('mobile.rest2.pos.add')} onPress={() => onAdd(dish, chosen)} style={kit.fill} />
        </View>
      </SheetFoot>
    </>
  );
}

const s = StyleSheet.create({ group: { gap: 8 } });
