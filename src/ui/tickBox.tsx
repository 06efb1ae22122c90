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

/** The circle of something that is chosen out of several; the `Tap` around it is the radio button. */
export const RadioMark = ({ on }: { on: boolean }) => (
  <Icon name={on ? 'radiobox-marked' : 'radiobox-blank'} size={22} color={on ? colors.primary : colors.textMuted} />
);
