import { useTranslation } from 'react-i18next';
import { Modal, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Button } from '@/ui/button';
import { KeyboardScrollView } from '@/ui/formScreen';
import { Icon, type IconName } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';

type Props = { visible: boolean; onAnswer: (agreed: boolean) => void };

/** What is collected during a shift and who sees it, before the phone's own questions about the position. */
export function LocationDisclosure({ visible, onAnswer }: Props) {
  const { t } = useTranslation();
  const { top, bottom } = useSafeAreaInsets();
  const points: [IconName, string][] = [
    ['map-marker-radius-outline', t('mobile.courier.disclosure_collect')],
    ['account-eye-outline', t('mobile.courier.disclosure_who')],
    ['stop-circle-outline', t('mobile.courier.disclosure_stop')],
  ];
  return (
    <Modal visible={visible} animationType="slide" onRequestClose={() => onAnswer(false)}>
      <View style={[kit.page, { paddingTop: top + 16, paddingBottom: bottom + 16 }]}>
        <KeyboardScrollView style={kit.fill} contentContainerStyle={s.page}>
          <Icon name="map-marker-path" size={56} color={colors.primary} />
          <Text style={s.title} accessibilityRole="header">
            {t('mobile.courier.disclosure_title')}
          </Text>
          {points.map(([icon, text]) => (
            <View key={icon} style={s.point}>
              <Icon name={icon} size={24} color={colors.primary} />
              <Text style={[kit.text, kit.fill]}>{text}</Text>
            </View>
          ))}
          <Text style={kit.muted}>{t('mobile.courier.disclosure_next', { context: 'android' })}</Text>
        </KeyboardScrollView>
        <View style={s.buttons}>
          <Button size="l" label={t('mobile.courier.disclosure_accept')} leads onPress={() => onAnswer(true)} />
          <Button
            size="l"
            look="line"
            label={t('mobile.courier.disclosure_decline')}
            leads
            onPress={() => onAnswer(false)}
          />
        </View>
      </View>
    </Modal>
  );
}

const s = StyleSheet.create({
  page: { padding: 20, gap: 18, alignItems: 'flex-start' },
  title: { ...fonts.display, fontSize: 24, color: colors.text },
  point: { flexDirection: 'row', gap: 14 },
  buttons: { gap: 10, paddingHorizontal: 20 },
});
