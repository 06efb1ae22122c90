import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, View } from 'react-native';
import { FieldLabel } from '@/ui/form';
import { Icon } from '@/ui/icon';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';

const COLORS = [
  ...['#64748b', '#2563eb', '#7c3aed', '#db2777', '#dc2626'],
  ...['#ea580c', '#ca8a04', '#16a34a', '#0d9488'],
];

type Props = { value: string | null; onChange: (color: string) => void };

/** The colour of a status or a stage. */
export function Swatches({ value, onChange }: Props) {
  const { t } = useTranslation();
  const [own] = useState(value); // it stays to choose when it is none of the usual ones
  const isUsual = !own || COLORS.includes(own.toLowerCase());
  return (
    <>
      <FieldLabel>{t('crm.set.color')}</FieldLabel>
      <View accessibilityRole="radiogroup" style={[kit.wrap, { gap: 10 }]}>
        {(isUsual ? COLORS : [...COLORS, own]).map((color) => {
          const on = color.toLowerCase() === value?.toLowerCase();
          return (
            <Tap
              key={color}
              name={color}
              role="radio"
              on={on}
              onPress={() => onChange(color)}
              style={[s.swatch, { backgroundColor: color }, on && s.on]}
            >
              {on && <Icon name="check" size={20} color={colors.primaryText} />}
            </Tap>
          );
        })}
      </View>
    </>
  );
}

const s = StyleSheet.create({
  swatch: { width: 38, height: 38, borderRadius: 19, alignItems: 'center', justifyContent: 'center' },
  on: { borderWidth: 3, borderColor: colors.text },
});
