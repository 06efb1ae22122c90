import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { KeyboardScrollView } from './formScreen';
import { Mark } from './mark';
import { colors, fonts, spacing } from './theme';

/** The one card of the screens before sign-in, centred and above the keyboard. */
export function AuthCard({ title, tagline, children }: { title: string; tagline: string; children: ReactNode }) {
  return (
    <SafeAreaView style={styles.page}>
      <KeyboardScrollView contentContainerStyle={styles.content}>
        <View style={styles.card}>
          <View style={styles.head}>
            <Mark size={56} />
            <Text style={styles.title} accessibilityRole="header">
              {title}
            </Text>
            <Text style={styles.tagline}>{tagline}</Text>
          </View>
          {children}
        </View>
      </KeyboardScrollView>
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  content: { flexGrow: 1, justifyContent: 'center', padding: spacing.md },
  card: {
    width: '100%',
    maxWidth: 440,
    alignSelf: 'center',
    gap: 14,
    padding: 20,
    borderRadius: 18,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  head: { alignItems: 'center', gap: 4, paddingBottom: spacing.xs },
  title: { ...fonts.display, fontSize: 24, color: colors.text, marginTop: spacing.sm },
  tagline: { ...fonts.body, fontSize: 15, color: colors.textMuted, textAlign: 'center' },
});
