import { StyleSheet, Text } from 'react-native';
import { Icon } from './icon';
import { kit } from './styles';
import { Tap } from './tap';
import { colors } from './theme';

/** The box of something that can be ticked; the `Tap` around it is the checkbox. */
export const TickBox = ({ on }: { on: boolean }) => (
  <Icon
    name={on ? 'checkbox-marked' : 'checkbox-blank-outline'}
    size={24}
    color={on ? colors.primary : colors.textMuted}
  />
);

/** The circle of something that is chosen out of several; the `Tap` around it is the radio button. */
export const RadioMark = ({ on }: { on: boolean }) => (
  <Icon name={on ? 'radiobox-marked' : 'radiobox-blank'} size={22} color={on ? colors.primary : colors.textMuted} />
);

type TickProps = { label: string; on: boolean; onChange: (on: boolean) => void };

/** Something that can be ticked, with its text. */
export const TickLine = ({ label, on, onChange }: TickProps) => (
  <Tap role="checkbox" on={on} onPress={() => onChange(!on)} style={s.line}>
    <TickBox on={on} />
    <Text style={[kit.text, kit.fill]}>{label}</Text>
  </Tap>
);

type RadioProps = { label: string; on: boolean; onPress: () => void };

/** One of several to choose from, with its text. */
export const RadioLine = ({ label, on, onPress }: RadioProps) => (
  <Tap role="radio" on={on} onPress={onPress} style={s.line}>
    <RadioMark on={on} />
    <Text style={[kit.text, kit.fill]}>{label}</Text>
  </Tap>
);

const s = StyleSheet.create({ line: { ...kit.row, gap: 10, minHeight: 44 } });
