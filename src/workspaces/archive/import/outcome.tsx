import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import type { ArchiveImportResult, ImportIssue } from '../archive';
import { archStyles, typeLabel } from '../kit';
import { type ImportRefusal, warningText } from './send';

function Issue({ issue }: { issue: ImportIssue }) {
  const { t } = useTranslation();
  const { row, line, external_ref, field, message } = issue;
  const place = joined(
    row == null ? null : `${t('mobile.arch3.row')} ${row}${line == null ? '' : ` / ${line}`}`,
    external_ref,
    field,
  );
  return (
    <View>
      {place && <Text style={kit.muted}>{place}</Text>}
      <Text style={kit.text}>{message}</Text>
    </View>
  );
}

export function RefusalCard({ refusal: { message, issues, count } }: { refusal: ImportRefusal }) {
  const { t } = useTranslation();
  return (
    <Panel edge={colors.danger}>
      <Text style={[kit.strong, { color: colors.danger }]} role="alert" accessibilityLiveRegion="polite">
        {message}
      </Text>
      {issues.map((issue, i) => (
        <Issue key={i} issue={issue} />
      ))}
      {count > issues.length && (
        <Text style={kit.strong}>{t('mobile.arch3.more_errors', { count: count - issues.length })}</Text>
      )}
    </Panel>
  );
}

type ResultProps = {
  result: ArchiveImportResult;
  /** Its documents are gone again. */
  rolledBack: boolean;
};

export function ResultCard({ result, rolledBack }: ResultProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { documents, lines, inserted, updated, unchanged, warning_count: warnings, batch_id } = result;
  const counts = t('mobile.arch3.counts', { documents, lines, inserted, updated, warnings });
  return (
    <Panel title={t(result.dry_run ? 'mobile.arch3.dry_ok' : 'mobile.arch3.done')}>
      <Text style={kit.muted}>
        {joined(counts, unchanged == null ? null : `${t('mobile.arch3.unchanged')}: ${unchanged}`)}
      </Text>
      <View>
        {Object.entries(result.by_type).map(([type, of], i) => (
          <InnerRow
            key={type}
            first={i === 0}
            title={typeLabel(type)}
            sub={t('mobile.arch3.type_stats', { documents: of.documents, draft: of.draft, lines: of.lines })}
            right={
              <View style={archStyles.end}>
                <Text style={kit.amount}>{money(of.total)}</Text>
                <Text style={kit.muted}>{`${t('archive.col.paid')}: ${money(of.paid)}`}</Text>
                <Text style={kit.muted}>{`${t('archive.col.debt')}: ${money(of.debt)}`}</Text>
              </View>
            }
          >
            <Text style={kit.muted}>{`${fmtDate(of.date_from)} – ${fmtDate(of.date_to)}`}</Text>
          </InnerRow>
        ))}
      </View>
      <Changes changes={result.changes ?? []} />
      {warnings > 0 && <Warnings counts={result.warning_counts ?? {}} issues={result.warnings ?? []} />}
      {!result.dry_run && batch_id && !rolledBack && (
        <Tap role="link" onPress={() => router.navigate({ pathname: '/archive', params: { batch_id } })}>
          <Text style={kit.link}>{t('mobile.arch3.open_batch')}</Text>
        </Tap>
      )}
    </Panel>
  );
}

function Changes({ changes }: { changes: NonNullable<ArchiveImportResult['changes']> }) {
  const { t } = useTranslation();
  if (changes.length === 0) return null;
  return (
    <>
      <Text style={kit.strong}>{t('mobile.arch3.changes')}</Text>
      {changes.map((one) => (
        <View key={`${one.doc_type} ${one.external_ref}`}>
          <Text style={kit.text}>{`${typeLabel(one.doc_type)} ${one.doc_no || one.external_ref}`}</Text>
          <Text style={kit.muted}>
            {joined(
              `${one.old_total ?? '-'} → ${one.new_total ?? '-'}`,
              one.old_status !== one.new_status ? `${one.old_status ?? '-'} → ${one.new_status ?? '-'}` : null,
            )}
          </Text>
          <Text style={kit.muted}>{one.fields.join(', ')}</Text>
        </View>
      ))}
    </>
  );
}

function Warnings({ counts, issues }: { counts: Record<string, number>; issues: ImportIssue[] }) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  return (
    <>
      <Text style={kit.strong}>{t('mobile.arch3.warnings')}</Text>
      {Object.entries(counts).map(([code, n]) => (
        <Text key={code} style={archStyles.warn}>{`${warningText(code)}: ${n}`}</Text>
      ))}
      <Tap onPress={() => setOpen(!open)}>
        <Text style={kit.link}>{t(open ? 'mobile.arch3.hide_warnings' : 'mobile.arch3.show_warnings')}</Text>
      </Tap>
      {open && issues.map((issue, i) => <Issue key={i} issue={issue} />)}
    </>
  );
}
