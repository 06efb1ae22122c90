import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { FitText } from './fitText';
import { Icon } from './icon';
import { Tap } from './tap';
import { colors, fonts } from './theme';

/** The head of a screen that stands outside every stack header: back, or home when nothing lies below, and the title. */
export function ScreenHead({ title }: { title: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <View style={styles.head}>
      <Tap
        name={t('mobile.common.back')}
        style={styles.back}
        onPress={() => (router.canGoBack() ? router.back() : router.replace('/'))}
      >
        <Icon name="chevron-left" size={28} color={colors.text} />
      </Tap>
      <FitText style={styles.title} accessibilityRole="header">
        {title}
      </FitText>
    </View>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 14, paddingVertical: 8 },
  back: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.border,
  },
  title: { ...fonts.display, flex: 1, fontSize: 21, color: colors.text },
});
