import { Icon } from './icon';
import { colors } from './theme';

/** The box of something that can be ticked; the `Tap` around it is the checkbox. */
export const TickBox = ({ on }: { on: boolean }) => (
  <Icon
    name={on ? 'checkbox-marked' : 'checkbox-blank-outline'}
    size={24}
    color={on ? colors.primary : colors.textMuted}
  />
);
