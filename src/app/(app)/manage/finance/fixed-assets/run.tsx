import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { joined } from '@/ui/format';
import { FooterButton } from '@/ui/formScreen';
import { Grouped } from '@/ui/groupedList';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { SelectField } from '@/ui/picker';
import { kit } from '@/ui/styles';
import { useNow } from '@/ui/useDay';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { faErr } from '@/workspaces/assets/errors';
import { useFaDownload } from '@/workspaces/assets/kit';
import { Hindrance, LeftOut, Postings, RunAsset, RunSummary } from '@/workspaces/assets/run/parts';
import { monthsAround, toPost } from '@/workspaces/assets/run/rules';
import { type FaRun, fetchFaRun, fetchNextRun, postFaRun, runExcel } from '@/workspaces/assets/runs';
import { amt, fmtMonth } from '@/workspaces/assets/texts';

const monthOf = (at: number) => new Date(at).toISOString().slice(0, 7);

/** The month that is to be posted next; this one when the server doesn't say. */
const firstMonth = async () => ({
  month: (await fetchNextRun().catch(() => null))?.slice(0, 7) ?? monthOf(Date.now()),
});

export default function RunScreen() {
  const first = useFresh(firstMonth, { focus: false });
  return first.data ? <Run first={first.data.month} /> : <PageState />;
}

type Item = { row: FaRun['rows'][number] } | { out: FaRun['excluded'][number] } | { title: number };
const itemsOf = ({ rows, excluded }: FaRun): Item[] => [
  ...rows.map((row) => ({ row })),
  ...(excluded.length > 0 ? [{ title: excluded.length }, ...excluded.map((out) => ({ out }))] : []),
];
const keyOf = (item: Item) => ('row' in item ? item.row.asset_id : 'out' in item ? `out ${item.out.asset_id}` : 'out');

/** The depreciation of a month: what it comes to, and its entry. */
function Run({ first }: { first: string }) {
  const { t } = useTranslation();
  const now = monthOf(useNow());
  const [month, setMonth] = useState(first);
  const runs = useAuthStore(({ claims }) => hasPerm(claims, 'fixed_assets.run'));
  const { download, ...file } = useFaDownload();
  const run = useRecord(() => fetchFaRun(month), {
    question: month,
    errorText: faErr,
    title: t('mobile.mgmt.save_failed'),
    terms: ({ status, total, difference }) => [status, total, difference],
  });
  const { data, busy } = run;
  const posted = data?.status === 'posted';
  const label = t(posted ? 'mobile.fa3.post_difference' : 'mobile.fa3.post');

  const post = async (shown: FaRun) => {
    const message = joined(fmtMonth(month), amt(toPost(shown)));
    if (!(await ask({ title: label, message, yes: t('mobile.fa3.post') }))) return;
    await run.act(
      'post',
      (agreed) => postFaRun(month, toPost(agreed)),
      (made) =>
        tell(made.posted ? t('mobile.fa3.run_posted', { doc: made.doc_no ?? '' }) : t('mobile.fa3.run_nothing')),
    );
  };
  const last = data?.excluded.at(-1);
  return (
    <View style={kit.fill}>
      <ListFrame
        gap={0} // those that are left out share a card
        items={data && itemsOf(data)}
        keyOf={keyOf}
        row={(item) =>
          'row' in item ? (
            <View style={styles.apart}>
              <RunAsset row={item.row} posted={posted} />
            </View>
          ) : 'out' in item ? (
            <Grouped tint="orange" first={false} last={item.out === last}>
              <LeftOut asset={item.out} />
            </Grouped>
          ) : (
            <Grouped first tint="orange" last={false}>
              <Text style={[kit.strong, styles.title]}>{t('mobile.fa3.excluded', { n: item.title })}</Text>
            </Grouped>
          )
        }
        head={
          <>
            <SelectField
              captioned
              title={t('mobile.fa3.month')}
              options={monthsAround(now, month).map((id) => ({ id, label: fmtMonth(id) }))}
              selectedId={month}
              onSelect={(id) => id && setMonth(id)}
              disabled={busy !== null}
            />
            <Button
              size="s"
              look="soft"
              icon="file-excel-outline"
              label={t('mobile.fa3.excel')}
              busy={file.busy !== null}
              onPress={() => download(runExcel(month), `amortizasiya-${month}.xlsx`)}
              style={styles.excel}
            />
            {data && (
              <>
                <RunSummary run={data} />
                <Hindrance run={data} onMonth={busy === null ? setMonth : undefined} />
                {data.rows.length === 0 && <Text style={kit.muted}>{t('mobile.fa3.run_empty')}</Text>}
              </>
            )}
          </>
        }
        foot={data && <Postings postings={data.runs} />}
        error={run.error}
        errorAbove
        refreshing={run.refreshing}
        onRefresh={() => run.reload(true)}
      />
      {runs && data && (
        <FooterButton label={label} busy={busy !== null} disabled={!data.can_post} onPress={() => post(data)} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  excel: { alignSelf: 'flex-start' },
  apart: { paddingBottom: 10 },
  title: { paddingVertical: 8 },
});
