import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Pair } from './pair';

/** Labels with their values in two columns. */
export const InfoGrid = ({ items }: { items: readonly (readonly [label: string, value: ReactNode])[] }) => (
  <View style={s.grid}>
    {items.map(([label, value]) => (
      <View key={label} style={s.cell}>
        <Pair label={label} value={value} stacked none="—" />
      </View>
    ))}
  </View>
);

const s = StyleSheet.create({
  grid: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 12 },
  cell: { width: '50%', paddingRight: 10 },
});
