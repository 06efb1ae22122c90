import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { FooterButton } from './formScreen';
import { Icon, type IconName } from './icon';
import { PageScroll } from './pageScroll';
import { kit } from './styles';
import type { Press } from './tap';
import { fonts, TINT, type Tone } from './theme';

type Props = {
  icon: IconName;
  tone: Tone;
  title: string;
  /** Lines below the title. */
  lines?: (string | null | undefined)[];
  /** Figures on a card, and buttons for what can be done with the result. */
  children?: ReactNode;
  closeLabel: string;
  onClose: Press;
};

/** What has come of a form that was sent. */
export function ResultPage({ icon, tone, title, lines = [], children, closeLabel, onClose }: Props) {
  return (
    <PageScroll foot={<FooterButton label={closeLabel} onPress={onClose} />}>
      <View style={s.head} accessibilityLiveRegion="polite">
        <Icon name={icon} size={72} color={TINT[tone].fg} />
        <Text style={s.title} accessibilityRole="header">
          {title}
        </Text>
        {lines.filter(Boolean).map((line) => (
          <Text key={line} style={[kit.text, s.line]}>
            {line}
          </Text>
        ))}
      </View>
      {children}
    </PageScroll>
  );
}

const s = StyleSheet.create({
  head: { alignItems: 'center', gap: 8, paddingVertical: 20 },
  title: { ...fonts.displayMedium, ...kit.heading, fontSize: 21, textAlign: 'center' },
  line: { textAlign: 'center' },
});
