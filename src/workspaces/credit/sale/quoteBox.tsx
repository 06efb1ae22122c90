import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Button } from '@/ui/button';
import { Notice } from '@/ui/notice';
import { colors } from '@/ui/theme';

type Props = {
  waiting: boolean;
  retry: (() => void) | null;
  /** Why the server gives no credit on these terms. */
  refused: string | null;
  children: ReactNode;
};

/** What the credit comes to, or what stands in the way. */
export function QuoteBox({ waiting, retry, refused, children }: Props) {
  const { t } = useTranslation();
  if (waiting)
    return <ActivityIndicator size="small" color={colors.primary} accessibilityLabel={t('common.loading')} />;
  if (retry) return <Button label={t('common.retry')} icon="refresh" look="soft" onPress={retry} />;
  if (refused !== null) return <Notice tone="red" text={refused} />;
  return children ? <View style={s.box}>{children}</View> : null;
}

const s = StyleSheet.create({
  box: { gap: 2, paddingHorizontal: 12, paddingVertical: 8, borderRadius: 12, backgroundColor: colors.well },
});
