import { StyleSheet } from 'react-native';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors } from './theme';
import { useWorking } from './working';

type Props = {
  icon: IconName;
  name: string;
  onPress: Press;
  color?: string;
  /** What it opens is open. */
  on?: boolean;
};

/** A button beside a field, as high as the field: scan, generate, remove. */
export function Square({ icon, name, onPress, color = colors.primary, on }: Props) {
  const off = useWorking();
  return (
    <Tap
      name={name}
      on={on}
      disabled={off}
      style={[styles.square, on && styles.on, off && styles.off]}
      onPress={onPress}
    >
      <Icon name={icon} size={22} color={on ? colors.primaryText : color} />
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
  on: { backgroundColor: colors.primary },
  off: { opacity: 0.5 },
});
