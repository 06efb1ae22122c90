import { type ReactNode, use, useRef, useState } from 'react';
import { type LayoutChangeEvent, Pressable, type StyleProp, View, type ViewStyle } from 'react-native';
import { returnScanFocus } from './scanFocus';
import { Sending } from './working';

export type Press = () => void | Promise<unknown>;

const TOUCH = 44; // points: what a thumb hits without looking

type Props = {
  onPress?: Press;
  onLongPress?: Press;
  /** What a screen reader says; without it, the texts inside. */
  name?: string;
  role?: 'button' | 'radio' | 'tab' | 'checkbox' | 'link';
  /** Chosen, for a radio, a tab or a checkbox. */
  on?: boolean;
  disabled?: boolean;
  /** What it does is under way. */
  busy?: boolean;
  /** Without dimming while pressed. */
  plain?: boolean;
  onLayout?: (event: LayoutChangeEvent) => void;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
};

async function press(running: { current: boolean }, work?: Press) {
  if (running.current || !work) return;
  running.current = true;
  returnScanFocus();
  try {
    await work();
  } finally {
    running.current = false;
  }
}

/**
 * Everything that can be pressed; without something to do, a plain view. A press is over when its promise is: a second
 * one in between does nothing, so that nothing is saved twice. Low elements take touches beyond their edges.
 */
export function Tap({
  onPress,
  onLongPress,
  name,
  role = 'button',
  on,
  disabled,
  busy,
  plain,
  onLayout,
  style,
  children,
}: Props) {
  const off = use(Sending) || disabled;
  const running = useRef(false);
  const [slop, setSlop] = useState(0);
  const measure = (event: LayoutChangeEvent) => {
    setSlop(Math.max(0, Math.ceil((TOUCH - event.nativeEvent.layout.height) / 2)));
    onLayout?.(event);
  };
  if (!onPress && !onLongPress) {
    return (
      <View onLayout={onLayout} style={style}>
        {children}
      </View>
    );
  }
  return (
    <Pressable
      onPress={() => press(running, onPress)}
      onLongPress={onLongPress && (() => press(running, onLongPress))}
      onLayout={measure}
      hitSlop={slop}
      disabled={off}
      accessibilityRole={role}
      accessibilityLabel={name}
      accessibilityState={{
        disabled: off,
        busy,
        selected: role === 'checkbox' ? undefined : on,
        checked: role === 'checkbox' || role === 'radio' ? on : undefined,
      }}
      style={({ pressed }) => [style, pressed && !plain && { opacity: 0.6 }]}
    >
      {children}
    </Pressable>
  );
}
