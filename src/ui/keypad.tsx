import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from './icon';
import { Tap } from './tap';
import { colors, fonts } from './theme';

export const BACK = 'back';
const ROWS = [
  ['1', '2', '3'],
  ['4', '5', '6'],
  ['7', '8', '9'],
];

type Props = {
  onKey: (key: string) => void;
  /** The key at the lower left, a sign or a word; none without it. */
  corner?: string;
  disabled?: boolean;
};

/** Digits under the thumb, larger than those of the phone's own keyboard. */
export function Keypad({ onKey, corner, disabled }: Props) {
  const { t } = useTranslation();
  return (
    <View style={[s.pad, disabled && s.off]}>
      {[...ROWS, [corner, '0', BACK]].map((keys) => (
        <View key={keys[1]} style={s.row}>
          {keys.map((key) =>
            key === undefined ? (
              <View key="none" style={[s.key, s.blank]} />
            ) : (
              <Tap
                key={key}
                name={key === BACK ? t('mobile.pos.backspace') : key}
                disabled={disabled}
                onPress={() => onKey(key)}
                style={s.key}
              >
                {key === BACK ? (
                  <Icon name="backspace-outline" size={24} color={colors.text} />
                ) : (
                  <Text style={[s.digit, key.length > 1 && s.word]}>{key}</Text>
                )}
              </Tap>
            ),
          )}
        </View>
      ))}
    </View>
  );
}

const s = StyleSheet.create({
  pad: { gap: 8 },
  off: { opacity: 0.5 },
  row: { flexDirection: 'row', gap: 8 },
  key: {
    flex: 1,
    minHeight: 54,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 14,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  blank: { borderColor: 'transparent', backgroundColor: 'transparent' },
  digit: { ...fonts.displayMedium, fontSize: 23, color: colors.text },
  word: { fontSize: 15, color: colors.textMuted },
});
