import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { markJobDone } from '@/core/outbox';
import { refreshSyncCounts } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { fmtDateTime, joined } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import type { WaitingScan } from '../scans';

type Props = {
  scans: readonly WaitingScan[];
  /** Whose scans of this count wait here besides; they go out in his name only. */
  others: string | null;
  /** Missing while there is no network. */
  onSend?: () => Promise<unknown>;
};

/** The scans that are on this phone alone. */
export function WaitingScans({ scans, others, onSend }: Props) {
  const { t } = useTranslation();
  const [waiting, refused] = [true, false].map((waits) => scans.filter((scan) => (scan.refused === null) === waits));
  const dismiss = (id: string) => markJobDone(id).then(refreshSyncCounts);
  return (
    <>
      {scans.length > 0 && (
        <Panel title={waiting.length > 0 ? t('mobile.fa.queued', { n: waiting.length }) : undefined}>
          {waiting.map(({ id, at, code }) => (
            <Text key={id} style={kit.muted}>
              {joined(fmtDateTime(at), code)}
            </Text>
          ))}
          {refused.map(({ id, code, refused: why }) => (
            <View key={id}>
              <Text style={kit.error}>{`${t('mobile.fa.not_sent')}: ${code}`}</Text>
              {!!why && <Text style={kit.muted}>{why}</Text>}
              <Button leads size="s" look="line" label={t('mobile.fa.dismiss')} onPress={() => dismiss(id)} />
            </View>
          ))}
          {waiting.length > 0 && onSend && (
            <Button leads size="s" look="soft" icon="refresh" label={t('mobile.fa.send_now')} onPress={onSend} />
          )}
        </Panel>
      )}
      {others !== null && <Notice tone="orange" text={t('mobile.fa.others_queued', { name: others })} />}
    </>
  );
}
