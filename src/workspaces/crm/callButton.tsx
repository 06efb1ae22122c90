import { useTranslation } from 'react-i18next';
import { StyleSheet } from 'react-native';
import { Icon } from '@/ui/icon';
import { type Press, Tap } from '@/ui/tap';
import { colors, TINT } from '@/ui/theme';

export function CallButton({ onPress }: { onPress: Press }) {
  const { t } = useTranslation();
  return (
    <Tap name={t('mobile.crm.call')} onPress={onPress} style={s.button}>
      <Icon name="phone" size={22} color={colors.primaryText} />
    </Tap>
  );
}

const s = StyleSheet.create({
  button: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 22,
    backgroundColor: TINT.green.fg,
  },
});
