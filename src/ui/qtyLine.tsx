import { type ReactNode, use } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, TextInput, View } from 'react-native';
import { Icon } from './icon';
import { isBadQty, keepNumber } from './numbers';
import { returnScanFocus } from './scanFocus';
import { useNumberInput } from './strayCodes';
import { kit } from './styles';
import { Tap } from './tap';
import { colors, fonts } from './theme';
import { Sending } from './working';

type Props = {
  name: string;
  sub?: string;
  value: string;
  onChange: (text: string) => void;
  /** Stands after the number. */
  unit?: string;
  /** Stands under the number. */
  limit?: string;
  placeholder?: string;
  /** What the field means, for those who can't see it; the line's name alone when left out. */
  label?: string;
  /** The number can't be had here: the field is outlined in red, as for a text that is no number. */
  wrong?: boolean;
  /** One of the lines that count: its field stands out. */
  on?: boolean;
  disabled?: boolean;
  first?: boolean;
  onEnd?: () => void;
  onRemove?: () => void;
  /** What removing is called, for those who can't see the cross. */
  removeLabel?: string;
  /** Below the name. */
  children?: ReactNode;
};

/** One product of a document: its name, what is worth knowing about it, and its quantity (or price) to type. */
export function QtyLine({ name, sub, value, onChange, unit, disabled, onRemove, ...p }: Props) {
  const { t } = useTranslation();
  const off = use(Sending) || disabled;
  const keep = (text: string) => keepNumber(text, { comma: 'keep' });
  const typing = useNumberInput({ value, onChange, keep, onSubmitEditing: returnScanFocus });
  return (
    <View style={[s.row, !p.first && kit.divided]}>
      <View style={s.texts}>
        <Text style={kit.title} numberOfLines={3}>
          {name}
        </Text>
        {sub ? (
          <Text style={kit.muted} numberOfLines={2}>
            {sub}
          </Text>
        ) : null}
        {p.children}
      </View>
      <View style={s.field}>
        <TextInput
          accessibilityLabel={p.label ? `${name}: ${p.label}` : name}
          style={[s.input, p.on && s.on, off && s.off, (p.wrong || isBadQty(value)) && s.bad]}
          value={value}
          {...typing}
          onBlur={p.onEnd}
          editable={!off}
          keyboardType="decimal-pad"
          selectTextOnFocus
          placeholder={p.placeholder}
          placeholderTextColor={colors.textMuted}
        />
        {p.limit ? <Text style={s.limit}>{p.limit}</Text> : null}
      </View>
      {unit ? <Text style={[kit.muted, s.unit]}>{unit}</Text> : null}
      {onRemove && (
        <Tap
          name={`${name}: ${p.removeLabel ?? t('common.delete')}`}
          disabled={disabled}
          onPress={onRemove}
          style={s.remove}
        >
          <Icon name="close" size={20} color={colors.textMuted} />
        </Tap>
      )}
    </View>
  );
}

const s = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 60, paddingVertical: 8 },
  texts: { flex: 1, gap: 2 },
  unit: { maxWidth: 48 },
  field: { width: 84, gap: 2 },
  limit: { ...fonts.body, fontSize: 12.5, color: colors.textMuted, textAlign: 'center' },
  input: {
    ...fonts.bodyBold,
    minHeight: 44,
    paddingHorizontal: 6,
    textAlign: 'center',
    fontSize: 16,
    color: colors.text,
    backgroundColor: colors.surface,
    borderWidth: 1,
    borderColor: colors.inputBorder,
    borderRadius: 10,
    outlineColor: colors.primary,
  },
  on: { borderColor: colors.primary },
  off: { backgroundColor: colors.well, color: colors.textMuted },
  bad: { borderColor: colors.danger },
  remove: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -10 },
});
