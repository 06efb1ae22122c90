import type { ComponentProps, ReactNode, Ref } from 'react';
import { type LayoutChangeEvent, ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';

// A browser moves its page above the keyboard by itself.
export const KeyboardProvider = ({ children }: { children: ReactNode }) => children;

export const focusIsTaken = () => !!document.activeElement?.closest('input, textarea, dialog, [role=dialog]');

/** Takes the focus off what a finger has pressed: the line end that a scanner types would press it again. */
export const dropFocus = () => {
  if (!focusIsTaken()) (document.activeElement as HTMLElement | null)?.blur();
};

/** Gives a field the focus and leaves the page where it is. */
export const focusInPlace = (field: unknown) => (field as HTMLElement | null)?.focus({ preventScroll: true });

type ScrollProps = ComponentProps<typeof ScrollView> & { ref?: Ref<ScrollView>; foot?: number };
export const KeyboardScroll = ({ foot: _, ...props }: ScrollProps) => <ScrollView {...props} />;

type FootProps = { sink?: number; onLayout: (event: LayoutChangeEvent) => void; children?: ReactNode };
export const KeyboardFoot = ({ sink: _, ...props }: FootProps) => <View {...props} />;

type RoomProps = { sink?: number; style?: StyleProp<ViewStyle>; children?: ReactNode };
export const KeyboardRoom = ({ style, children }: RoomProps) => <View style={style}>{children}</View>;
