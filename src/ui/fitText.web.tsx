import { useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, Text, type TextProps } from 'react-native';

const SMALLEST = 0.55;
const SPARE = 3; // the browser rounds what it measures

/** One line that gets smaller until it fits; react-native-web leaves that to its caller. */
export function FitText({ style, children, ...props }: TextProps) {
  const text = String(children);
  const [fit, setFit] = useState({ text, scale: 1 });
  const scale = fit.text === text ? fit.scale : 1;
  const measure = ({ nativeEvent }: LayoutChangeEvent) => {
    const { clientWidth, scrollWidth } = (nativeEvent as unknown as { target: HTMLElement }).target;
    if (scrollWidth > clientWidth && scale > SMALLEST) {
      setFit({ text, scale: Math.max(SMALLEST, (scale * clientWidth) / (scrollWidth + SPARE)) });
    }
  };
  const { fontSize = 14 } = StyleSheet.flatten(style) ?? {};
  return (
    <Text key={text} {...props} numberOfLines={1} onLayout={measure} style={[style, { fontSize: fontSize * scale }]}>
      {text}
    </Text>
  );
}
