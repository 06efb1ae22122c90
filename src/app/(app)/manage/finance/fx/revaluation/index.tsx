import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { DateField } from '@/ui/dateField';
import { addDays } from '@/ui/days';
import { ask, tell } from '@/ui/dialog';
import { Figure, Figures } from '@/ui/figure';
import { fmtDate, joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { ListFrame } from '@/ui/listFrame';
import { numberOf, sumMoney } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { ListRow, SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { diffText, FxItemCard, fxError, itemKey, lossText } from '@/workspaces/accounting/fx/items';
import {
  type FxOpenItems,
  fetchFxOpenItems,
  fetchFxRuns,
  postFxRevaluation,
} from '@/workspaces/accounting/revaluation';

/** What a revaluation would post on a day, and those that have been posted. */
export default function FxRevaluationScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const now = useToday();
  const posts = useAuthStore(({ claims }) => hasPerm(claims, 'fx.revaluation.post'));
  const [picked, setPicked] = useState<string | null>(null); // null: the end of last month
  const day = picked ?? addDays(`${now.slice(0, 7)}-01`, -1);
  const open = useRecord(() => fetchFxOpenItems({ on: day }), {
    question: day,
    errorText: fxError,
    title: t('mobile.acc3.ui.error'),
    terms: ({ items }) => items,
  });
  const runs = useFresh(() => fetchFxRuns());
  const { data, busy } = open;
  const changed = data?.items.filter((item) => numberOf(item.diff_azn) !== 0) ?? null;
  const reload = (pull = false) => Promise.all([open.reload(pull), runs.reload(pull)]);

  const title = t('mobile.fin2.fx.reval_post', { date: fmtDate(day) });
  const sums = ({ total_gain, total_loss }: Pick<FxOpenItems, 'total_gain' | 'total_loss'>) =>
    [
      `${t('mobile.fin2.fx.total_gain')}: ${diffText(total_gain).text}`,
      `${t('mobile.fin2.fx.total_loss')}: ${lossText(total_loss).text}`,
    ].join('\n');
  const post = async (items: FxOpenItems) => {
    const [yes, no] = [t('mobile.fin2.fx.post'), t('mobile.fin2.back')];
    const message = `${sums(items)}\n\n${t('mobile.fin2.fx.reval_intro')}`;
    if (!(await ask({ title, message, yes, no }))) return;
    await open.act(
      'post',
      () => postFxRevaluation(day),
      (run) => {
        const about = { doc: run.doc_no ?? '', date: fmtDate(run.reverse_date) };
        tell(t('mobile.fin2.fx.reval_posted', about).trim(), sums(run));
      },
    );
    await runs.reload(); // also when somebody else has posted it
  };

  return (
    <View style={kit.page}>
      <ListFrame
        items={changed}
        keyOf={itemKey}
        row={(item) => <FxItemCard item={item} />}
        head={
          <>
            <Text style={kit.muted}>{t('mobile.fin2.fx.reval_intro')}</Text>
            <DateField
              sheet
              required
              label={t('mobile.fin2.fx.reval_date')}
              value={day}
              onChange={setPicked}
              disabled={busy !== null}
            />
            {data && (
              <Figures across={2}>
                <Figure
                  label={t('mobile.fin2.fx.total_gain')}
                  value={diffText(data.total_gain).text}
                  color={TINT.green.fg}
                />
                <Figure
                  label={t('mobile.fin2.fx.total_loss')}
                  value={lossText(data.total_loss).text}
                  color={TINT.red.fg}
                />
              </Figures>
            )}
            {data?.posted_run_id && (
              <Text style={[kit.strong, { color: colors.warning }]}>{t('mobile.fin2.fx.reval_exists')}</Text>
            )}
          </>
        }
        foot={
          <>
            <SectionLabel>{t('mobile.fin2.fx.runs_title')}</SectionLabel>
            {runs.data?.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.fx.no_runs')}</Text>}
            {runs.data?.map(({ id, doc_no, run_date, reverse_date, created_by_name, total_gain, total_loss }) => (
              <ListRow
                key={id}
                icon="scale-balance"
                tint="teal"
                title={joined(doc_no || '—', fmtDate(run_date))}
                subtitle={joined(`${t('mobile.fin2.fx.reverse_date')}: ${fmtDate(reverse_date)}`, created_by_name)}
                value={diffText(sumMoney([total_gain, -numberOf(total_loss)])).text}
                onPress={() => router.navigate({ pathname: '/manage/finance/fx/revaluation/[id]', params: { id } })}
              />
            ))}
            {!runs.data && <PageState inline error={runs.error} onRetry={() => runs.reload()} />}
          </>
        }
        error={open.error}
        errorAbove
        empty={t(data?.items.length ? 'mobile.fin2.fx.err_fx_nothing_to_revalue' : 'mobile.fin2.fx.no_open_items')}
        refreshing={open.refreshing || runs.refreshing}
        onRefresh={() => reload(true)}
      />
      {posts && (
        <FooterButton
          label={title}
          onPress={() => (data ? post(data) : undefined)}
          busy={busy !== null}
          disabled={!changed?.length || Boolean(data?.posted_run_id)}
        />
      )}
    </View>
  );
}
