import type { ComponentProps, ReactNode, Ref } from 'react';
import { ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';

// A browser moves its page above the keyboard by itself.
export const KeyboardProvider = ({ children }: { children: ReactNode }) => children;

type ScrollProps = ComponentProps<typeof ScrollView> & { ref?: Ref<ScrollView> };
export const KeyboardScroll = (props: ScrollProps) => <ScrollView {...props} />;

type RoomProps = { style?: StyleProp<ViewStyle>; children?: ReactNode };
export const KeyboardRoom = ({ style, children }: RoomProps) => <View style={style}>{children}</View>;
