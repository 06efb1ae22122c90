import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { hasPerm, useAuthStore } from '@/core/session';
import { useSyncStore } from '@/core/syncStore';
import { KeyboardRoom } from '@/platform/keyboard';
import { joined } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { PageState } from '@/ui/pageState';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useAllAdded } from '@/ui/unadded';
import { useAction } from '@/ui/useAction';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { CloseButton } from '@/workspaces/assets/count/closeButton';
import { CountHead } from '@/workspaces/assets/count/head';
import { CountLineRow } from '@/workspaces/assets/count/line';
import { groupedLines } from '@/workspaces/assets/count/rules';
import { ScanEntry } from '@/workspaces/assets/count/scanEntry';
import { Toast, useToast } from '@/workspaces/assets/count/toast';
import { useKept } from '@/workspaces/assets/count/useKept';
import { useScans } from '@/workspaces/assets/count/useScans';
import { WaitingRow, waitingSlices } from '@/workspaces/assets/count/waiting';
import { closeFaCount, fetchFaCount } from '@/workspaces/assets/counts';
import { faErr } from '@/workspaces/assets/errors';
import { countResultText } from '@/workspaces/assets/texts';

export default function CountScreen() {
  const { id = '' } = useParams();
  return <Count key={id} id={id} />;
}

/** What should be at a place, and what has been found there. It goes on without a network. */
function Count({ id }: { id: string }) {
  const { t } = useTranslation();
  const online = useSyncStore((sync) => sync.online);
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.manage'));
  const {
    data: count,
    error,
    silent,
    isFresh,
    refreshing,
    reload,
    put,
  } = useKept(`fa_count:${id}`, () => fetchFaCount(id));
  const { said, say } = useToast();
  const { bottom } = useSafeAreaInsets();
  const { unsent, others, inHand, take } = useScans(id, count?.doc_no ?? '', reload, say);
  const { busy, run } = useAction();
  const allAdded = useAllAdded((why) => say(why, 'orange'));
  useHeader({ title: count?.doc_no ?? '' });
  if (!count) return <PageState error={error} onRetry={() => reload()} />;

  const isOpen = count.status === 'open';
  const changes = isOpen && manages;
  const isWaiting = others !== null || unsent.some(({ refused }) => refused === null);
  const close = async () => {
    if (!allAdded()) return;
    await run('close', () =>
      closeFaCount(id).then(put, (e) => {
        say(faErr(e, 'close'), 'red');
        return reload();
      }),
    );
  };
  return (
    <KeyboardRoom sink={Math.max(bottom - 10, 0)} style={kit.fill}>
      <View style={kit.fill}>
        <ListFrame
          keepsFocus
          gap={0} // the waiting scans share a card
          items={[...waitingSlices(unsent, online), ...groupedLines(count.lines)]}
          keyOf={(item) => ('key' in item ? item.key : 'group' in item ? item.group : item.id)}
          row={(item) =>
            'key' in item ? (
              <WaitingRow slice={item} />
            ) : 'group' in item ? (
              <View style={styles.group}>
                <SectionLabel>{joined(countResultText(item.group), String(item.many))}</SectionLabel>
              </View>
            ) : (
              <CountLineRow
                count={id}
                line={item}
                open={changes}
                movable={!!count.location_id}
                reload={reload}
                say={say}
              />
            )
          }
          head={
            <>
              <CountHead count={count} />
              {(silent || !online) && <Notice tone="orange" icon="wifi-off" text={t('mobile.fa.offline')} />}
              {!isOpen && <Text style={kit.muted}>{t('mobile.fa.closed_note')}</Text>}
              {changes && <ScanEntry onScan={take} locked={busy !== null} />}
              {others !== null && <Notice tone="orange" text={t('mobile.fa.others_queued', { name: others })} />}
            </>
          }
          error={silent ? null : error}
          errorAbove
          foot={count.lines.length === 0 && <Text style={kit.muted}>{t('fa.cnt.no_lines')}</Text>}
          refreshing={refreshing}
          onRefresh={() => reload(true)}
        />
        <Toast said={said} />
      </View>
      {changes && (
        <CloseButton
          pending={count.stats.pending}
          busy={busy !== null}
          disabled={!online || !isFresh || inHand > 0 || isWaiting}
          onClose={close}
        />
      )}
    </KeyboardRoom>
  );
}

const styles = StyleSheet.create({ group: { paddingVertical: 10 } });
