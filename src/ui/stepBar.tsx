import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { FitText } from './fitText';
import { Icon, type IconName } from './icon';
import { type Press, Tap } from './tap';
import { colors, fonts } from './theme';

type Props = {
  label: string;
  onStep: (by: -1 | 1) => void;
  /** False where there is no way further. */
  back?: boolean;
  next?: boolean;
  /** What the two arrows are called. */
  names?: [back: string, next: string];
  icon?: IconName;
  onPress?: Press;
};

/** One step back or forth: a day, a month, a year. */
export function StepBar({ label, onStep, back = true, next = true, names, icon, onPress }: Props) {
  const { t } = useTranslation();
  const [backName, nextName] = names ?? [t('mobile.ui.previous'), t('mobile.ui.next')];
  const arrow = (by: -1 | 1, name: string, open: boolean) => (
    <Tap name={name} disabled={!open} onPress={() => onStep(by)} style={[styles.arrow, !open && styles.off]}>
      <Icon name={by < 0 ? 'chevron-left' : 'chevron-right'} size={26} color={colors.primary} />
    </Tap>
  );
  return (
    <View style={styles.bar}>
      {arrow(-1, backName, back)}
      <Tap onPress={onPress} style={styles.middle}>
        {icon && <Icon name={icon} size={18} color={colors.textMuted} />}
        <FitText style={styles.label} accessibilityLiveRegion="polite">
          {label}
        </FitText>
      </Tap>
      {arrow(1, nextName, next)}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  arrow: { width: 44, height: 40, alignItems: 'center', justifyContent: 'center' },
  off: { opacity: 0.3 },
  middle: { flex: 1, minHeight: 40, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 7 },
  label: { ...fonts.bodyBold, fontSize: 16, color: colors.text, flexShrink: 1 },
});
