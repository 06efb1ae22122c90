import { useTranslation } from 'react-i18next';
import { type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { LANGS, setLanguage } from '@/i18n/i18n';
import { Tap } from './tap';
import { colors, fonts } from './theme';

const NAMES = { az: 'Azərbaycan dili', ru: 'Русский', en: 'English' };

export function LangSwitcher({ style }: { style?: StyleProp<ViewStyle> }) {
  const { i18n } = useTranslation();
  const current = i18n.resolvedLanguage ?? i18n.language ?? 'az';
  return (
    <View style={[styles.row, style]} accessibilityRole="radiogroup">
      {LANGS.map((lang) => {
        const on = lang === current;
        return (
          <Tap
            key={lang}
            role="radio"
            on={on}
            name={NAMES[lang]}
            style={[styles.pill, on && styles.on]}
            onPress={() => {
              setLanguage(lang).catch(() => {}); // the choice could not be kept, so the language stays
            }}
          >
            <Text style={[styles.text, on && styles.textOn]}>{lang.toUpperCase()}</Text>
          </Tap>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  pill: {
    minWidth: 52,
    minHeight: 34,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 12,
    borderRadius: 17,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  on: { borderColor: colors.primary, backgroundColor: colors.primary },
  text: { ...fonts.bodyBold, fontSize: 13.5, color: colors.textMuted },
  textOn: { color: colors.primaryText },
});
