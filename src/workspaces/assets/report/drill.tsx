import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { joined, unbroken } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import { amt, cardPath } from '../texts';
import { AssetReport } from './report';
import { type Chosen, type DrillSlice, drillSlices, type Part, type Slice } from './slices';

type DrillValueProps = { label: string; value: Amount; on?: boolean; onPress: () => void };

/** A figure that opens what is behind it, unless it is 0. */
export function DrillValue({ label, value, on, onPress }: DrillValueProps) {
  const none = numberOf(value) === 0;
  const text = none ? '·' : unbroken(amt(value));
  return (
    <Tap name={`${label}: ${text}`} on={on} onPress={none ? undefined : onPress} style={styles.cell}>
      <Text style={kit.muted}>{label}</Text>
      <Text style={[styles.value, !none && styles.opens, on && fonts.bodyBold]}>{text}</Text>
    </Tap>
  );
}

type Asset = { asset_id: string; asset_no: string; name: string };
type AssetRowProps = { asset: Asset; notes: string[] };

/** An asset behind a figure. */
export function DrillAsset({ asset, notes }: AssetRowProps) {
  const router = useRouter();
  return (
    <Tap onPress={() => router.navigate(cardPath(asset.asset_id))} style={styles.asset}>
      <Text style={styles.number}>{asset.asset_no}</Text>
      <Text style={kit.text}>{asset.name}</Text>
      {notes.map(
        (note) =>
          !!note && (
            <Text key={note} style={kit.muted}>
              {unbroken(note)}
            </Text>
          ),
      )}
    </Tap>
  );
}

type Props<A> = Omit<Parameters<typeof AssetReport>[0], 'slices' | 'row'> & {
  parts: Part[];
  details: readonly A[];
  /** What is told of an asset behind a figure. */
  figuresOf: (asset: A, figure: string) => { label: string; value: Amount | undefined }[];
};

/** A report whose figures open their assets, one figure at a time. */
export function DrillReport<A extends Asset>({ parts, details, figuresOf, ...report }: Props<A>) {
  const { t } = useTranslation();
  const [opened, setOpened] = useState<(Chosen & { of: string }) | null>(null);
  const chosen = opened?.of === report.path ? opened : null; // another period closes it
  const draw = (slice: Slice<DrillSlice<A>>) => {
    if ('title' in slice) {
      return (
        <Text style={[kit.heading, styles.title]} accessibilityRole="header">
          {slice.title}
        </Text>
      );
    }
    if ('group' in slice) {
      const { part, group } = slice;
      return (
        <View style={styles.group}>
          {group.title && <Text style={kit.strong}>{group.title}</Text>}
          <View style={styles.cells}>
            {group.figures.map(({ id, ...figure }) => (
              <DrillValue
                key={id}
                {...figure}
                on={chosen?.part === part && chosen.figure === id}
                onPress={() => setOpened({ of: report.path, part, figure: id })}
              />
            ))}
          </View>
        </View>
      );
    }
    if ('opened' in slice) {
      return (
        <Text style={[kit.strong, styles.opened]}>
          {joined(slice.opened, t('mobile.fa3.total_n', { n: slice.many }))}
        </Text>
      );
    }
    if ('total' in slice) return <Pair bold="both" label={t('mobile.fa3.total')} value={amt(slice.total)} />;
    const notes = figuresOf(slice.asset, slice.figure).map(({ label, value }) => `${label}: ${amt(value)}`);
    return <DrillAsset asset={slice.asset} notes={[joined(...notes)]} />;
  };
  return <AssetReport {...report} slices={drillSlices(parts, details, chosen)} row={draw} />;
}

const styles = StyleSheet.create({
  title: { paddingTop: 12 },
  group: { gap: 4, paddingVertical: 8 },
  cells: { flexDirection: 'row', flexWrap: 'wrap', rowGap: 8 },
  cell: { width: '50%', paddingRight: 8, gap: 1 },
  value: { ...fonts.bodyMedium, fontSize: 15, color: colors.text, fontVariant: ['tabular-nums'] },
  opens: { color: colors.primary, textDecorationLine: 'underline' },
  opened: { paddingTop: 10, borderTopWidth: 1, borderTopColor: colors.border },
  asset: { gap: 1, paddingVertical: 8 },
  number: { ...fonts.mono, fontSize: 13, color: colors.textMuted },
});
