import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './icon';
import { kit } from './styles';
import { colors, TINT, type Tone } from './theme';

export type TimelineStep = {
  text: string;
  /** Beside the text, such as the time. */
  end?: string | null;
  /** Below the text. */
  sub?: string | null;
  icon?: IconName;
  tone?: Tone;
  /** It still lies ahead. */
  ahead?: boolean;
  strong?: boolean;
};

type Props = {
  steps: readonly TimelineStep[];
  /** A line leads from step to step, green where it has been walked. */
  joined?: boolean;
};

/** What has happened to a document, one line a step; steps to come are grey. */
export function Timeline({ steps, joined }: Props) {
  return (
    <View style={s.list}>
      {steps.map(({ text, end, sub, icon = 'check-circle', tone, ahead, strong }, i) => {
        const ink = ahead ? colors.textMuted : tone ? TINT[tone].fg : colors.text;
        return (
          <View key={`${i} ${text}`} style={s.step}>
            <View style={s.mark}>
              <Icon name={ahead ? 'circle-outline' : icon} size={20} color={ahead || tone ? ink : colors.textMuted} />
              {joined && i < steps.length - 1 && (
                <View style={[s.line, tone === 'green' && !steps[i + 1].ahead && { backgroundColor: TINT.green.fg }]} />
              )}
            </View>
            <View style={kit.fill}>
              <Text style={[strong ? kit.strong : kit.text, { color: ink }]}>{text}</Text>
              {sub ? <Text style={kit.muted}>{sub}</Text> : null}
            </View>
            {end ? <Text style={kit.muted}>{end}</Text> : null}
          </View>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  list: { gap: 8 },
  mark: { alignItems: 'center', alignSelf: 'stretch' },
  line: { flex: 1, width: 2, minHeight: 6, marginTop: 2, marginBottom: -6, backgroundColor: colors.border },
  step: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
});
