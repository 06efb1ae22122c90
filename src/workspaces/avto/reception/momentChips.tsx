import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { ChipSet } from '@/ui/chipSet';
import { FieldLabel } from '@/ui/form';
import { fmtDateTime } from '@/ui/format';
import { kit } from '@/ui/styles';
import { chipName, type Moment, type MomentChip } from './moments';

type Props = {
  label: string;
  chips: readonly MomentChip[];
  value: Moment | null;
  onChange: (moment: Moment | null) => void;
};

/** A time by one tap, shown as it was then; a second tap takes it back. */
export function MomentChips({ label, chips, value, onChange }: Props) {
  const { t } = useTranslation();
  const chipOf = (name: string) => chips.find((chip) => chipName(chip) === name) as MomentChip;
  return (
    <View style={{ gap: 6 }}>
      <FieldLabel>{label}</FieldLabel>
      <ChipSet
        options={chips.map(chipName)}
        value={value?.chip}
        onChange={(chip) => onChange(chip === value?.chip ? null : { chip, at: chipOf(chip).at() })}
        labelOf={(chip) => t(`mobile.avto.${chipOf(chip).key}`, { h: chipOf(chip).h })}
      />
      {value && <Text style={kit.strong}>{fmtDateTime(value.at)}</Text>}
    </View>
  );
}
