import { StyleSheet, View } from 'react-native';
import { colors } from './theme';

type Props = { share: number; color?: string; height?: number; mark?: number };

const percent = (share: number) => `${Math.min(Math.max(share || 0, 0), 1) * 100}%` as const;

/** How much of the whole: a bar filled up to its share, with a mark at the target when there is one. */
export function Track({ share, color = colors.primary, height = 8, mark }: Props) {
  return (
    <View style={{ height, borderRadius: height / 2, backgroundColor: colors.border }}>
      <View style={{ width: percent(share), height, borderRadius: height / 2, backgroundColor: color }} />
      {mark !== undefined && <View style={[styles.mark, { left: percent(mark), height: height + 6 }]} />}
    </View>
  );
}

const styles = StyleSheet.create({
  mark: { position: 'absolute', top: -3, width: 2, marginLeft: -1, backgroundColor: colors.text },
});
