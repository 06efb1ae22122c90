import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { markJobDone } from '@/core/outbox';
import { drainAll } from '@/core/sync';
import { refreshSyncCounts } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { fmtDateTime, joined } from '@/ui/format';
import { Grouped } from '@/ui/groupedList';
import { kit } from '@/ui/styles';
import { asCard, type Slice } from '../report/slices';
import type { WaitingScan } from '../scans';

type Part = { waiting: number } | { scan: WaitingScan } | { sends: true };
export type WaitingSlice = Slice<Part>;

/** The card of the scans that are on this phone alone; in a cellar they become hundreds. */
export function waitingSlices(scans: readonly WaitingScan[], online: boolean): WaitingSlice[] {
  const [waiting, refused] = [true, false].map((waits) => scans.filter((scan) => (scan.refused === null) === waits));
  return asCard<Part>([
    ...(waiting.length > 0 ? [{ key: 'waiting', waiting: waiting.length }] : []),
    ...[...waiting, ...refused].map((scan) => ({ key: scan.id, scan })),
    ...(waiting.length > 0 && online ? [{ key: 'sends', sends: true as const }] : []),
  ]);
}

export function WaitingRow({ slice }: { slice: WaitingSlice }) {
  const { t } = useTranslation();
  return (
    <Grouped first={slice.first} last={slice.last}>
      <View style={styles.row}>
        {'waiting' in slice ? (
          <Text style={kit.heading}>{t('mobile.fa.queued', { n: slice.waiting })}</Text>
        ) : 'scan' in slice ? (
          <Scan {...slice.scan} />
        ) : (
          <Button leads size="s" look="soft" icon="refresh" label={t('mobile.fa.send_now')} onPress={drainAll} />
        )}
      </View>
    </Grouped>
  );
}

function Scan({ id, code, at, refused }: WaitingScan) {
  const { t } = useTranslation();
  if (refused === null) return <Text style={kit.muted}>{joined(fmtDateTime(at), code)}</Text>;
  return (
    <>
      <Text style={kit.error}>{`${t('mobile.fa.not_sent')}: ${code}`}</Text>
      {!!refused && <Text style={kit.muted}>{refused}</Text>}
      <Button
        leads
        size="s"
        look="line"
        label={t('mobile.fa.dismiss')}
        onPress={() => markJobDone(id).then(refreshSyncCounts)}
        style={styles.dismiss}
      />
    </>
  );
}

const styles = StyleSheet.create({
  row: { gap: 4, paddingVertical: 8 },
  dismiss: { alignSelf: 'flex-start' },
});
