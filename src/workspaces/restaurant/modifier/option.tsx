/*
 * Draws the fields for one option of a modifier group: name, price change, and whether it is
 * chosen by default. It keeps no state of its own. Each edit goes up through set as a change with
 * just the field concerned, and the new value shows once the parent has merged it and passed the
 * option down again.
 */
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Bin } from '@/ui/bin';
import { Field, Toggle } from '@/ui/form';
import { joined } from '@/ui/format';
import { MoneyField } from '@/ui/numberField';
import { kit } from '@/ui/styles';
import type { OptionForm } from './rules';

type Props = {
  option: OptionForm;
  /**
   * The first option has no dividing line and no extra space above it.
   */
  first: boolean;
  /**
   * Takes a partial change; the parent has to keep the other fields.
   */
  set: (change: Partial<OptionForm>) => void;
  /**
   * Left out, no bin is drawn and the option cannot be removed here.
   */
  onRemove?: () => void;
};

/** One of the choices in a group, and by how much it changes the price. */
export function Option({ option, first, set, onRemove }: Props) {
  const { t } = useTranslation();
  return (
    <View style={[s.option, !first && kit.divided, !first && s.next]}>
      <View style={s.line}>
        <View style={kit.fill}>
          <Field
            accessibilityLabel={t('mobile.rest2.mod.opt_name')}
            placeholder={t('mobile.rest2.mod.opt_name')}
            maxLength={120}
            value={option.name}
            onChangeText={(name) => set({ name })}
          />
        </View>
        <View style={s.price}>
          <MoneyField
            minus
            terse
            accessibilityLabel={t('mobile.rest2.mod.price_change')}
            placeholder="+0.00"
            value={option.price_delta}
            onChange={(price_delta) => set({ price_delta })}
            keyboardType="numbers-and-punctuation"
            style={s.number}
          />
        </View>
        {onRemove && <Bin name={t('mobile.rest2.bo.remove_line')} onPress={onRemove} />}
      </View>
      <View style={kit.row}>
        <Text style={[kit.muted, kit.fill]}>{t('mobile.rest2.mod.default')}</Text>
        <Toggle
          title={joined(option.name, t('mobile.rest2.mod.default'))}
          value={option.is_default}
          onChange={(is_default) => set({ is_default })}
        />
      </View>
    </View>
  );
}

const s = StyleSheet.create({
  option: { gap: 6 },
  next: { paddingTop: 12 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  price: { width: 88 },
  number: { textAlign: 'right' },
});
