import { StyleSheet, Text, View } from 'react-native';
import { ErrorLine } from './errorLine';
import { kit } from './styles';
import { colors, fonts } from './theme';

type Props = { error: string | null; text: string; total: string };

/** Above the button of an order: what has been chosen, and what it comes to. */
export const FootSum = ({ error, text, total }: Props) => (
  <View style={[kit.foot, kit.aboveBar]}>
    {error && <ErrorLine text={error} />}
    <View style={kit.row}>
      <Text style={[kit.muted, kit.fill]}>{text}</Text>
      <Text style={s.total}>{total}</Text>
    </View>
  </View>
);

const s = StyleSheet.create({
  total: { ...fonts.displayMedium, fontSize: 20, color: colors.text, fontVariant: ['tabular-nums'] },
});
