import type { ComponentProps, ReactNode, Ref } from 'react';
import { type LayoutChangeEvent, type ScrollView, type StyleProp, TextInput, type ViewStyle } from 'react-native';
import {
  KeyboardAvoidingView,
  KeyboardAwareScrollView,
  KeyboardProvider,
  KeyboardStickyView,
} from 'react-native-keyboard-controller';

// Android draws apps behind the keyboard, and React Native's own views don't follow it there.
export { KeyboardProvider };

/** Whether a text field has the focus, or a sheet, which keeps it to itself. */
export const focusIsTaken = () => TextInput.State.currentlyFocusedInput() !== null;

/** Takes the focus off what a finger has pressed. Only a browser gives it to that. */
export const dropFocus = () => {};

/** Gives a field the focus and leaves the page where it is, as far as the platform can. */
export const focusInPlace = (field: TextInput | null) => field?.focus();

type ScrollProps = ComponentProps<typeof ScrollView> & { ref?: Ref<ScrollView>; foot?: number };

/** A scroll view that keeps the focused field above the keyboard, and above a foot of that height which stands on it. */
export const KeyboardScroll = ({ foot = 0, ...props }: ScrollProps) => (
  <KeyboardAwareScrollView bottomOffset={24 + foot} {...(props as object)} />
);

type FootProps = { sink?: number; onLayout: (event: LayoutChangeEvent) => void; children?: ReactNode };

/** Stands at the bottom of a page and rises with the keyboard; `sink` of its height may stay behind it. */
export const KeyboardFoot = ({ sink = 0, ...props }: FootProps) => (
  <KeyboardStickyView offset={{ opened: sink }} {...props} />
);

type RoomProps = { sink?: number; style?: StyleProp<ViewStyle>; children?: ReactNode };

/**
 * Gets smaller by the open keyboard. An Android scroll view that gets smaller keeps its focused field in view, so the one
 * inside is a plain one: a `KeyboardScroll` would give way a second time.
 */
export const KeyboardRoom = ({ sink = 0, style, children }: RoomProps) => (
  <KeyboardAvoidingView behavior="padding" automaticOffset keyboardVerticalOffset={-sink} style={style}>
    {children}
  </KeyboardAvoidingView>
);
