import { type ReactNode, use, useEffect, useRef, useState } from 'react';
import {
  type GestureResponderEvent,
  type HostInstance,
  type LayoutChangeEvent,
  type NativeTouchEvent,
  Pressable,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { dropFocus } from '@/platform/keyboard';
import { placeOf } from '@/platform/place';
import { returnScanFocus } from './scanFocus';
import { Sending, useScreen } from './working';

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

/** In ms: nobody can have read yet what has come up so lately. */
export const SECOND_TAP = 600;
const LOADING = 10_000; // for so long somebody taps again because nothing has come yet

type Finger = { x: number; y: number; element: HostInstance };
/** What can be pressed: whether it is just at work, what it is called, and where and when it came up. */
type Pressed = { running: { current: boolean }; name?: string; screen?: string; start: { current: number } };
/** A press of a finger, and when it began and was done. `atOnce` when there was nothing to wait for. */
type Done = Finger & Pressed & { begin: number; end: number; atOnce: boolean };
/** The last one, and behind it those of the other thumb just before. */
let recent: readonly Done[] = [];
/** A thumb that has come down while the other was pressing, and on what. */
let other: { touch: NativeTouchEvent; on: object } | null = null;

/** Who has typed into a search or scrolled since his last tap means what he taps now. */
export const forgetTap = () => {
  recent = [];
  other = null;
};
/** For the root of the app: a touch that becomes a scroll is cancelled, there or on a sheet. The second is the browser's. */
export const BY_HAND = { onTouchCancel: forgetTap, onPointerCancel: forgetTap };

/** Where a finger has pressed; nothing for a mouse, a keyboard and a screen reader, which press what they mean. */
function fingerOf(event?: GestureResponderEvent): Finger | null {
  const touch: (Partial<NativeTouchEvent> & { pointerType?: string }) | undefined = event?.nativeEvent;
  const element: HostInstance | undefined = event?.currentTarget;
  if (!element || touch?.pageX === undefined || touch.pageY === undefined) return null;
  if (touch.pointerType === 'mouse' || touch.pointerType === '') return null; // a browser's keyboard has no pointer
  const place = placeOf(element);
  if (!place) return null;
  // A phone also takes a press from around the element, and one that ends a little beside it.
  const within = (at: number, from: number, to: number) => Math.max(from, Math.min(at, to - 1));
  return { x: within(touch.pageX, place.left, place.right), y: within(touch.pageY, place.top, place.bottom), element };
}

const isPast = (time: number, limit: number) => Math.abs(Date.now() - time) > limit;

function isOn({ element }: Finger, { x, y }: Finger) {
  const place = placeOf(element);
  return place !== null && place.left <= x && x < place.right && place.top <= y && y < place.bottom;
}

/**
 * Whether a finger comes down once more where the first tap has brought something else, such as the next step or the next
 * row: it isn't for that. What has stood beside the first tap all the time may be pressed as quickly as one likes.
 */
function isLeftOver({ running, name, screen, start }: Pressed, now: Finger) {
  const last = recent.find(({ x, y }) => Math.hypot(now.x - x, now.y - y) <= TOUCH);
  if (!last || isPast(last.end, last === recent[0] ? LOADING : SECOND_TAP)) return false;
  if (isPast(last.end, SECOND_TAP) && isPast(start.current, SECOND_TAP)) return false;
  if (last.running === running) return last.name !== name;
  if (last.screen !== screen) return true;
  if (isOn(last, last)) return isOn(now, last); // beside it, or on a sheet that has come up over it
  // Such as the arrow of the next month, drawn anew. The bin of the next row is called the same, but was there before.
  return !(last.atOnce && name && last.name === name && start.current >= last.begin);
}

async function press(on: Pressed, work?: Press, event?: GestureResponderEvent) {
  if (!work) return;
  const { running } = on;
  const finger = fingerOf(event);
  if (finger) dropFocus();
  returnScanFocus();
  if (running.current || (finger && isLeftOver(on, finger))) return;
  const now = Date.now();
  const mine = finger && { ...finger, ...on, begin: now, end: now, atOnce: true };
  // Who presses what has come up since then has seen it.
  if (mine) recent = [mine, ...recent.filter((one) => on.start.current < one.begin && !isPast(one.end, SECOND_TAP))];
  running.current = true;
  try {
    const done = work();
    if (mine) mine.atOnce = done === undefined;
    if (done) await done; // otherwise the next press may come at once, also before the first one is drawn
  } finally {
    running.current = false;
    if (mine) mine.end = Date.now();
  }
}

/**
 * React Native gives a press to one finger at a time: what a thumb taps while the other is still down, as when somebody types
 * quickly, would be lost. Here such a tap counts, too.
 */
function useOtherThumb(tapped: (event: GestureResponderEvent) => void) {
  const given = useRef<NativeTouchEvent | null>(null); // the touch that is a press anyway
  return {
    onPressIn: ({ nativeEvent }: GestureResponderEvent) => {
      given.current = nativeEvent;
    },
    onTouchStart: (event: GestureResponderEvent) => {
      const { nativeEvent: touch } = event;
      if (touch === given.current || !(touch.touches?.length > 1) || touch.identifier === undefined) return; // a browser's has none
      other = { touch, on: given };
      event.stopPropagation(); // it is not for the row around
    },
    onTouchEnd: (event: GestureResponderEvent) => {
      const { identifier, pageX, pageY } = event.nativeEvent;
      if (other?.on !== given || other.touch.identifier !== identifier) return;
      const { touch } = other;
      other = null;
      if (Math.hypot(pageX - touch.pageX, pageY - touch.pageY) < TOUCH / 2) tapped(event);
    },
  };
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
  const screen = useScreen();
  const running = useRef(false);
  const start = useRef(0);
  useEffect(() => {
    start.current = Date.now(); // not before it can be seen: a cheap phone takes its time to draw a page
  }, []);
  const [slop, setSlop] = useState(0);
  const measure = (event: LayoutChangeEvent) => {
    setSlop(Math.max(0, Math.ceil((TOUCH - event.nativeEvent.layout.height) / 2)));
    onLayout?.(event);
  };
  const otherThumb = useOtherThumb((event) => press({ running, name, screen, start }, onPress, event));
  if (!onPress && !onLongPress) {
    return (
      <View onLayout={onLayout} style={style}>
        {children}
      </View>
    );
  }
  return (
    <Pressable
      {...(!off && otherThumb)}
      onPress={(event) => press({ running, name, screen, start }, onPress, event)}
      onLongPress={onLongPress && (() => press({ running, name, screen, start }, onLongPress))}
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
