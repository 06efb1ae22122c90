import { useTranslation } from 'react-i18next';
import { ActivityIndicator, Platform, RefreshControl, StyleSheet } from 'react-native';
import { Icon } from './icon';
import { Tap } from './tap';
import { colors } from './theme';

type Props = { refreshing?: boolean; onRefresh?: () => void };

const browser = Platform.OS === 'web';

/** Pull to refresh, for the `refreshControl` of a list or a page. */
export const pullToRefresh = ({ refreshing = false, onRefresh }: Props) =>
  onRefresh && !browser ? (
    <RefreshControl
      refreshing={refreshing}
      onRefresh={onRefresh}
      colors={[colors.primary]}
      tintColor={colors.primary}
    />
  ) : undefined;

/** What the end of a page leaves free for the button below. */
export const roomForRefresh = (onRefresh: Props['onRefresh']) => (browser && onRefresh ? 36 : 0);

/** A browser has no pull, so it gets a small button in the lower corner of the page. */
export function RefreshButton({ refreshing, onRefresh }: Props) {
  const { t } = useTranslation();
  if (!browser || !onRefresh) return null;
  return (
    <Tap name={t('mobile.ui.refresh')} style={styles.button} onPress={onRefresh}>
      {refreshing ? (
        <ActivityIndicator size="small" color={colors.primary} />
      ) : (
        <Icon name="refresh" size={22} color={colors.primary} />
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 12,
    bottom: 12,
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 20,
    backgroundColor: colors.surface,
    boxShadow: '0px 3px 10px rgba(30, 22, 80, 0.16)',
  },
});
