import { Modal, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from './button';
import { colors, fonts, spacing } from './theme';

type Props = {
  title: string;
  error: Error;
  action: string;
  onAction: () => void;
  /** Lies over everything, open sheets included. */
  overlay?: boolean;
};

/** What failed, word for word, and one way on. */
export function CrashReport({ title, error, action, onAction, overlay }: Props) {
  const { top, bottom } = useSafeAreaInsets();
  const page = (
    <View style={[styles.page, { paddingTop: top + spacing.lg, paddingBottom: bottom + spacing.lg }]}>
      <Text style={styles.title} accessibilityRole="header">
        {title}
      </Text>
      <ScrollView style={[styles.box, { maxHeight: overlay ? 360 : 320 }]} contentContainerStyle={styles.boxContent}>
        <Text style={styles.message} selectable>
          {error.message || 'Unknown error'}
        </Text>
        {error.stack ? (
          <Text style={styles.stack} selectable>
            {error.stack}
          </Text>
        ) : null}
      </ScrollView>
      <View style={styles.action}>
        <Button label={action} onPress={onAction} size="l" />
      </View>
    </View>
  );
  if (!overlay) return page;
  return (
    <Modal visible statusBarTranslucent navigationBarTranslucent onRequestClose={onAction}>
      {page}
    </Modal>
  );
}

const styles = StyleSheet.create({
  page: {
    flex: 1,
    justifyContent: 'center',
    paddingHorizontal: spacing.lg,
    gap: spacing.md,
    backgroundColor: colors.bg,
  },
  title: { ...fonts.display, fontSize: 20, color: colors.text },
  box: { flexGrow: 0, borderWidth: 1, borderColor: colors.border, borderRadius: 14, backgroundColor: colors.surface },
  boxContent: { padding: 14, gap: 10 },
  message: { ...fonts.bodyMedium, fontSize: 15, color: colors.danger },
  stack: { ...fonts.mono, fontSize: 11, lineHeight: 16, color: colors.textMuted },
  action: { marginTop: spacing.xs },
});
