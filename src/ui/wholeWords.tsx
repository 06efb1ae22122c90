import { useState } from 'react';
import { StyleSheet, Text, type TextProps, useWindowDimensions } from 'react-native';

const SMALLEST = 9;

/** About how wide a word is, in sizes of the font. */
function widthOf(word: string): number {
  const wide = word.match(/[mwжмфшщыю]/gi)?.length ?? 0;
  const capitals = word.match(/\p{Lu}/gu)?.length ?? 0;
  const cyrillic = word.match(/[а-яё]/gi)?.length ?? 0;
  return 0.57 * word.length + 0.2 * wide + 0.12 * capitals + 0.03 * cyrillic;
}

/** The size of the font at which the widest word of a text has room in a line; `spacing` stands between its letters. */
const sizeOfWords = (text: string, size: number, room: number, spacing: number) => {
  const widths = text.split(/\s+|(?<=-)/).map((word) => widthOf(word) + (spacing / size) * word.length);
  return Math.max(SMALLEST, Math.min(size, room / Math.max(...widths)));
};

/** A text of a few lines that gets smaller before it breaks a word. It is as wide as its place. */
export function WholeWords({ style, ...props }: TextProps) {
  const [width, setWidth] = useState(Number.POSITIVE_INFINITY);
  const { fontScale } = useWindowDimensions();
  const { fontSize = 14, letterSpacing = 0 } = StyleSheet.flatten(style) ?? {};
  const size = sizeOfWords(String(props.children), fontSize, width / fontScale, letterSpacing);
  return (
    <Text
      {...props}
      onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
      style={[style, s.wide, { fontSize: size }]}
    />
  );
}

const s = StyleSheet.create({ wide: { alignSelf: 'stretch' } });
