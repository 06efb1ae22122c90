import { Text, type TextProps } from 'react-native';

/** One line that gets smaller until it fits, so that no digit of an amount is cut off. */
export const FitText = (props: TextProps) => <Text {...props} numberOfLines={1} adjustsFontSizeToFit />;
