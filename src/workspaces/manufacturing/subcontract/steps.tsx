import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { colors, fonts, TINT } from '@/ui/theme';

const STEPS = [
  'mobile.mfg2.ctl.sc.step_send',
  'mobile.mfg2.ctl.sc.step_at_vendor',
  'mobile.mfg2.ctl.sc.step_receive',
  'mobile.mfg2.ctl.sc.step_invoice',
] as const;

/** How far an order is. */
export function Steps({ current }: { current: number }) {
  const { t } = useTranslation();
  return (
    <View style={s.steps}>
      {STEPS.map((step, i) => {
        const fill = i < current ? TINT.green.fg : i === current ? colors.primary : undefined;
        return (
          <View key={step} style={s.step}>
            <View style={[s.mark, fill !== undefined && { backgroundColor: fill, borderColor: fill }]}>
              {i < current ? (
                <Icon name="check" size={18} color={colors.primaryText} />
              ) : (
                <Text style={[s.number, fill !== undefined && { color: colors.primaryText }]}>{i + 1}</Text>
              )}
            </View>
            <Text numberOfLines={2} style={[kit.muted, s.text, i === current && { color: colors.text }]}>
              {t(step)}
            </Text>
          </View>
        );
      })}
    </View>
  );
}

const s = StyleSheet.create({
  steps: { flexDirection: 'row', gap: 4, paddingVertical: 6 },
  step: { flex: 1, alignItems: 'center', gap: 6 },
  mark: {
    width: 30,
    height: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 15,
    borderWidth: 1.5,
    borderColor: colors.border,
  },
  number: { ...fonts.bodyBold, fontSize: 14, color: colors.textMuted },
  text: { fontSize: 12, textAlign: 'center' },
});
