import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { NONE, unbroken } from './format';
import { Icon, type IconName } from './icon';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, fonts } from './theme';

type Props = {
  label: string;
  value?: ReactNode;
  sub?: string;
  bold?: 'value' | 'both';
  color?: string;
  mono?: boolean;
  /** What stands for a missing value: nothing at all, or a dash. */
  none?: 'hide' | '—';
  stacked?: boolean;
  line?: 'above' | 'below';
  icon?: IconName;
  /** Whether the details below are unfolded, for a pair that can be pressed. */
  open?: boolean;
  onPress?: Press;
};

/** A label and its value, side by side or one above the other. */
export function Pair({
  label,
  value,
  sub,
  bold,
  color = colors.text,
  mono,
  none,
  stacked,
  line,
  icon,
  open,
  onPress,
}: Props) {
  const missing = value === undefined || value === null || value === '';
  if (missing && none === 'hide') return null;
  const shown = missing ? none : value;
  const ink = shown === NONE ? colors.textMuted : color;
  const plain = typeof shown === 'string' || typeof shown === 'number';
  const body = (
    <>
      {open !== undefined && <Icon name={open ? 'chevron-down' : 'chevron-right'} size={20} color={colors.textMuted} />}
      {icon && <Icon name={icon} size={19} color={colors.textMuted} />}
      <View style={stacked ? styles.above : styles.side}>
        <Text style={[styles.label, bold === 'both' && styles.strong]}>{label}</Text>
        {sub ? <Text style={kit.muted}>{unbroken(sub)}</Text> : null}
      </View>
      {plain ? (
        <Text
          style={[styles.value, !stacked && styles.end, bold && styles.strong, mono && fonts.mono, { color: ink }]}
          selectable={!onPress}
        >
          {unbroken(String(shown))}
        </Text>
      ) : (
        shown
      )}
    </>
  );
  const look = [
    stacked ? styles.stack : styles.row,
    !stacked && plain && !icon && open === undefined && styles.top,
    line === 'above' && styles.lineAbove,
    line === 'below' && styles.lineBelow,
  ];
  return onPress ? (
    <Tap onPress={onPress} style={look}>
      {body}
    </Tap>
  ) : (
    <View style={look}>{body}</View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, minHeight: 26, paddingVertical: 3 },
  top: { alignItems: 'baseline' }, // a long value runs down beside its label
  stack: { gap: 2 },
  side: { flexShrink: 1, flexGrow: 1 },
  above: {},
  label: { ...fonts.body, fontSize: 14.5, color: colors.textMuted },
  value: { ...fonts.bodyMedium, fontSize: 15, fontVariant: ['tabular-nums'] },
  end: { flexShrink: 1, maxWidth: '62%', textAlign: 'right' },
  strong: { ...fonts.bodyBold, color: colors.text },
  lineAbove: { borderTopWidth: 1, borderTopColor: colors.border, paddingTop: 8 },
  lineBelow: { borderBottomWidth: 1, borderBottomColor: colors.border, paddingBottom: 8 },
});
