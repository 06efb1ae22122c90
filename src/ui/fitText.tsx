import { useState } from 'react';
import { StyleSheet, Text, type TextProps } from 'react-native';

const SMALLEST = 0.6;
const NARROW = 0.42; // the width of a letter in a text of narrow ones, in sizes of the font

/**
 * One line that gets smaller until it fits, so that no digit of an amount is cut off. Android would go down to four
 * points and takes no other limit, so a text that is far too long gets a size that can be read, and ends in "…".
 */
export function FitText({ style, onLayout, ...props }: TextProps) {
  const [width, setWidth] = useState(Number.POSITIVE_INFINITY);
  const { fontSize = 14 } = StyleSheet.flatten(style) ?? {};
  const tooLong = String(props.children).length * fontSize * NARROW * SMALLEST > width;
  return (
    <Text
      {...props}
      numberOfLines={1}
      adjustsFontSizeToFit={!tooLong}
      onLayout={(event) => {
        setWidth(event.nativeEvent.layout.width);
        onLayout?.(event);
      }}
      style={[style, tooLong && { fontSize: fontSize * SMALLEST }]}
    />
  );
}
