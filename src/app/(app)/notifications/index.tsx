import { useFocusEffect, useRouter } from 'expo-router';
import { useCallback, useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { onForeground } from '@/core/foreground';
import {
  canOrderControl,
  fetchNotifications,
  markAllNotificationsRead,
  openNotification,
  type UserNotification,
  useOrderControlStore,
} from '@/core/push';
import { useAuthStore } from '@/core/session';
import { onReceived } from '@/platform/push';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { MenuGroup, MenuRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { usePaged } from '@/ui/usePaged';
import { NoticeRow } from '@/workspaces/manager/notices/row';
import { fetchAlertPrefs, reorderRunNow } from '@/workspaces/manager/orderControl';

const CATEGORIES = ['all', 'order_control', 'other'] as const;
const PAGE = 50;
const UNTIL_SENT = 1500; // ms that the server takes to send what a check has found

const notLoaded = (e: unknown) => errorText(e, { none: 'mobile.oc.load_error' });

export default function Notifications() {
  const { t } = useTranslation();
  const router = useRouter();
  const controls = useAuthStore((s) => canOrderControl(s.claims));
  const unread = useOrderControlStore((s) => s.unread);
  const { setUnread } = useOrderControlStore.getState();
  const [chosen, setChosen] = useState<(typeof CATEGORIES)[number]>('all');
  const [info, setInfo] = useState<string | null>(null);
  const { busy, error, run } = useAction();
  const category = chosen === 'all' ? undefined : chosen;

  const load = async (offset: number) => {
    const answer = await fetchNotifications({ limit: PAGE, offset, category });
    return { items: answer.rows, answer, total: answer.rows.length < PAGE ? 0 : undefined };
  };
  const list = usePaged(load, chosen, { errorText: notLoaded });
  const { page, reload } = list;
  const answer = page?.answer;
  useEffect(() => {
    if (answer) setUnread(answer.unread);
  }, [answer, setUnread]);

  const preferences = useFresh(controls ? fetchAlertPrefs : null);
  const [checks, setChecks] = useState(0);
  useEffect(() => {
    if (checks === 0) return;
    const timer = setTimeout(reload, UNTIL_SENT);
    return () => clearTimeout(timer);
  }, [checks, reload]);
  useFocusEffect(
    useCallback(() => {
      const stops = [onReceived(() => reload()), onForeground(() => reload())];
      return () => {
        for (const stop of stops) stop();
      };
    }, [reload]),
  );

  const read = (row: UserNotification) => (row.read_at ? row : { ...row, read_at: new Date().toISOString() });
  const open = (notice: UserNotification) => {
    if (!notice.read_at) {
      list.change((row) => (row.id === notice.id ? read(row) : row));
      setUnread(unread - 1);
    }
    setInfo(openNotification(notice.data, notice.id) ? null : t('mobile.oc.n_nothing_to_open'));
  };
  const readAll = () =>
    run('read', async () => {
      setUnread((await markAllNotificationsRead(category)).unread);
      list.change(read);
    });
  const check = () => {
    setInfo(null);
    return run('check', async () => {
      await reorderRunNow();
      setInfo(t('mobile.oc.run_now_done'));
      setChecks((n) => n + 1);
    });
  };

  return (
    <View style={kit.page}>
      {info && (
        <View style={s.told}>
          <Notice tone="green" text={info} onClose={() => setInfo(null)} />
        </View>
      )}
      <ListFrame
        items={list.items}
        keyOf={(row) => row.id}
        row={(row) => <NoticeRow notice={row} onPress={() => open(row)} />}
        error={error ?? list.error}
        errorAbove
        emptyIcon="bell-check-outline"
        empty={t('mobile.oc.n_empty')}
        refreshing={list.refreshing}
        onRefresh={() => reload(true)}
        more={list.loadingMore}
        head={
          <>
            {controls && (
              <MenuGroup>
                <MenuRow
                  first
                  icon="bell-cog-outline"
                  tint="purple"
                  title={t('mobile.oc.n_settings')}
                  subtitle={t('mobile.oc.n_settings_sub')}
                  onPress={() => router.navigate('/notifications/settings')}
                />
                {preferences.data?.run_now_enabled && (
                  <MenuRow
                    icon="play-circle-outline"
                    tint="green"
                    title={t('mobile.oc.run_now')}
                    right={busy === 'check' && <ActivityIndicator size="small" color={colors.primary} />}
                    disabled={busy !== null}
                    onPress={check}
                  />
                )}
              </MenuGroup>
            )}
            <ChipSet
              look="tint"
              tabs
              options={CATEGORIES}
              value={chosen}
              onChange={setChosen}
              labelOf={(one) => t(`mobile.oc.f_${one}`)}
            />
            <View style={s.line}>
              <Text style={[kit.muted, kit.fill]}>{t('mobile.oc.n_unread', { n: unread })}</Text>
              {unread > 0 && (
                <Tap onPress={readAll} disabled={busy !== null}>
                  <Text style={[kit.link, busy !== null && s.off]}>{t('mobile.oc.n_read_all')}</Text>
                </Tap>
              )}
            </View>
          </>
        }
        foot={
          <>
            {list.moreError && <ErrorLine text={list.moreError} />}
            {page && page.total !== 0 && !list.loadingMore && (
              <Button label={t('mobile.oc.n_more')} look="soft" leads onPress={list.loadMore} />
            )}
          </>
        }
      />
    </View>
  );
}

const s = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 12, minHeight: 28 },
  off: { opacity: 0.5 },
  told: { paddingHorizontal: 16, paddingVertical: 8 },
});
