import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from './format';
import { Icon } from './icon';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, TINT } from './theme';

type Props = {
  name: string;
  chosen: boolean;
  /** Stands before the texts. */
  picture?: ReactNode;
  /** Below the name. */
  children: ReactNode;
  /** The quantity once there is one; until then a plus takes its place. */
  quantity: ReactNode;
  add: { label: string; onPress: Press; disabled?: boolean };
};

/** A product that can be ordered. On a narrow phone the quantity goes below the texts. */
export const OrderableRow = ({ name, chosen, picture, children, quantity, add }: Props) => (
  <View style={[kit.row, s.row, chosen && s.chosen]}>
    {picture}
    <View style={s.texts}>
      <Text style={kit.title} numberOfLines={3}>
        {unbroken(name)}
      </Text>
      {children}
    </View>
    <View style={s.end}>
      {quantity || (
        <Tap
          name={`${name}: ${add.label}`}
          disabled={add.disabled}
          onPress={add.onPress}
          style={[s.add, add.disabled && s.off]}
        >
          <Icon name="plus" size={22} color={colors.primary} />
        </Tap>
      )}
    </View>
  </View>
);

const s = StyleSheet.create({
  row: {
    ...kit.card,
    flexWrap: 'wrap',
    rowGap: 0,
    borderRadius: 14,
    paddingLeft: 12,
    paddingRight: 6,
    paddingVertical: 8,
  },
  chosen: { borderColor: colors.primary, backgroundColor: TINT.purple.bg },
  texts: { flexGrow: 1, flexShrink: 1, flexBasis: 120, gap: 2 },
  end: { marginLeft: 'auto' },
  add: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: TINT.purple.bg,
  },
  off: { opacity: 0.4 },
});
