import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { Icon, type IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import type { Press } from '@/ui/tap';
import { colors } from '@/ui/theme';

type Props = { icon: IconName; title: string; hint: string; retry?: string; onRetry?: Press };

/** In place of the sale, when there can be none. */
export const Message = ({ icon, title, hint, retry, onRetry }: Props) => (
  <View style={s.page}>
    <Icon name={icon} size={48} color={colors.textMuted} />
    <Text style={[kit.heading, s.centred]}>{title}</Text>
    <Text style={[kit.text, s.centred]}>{hint}</Text>
    {retry && <Button label={retry} icon="refresh" look="soft" onPress={onRetry} />}
  </View>
);

const s = StyleSheet.create({
  page: { ...kit.page, alignItems: 'center', justifyContent: 'center', gap: 12, padding: 28 },
  centred: { textAlign: 'center' },
});
