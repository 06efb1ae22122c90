import { useLocalSearchParams } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { PageState } from '@/ui/pageState';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { fetchJournalEntry, type JournalEntry } from '@/workspaces/accounting/entries';
import { EntryView } from '@/workspaces/accounting/journal/entryView';
import { finErr } from '@/workspaces/finance/kit';

/** One entry of the journal, with what may be done with it. */
export default function JournalEntryScreen() {
  const { t } = useTranslation();
  const { id } = useLocalSearchParams<{ id: string }>();
  const { data, error, refreshing, reload, setData } = useFresh<JournalEntry>(() => fetchJournalEntry(id), {
    ...{ question: id, errorText: finErr },
  });
  useHeader({ title: data?.doc_no || t('mobile.fin2.gl.entry') });
  if (!data) return <PageState error={error} onRetry={reload} />;
  return (
    <EntryView entry={data} error={error} refreshing={refreshing} onRefresh={() => reload(true)} onChanged={setData} />
  );
}
