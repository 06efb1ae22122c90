import { ActivityIndicator, type StyleProp, StyleSheet, Text, type ViewStyle } from 'react-native';
import { FitText } from './fitText';
import { unbroken } from './format';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';
import { useWorking } from './working';

type Props = {
  label: string;
  onPress?: Press;
  look?: 'fill' | 'soft' | 'line';
  tone?: Tone;
  icon?: IconName;
  busy?: boolean;
  /** Where the spinner stands while busy. */
  spin?: 'icon' | 'label';
  disabled?: boolean;
  /** Only leads elsewhere, so it stays on while an action of the screen runs. */
  leads?: boolean;
  size?: 's' | 'm' | 'l' | 'xl';
  style?: StyleProp<ViewStyle>;
};

const SIZE = {
  s: { box: { minHeight: 34, borderRadius: 10, paddingHorizontal: 11 }, text: 14, icon: 17 },
  m: { box: { minHeight: 42, borderRadius: 12, paddingHorizontal: 10 }, text: 15.5, icon: 20 },
  l: { box: { minHeight: 48, borderRadius: 12, paddingHorizontal: 16 }, text: 17, icon: 22 },
  xl: { box: { minHeight: 72, borderRadius: 16, paddingHorizontal: 12 }, text: 21, icon: 28 },
} as const;

export function Button({
  label,
  onPress,
  look = 'fill',
  tone = 'purple',
  icon,
  busy,
  spin = 'icon',
  disabled,
  leads,
  size = 'm',
  style,
}: Props) {
  const { fg, bg } = TINT[tone];
  const ink = look === 'fill' ? colors.primaryText : fg;
  const { box, text, icon: iconSize } = SIZE[size];
  const paint =
    look === 'fill'
      ? { backgroundColor: fg }
      : look === 'soft'
        ? { backgroundColor: bg }
        : {
            borderWidth: 1,
            borderColor: tone === 'red' ? colors.dangerBorder : `${fg}48`,
            backgroundColor: colors.surface,
          };
  const spinner = <ActivityIndicator size="small" color={ink} />;
  const working = useWorking();
  const off = disabled || busy || (working && !leads);
  const Label = label.includes(' ') ? Text : FitText; // a single word gets smaller before it breaks
  return (
    <Tap
      name={label}
      onPress={onPress}
      disabled={off}
      busy={busy}
      style={[styles.button, box, paint, off && styles.off, style]}
    >
      {busy && spin === 'icon' ? spinner : icon && <Icon name={icon} size={iconSize} color={ink} />}
      {busy && spin === 'label' ? (
        spinner
      ) : (
        <Label style={[styles.label, { fontSize: text, color: ink }]} numberOfLines={2}>
          {unbroken(label)}
        </Label>
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 7, paddingVertical: 6 },
  label: { ...fonts.bodyBold, flexShrink: 1, textAlign: 'center' },
  off: { opacity: 0.5 },
});
