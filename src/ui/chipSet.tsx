import { useRef, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { FitText } from './fitText';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT } from './theme';

type Props<T> = {
  options: readonly T[];
  value: T | undefined;
  onChange: (value: T) => void;
  labelOf?: (value: T) => string;
  iconOf?: (value: T) => IconName | undefined;
  /** The colour of a dot before the text of one that isn't chosen. */
  dotOf?: (value: T) => string | null | undefined;
  /** A small mark on the edge of a chip, such as "3 new". */
  badgeOf?: (value: T) => string | null;
  look?: 'block' | 'pill' | 'tint' | 'segment';
  /** One line that scrolls sideways, in place of several. */
  scroll?: boolean;
  tabs?: boolean;
  disabled?: boolean;
};

type ChipProps = {
  label: string;
  on?: boolean;
  onPress: Press;
  look: keyof typeof INK;
  role?: 'button' | 'radio' | 'tab' | 'checkbox';
  icon?: IconName;
  dot?: string | null;
  badge?: string | null;
  /** Its line is as wide as it gets: a longer text takes two of its own. */
  wraps?: boolean;
  disabled?: boolean;
  onLayout?: (e: LayoutChangeEvent) => void;
};

export function OneChip({ label, on, onPress, look, role, icon, dot, badge, wraps, disabled, onLayout }: ChipProps) {
  const Label = look === 'segment' ? FitText : Text; // segments share one line
  return (
    <Tap
      role={role}
      on={on}
      plain
      disabled={disabled}
      onPress={onPress}
      onLayout={onLayout}
      style={[styles.chip, styles[look], on && styles[`${look}On`], wraps && styles.wraps, disabled && styles.off]}
    >
      {icon && <Icon name={icon} size={18} color={on ? INK[look] : colors.textMuted} />}
      {dot && !on && <View style={[styles.dot, { backgroundColor: dot }]} />}
      <Label
        style={[styles.text, on && styles.textOn, on && { color: INK[look] }, wraps && styles.wrapped]}
        numberOfLines={wraps ? 2 : 1}
      >
        {label}
      </Label>
      {badge && (
        <Text style={styles.badge} numberOfLines={1}>
          {badge}
        </Text>
      )}
    </Tap>
  );
}

/** One of several choices, all in view. */
export function ChipSet<T>({
  options,
  value,
  onChange,
  labelOf = String,
  iconOf,
  dotOf,
  badgeOf,
  look = 'block',
  ...p
}: Props<T>) {
  const { scroll, tabs, disabled } = p;
  const line = useRef<ScrollView>(null);
  const [first] = useState(value); // comes into view, however far along the line it stands
  const window = useWindowDimensions().width;
  const show = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const middle = layout.x + layout.width / 2;
    if (layout.x + layout.width > window - 60) line.current?.scrollTo({ x: middle - window / 2, animated: false });
  };
  const chips = options.map((option) => (
    <OneChip
      key={String(option)}
      label={labelOf(option)}
      on={option === value}
      onPress={() => onChange(option)}
      look={look}
      role={tabs ? 'tab' : 'radio'}
      icon={iconOf?.(option)}
      dot={dotOf?.(option)}
      badge={badgeOf?.(option)}
      wraps={!scroll && look !== 'segment'}
      disabled={disabled}
      onLayout={scroll && option === first && option === value ? show : undefined}
    />
  ));
  const role = tabs ? 'tablist' : 'radiogroup';
  if (scroll) {
    return (
      <ScrollView
        ref={line}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        style={styles.scroll}
        contentContainerStyle={styles.ends}
      >
        <View accessibilityRole={role} style={styles.line}>
          {chips}
        </View>
      </ScrollView>
    );
  }
  return (
    <View accessibilityRole={role} style={look === 'segment' ? styles.segments : styles.wrap}>
      {chips}
    </View>
  );
}

type ChosenChipProps = {
  label: string /** What a screen reader says it does. */;
  name: string;
  onRemove: Press;
  disabled?: boolean;
};

/** One of what has been chosen from a longer list; a press takes it out. */
export const ChosenChip = ({ label, name, onRemove, disabled }: ChosenChipProps) => (
  <Tap name={name} onPress={onRemove} disabled={disabled} style={styles.chosen}>
    <Text style={styles.chosenText}>{label}</Text>
    {!disabled && <Icon name="close" size={16} color={TINT.purple.fg} />}
  </Tap>
);

/** The text of a chosen chip. `tint` is for chips on the page itself, `block` for those on a card. */
const INK = { block: colors.primaryText, pill: colors.primaryText, tint: colors.primaryText, segment: colors.text };

const styles = StyleSheet.create({
  wrap: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  scroll: { flexGrow: 0, marginHorizontal: -16 }, // to the edges of the page
  ends: { paddingHorizontal: 16 },
  line: { flexDirection: 'row', gap: 8 },
  chip: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 6 },
  block: { minHeight: 36, borderRadius: 10, paddingHorizontal: 14, backgroundColor: colors.chip },
  blockOn: { backgroundColor: colors.primary },
  pill: {
    minHeight: 34,
    borderRadius: 17,
    paddingHorizontal: 13,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  pillOn: { borderColor: colors.primary, backgroundColor: colors.primary },
  tint: { minHeight: 34, borderRadius: 17, paddingHorizontal: 13, backgroundColor: '#ECEAE4' },
  tintOn: { backgroundColor: colors.primary },
  segments: { flexDirection: 'row', gap: 4, padding: 4, borderRadius: 12, backgroundColor: colors.chip },
  segment: { flexGrow: 1, flexShrink: 1, minHeight: 38, borderRadius: 9, paddingHorizontal: 6 },
  segmentOn: { backgroundColor: colors.surface, boxShadow: '0px 1px 3px rgba(11,11,31,0.12)' },
  text: { ...fonts.bodyMedium, fontSize: 14.5, color: colors.textMuted },
  textOn: fonts.bodyBold,
  wraps: { maxWidth: '100%', paddingVertical: 4 },
  wrapped: { flexShrink: 1 },
  badge: {
    ...fonts.bodyBold,
    position: 'absolute',
    top: -9,
    right: 2,
    overflow: 'hidden',
    paddingHorizontal: 6,
    borderRadius: 8,
    fontSize: 11,
    lineHeight: 16,
    color: colors.primaryText,
    backgroundColor: colors.warning,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
  off: { opacity: 0.5 },
  chosen: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 34,
    paddingHorizontal: 12,
    paddingVertical: 4,
    borderRadius: 17,
    backgroundColor: TINT.purple.bg,
  },
  chosenText: { ...fonts.bodyMedium, flexShrink: 1, fontSize: 14.5, color: TINT.purple.fg },
});
