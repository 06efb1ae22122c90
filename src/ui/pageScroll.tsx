import type { ReactNode, Ref } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { KeyboardRoom, KeyboardScroll } from '@/platform/keyboard';
import { ErrorLine } from './errorLine';
import { pullToRefresh, RefreshButton } from './refresh';
import { kit } from './styles';

type Props = {
  refreshing?: boolean;
  onRefresh?: () => void;
  error?: string | null;
  /** Stands below the page, always in view. */
  foot?: ReactNode;
  gap?: number;
  ref?: Ref<ScrollView>;
  children?: ReactNode;
};

/** The one frame of every page that scrolls: cards, records, forms. */
export function PageScroll({ refreshing, onRefresh, error, foot, gap = 12, ref, children }: Props) {
  return (
    <KeyboardRoom style={kit.page}>
      <View style={kit.fill}>
        <KeyboardScroll
          ref={ref}
          style={kit.fill}
          contentContainerStyle={[styles.content, { gap }]}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          refreshControl={pullToRefresh({ refreshing, onRefresh })}
        >
          {error ? <ErrorLine text={error} /> : null}
          {children}
        </KeyboardScroll>
        <RefreshButton refreshing={refreshing} onRefresh={onRefresh} />
      </View>
      {foot}
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 8, paddingBottom: 32 },
});
