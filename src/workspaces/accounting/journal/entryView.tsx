import { useRouter } from 'expo-router';
import { type ReactNode, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { ask, tell } from '@/ui/dialog';
import { ErrorLine } from '@/ui/errorLine';
import { Field } from '@/ui/form';
import { fmtDate, fmtDateTime, joined, money } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { sumMoney } from '@/ui/numbers';
import { PageScroll } from '@/ui/pageScroll';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TextSheet } from '@/ui/textSheet';
import { useLeave } from '@/ui/useClose';
import { ENTRY_TONE, type JournalAction, type JournalEntry, type JournalLine, journalAction } from '../entries';
import { postingErrorText } from '../posting';
import { refText, sideText } from './entryCard';
import type { EntryRecord } from './useEntry';

type Right = { posts: boolean; approves: boolean };
/** What an entry's state and the user's rights allow. */
export function actionsOf(
  { status, ref_type, reversal_of_id }: Pick<JournalEntry, 'status' | 'ref_type' | 'reversal_of_id'>,
  { posts, approves }: Right,
): JournalAction[] {
  if (status === 'pending_approval') return approves ? ['approve', 'reject'] : [];
  if (status !== 'posted' || !posts) return [];
  return [...(ref_type === 'manual' ? (['unpost'] as const) : []), ...(reversal_of_id ? [] : (['reverse'] as const))];
}
const TONES = { approve: 'purple', reject: 'red', unpost: 'orange', reverse: 'blue', cancel: 'red' } as const;

export function EntryView({ entry, record }: { entry: JournalEntry; record: EntryRecord }) {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const leave = useLeave();
  const [sheet, setSheet] = useState<'reject' | 'reverse' | null>(null);
  const { busy, refusal, refuse } = record;
  const actions = actionsOf(entry, {
    posts: hasPerm(claims, 'accounting.post'),
    approves: hasPerm(claims, 'accounting.approve'),
  });

  const act = (action: JournalAction, body?: object) =>
    record.act(
      action,
      () => journalAction(entry.id, action, body),
      (now) => {
        setSheet(null);
        if (!now) return;
        if (now.errors.length === 0) tell(t(`mobile.acc3.gl.done_${action as 'approve'}`));
        const { id } = now;
        if (id !== entry.id)
          leave(() => router.replace({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } }));
      },
    );
  const press = async (action: JournalAction) => {
    if (action === 'reject' || action === 'reverse') {
      refuse(null);
      return setSheet(action);
    }
    const title = t('mobile.acc3.gl.unpost');
    if (action === 'unpost' && !(await ask({ title, message: t('mobile.acc3.ui.unpost_body'), yes: title }))) return;
    await act(action);
  };

  const { status, errors, error_message, rejection_reason } = entry;
  const stored = errors.length > 0 ? errors.map(postingErrorText) : error_message ? [error_message] : [];
  const open = (id: string) => router.push({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } });
  const inSheet = refusal ? <ErrorLine text={refusal} /> : null; // the sheet covers the page's own
  return (
    <PageScroll error={refusal ?? record.error} refreshing={record.refreshing} onRefresh={() => record.reload(true)}>
      <Head entry={entry} />
      {entry.reversal_of_id && (
        <Link
          text={[t('mobile.fin2.gl.reverses'), entry.ref_doc_no].filter(Boolean).join(' ')}
          onPress={() => open(entry.reversal_of_id as string)}
        />
      )}
      {entry.reversed_by_id && (
        <Link text={t('mobile.fin2.gl.reversed_by')} onPress={() => open(entry.reversed_by_id as string)} />
      )}
      {actions.length > 0 && (
        <View style={kit.wrap}>
          {actions.map((action) => (
            <Button
              key={action}
              look={action === 'approve' ? 'fill' : 'soft'}
              icon={action === 'approve' ? 'check' : undefined}
              tone={TONES[action]}
              label={t(`mobile.acc3.gl.${action as 'approve'}`)}
              busy={busy === action}
              disabled={busy !== null}
              onPress={() => press(action)}
            />
          ))}
        </View>
      )}
      {status === 'draft' && rejection_reason && (
        <Notice tone="orange" icon="undo" text={`${t('mobile.fin2.gl.rejected_with')}: ${rejection_reason}`} />
      )}
      {stored.length > 0 && <Notice tone="red" icon="alert-circle-outline" text={stored.join('\n')} />}
      <Lines entry={entry} />
      <TextSheet
        visible={sheet === 'reject' && actions.includes('reject')}
        title={t('mobile.acc3.gl.reject')}
        placeholder={t('mobile.acc3.gl.reject_reason')}
        confirm={t('mobile.acc3.gl.reject')}
        danger
        min={1}
        busy={busy === 'reject'}
        onSubmit={(reason) => act('reject', { reason })}
        onClose={() => setSheet(null)}
      >
        {inSheet}
      </TextSheet>
      <ReverseSheet
        visible={sheet === 'reverse' && actions.includes('reverse')}
        busy={busy === 'reverse'}
        onSubmit={(body) => act('reverse', body)}
        onClose={() => setSheet(null)}
      >
        {inSheet}
      </ReverseSheet>
    </PageScroll>
  );
}

