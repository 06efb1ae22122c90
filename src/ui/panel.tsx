import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { upper } from './format';
import { Icon } from './icon';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';

type Props = {
  title?: string;
  caps?: boolean;
  right?: ReactNode;
  fill?: Tone;
  edge?: string;
  pad?: number;
  gap?: number;
  dim?: boolean;
  onPress?: Press;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

/** The card that nearly everything stands on. */
export function Panel({ title, caps, right, fill, edge, pad = 14, gap = 8, dim, onPress, style, children }: Props) {
  const look = [
    kit.card,
    { padding: pad, gap },
    fill && { backgroundColor: TINT[fill].bg, borderColor: TINT[fill].bg },
    edge !== undefined && { borderColor: edge },
    dim && { opacity: 0.55 },
    style,
  ];
  const head = (title || right || onPress) && (
    <View style={[kit.row, gap === 0 && styles.head]}>
      {title && (
        <Text style={[caps ? styles.caps : kit.heading, kit.fill]} accessibilityRole="header">
          {caps ? upper(title) : title}
        </Text>
      )}
      {right}
      {onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </View>
  );
  if (onPress) {
    return (
      <Tap onPress={onPress} style={look}>
        {head}
        {children}
      </Tap>
    );
  }
  return (
    <View style={look}>
      {head}
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  head: { marginBottom: 6 },
  caps: { ...fonts.bodyBold, fontSize: 12.5, letterSpacing: 1.1, color: colors.textMuted },
});
