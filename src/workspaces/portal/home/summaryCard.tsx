import { StyleSheet, Text, View } from 'react-native';
import { FitText } from '@/ui/fitText';
import { unbroken } from '@/ui/format';
import { Icon, type IconName } from '@/ui/icon';
import { IconTile, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { type Press, Tap } from '@/ui/tap';
import { colors, fonts, TINT, type Tone } from '@/ui/theme';

type Props = {
  icon: IconName;
  tint: Tone;
  label: string;
  value: string;
  sub?: string;
  /** Something that waits. */
  tag?: string | null;
  /** Money is owed. */
  alarm?: boolean;
  onPress?: Press;
};

/** One of the figures on which the portal opens. */
export function SummaryCard({ icon, tint, label, value, sub, tag, alarm, onPress }: Props) {
  return (
    <Tap onPress={onPress} style={[kit.card, kit.row, s.card, alarm && s.alarm]}>
      <IconTile icon={icon} tint={tint} />
      <View style={kit.fill}>
        <Text style={kit.muted}>{label}</Text>
        <FitText style={[s.value, alarm && { color: colors.danger }]}>{value}</FitText>
        {sub && <Text style={kit.muted}>{sub}</Text>}
        {tag && <Pill tone="orange" label={unbroken(tag)} />}
      </View>
      {onPress && <Icon name="chevron-right" size={22} color={colors.textMuted} />}
    </Tap>
  );
}

const s = StyleSheet.create({
  card: { padding: 12 },
  alarm: { backgroundColor: TINT.red.bg, borderColor: TINT.red.bg },
  value: { ...fonts.bodyBold, fontSize: 21, color: colors.text, fontVariant: ['tabular-nums'] },
});
