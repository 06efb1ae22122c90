import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { PanResponder, Pressable, ScrollView, StyleSheet, View } from 'react-native';
import { Icon } from './icon';
import { kit } from './styles';
import { Tap } from './tap';
import { colors, TINT } from './theme';

/** The list with one entry moved to another place; a place past either end changes nothing. */
export function moved<T>(list: readonly T[], from: number, to: number): readonly T[] {
  if (from === to || to < 0 || to >= list.length) return list;
  const rest = list.filter((_, i) => i !== from);
  return [...rest.slice(0, to), list[from], ...rest.slice(to)];
}

const HEIGHT = 56;

type Props<T> = {
  items: readonly T[];
  keyOf: (item: T) => string;
  nameOf: (item: T) => string;
  onChange: (items: readonly T[]) => void;
  row: (item: T, place: number) => ReactNode;
  /** The list scrolls from this height on. */
  most?: number;
};

/** A short list that is put in order by hand: by its handle, by holding a row, or with the arrows. */
export function DragList<T>({ items, keyOf, nameOf, onChange, row, most = 360 }: Props<T>) {
  const { t } = useTranslation();
  const [dragged, setDragged] = useState<string | null>(null);
  const now = useRef({ items, onChange });
  useLayoutEffect(() => {
    now.current = { items, onChange };
  });
  const start = useRef({ key: '', place: 0 });
  const moving = useRef(false);

  const begin = (key: string) => {
    start.current = { key, place: now.current.items.findIndex((item) => keyOf(item) === key) };
    setDragged(key);
  };
  const [pan] = useState(() =>
    PanResponder.create({
      // A row that is held takes the finger over from the list, which would scroll.
      onMoveShouldSetPanResponderCapture: () => {
        moving.current = start.current.key !== '';
        return moving.current;
      },
      onPanResponderMove: (_, { dy }) => {
        const { key, place } = start.current;
        const { items, onChange } = now.current;
        const from = items.findIndex((item) => keyOf(item) === key);
        const to = Math.max(0, Math.min(items.length - 1, place + Math.round(dy / HEIGHT)));
        if (from >= 0 && from !== to) onChange(moved(items, from, to));
      },
      onPanResponderTerminationRequest: () => false,
      onPanResponderRelease: () => end(),
      onPanResponderTerminate: () => end(),
    }),
  );
  const end = () => {
    moving.current = false;
    start.current = { key: '', place: 0 };
    setDragged(null);
  };
  /** The row is told that the finger has left it also when the list has taken the finger over. */
  const letGo = () => {
    if (!moving.current) end();
  };
  return (
    <ScrollView style={{ maxHeight: most }} scrollEnabled={dragged === null} nestedScrollEnabled>
      <View {...pan.panHandlers}>
        {items.map((item, i) => {
          const key = keyOf(item);
          const arrow = (by: -1 | 1, label: string, off: boolean) => (
            <Tap
              name={`${nameOf(item)}: ${label}`}
              disabled={off}
              onPress={() => onChange(moved(items, i, i + by))}
              style={[s.arrow, off && s.off]}
            >
              <Icon name={by < 0 ? 'arrow-up' : 'arrow-down'} size={20} color={colors.primary} />
            </Tap>
          );
          return (
            <Pressable
              key={key}
              delayLongPress={250}
              onLongPress={() => begin(key)}
              onPressOut={letGo}
              style={[s.row, i > 0 && kit.divided, dragged === key && s.dragged]}
            >
              <Pressable onPressIn={() => begin(key)} onPressOut={letGo} hitSlop={8} aria-hidden>
                <Icon name="drag-horizontal-variant" size={24} color={colors.textMuted} />
              </Pressable>
              <View style={kit.fill}>{row(item, i + 1)}</View>
              {arrow(-1, t('mobile.ui.previous'), i === 0)}
              {arrow(1, t('mobile.ui.next'), i === items.length - 1)}
            </Pressable>
          );
        })}
      </View>
    </ScrollView>
  );
}

const s = StyleSheet.create({
  row: { height: HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 6 },
  dragged: { backgroundColor: TINT.blue.bg, borderRadius: 10 },
  arrow: { width: 40, height: 44, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.3 },
});
