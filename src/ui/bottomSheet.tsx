import { NavigationContext } from 'expo-router/react-navigation';
import { createContext, type ReactNode, use, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { useTranslation } from 'react-i18next';
import {
  Animated,
  Easing,
  Modal,
  Platform,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  useWindowDimensions,
  View,
} from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { KeyboardRoom } from '@/platform/keyboard';
import { Icon } from './icon';
import { OwnScroll } from './ownScroll';
import { SECOND_TAP, Tap } from './tap';
import { colors, fonts } from './theme';

type Props = {
  visible: boolean;
  title?: string;
  sub?: string;
  onClose: () => void;
  height?: `${number}%`;
  most?: `${number}%`;
  /** False for a list, which scrolls itself; all else scrolls as a page. */
  scroll?: boolean;
  /** Stays in view below the content, on the smallest phone too: the buttons. */
  foot?: ReactNode;
  children?: ReactNode;
};

const Foot = createContext<(foot: ReactNode) => void>(() => {});

/** The sheet's foot for content that holds its state itself: it stands anywhere in there. */
export function SheetFoot({ children }: { children: ReactNode }) {
  const put = use(Foot);
  useLayoutEffect(() => put(children));
  useLayoutEffect(() => () => put(null), [put]);
  return null;
}

/** False while another screen lies on top, such as one that a notification has opened. */
function useInView() {
  const screen = use(NavigationContext);
  const listen = (changed: () => void) => {
    const stops = [screen?.addListener('focus', changed), screen?.addListener('blur', changed)];
    return () => stops.forEach((stop) => void stop?.());
  };
  return useSyncExternalStore(listen, () => screen?.isFocused() ?? true);
}

/**
 * Slides up over the dimmed screen. The area above it, the cross and the system's back close it. What it holds starts
 * afresh each time it opens.
 */
export function BottomSheet({ visible: open, children, ...sheet }: Props) {
  const visible = useInView() && open;
  return (
    <Modal
      visible={visible}
      transparent
      animationType={visible || Platform.OS !== 'web' ? 'fade' : 'none'} // one that fades in a browser takes the focus back
      statusBarTranslucent
      navigationBarTranslucent
      onRequestClose={sheet.onClose}
    >
      <OwnScroll>
        <Sheet {...sheet}>{visible && children}</Sheet>
      </OwnScroll>
    </Modal>
  );
}

/** 1 below the screen, 0 in place. The modal's own slide would take the dimmed ground along. */
function useRise() {
  const [rise] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const useNativeDriver = Platform.OS !== 'web';
    Animated.timing(rise, { toValue: 0, duration: 220, easing: Easing.out(Easing.cubic), useNativeDriver }).start();
  }, [rise]);
  return rise;
}

function Sheet({ title, sub, onClose, height, most = '85%', scroll = true, ...p }: Omit<Props, 'visible'>) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const screen = useWindowDimensions().height;
  const [foot, setFoot] = useState<ReactNode>(null);
  const [start] = useState(Date.now);
  const closeFromAbove = () => {
    if (Math.abs(Date.now() - start) > SECOND_TAP) onClose(); // not by a second tap on what has opened the sheet
  };
  const content = <Foot value={setFoot}>{p.children}</Foot>;
  const translateY = useRise().interpolate({ inputRange: [0, 1], outputRange: [0, screen / 2] });
  return (
    <KeyboardRoom sink={bottom} style={styles.screen}>
      <Pressable style={styles.above} onPress={closeFromAbove} accessible={false} />
      <Animated.View
        style={[
          styles.sheet,
          { height, maxHeight: height ?? most, paddingBottom: bottom + 16, transform: [{ translateY }] },
        ]}
      >
        <View style={styles.head}>
          <View style={styles.titles}>
            {title ? (
              <Text style={styles.title} accessibilityRole="header" numberOfLines={2}>
                {title}
              </Text>
            ) : null}
            {sub ? <Text style={styles.sub}>{sub}</Text> : null}
          </View>
          <Tap name={t('mobile.ui.close')} plain onPress={onClose}>
            <Icon name="close" size={24} color={colors.textMuted} />
          </Tap>
        </View>
        {scroll ? (
          <ScrollView
            style={styles.body}
            contentContainerStyle={styles.content}
            keyboardShouldPersistTaps="handled"
            showsVerticalScrollIndicator={false}
          >
            {content}
          </ScrollView>
        ) : (
          <View style={[styles.body, styles.content, height && styles.full]}>{content}</View>
        )}
        {p.foot}
        {foot}
      </Animated.View>
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'flex-end', backgroundColor: colors.backdrop },
  above: { ...StyleSheet.absoluteFill, outlineStyle: 'solid', outlineWidth: 0 },
  sheet: {
    width: '100%',
    maxWidth: 640,
    alignSelf: 'center',
    gap: 12,
    padding: 16,
    borderTopLeftRadius: 20,
    borderTopRightRadius: 20,
    backgroundColor: colors.surface,
  },
  head: { flexDirection: 'row', alignItems: 'flex-start', gap: 12 },
  titles: { flex: 1, gap: 2 },
  title: { ...fonts.bodyBold, fontSize: 18, color: colors.text },
  sub: { ...fonts.body, fontSize: 14, color: colors.textMuted },
  body: { flexShrink: 1 },
  full: { flex: 1 },
  content: { gap: 12 },
});
