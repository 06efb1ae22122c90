import { View } from 'react-native';
import { colors } from './theme';

/** The parts of the T and of the rising step beside it: left, top, width and height in 64ths of the mark. */
const PARTS = [
  [15, 17, 34, 9, colors.surface],
  [27.5, 26, 9, 21, colors.surface],
  [41, 35, 8, 12, colors.cyan],
] as const;

/** The app's own mark. It stands on the first screen, so it does without the drawing package, which takes long to load. */
export function Mark({ size }: { size: number }) {
  const of64 = (part: number) => (size * part) / 64;
  return (
    <View
      style={{ width: size, height: size, borderRadius: of64(18), backgroundColor: colors.primary }}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
    >
      {PARTS.map(([left, top, width, height, backgroundColor]) => (
        <View
          key={left}
          style={{
            position: 'absolute',
            left: of64(left),
            top: of64(top),
            width: of64(width),
            height: of64(height),
            backgroundColor,
          }}
        />
      ))}
    </View>
  );
}
