import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { i18n, textOf } from '@/i18n/i18n';
import { FormSection } from '@/ui/form';
import { fmtDateTime, joined } from '@/ui/format';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { statusTone } from '@/ui/theme';
import { Timeline } from '@/ui/timeline';
import type { WriteOff, WriteOffHistoryEntry } from '../writeoffs';

/** The number and state of a write-off, and who has posted or cancelled it. */
export function DocHead({ doc }: { doc: WriteOff }) {
  const { t } = useTranslation();
  const { status, posted_at, cancelled_at } = doc;
  return (
    <Panel title={doc.doc_no}>
      <Pill label={t(`mobile.inv2.wo.status_${status}`)} tone={statusTone(status)} />
      {status !== 'draft' && posted_at && (
        <Text style={kit.muted}>
          {joined(
            t('mobile.inv2.wo.posted_by', { name: doc.posted_by_name ?? '-', at: fmtDateTime(posted_at) }),
            doc.journal_no,
          )}
        </Text>
      )}
      {status === 'cancelled' && (
        <Text style={kit.muted}>
          {joined(
            t('mobile.inv2.wo.cancelled_note', {
              name: doc.cancelled_by_name ?? '-',
              at: cancelled_at ? fmtDateTime(cancelled_at) : '',
              reason: doc.cancel_reason ?? '',
            }),
            doc.reversal_no,
          )}
        </Text>
      )}
    </Panel>
  );
}

function entryText({ action, meta }: WriteOffHistoryEntry): string {
  const key = `mobile.inv2.wo.act_${action}`;
  const what = i18n.exists(key) ? textOf(key) : action;
  const more = meta?.reason || meta?.file;
  return more ? `${what}: ${more}` : what;
}

/** What has happened to the document. */
export function DocHistory({ history }: { history: readonly WriteOffHistoryEntry[] }) {
  const { t } = useTranslation();
  if (history.length === 0) return null;
  return (
    <FormSection icon="history" title={t('mobile.inv2.wo.history')}>
      <Timeline
        steps={history.map((entry) => ({
          text: entryText(entry),
          sub: `${entry.by_name ?? '-'} · ${fmtDateTime(entry.at)}`,
        }))}
      />
    </FormSection>
  );
}
