import { use } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FieldLabel } from './form';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts } from './theme';
import { Sending } from './working';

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
  /** It is outlined as a warning: somebody should choose. */
  urgent?: boolean;
  onPress: Press;
  onClear?: Press;
  clearName?: string;
};

/** Looks like a text input and opens something to choose from. */
export function FieldBox({
  name,
  label,
  required,
  text,
  placeholder = '',
  icon,
  end = 'chevron-down',
  disabled,
  urgent,
  ...p
}: Props) {
  const locked = use(Sending) || disabled;
  const clear = text && !disabled ? p.onClear : undefined;
  return (
    <View style={styles.column}>
      {label ? <FieldLabel required={required}>{label}</FieldLabel> : null}
      <View style={[styles.box, clear && styles.clears, locked && styles.off, urgent && styles.urgent]}>
        <Tap name={text ? `${name}: ${text}` : name} disabled={disabled} onPress={p.onPress} style={styles.main}>
          {icon && <Icon name={icon} size={24} color={colors.textMuted} />}
          <Text style={[styles.text, !text && { color: colors.textMuted }]} numberOfLines={1}>
            {text || placeholder}
          </Text>
          {!clear && <Icon name={end} size={22} color={colors.textMuted} />}
        </Tap>
        {clear && (
          <Tap name={p.clearName} onPress={clear}>
            <Icon name="close-circle" size={20} color={colors.textMuted} />
          </Tap>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  column: { gap: 6 },
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: 44,
    paddingHorizontal: 12,
    borderRadius: 10,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    backgroundColor: colors.surface,
  },
  clears: { paddingRight: 8 }, // a whole day fits into half of the narrowest phone
  text: { ...fonts.body, flex: 1, fontSize: 16, color: colors.text },
  main: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 9, minHeight: 42 },
  off: { backgroundColor: colors.bg },
  urgent: { borderColor: colors.warning },
});
