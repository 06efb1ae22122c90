import type { ReactNode } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts, TINT, type Tone } from './theme';

type Ink = { bg: string; edge: string; ink: string };
type Props = {
  text?: string;
  tone: Tone | Ink;
  icon?: IconName;
  /** Cut after so many lines. */
  lines?: number;
  onClose?: Press;
  onPress?: Press;
  children?: ReactNode;
};

/** A coloured box with something the user should know; pressable when there is something to do about it. */
export function Notice({ text, tone, icon, lines, onClose, onPress, children }: Props) {
  const { t } = useTranslation();
  const { bg, edge, ink } =
    typeof tone === 'string'
      ? { bg: TINT[tone].bg, edge: TINT[tone].bg, ink: tone === 'orange' ? colors.warning : TINT[tone].fg }
      : tone;
  return (
    <Tap onPress={onPress} style={[styles.box, { backgroundColor: bg, borderColor: edge }]}>
      {icon && <Icon name={icon} size={20} color={ink} />}
      <View style={styles.body}>
        {text ? (
          <Text style={[styles.text, { color: ink }]} numberOfLines={lines}>
            {text}
          </Text>
        ) : null}
        {children}
      </View>
      {onPress && <Icon name="chevron-right" size={20} color={ink} />}
      {onClose && (
        <Tap name={t('mobile.ui.close')} onPress={onClose}>
          <Icon name="close" size={20} color={ink} />
        </Tap>
      )}
    </Tap>
  );
}

const styles = StyleSheet.create({
  box: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    paddingVertical: 10,
    borderRadius: 12,
    borderWidth: 1,
  },
  body: { flex: 1, gap: 4 },
  text: { ...fonts.bodyMedium, fontSize: 14.5, lineHeight: 20 },
});
