import type { ComponentProps, ReactNode, Ref } from 'react';
import type { ScrollView, StyleProp, ViewStyle } from 'react-native';
import { KeyboardAvoidingView, KeyboardAwareScrollView, KeyboardProvider } from 'react-native-keyboard-controller';

// Android draws apps behind the keyboard, and React Native's own views don't follow it there.
export { KeyboardProvider };

type ScrollProps = ComponentProps<typeof ScrollView> & { ref?: Ref<ScrollView> };

/** A scroll view that keeps the focused field above the keyboard. */
export const KeyboardScroll = (props: ScrollProps) => (
  <KeyboardAwareScrollView bottomOffset={24} {...(props as object)} />
);

type RoomProps = { style?: StyleProp<ViewStyle>; children?: ReactNode };

/** Gives the open keyboard its room, so that what stands at the bottom stays in view. */
export const KeyboardRoom = ({ style, children }: RoomProps) => (
  <KeyboardAvoidingView behavior="padding" automaticOffset style={style}>
    {children}
  </KeyboardAvoidingView>
);
