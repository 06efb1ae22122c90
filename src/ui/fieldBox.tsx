import { StyleSheet, Text, View } from 'react-native';
import { FieldLabel } from './form';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts } from './theme';

type Props = {
  /** What a screen reader calls it. */
  name: string;
  label?: string;
  required?: boolean;
  text?: string | null;
  placeholder?: string;
  icon?: IconName;
  end?: IconName;
  disabled?: boolean;
  onPress: Press;
  onClear?: Press;
  clearName?: string;
};

/** Looks like a text input and opens something to choose from. */
export function FieldBox({ name, label, required, text, placeholder = '', icon, end = 'chevron-down', disabled, ...p }: Props) {
  return (
    <View style={styles.column}>
      {label ? <FieldLabel required={required}>{label}</FieldLabel> : null}
      <Tap name={text ? `${name}: ${text}` : name} disabled={disabled} onPress={p.onPress} style={[styles.box, disabled && styles.off]}>
        {icon && <Icon name={icon} size={24} color={colors.textMuted} />}
        <Text style={[styles.text, !text && { color: colors.textMuted }]} numberOfLines={1}>
          {text || placeholder}
        </Text>
        {text && p.onClear ? (
          <Tap name={p.clearName} disabled={disabled} onPress={p.onClear}>
            <Icon name="close" size={20} color={colors.textMuted} />
          </Tap>
        ) : (
          <Icon name={end} size={22} color={colors.textMuted} />
        )}
      </Tap>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 9,
    minHeight: 44,
    paddingHorizontal: 12,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    backgroundColor: colors.surface,
  },
  text: { ...fonts.body, flex: 1, fontSize: 16, color: colors.text },
  off: { opacity: 0.5 },
});
