import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { FooterButton } from '@/ui/formScreen';
import { IconTile } from '@/ui/rows';
import { colors, fonts, spacing } from '@/ui/theme';

export default function FeatureOffScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <View style={styles.page}>
      <View style={styles.middle}>
        <IconTile icon="lock-outline" tint="purple" size={56} />
        <Text style={styles.title} accessibilityRole="header">
          {t('mobile.feature_off.title')}
        </Text>
        <Text style={styles.body}>{t('mobile.feature_off.body')}</Text>
      </View>
      <FooterButton label={t('mobile.feature_off.home')} onPress={() => router.replace('/')} />
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1, backgroundColor: colors.bg },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 12, padding: spacing.lg },
  title: { ...fonts.display, fontSize: 20, color: colors.text, textAlign: 'center' },
  body: { ...fonts.body, fontSize: 15.5, lineHeight: 22, color: colors.textMuted, textAlign: 'center' },
});
