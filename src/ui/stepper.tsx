import { use } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, TextInput, View } from 'react-native';
import { Icon } from './icon';
import { isBadQty, keepNumber, numberOf, roundQty } from './numbers';
import { useNumberInput } from './strayCodes';
import { Tap } from './tap';
import { colors, fonts } from './theme';
import { Sending } from './working';

type Props = {
  /** What is counted, for those who can't see it. */
  name: string;
  value: string;
  onChange: (text: string) => void;
  /** The buttons stop here. A typed quantity may go beyond it: whoever sends it checks. */
  most?: number | null;
  placeholder?: string;
  /** The quantity can't be had: the field is outlined in red, as for a text that is no number. */
  wrong?: boolean;
  /** The field is entered: until it is left, an empty one or a 0 may become 0.5. */
  onStart?: () => void;
  onEnd?: () => void;
  /** What a press of a button makes of the text, where one step isn't 1. */
  stepped?: (text: string, by: -1 | 1) => string;
};

/** A quantity that is typed or stepped by one. Stepped down to nothing, the field is empty. */
export function Stepper({ name, value, onChange, most, placeholder, wrong, onStart, onEnd, stepped }: Props) {
  const { t } = useTranslation();
  const off = use(Sending);
  const now = numberOf(value);
  const typing = useNumberInput({
    value,
    onChange,
    keep: (text) => keepNumber(text, { comma: 'keep' }),
    onFocus: onStart,
  });
  const step = (by: -1 | 1) => {
    if (stepped) return onChange(stepped(value, by));
    const next = Math.max(0, Math.min(roundQty(now + by), most ?? Number.POSITIVE_INFINITY));
    onChange(next > 0 ? String(next) : '');
  };
  return (
    <View style={s.row}>
      <Tap name={`${name}: ${t('mobile.ui.less')}`} disabled={now <= 0} onPress={() => step(-1)} style={s.button}>
        <Icon name="minus" size={20} color={now > 0 ? colors.primary : colors.textMuted} />
      </Tap>
      <TextInput
        accessibilityLabel={name}
        style={[s.input, (wrong || isBadQty(value)) && s.bad]}
        value={value}
        {...typing}
        onBlur={onEnd}
        editable={!off}
        keyboardType="decimal-pad"
        selectTextOnFocus
        placeholder={placeholder}
        placeholderTextColor={colors.textMuted}
      />
      <Tap
        name={`${name}: ${t('mobile.ui.more')}`}
        disabled={most != null && now >= most}
        onPress={() => step(1)}
        style={s.button}
      >
        <Icon name="plus" size={20} color={most != null && now >= most ? colors.textMuted : colors.primary} />
      </Tap>
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  button: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  input: {
    ...fonts.bodyBold,
    width: 62,
    minHeight: 44,
    paddingHorizontal: 4,
    textAlign: 'center',
    fontSize: 16,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 10,
    outlineColor: colors.primary,
  },
  bad: { borderColor: colors.danger },
});
