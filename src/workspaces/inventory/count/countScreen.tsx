import { useFocusEffect, useNavigation } from 'expo-router';
import { useCallback, useEffect, useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { AppState, type FlatList, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import { useSyncStore } from '@/core/syncStore';
import { alert } from '@/platform/alert';
import { KeyboardRoom } from '@/platform/keyboard';
import { ask, tell } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { errorText } from '@/ui/errors';
import { upper, useStatusLabel } from '@/ui/format';
import { HeaderSquare } from '@/ui/header';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { roundQty } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { useAfterScans } from '@/ui/scanQueue';
import { kit } from '@/ui/styles';
import { colors, fonts } from '@/ui/theme';
import { useAction } from '@/ui/useAction';
import { useClose } from '@/ui/useClose';
import { useStay } from '@/ui/useStay';
import { CountCard } from './countCard';
import { CountFoot } from './countFoot';
import { CountHead } from './countHead';
import { OptionsSheet } from './optionsSheet';
import { type CountRow, isBlank } from './rows';
import { type Banner, ScanArea } from './scanArea';
import { type CountSession, countSession, NotSavedError, StockChangedError } from './session';

/** One count: what is found on the shelves, product by product. */
export function CountScreen({ id }: { id: string }) {
  const [session] = useState(() => countSession(id));
  const { store } = session;
  const loading = useStore(store, (count) => count.loading);
  const loadError = useStore(store, (count) => count.loadError);
  const count = useStore(store, (count) => count.count);

  useEffect(() => {
    session.open();
  }, [session]);
  useSaving(session);

  if (loading) return <PageState />;
  if (!count)
    return <PageState error={errorText(loadError, { none: 'mobile.count.couldnt_load' })} onRetry={session.open} />;
  return <Count session={session} />;
}

/** What waits is sent when the screen or the app is left, and when the network is back. */
function useSaving(session: CountSession) {
  useFocusEffect(useCallback(() => session.flushPending, [session]));
  useEffect(() => {
    const { remove } = AppState.addEventListener('change', (state) => state !== 'active' && session.flushPending());
    return remove;
  }, [session]);
  const online = useSyncStore((sync) => sync.online);
  useEffect(() => {
    if (online) session.flushPending();
  }, [session, online]);
}

function Count({ session }: { session: CountSession }) {
  const { t } = useTranslation();
  const { store } = session;
  const navigation = useNavigation();
  const { bottom } = useSafeAreaInsets();
  const statusLabel = useStatusLabel();
  const status = useStore(store, (state) => state.count?.status);
  const order = useStore(store, (state) => state.order);
  const left = useStore(store, (state) => state.left);
  const [banner, setBanner] = useState<Banner>(null);
  const [options, setOptions] = useState(false);
  const [autoUnknown, setAutoUnknown] = useState(false);
  const [waiting, setWaiting] = useState(0);
  const [top, setTop] = useState(0);
  const close = useClose('/manage/inventory/count');
  const list = useRef<FlatList>(null);
  const listed = useStore(store, (state) => state.codes.length > 0);

  const failure = (e: unknown, name: string) => {
    if (e instanceof StockChangedError) return t('mobile.common.changed');
    if (!(e instanceof NotSavedError)) {
      return errorText(e, { none: name === 'post' ? 'mobile.count.couldnt_post' : 'mobile.mgmt.save_failed' });
    }
    const { refusal } = store.getState();
    return [t('mobile.count.couldnt_save'), refusal?.message].filter(Boolean).join(' ');
  };
  const { busy, error, setError, run } = useAction(failure);
  const closing = useStore(store, (state) => state.closing);
  useEffect(() => {
    if (!listed) setError((told) => (told === t('mobile.count.missed_first') ? null : told));
  }, [listed, setError, t]);
  const locked = busy !== null || closing;
  useStay(closing);
  const editable = status === 'draft';

  const done = (title: string, message: string) => alert(title, message, [{ text: t('mobile.ui.ok'), onPress: close }]);
  const toRows = () => list.current?.scrollToOffset({ offset: top + 10 }); // with what was scanned above them
  const notTaken = (rows: readonly CountRow[]) =>
    t('mobile.count.not_taken', { items: rows.map(({ name, qty }) => `${name}: ${qty}`).join('; ') });
  const told = useRef(left);
  /** What the count has not taken, once: its notice may be out of view. */
  const newlyLeft = () => {
    const { left } = store.getState();
    const isNew = left.length > 0 && left !== told.current;
    told.current = left;
    return isNew ? notTaken(left) : null;
  };
  const saveDraft = () =>
    run('save', async () => {
      if (!(await session.saveNow())) throw new NotSavedError();
      const missed = newlyLeft();
      if (missed) tell(t('mobile.count.draft_saved_title'), missed);
      else done(t('mobile.count.draft_saved_title'), t('mobile.count.draft_saved_msg'));
    });
  const post = (shown: readonly CountRow[]) =>
    run('post', async () => {
      const { doc_no } = await session.post(shown).catch((e) => {
        if (e instanceof StockChangedError) toRows();
        throw e;
      });
      done(t('mobile.count.posted_title'), t('mobile.count.posted_msg', { doc: doc_no ?? '' }));
    });
  const confirmPost = async () => {
    if (!navigation.isFocused()) return; // the last scan has led to another screen
    const rows = session.rows();
    if (rows.length === 0) return setError(t('mobile.count.scan_one_item'));
    if (store.getState().codes.length > 0) return setError(t('mobile.count.missed_first'));
    const blank = rows.find(({ qty }) => isBlank(qty));
    if (blank) return setError(t('mobile.count.counted_required', { name: blank.name }));
    const missed = newlyLeft();
    setError(missed);
    if (missed) return;
    const agreed = await ask({
      title: t('mobile.count.post_confirm_title'),
      message: t('mobile.count.post_confirm_msg'),
      yes: t('mobile.count.post'),
      no: t('mobile.ui.cancel'),
      danger: true,
    });
    if (agreed) await post(rows);
  };
  const confirmCancel = async () => {
    const agreed = await ask({
      title: t('mobile.inv2.count.cancel_title'),
      message: t('mobile.inv2.count.cancel_msg'),
      yes: t('mobile.inv2.count.cancel'),
      no: t('common.close'),
      danger: true,
    });
    if (!agreed) return;
    await run('cancel', async () => {
      await session.cancel();
      close();
    });
  };
  const undoLast = () => {
    const row = session.undoLast();
    setBanner(
      row
        ? { text: t('mobile.count.removed_last', { name: row.name }) }
        : { text: t('mobile.count.nothing_to_remove'), bad: true },
    );
  };
  const after = useAfterScans(waiting);

  return (
    <KeyboardRoom sink={editable ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
      <ListFrame
        ref={list}
        keepsFocus
        items={order}
        keyOf={(product) => product}
        row={(product) => <CountCard session={session} product={product} editable={editable} locked={locked} />}
        head={
          <>
            <Top session={session} locked={locked} onHeight={setTop} />
            {editable ? (
              <ScanArea
                session={session}
                autoUnknown={autoUnknown}
                onBanner={(next) => {
                  setBanner(next);
                  if (next) toRows();
                }}
                onWaiting={setWaiting}
                locked={locked || options}
              >
                {banner && <Notice tone={banner.bad ? 'red' : 'green'} text={banner.text} />}
              </ScanArea>
            ) : (
              <Notice
                tone="grey"
                icon="lock-outline"
                text={t('mobile.count.locked_msg', { status: statusLabel(status) })}
              />
            )}
            {left.length > 0 && (
              <Notice tone="orange" icon="alert-outline" text={notTaken(left)} onClose={session.forgetLeft} />
            )}
            <View style={kit.row}>
              <Tally session={session} />
              {editable && (
                <HeaderSquare
                  icon="cog-outline"
                  label={t('mobile.count.options')}
                  disabled={locked}
                  onPress={() => setOptions(true)}
                />
              )}
            </View>
          </>
        }
        empty={t('mobile.count.empty')}
      />
      {editable && (
        <CountFoot
          session={session}
          error={error}
          busy={locked || after.waits}
          onPost={() => after.run(confirmPost)}
          onSave={() => after.run(saveDraft)}
        />
      )}
      <OptionsSheet
        visible={options}
        busy={locked}
        autoUnknown={autoUnknown}
        onAutoUnknown={setAutoUnknown}
        onUndo={undoLast}
        onCancelCount={confirmCancel}
        onClose={() => setOptions(false)}
      />
    </KeyboardRoom>
  );
}

type TopProps = { session: CountSession; locked: boolean; onHeight: (height: number) => void };

function Top({ session, locked, onHeight }: TopProps) {
  const count = useStore(session.store, (state) => state.count);
  const date = useStore(session.store, (state) => state.date);
  if (!count) return null;
  return (
    <View style={s.top} onLayout={(e) => onHeight(e.nativeEvent.layout.height)}>
      <CountHead count={count} />
      <DocDateField
        doc="stock_count"
        value={date || (count.count_date ?? '').slice(0, 10)}
        onChange={session.setDate}
        disabled={locked || count.status !== 'draft'}
      />
    </View>
  );
}

function Tally({ session }: { session: CountSession }) {
  const { t } = useTranslation();
  const items = useStore(session.store, (state) => state.order.length);
  const units = useStore(session.store, (state) => roundQty(state.units));
  const text = t('mobile.mgmt.count_tally', {
    items: t('mobile.mgmt.items_count', { count: items }),
    units: t('mobile.mgmt.units_count', { count: units }),
  });
  return <Text style={s.tally}>{upper(text)}</Text>;
}

const s = StyleSheet.create({
  top: { gap: 10 },
  tally: { ...fonts.bodyBold, flex: 1, fontSize: 13, letterSpacing: 0.8, color: colors.textMuted },
});
