import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { PageState } from '@/ui/pageState';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchJournalEntry } from '@/workspaces/accounting/entries';
import { JournalEditor } from '@/workspaces/accounting/journal/editor';
import { EntryView } from '@/workspaces/accounting/journal/entryView';
import { useEntry } from '@/workspaces/accounting/journal/useEntry';

const useMayPost = () => useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post'));

export default function JournalEntryScreen() {
  const { id } = useParams<{ id: string }>();
  return id === 'new' ? <NewEntry /> : <Entry key={id} id={id} />;
}

function NewEntry() {
  const { t } = useTranslation();
  const posts = useMayPost();
  const record = useEntry(null);
  useHeader({ title: t('mobile.acc3.acc.je_new_title') });
  return posts ? <JournalEditor record={record} /> : <PageState error={t('mobile.acc3.ui.no_perm')} />;
}

/** One entry of the journal, with what may be done with it; one by hand that is not posted yet opens as a form. */
function Entry({ id }: { id: string }) {
  const { t } = useTranslation();
  const posts = useMayPost();
  const record = useEntry(() => fetchJournalEntry(id));
  const { data, error, reload } = record;
  useHeader({ title: data?.doc_no || t('mobile.fin2.gl.entry') });
  if (!data) return <PageState error={error} onRetry={reload} />;
  const { status, ref_type } = data;
  if (posts && ref_type === 'manual' && (status === 'draft' || status === 'posting_error'))
    return <JournalEditor key={status} record={record} />;
  return <EntryView entry={data} record={record} />;
}
