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
};

/** What has happened to a document, one line a step; steps to come are grey. */
export function Timeline({ steps }: { steps: readonly TimelineStep[] }) {
  return (
    <View style={s.list}>
      {steps.map(({ text, end, sub, icon = 'check-circle', tone, ahead }, i) => {
        const ink = ahead ? colors.textMuted : tone ? TINT[tone].fg : colors.text;
        return (
          <View key={`${i} ${text}`} style={s.step}>
            <Icon name={ahead ? 'circle-outline' : icon} size={20} color={ahead || tone ? ink : colors.textMuted} />
            <View style={kit.fill}>
              <Text style={[kit.text, { color: ink }]}>{text}</Text>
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
  step: { flexDirection: 'row', alignItems: 'flex-start', gap: 10 },
});
