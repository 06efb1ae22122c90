import { StyleSheet, Text } from 'react-native';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';

type Props = {
  label: string;
  /** The one that counts. */
  on?: boolean;
  /** The set's default. */
  bold?: boolean;
  /** Leads to another rate than those of the set. */
  dashed?: boolean;
  disabled?: boolean;
  onPress?: Press;
};

/** A commission rate to choose. */
export const RateChip = ({ label, on, bold, dashed, disabled, onPress }: Props) => (
  <Tap
    role={dashed ? 'button' : 'radio'}
    on={on}
    disabled={disabled}
    onPress={onPress}
    style={[styles.chip, dashed && styles.dashed, on && styles.on]}
  >
    <Text style={[styles.text, (bold || on) && fonts.bodyBold, bold && styles.dark, on && styles.textOn]}>{label}</Text>
  </Tap>
);

const styles = StyleSheet.create({
  chip: {
    minHeight: 36,
    justifyContent: 'center',
    paddingHorizontal: 13,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    backgroundColor: colors.surface,
  },
  dashed: { borderStyle: 'dashed', borderColor: colors.primary },
  on: { borderColor: colors.primary, backgroundColor: colors.primary },
  text: { ...fonts.bodyMedium, fontSize: 14.5, color: colors.textMuted },
  dark: { color: colors.text },
  textOn: { color: colors.primaryText },
});
