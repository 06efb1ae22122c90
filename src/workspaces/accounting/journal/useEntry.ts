import { i18n } from '@/i18n/i18n';
import { detailOf } from '@/ui/errors';
import { useRecord } from '@/ui/useRecord';
import { finErr } from '@/workspaces/finance/errors';
import type { JournalEntry } from '../entries';
import { postingErrorText, refusedFor } from '../posting';

const entryErr = (e: unknown, action = '') => {
  if (!action || !detailOf(e).code) return finErr(e, action);
  const head = ['post', 'draft'].includes(action) ? [i18n.t('mobile.acc3.gl.cannot_post')] : [];
  return [...head, ...refusedFor(e).map(postingErrorText)].join('\n');
};

/** One entry of the journal, for its card and its form; null is a new one. */
export const useEntry = (load: (() => Promise<JournalEntry>) | null) =>
  useRecord(load, {
    errorText: entryErr,
    terms: ({ entry_date, memo, reason, lines }) => [entry_date, memo, reason, lines],
  });
export type EntryRecord = ReturnType<typeof useEntry>;
