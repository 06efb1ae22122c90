import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { setDeliveryMethod } from '../orders';
import { isField, isOpen } from './rules';
import type { OrderCard } from './useOrderCard';

const METHODS = [
  ['pickup', 'storefront-outline'],
  ['expeditor', 'truck-outline'],
  ['courier', 'moped-outline'],
] as const;
const FIELD_TYPES = [
  ['van_sale', 'truck-outline'],
  ['pre_order', 'package-variant-closed'],
] as const;

/** How the goods get to the customer. An agent brings what he has sold himself: there the kind of order is only told. */
export function DeliveryChoice({ card }: { card: OrderCard }) {
  const { t } = useTranslation();
  const { order, rights, busy, act } = card;
  const may = isOpen(order) && rights.dispatch && busy === null;
  return (
    <View style={[kit.card, s.group]} accessibilityRole="radiogroup">
      {isField(order)
        ? FIELD_TYPES.map(([type, icon], i) => (
            <Choice
              key={type}
              first={i === 0}
              icon={icon}
              title={t(`mobile.sales2.et_${type}`)}
              hint={t(`mobile.sales2.et_${type}_hint`)}
              on={type === (order.expeditor_type ?? 'pre_order')}
            />
          ))
        : METHODS.map(([method, icon], i) => (
            <Choice
              key={method}
              first={i === 0}
              icon={icon}
              title={t(`mobile.sales2.dm_${method}`)}
              hint={t(`mobile.sales2.dm_${method}_hint`)}
              on={method === order.delivery_method}
              onPress={may ? () => act('delivery', () => setDeliveryMethod(order.id, method)) : undefined}
            />
          ))}
    </View>
  );
}

type ChoiceProps = {
  icon: IconName;
  title: string;
  hint: string;
  on: boolean;
  first: boolean;
  /** Without it the choice stands as it is. */
  onPress?: Press;
};

function Choice({ icon, title, hint, on, first, onPress }: ChoiceProps) {
  const off = on || !onPress;
  return (
    <Tap
      role="radio"
      name={`${title}. ${hint}`}
      on={on}
      disabled={off}
      onPress={onPress ?? (() => {})}
      style={[kit.row, s.choice, !first && kit.divided, off && !on && s.off]}
    >
      <Icon name={icon} size={22} color={on ? colors.primary : colors.textMuted} />
      <View style={kit.fill}>
        <Text style={kit.title}>{title}</Text>
        <Text style={kit.muted}>{hint}</Text>
      </View>
      {on && <Icon name="check" size={22} color={colors.primary} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  group: { paddingHorizontal: 14, paddingVertical: 2 },
  choice: { minHeight: 56, paddingVertical: 8 },
  off: { opacity: 0.55 },
});
