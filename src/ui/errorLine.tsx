import { Text } from 'react-native';
import { colors, fonts } from './theme';

/** What went wrong, under the fields it concerns. Read out as soon as it shows. */
export function ErrorLine({ text }: { text: string }) {
  return (
    <Text
      style={{ ...fonts.bodyMedium, fontSize: 14, color: colors.danger }}
      accessibilityLiveRegion="polite"
      role="alert"
    >
      {text}
    </Text>
  );
}
