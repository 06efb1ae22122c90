import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { fmtDate } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { PageState } from '@/ui/pageState';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { diffText, FxItemCard, itemKey, lossText } from '@/workspaces/accounting/fx/items';
import { fetchFxRun } from '@/workspaces/accounting/revaluation';

/** A posted revaluation with what it has valued. */
export default function FxRunScreen() {
  const { t } = useTranslation();
  const { id = '' } = useParams<{ id: string }>();
  const { data, error, refreshing, reload } = useFresh(() => fetchFxRun(id), { question: id });
  useHeader({ title: data?.doc_no || t('mobile.fin2.fx.reval_title') });
  if (!data) return <PageState error={error} onRetry={() => reload()} />;
  const { run_date, reverse_date, total_gain, total_loss, created_by_name, lines = [] } = data;
  const [gain, loss] = [diffText(total_gain), lossText(total_loss)];
  return (
    <ListFrame
      items={lines}
      keyOf={itemKey}
      row={(item) => <FxItemCard item={item} />}
      head={
        <Panel gap={4}>
          <Pair label={t('mobile.fin2.fx.reval_date')} value={fmtDate(run_date)} />
          <Pair label={t('mobile.fin2.fx.reverse_date')} value={fmtDate(reverse_date)} />
          <Pair label={t('mobile.fin2.fx.total_gain')} value={gain.text} color={gain.color} />
          <Pair label={t('mobile.fin2.fx.total_loss')} value={loss.text} color={loss.color} />
          <Pair label={t('mobile.fin2.fx.col_by')} value={created_by_name} none="—" />
        </Panel>
      }
      foot={<Text style={kit.muted}>{t('mobile.fin2.fx.reval_reverse_note', { date: fmtDate(reverse_date) })}</Text>}
      error={error}
      errorAbove
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
