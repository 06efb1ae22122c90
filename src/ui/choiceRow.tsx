import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './icon';
import { IconTile, Pill } from './rows';
import { kit } from './styles';
import { type Press, Tap } from './tap';
import { colors, TINT, type Tone } from './theme';

type Props = {
  icon: IconName;
  tint: Tone;
  label: string;
  /** What choosing it means, such as that the office has to approve it. */
  sub?: string;
  subTone?: Tone;
  /** A last line, such as who has to approve it. */
  badge?: string;
  badgeTone?: Tone;
  disabled?: boolean;
  onPress: Press;
};

/** One of several ways to go on, each with what it means. */
export function ChoiceRow({ icon, tint, label, sub, subTone, badge, badgeTone = 'green', disabled, onPress }: Props) {
  return (
    <Tap onPress={onPress} disabled={disabled} style={[kit.card, s.row, disabled && s.off]}>
      <IconTile icon={icon} tint={tint} />
      <View style={kit.fill}>
        <Text style={kit.title}>{label}</Text>
        {sub ? <Text style={[kit.muted, subTone && { color: TINT[subTone].fg }]}>{sub}</Text> : null}
        {badge ? <Pill label={badge} tone={badgeTone} /> : null}
      </View>
      <Icon name="chevron-right" size={22} color={colors.textMuted} />
    </Tap>
  );
}

const s = StyleSheet.create({
  row: { ...kit.row, minHeight: 64, paddingHorizontal: 12, paddingVertical: 10 },
  off: { opacity: 0.5 },
});