const Link = ({ text, onPress }: { text: string; onPress: () => void }) => (
  <Tap role="link" onPress={onPress}>
    <Text style={kit.link}>{text}</Text>
  </Tap>
);

function Head({ entry }: { entry: JournalEntry }) {
  const { t } = useTranslation();
  const { entry_date, status, memo, reason } = entry;
  const by = (label: string, name: string | null, at?: string | null) =>
    name && <Text style={kit.muted}>{`${label}: ${joined(name, at && fmtDateTime(at))}`}</Text>;
  return (
    <Panel
      title={fmtDate(entry_date)}
      right={<Pill tone={ENTRY_TONE[status]} label={t(`mobile.fin2.gl.status_${status}`)} />}
      gap={4}
    >
      <Text style={kit.text}>{memo || '—'}</Text>
      {entry.ref_type && <Text style={kit.muted}>{refText(entry)}</Text>}
      {by(t('mobile.fin2.gl.created_by'), entry.created_by_name, entry.created_at)}
      {by(t('mobile.fin2.gl.posted_by'), entry.posted_by_name, entry.posted_at)}
      {by(t('mobile.fin2.gl.approved_by'), entry.approved_by_name)}
      {by(t('mobile.fin2.gl.reason'), reason)}
    </Panel>
  );
}

function Lines({ entry: { lines, entry_date } }: { entry: JournalEntry }) {
  const { t } = useTranslation();
  const router = useRouter();
  const openAccount = (id: string) =>
    router.push({
      pathname: '/manage/finance/accounting/account/[id]',
      params: { id, from: `${entry_date.slice(0, 7)}-01`, to: entry_date },
    });
  const notes = ({ dims, cost_center_label, project_label, campaign_label, description }: JournalLine) => [
    ...dims.map((dim) => `${dim.type_name}: ${dim.label}`),
    cost_center_label && `${t('mobile.fin2.gl.cost_center')}: ${cost_center_label}`,
    project_label && `${t('mobile.fin2.gl.project')}: ${project_label}`,
    campaign_label && `${t('mobile.fin2.exp.campaign')}: ${campaign_label}`,
    description,
  ];
  return (
    <Panel title={t('mobile.fin2.gl.lines')} gap={0}>
      {lines.map((line) => (
        <Tap key={line.id} onPress={() => openAccount(line.account_id)} style={[kit.divided, styles.line]}>
          <View style={kit.fill}>
            <Text style={kit.text} numberOfLines={2}>
              {`${line.account_code} ${line.account_name}`}
            </Text>
            {notes(line).map((note) =>
              note ? (
                <Text key={note} style={kit.muted}>
                  {note}
                </Text>
              ) : null,
            )}
          </View>
          <Text style={kit.amount}>{sideText(line)}</Text>
        </Tap>
      ))}
      <Pair
        line="above"
        bold="both"
        label={t('mobile.fin2.gl.debit')}
        value={money(sumMoney(lines.map((line) => line.debit)))}
      />
      <Pair bold="both" label={t('mobile.fin2.gl.credit')} value={money(sumMoney(lines.map((line) => line.credit)))} />
    </Panel>
  );
}

type SheetProps = {
  visible: boolean;
  busy: boolean;
  onSubmit: (body: object) => void;
  onClose: () => void;
  children: ReactNode;
};

/** The day and the reason stay when the sheet is closed. */
function ReverseSheet({ visible, busy, onSubmit, onClose, children }: SheetProps) {
  const { t } = useTranslation();
  const [day, setDay] = useState('');
  const [reason, setReason] = useState('');
  const submit = () => onSubmit({ entry_date: day || today(), reason: reason.trim() || null });
  return (
    <BottomSheet visible={visible} title={t('mobile.acc3.gl.reverse')} onClose={onClose}>
      <DateField
        sheet
        required
        label={t('mobile.acc3.gl.reverse_date')}
        value={day || today()}
        onChange={setDay}
        disabled={busy}
      />
      <Field label={t('mobile.fin2.gl.reason')} value={reason} onChangeText={setReason} editable={!busy} />
      <Text style={kit.muted}>{t('mobile.acc3.gl.reverse_hint')}</Text>
      {children}
      <Button size="l" label={t('mobile.acc3.gl.reverse_confirm')} busy={busy} onPress={submit} />
    </BottomSheet>
  );
}

const styles = StyleSheet.create({ line: { flexDirection: 'row', gap: 12, paddingVertical: 8 } });
