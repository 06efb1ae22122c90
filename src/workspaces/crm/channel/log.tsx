/*
 * Shows what an intake channel has received, a row for each entry of its log in the order the
 * channel brings them. A row opens the lead only where the entry names one; otherwise it gets no
 * press handler.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined } from '@/ui/format';
import { Group } from '@/ui/groupedList';
import { Panel } from '@/ui/panel';
import { Empty, ReportRow } from '@/ui/reportCards';
import type { IntakeChannel } from '../channels';
import { payloadText } from './facts';

/** What has come in, and what became of it. */
export function ReceiveLog({ of: { log } }: { of: IntakeChannel }) {
  const { t } = useTranslation();
  const router = useRouter();
  // Covers a log that is missing, null or empty. The hooks stay above this return, as React needs
  // them called in the same order on each render.
  if (!log?.length)
    return (
      <Panel>
        <Empty text={t('crm.intake.log_empty')} />
      </Panel>
    );
  // Only "ignored" has its words among the mobile texts; other codes are looked up behind the
  // prefix "crm.intake.ls_".
  const statusOf = (status: string) =>
    status === 'ignored' ? t('mobile.crm2.intake3.ls_ignored') : codeText('crm.intake.ls_', status);
  return (
    <Group>
      {log.map(({ id, at, status, lead_id, lead_doc_no, error, payload }, i) => (
        <ReportRow
          key={id}
          first={i === 0}
          title={joined(statusOf(status), lead_doc_no)}
          sub={joined(fmtDateTime(at), error, payloadText(payload))}
          subLines={6}
          onPress={lead_id ? () => router.navigate({ pathname: '/crm/lead/[id]', params: { id: lead_id } }) : undefined}
        />
      ))}
    </Group>
  );
}
