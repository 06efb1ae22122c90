import { type ReactNode, use, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type LayoutChangeEvent,
  type NativeTouchEvent,
  Pressable,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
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

const REST = 1000;
/** The last press of a finger that took its time: which element, what it was called, where it stood and when it was done. */
let last = { by: {}, name: '' as string | undefined, x: 0, y: 0, end: 0 };

/** Where a finger has pressed; nothing for a mouse, a keyboard and a screen reader, which press what they mean. */
function fingerOf(event?: GestureResponderEvent) {
  const touch: (Partial<NativeTouchEvent> & { pointerType?: string }) | undefined = event?.nativeEvent;
  if (touch?.pageX === undefined || touch.pageY === undefined || touch.pointerType === 'mouse') return null;
  return { x: touch.pageX, y: touch.pageY };
}

async function press(running: { current: boolean }, work?: Press, event?: GestureResponderEvent, name?: string) {
  if (running.current || !work) return;
  const start = Date.now();
  const finger = fingerOf(event);
  // What the first tap has brought under the finger, such as the next step or the next row, isn't what a second one is for.
  const isOther = last.by !== running || last.name !== name;
  const isNear = finger && Math.hypot(finger.x - last.x, finger.y - last.y) < TOUCH;
  if (isNear && isOther && start - last.end < REST) return;
  running.current = true;
  returnScanFocus();
  try {
    await work();
  } finally {
    running.current = false;
    const end = Date.now();
    if (finger && end - start > 50) last = { by: running, name, ...finger, end };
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
      onPress={(event) => press(running, onPress, event, name)}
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
