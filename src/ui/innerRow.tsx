import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { unbroken } from './format';
import { kit, ONE_LINE } from './styles';
import { type Press, Tap } from './tap';
import { colors } from './theme';

type Props = {
  title: string;
  sub?: string;
  value?: string;
  color?: string;
  lead?: ReactNode;
  right?: ReactNode;
  first?: boolean;
  /** It no longer counts. */
  struck?: boolean;
  /** How many the `title` may take, and the `sub` as well. */
  lines?: number;
  /** How many the `sub` may take, when not as many. */
  subLines?: number;
  onPress?: Press;
  children?: ReactNode;
};

/** A row inside a card or a sheet, with a line above it unless it is the first. */
export function InnerRow({
  title,
  sub,
  value,
  color = colors.text,
  lead,
  right,
  first,
  struck,
  lines: most = 2,
  subLines,
  onPress,
  children,
}: Props) {
  const lines = Math.max(most, ONE_LINE);
  return (
    <Tap onPress={onPress} style={[styles.row, !first && kit.divided]}>
      {lead}
      <View style={styles.texts}>
        <Text style={[kit.title, struck && styles.struck]} numberOfLines={lines}>
          {unbroken(title)}
        </Text>
        {sub ? (
          <Text style={kit.muted} numberOfLines={subLines ?? lines}>
            {unbroken(sub)}
          </Text>
        ) : null}
        {children}
      </View>
      {value ? <Text style={[kit.amount, styles.value, { color }]}>{unbroken(value)}</Text> : null}
      {right}
    </Tap>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 52, paddingVertical: 9 },
  texts: { flex: 1, gap: 2 },
  struck: { color: colors.textMuted, textDecorationLine: 'line-through' },
  value: { flexShrink: 0, maxWidth: '45%', textAlign: 'right' },
});
