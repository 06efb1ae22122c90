import { StyleSheet, Text, View } from 'react-native';
import { shareText } from '@/platform/files';
import { Square } from '@/ui/square';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';

/** A value that has to be carried over to another program. */
export const Copyable = ({ label, value }: { label: string; value: string }) => (
  <View style={kit.row}>
    <View style={kit.fill}>
      <Text style={kit.muted}>{label}</Text>
      <Text style={s.value} selectable>
        {value}
      </Text>
    </View>
    <Square icon="share-variant-outline" name={label} onPress={() => shareText(value).catch(() => {})} />
  </View>
);

const s = StyleSheet.create({ value: { ...fonts.mono, fontSize: 14, color: colors.text } });
