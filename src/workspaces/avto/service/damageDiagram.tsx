import { use, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type GestureResponderEvent, Text as PlainText, StyleSheet, View } from 'react-native';
import Svg, { Circle, G, Line, Rect, Text } from 'react-native-svg';
import { colors, fonts } from '@/ui/theme';
import { Sending } from '@/ui/working';
import type { AvtoDamageMark } from '../serviceOrders';
import { SHAPE, touched, WIDEST } from './damages';

type Props = {
  damages: readonly AvtoDamageMark[];
  /** The number of a mark. */
  selected?: number | null;
  /** A touch beside all marks, in percent of the drawing. */
  onAdd?: (place: { x: number; y: number }) => void;
  onPressMark?: (n: number) => void;
};

const STILL = 10; // points that a finger may move: further, and it scrolls the page

/** A car from above, its front at the top, with its damages. */
export function DamageDiagram({ damages, selected, onAdd, onPressMark }: Props) {
  const { t } = useTranslation();
  const [width, setWidth] = useState(0);
  const sending = use(Sending);
  const from = useRef<{ pageX: number; pageY: number }>(null);
  const start = ({ nativeEvent: { pageX, pageY } }: GestureResponderEvent) => {
    from.current = { pageX, pageY };
  };
  const lift = ({ nativeEvent: { pageX, pageY, locationX, locationY } }: GestureResponderEvent) => {
    const began = from.current;
    from.current = null;
    if (!began || Math.hypot(pageX - began.pageX, pageY - began.pageY) > STILL) return;
    const at = touched(damages, { x: locationX, y: locationY }, width);
    if (typeof at === 'number') onPressMark?.(at);
    else onAdd?.(at);
  };
  const touch = (onAdd || onPressMark) &&
    !sending && { onStartShouldSetResponder: () => true, onResponderGrant: start, onResponderRelease: lift };
  return (
    <View style={s.frame} onLayout={(e) => setWidth(Math.min(WIDEST, e.nativeEvent.layout.width))}>
      {width > 0 && (
        <View
          accessible
          accessibilityRole="image"
          accessibilityLabel={t('svcA.body_condition')}
          style={{ width, height: width / SHAPE }}
          {...touch}
        >
          {/* A touch on a drawn part would tell its place within that part. */}
          <View style={s.drawing}>
            <Svg width="100%" height="100%" viewBox="0 0 110 200">
              <Car />
              {damages.map(({ n, x, y }) => {
                const [left, top] = [(x / 100) * 110, (y / 100) * 200];
                const on = n === selected;
                return (
                  <G key={n}>
                    <Circle
                      cx={left}
                      cy={top}
                      r={on ? 8 : 7}
                      fill={on ? colors.primary : colors.danger}
                      stroke="#FFFFFF"
                      strokeWidth={1.5}
                    />
                    <Text
                      x={left}
                      y={top + 3.2}
                      fontSize={8.5}
                      fontWeight="bold"
                      fontFamily="sans-serif"
                      textAnchor="middle"
                      fill="#FFFFFF"
                    >
                      {n}
                    </Text>
                  </G>
                );
              })}
            </Svg>
          </View>
        </View>
      )}
    </View>
  );
}

const EDGE = '#9CA3AF';
const GLASS = { fill: '#DBEAFE', stroke: EDGE, strokeWidth: 1.5 };
const CREASE = { stroke: '#D1D5DB', strokeWidth: 1 };
const WHEELS = [
  [4, 34],
  [96, 34],
  [4, 140],
  [96, 140],
];

const Car = () => (
  <>
    {WHEELS.map(([x, y]) => (
      <Rect key={`${x} ${y}`} x={x} y={y} width={10} height={26} rx={3} fill="#4B5563" />
    ))}
    <Rect x={12} y={6} width={86} height={188} rx={30} fill="#F3F4F6" stroke={EDGE} strokeWidth={2} />
    <Rect x={22} y={52} width={66} height={26} rx={8} {...GLASS} />
    <Rect x={24} y={80} width={62} height={62} rx={6} fill="#E5E7EB" stroke={EDGE} strokeWidth={0.75} />
    <Rect x={24} y={144} width={62} height={20} rx={7} {...GLASS} />
    <Line x1={30} y1={22} x2={80} y2={22} {...CREASE} />
    <Line x1={12} y1={110} x2={24} y2={110} {...CREASE} />
    <Line x1={86} y1={110} x2={98} y2={110} {...CREASE} />
  </>
);

/** The number of a damage as it stands on the drawing, before its note. */
export const MarkNumber = ({ n, on }: { n: number; on?: boolean }) => (
  <View style={[s.number, on && s.on]}>
    <PlainText style={s.digit} allowFontScaling={false}>
      {n}
    </PlainText>
  </View>
);

const s = StyleSheet.create({
  frame: { alignItems: 'center' },
  drawing: { ...StyleSheet.absoluteFill, pointerEvents: 'none' },
  number: {
    width: 28,
    height: 28,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: colors.danger,
  },
  on: { backgroundColor: colors.primary },
  digit: { ...fonts.bodyBold, fontSize: 14, color: colors.primaryText },
});
