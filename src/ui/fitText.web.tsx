import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, type TextProps } from 'react-native';

const SMALLEST = 0.55;
const SPARE = 3; // the browser rounds what it measures

/** One line that gets smaller until it fits; react-native-web leaves that to its caller. */
export function FitText({ style, children, ...props }: TextProps) {
  const text = String(children);
  const { fontSize = 14 } = StyleSheet.flatten(style) ?? {};
  const [fit, setFit] = useState({ text, size: Number.POSITIVE_INFINITY });
  const size = fit.text === text ? Math.min(fit.size, fontSize) : fontSize;
  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    const { clientWidth, scrollWidth } = (nativeEvent as unknown as { target: HTMLElement }).target;
    if (scrollWidth > clientWidth && size > SMALLEST * fontSize) {
      setFit({ text, size: Math.max(SMALLEST * fontSize, (size * clientWidth) / (scrollWidth + SPARE)) });
    }
  };
  return (
    <Text key={text} {...props} numberOfLines={1} onLayout={measure} style={[style, { fontSize: size }]}>
      {text}
    </Text>
  );
}
