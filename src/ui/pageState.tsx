import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Button } from './button';
import { Icon } from './icon';
import type { Press } from './tap';
import { colors, fonts } from './theme';

type Props = {
  error?: string | null;
  onRetry?: Press;
  /** Part of a page, in place of the whole. */
  inline?: boolean;
};

/** In place of what is not there yet: a spinner, or why it didn't come and a way on. */
export function PageState({ error, onRetry, inline }: Props) {
  const { t } = useTranslation();
  const [trying, setTrying] = useState(false);
  const retry = () => {
    const work = onRetry?.();
    if (!(work instanceof Promise)) return;
    setTrying(true);
    return work.finally(() => setTrying(false));
  };
  return (
    <View style={inline ? styles.inline : styles.page}>
      {error ? (
        <>
          <Icon name="cloud-alert-outline" size={inline ? 28 : 40} color={colors.textMuted} />
          <Text style={styles.error} accessibilityLiveRegion="polite">
            {error}
          </Text>
          {onRetry && <Button label={t('common.retry')} icon="refresh" look="soft" busy={trying} onPress={retry} />}
        </>
      ) : (
        <ActivityIndicator
          size={inline ? 'small' : 'large'}
          color={colors.primary}
          accessibilityLabel={t('common.loading')}
        />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 14, padding: 28, backgroundColor: colors.bg },
  inline: { alignItems: 'center', gap: 10, padding: 20 },
  error: { ...fonts.bodyMedium, fontSize: 15.5, lineHeight: 22, color: colors.text, textAlign: 'center' },
});
