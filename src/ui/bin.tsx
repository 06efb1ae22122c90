import { StyleSheet } from 'react-native';
import { Icon } from './icon';
import { type Press, Tap } from './tap';
import { colors } from './theme';

/** Removes the line or card that it stands at the end of. */
export const Bin = ({ name, onPress, disabled }: { name: string; onPress: Press; disabled?: boolean }) => (
  <Tap name={name} disabled={disabled} onPress={onPress} style={s.bin}>
    <Icon name="trash-can-outline" size={22} color={colors.danger} />
  </Tap>
);

const s = StyleSheet.create({
  bin: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -8 },
});
