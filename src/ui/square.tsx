import { StyleSheet } from 'react-native';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors } from './theme';
import { useWorking } from './working';

type Props = { icon: IconName; name: string; onPress: Press; color?: string };

/** A button beside a field, as high as the field: scan, generate, remove. */
export function Square({ icon, name, onPress, color = colors.primary }: Props) {
  const off = useWorking();
  return (
    <Tap name={name} disabled={off} style={[styles.square, off && styles.off]} onPress={onPress}>
      <Icon name={icon} size={22} color={color} />
    </Tap>
  );
}

const styles = StyleSheet.create({
  square: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: colors.headerPill,
  },
  off: { opacity: 0.5 },
});
