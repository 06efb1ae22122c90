import { Text, View } from 'react-native';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { ListedDeal } from '../records';

type Props = { deal: Pick<ListedDeal, 'stage' | 'is_open' | 'probability'> };

/** Where a deal stands, and how likely it is won while that is open. */
export const StagePill = ({ deal: { stage, is_open, probability } }: Props) => (
  <View style={[kit.row, { gap: 8 }]}>
    <Pill label={stage?.name ?? '—'} tone="grey" color={stage?.color} />
    {is_open && <Text style={kit.muted}>{`${probability}%`}</Text>}
  </View>
);
