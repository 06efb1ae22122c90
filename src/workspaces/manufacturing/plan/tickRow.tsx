import type { ComponentProps } from 'react';
import { View } from 'react-native';
import { InnerRow } from '@/ui/innerRow';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';

type Props = ComponentProps<typeof InnerRow> & {
  /** Whether this user ticks rows at all. */
  ticks: boolean;
  on: boolean;
  /** Missing for a row that can't be ticked. */
  onTick?: () => void;
};

/** A row that can be ticked as a whole. */
export function TickRow({ ticks, on, onTick, ...row }: Props) {
  const lead = ticks && (
    <View style={!onTick && { opacity: 0.35 }}>
      <TickBox on={on} />
    </View>
  );
  return (
    <Tap role="checkbox" on={on} onPress={ticks ? onTick : undefined}>
      <InnerRow {...row} lead={lead} />
    </Tap>
  );
}
