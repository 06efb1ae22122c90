import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStore } from 'zustand';
import { hasPerm, useAuthStore } from '@/core/session';
import { KeyboardRoom } from '@/platform/keyboard';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { fmtDate } from '@/ui/format';
import { LongPage, Rows } from '@/ui/longPage';
import { Notice } from '@/ui/notice';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { CountLine } from '@/workspaces/restaurant/count/line';
import { countStatus } from '@/workspaces/restaurant/count/status';
import { countedOf, shownOf, type TypedCount, typedCount } from '@/workspaces/restaurant/count/typed';
import { fetchCount, postCount, type RestaurantCount, saveCount } from '@/workspaces/restaurant/counts';
import { restErr } from '@/workspaces/restaurant/errors';
import { Told } from '@/workspaces/restaurant/restaurantPage';

export default function CountScreen() {
  const { id } = useParams<{ id: string }>();
  return <Count key={id} id={id} />;
}

/** One count: what lies in the store, product by product. */
function Count({ id }: { id: string }) {
  const { t } = useTranslation();
  const { bottom } = useSafeAreaInsets();
  const [mine] = useState(() => typedCount(id));
  const record = useRecord(() => mine.with(fetchCount(id)), {
    errorText: restErr,
    // Saving changes but the lines that were typed; posting puts all of them into the stock.
    terms: ({ status, lines }, action) =>
      action === 'post' ? [status, lines.map((line) => [line.id, line.counted_qty])] : undefined,
  });
  const { data, busy, refuse, refusal } = record;
  useHeader({ title: data?.doc_no || t('mobile.rest2.count.one') });
  const claims = useAuthStore((session) => session.claims);
  const [counts, manages] = ['restaurant.pos', 'restaurant.settings.manage'].map((perm) => hasPerm(claims, perm));
  const [notice, setNotice] = useState<string | null>(null);
  const posted = data?.status === 'posted';
  const editable = data !== null && !posted && counts;

  const isReady = () => {
    setNotice(null);
    if (mine.isBad()) refuse(t('mobile.crm2.bad_number'));
    return !mine.isBad();
  };
  const save = async () => {
    if (!isReady()) return;
    const typed = mine.store.getState();
    await record.act(
      'save',
      async (now) => {
        const lines = countedOf(now.lines, typed);
        return lines.length > 0 ? saveCount(id, lines) : now;
      },
      () => {
        mine.saved(typed);
        setNotice(t('mobile.rest2.count.saved'));
      },
    );
  };
  const post = async () => {
    if (!isReady()) return;
    const agreed = await ask({
      title: t('mobile.rest2.count.post'),
      message: t('mobile.rest2.count.post_confirm'),
      yes: t('mobile.rest2.count.post'),
    });
    if (!agreed) return;
    const typed = mine.store.getState();
    await record.act(
      'post',
      async ({ lines }) => {
        const counted = countedOf(lines, typed);
        if (counted.length > 0) await saveCount(id, counted);
        return postCount(id, shownOf(lines, typed));
      },
      mine.drop,
    );
  };
  return (
    <KeyboardRoom sink={editable ? Math.max(bottom - 10, 0) : 0} style={kit.page}>
      <Told
        wrong={refusal ?? (data && record.error)}
        onWrongRead={refusal ? () => refuse(null) : undefined}
        notice={notice}
        onNoticeRead={() => setNotice(null)}
      />
      <View style={kit.fill}>
        <LongPage
          head={data && <Head count={data} mine={mine} />}
          error={data ? null : record.error}
          refreshing={record.refreshing}
          onRefresh={() => record.reload(true)}
          none={t('mobile.rest2.stock.empty')}
        >
          {data && (
            <Rows
              rows={data.lines}
              row={(line, first) => (
                <CountLine
                  line={line}
                  mine={mine}
                  open={posted || !data.blind}
                  editable={editable}
                  locked={busy === 'post'}
                  first={first}
                />
              )}
            />
          )}
        </LongPage>
      </View>
      {editable && (
        <View style={[kit.foot, { paddingBottom: Math.max(bottom, 12) }]}>
          {!manages && <Text style={kit.muted}>{t('mobile.rest2.count.post_hint')}</Text>}
          <View style={kit.row}>
            <Button
              look="soft"
              tone="grey"
              size="l"
              label={t('mobile.rest2.save')}
              onPress={save}
              busy={busy === 'save'}
              disabled={busy !== null}
              style={kit.fill}
            />
            {manages && (
              <Button
                size="l"
                label={t('mobile.rest2.count.post')}
                onPress={post}
                busy={busy === 'post'}
                disabled={busy !== null}
                style={kit.fill}
              />
            )}
          </View>
        </View>
      )}
    </KeyboardRoom>
  );
}

/** What kind of count it is; and what was typed here and came too late for it. */
function Head({ count, mine }: { count: RestaurantCount; mine: TypedCount }) {
  const { t } = useTranslation();
  const typed = useStore(mine.store);
  const late = count.status === 'posted' ? count.lines.filter(({ id }) => typed[id]?.trim()) : [];
  const items = late.map(({ id, product_name }) => `${product_name ?? ''}: ${typed[id]}`).join('; ');
  return (
    <>
      <View style={[kit.wrap, s.head]}>
        <Pill {...countStatus(count.status)} />
        {count.blind && <Pill label={t('mobile.rest2.count.blind')} tone="purple" />}
        {count.count_date && <Text style={kit.muted}>{fmtDate(count.count_date)}</Text>}
      </View>
      {items && (
        <Notice tone="orange" icon="alert-outline" text={t('mobile.count.not_taken', { items })} onClose={mine.drop} />
      )}
    </>
  );
}

const s = StyleSheet.create({
  head: { alignItems: 'center' },
});
