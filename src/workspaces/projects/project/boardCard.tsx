import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { unbroken } from '@/ui/format';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { TASK_STATUSES } from '../projects';
import { taskStatusText } from '../texts';

type Status = (typeof TASK_STATUSES)[number];
type Props = {
  title: string;
  sub: string;
  status: Status;
  mayMove: boolean;
  /** It is being moved. */
  moving: boolean;
  disabled: boolean;
  onMove: (to: Status) => Promise<unknown>;
  onPress: () => void;
};

/** A task on the board, with a button for each status that it can go to. */
export const BoardCard = ({ title, sub, status, mayMove, moving, disabled, onMove, onPress }: Props) => (
  <View style={[kit.card, s.card]}>
    <Tap onPress={onPress} style={s.texts}>
      <Text style={kit.title}>{title}</Text>
      <Text style={kit.muted}>{unbroken(sub)}</Text>
    </Tap>
    {moving && <ActivityIndicator color={colors.primary} style={s.spinner} />}
    {mayMove && !moving && (
      <View style={kit.wrap}>
        {TASK_STATUSES.filter((to) => to !== status).map((to) => (
          <Button
            key={to}
            size="s"
            look="soft"
            label={`→ ${taskStatusText(to)}`}
            disabled={disabled}
            onPress={() => onMove(to)}
          />
        ))}
      </View>
    )}
  </View>
);

const s = StyleSheet.create({
  card: { gap: 10, padding: 14 },
  texts: { gap: 4 },
  spinner: { alignSelf: 'flex-start', minHeight: 34 },
});
