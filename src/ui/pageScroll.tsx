import { type ReactNode, type Ref, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardFoot, KeyboardScroll } from '@/platform/keyboard';
import { ErrorLine } from './errorLine';
import { pullToRefresh, RefreshButton, roomForRefresh } from './refresh';
import { kit } from './styles';

type Props = {
  refreshing?: boolean;
  onRefresh?: () => void;
  /** Stands above the page, always in view. */
  error?: string | null;
  /** Stands below the page, always in view. It leaves the system's bar its room itself. */
  foot?: ReactNode;
  gap?: number;
  ref?: Ref<ScrollView>;
  children?: ReactNode;
};

/** The one frame of every page that scrolls: cards, records, forms. */
export function PageScroll({ refreshing, onRefresh, error, foot, gap = 12, ref, children }: Props) {
  const { bottom } = useSafeAreaInsets();
  const [footHeight, setFootHeight] = useState(0);
  const below = 32 + (foot ? 0 : bottom) + roomForRefresh(onRefresh);
  return (
    <View style={kit.page}>
      {error ? (
        <View style={styles.error}>
          <ErrorLine text={error} />
        </View>
      ) : null}
      <View style={kit.fill}>
        <KeyboardScroll
          ref={ref}
          foot={foot ? footHeight : 0}
          style={kit.fill}
          contentContainerStyle={[styles.content, { gap, paddingBottom: below }]}
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          refreshControl={pullToRefresh({ refreshing, onRefresh })}
        >
          {children}
        </KeyboardScroll>
        <RefreshButton refreshing={refreshing} onRefresh={onRefresh} />
      </View>
      {foot && (
        <KeyboardFoot sink={Math.max(bottom - 10, 0)} onLayout={(e) => setFootHeight(e.nativeEvent.layout.height)}>
          {foot}
        </KeyboardFoot>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  error: { paddingHorizontal: 16, paddingVertical: 8 },
  content: { flexGrow: 1, paddingHorizontal: 16, paddingTop: 8 },
});
