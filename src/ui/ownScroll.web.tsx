import type { ReactNode } from 'react';
// @ts-expect-error It has no types.
import { VirtualizedListContextResetter } from 'react-native-web/dist/vendor/react-native/VirtualizedList/VirtualizedListContext';

/** React Native's own modal does this; react-native-web leaves it to its caller. */
export const OwnScroll = ({ children }: { children: ReactNode }) => (
  <VirtualizedListContextResetter>{children}</VirtualizedListContextResetter>
);
