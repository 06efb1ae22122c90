import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { fonts, TINT, type Tone } from '@/ui/theme';

const SHOWN = 3500;
type Said = { text: string; tone: Tone };
export type Say = (text: string, tone: Tone) => void;

/** A short message that goes by itself, for those who look at labels rather than at the phone. The newest one counts. */
export function useToast() {
  const [said, setSaid] = useState<Said | null>(null);
  useEffect(() => {
    if (!said) return;
    const timer = setTimeout(() => setSaid(null), SHOWN);
    return () => clearTimeout(timer);
  }, [said]);
  const say: Say = (text, tone) => setSaid({ text, tone });
  return { said, say };
}

/** At the bottom of the view around it. */
export function Toast({ said }: { said: Said | null }) {
  if (!said) return null;
  const { fg, bg } = TINT[said.tone];
  return (
    <View style={styles.place}>
      <View style={[styles.box, { backgroundColor: bg, borderColor: fg }]}>
        <Text style={[styles.text, { color: fg }]} accessibilityLiveRegion="polite" role="status">
          {said.text}
        </Text>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 16, right: 16, bottom: 16, alignItems: 'center', pointerEvents: 'none' },
  box: { maxWidth: 480, paddingHorizontal: 16, paddingVertical: 12, borderRadius: 14, borderWidth: 1 },
  text: { ...fonts.bodyBold, fontSize: 16, textAlign: 'center' },
});
