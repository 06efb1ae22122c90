import { useRouter } from 'expo-router';
import { useRef, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { type LayoutChangeEvent, Text, View } from 'react-native';
import { dimensionLists, fetchDimensionTypes } from '@/core/company/dimensions';
import { fetchPostableAccounts, type GlAccount } from '@/core/company/ledgerAccounts';
import { pressedForm, pressedIn } from '@/core/sendOnce';
import { businessToday } from '@/ui/days';
import { ask, tell } from '@/ui/dialog';
import { DocDateField } from '@/ui/docDate';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { Notice } from '@/ui/notice';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useAskBack } from '@/ui/useAskBack';
import { useLeave } from '@/ui/useClose';
import { useFill } from '@/ui/useFill';
import { useFresh } from '@/ui/useFresh';
import { showMineOf, useLines } from '@/ui/useLines';
import { finErr } from '@/workspaces/finance/errors';
import { accountName } from '../accounts';
import { type EntryInput, journalAction, saveJournal } from '../entries';
import { type PostingError, postingErrorText, refusedFor } from '../posting';
import { Checks } from './checks';
import {
  blankLine,
  bodyOf,
  type FormLine,
  hasBadAmount,
  headOf,
  lineAsSent,
  linesOf,
  linesWithoutAccount,
  onCards,
  precheck,
  withoutLine,
} from './form';
import { accountChoices, LineCard } from './lineCard';
import type { EntryRecord } from './useEntry';

const NO_ACCOUNT = 'no_account';

const ONCE = { focus: false, errorText: finErr };
const mapOf = (accounts: GlAccount[] | null) => new Map((accounts ?? []).map((one) => [one.id, one]));

/** Writes an entry by hand: a new one, a draft, or one that could not be posted. */
export function JournalEditor({ record }: { record: EntryRecord }) {
  const { t, i18n } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const { data: entry, refusal, refuse } = record;
  const fields = useFill(entry, headOf, headOf(null), false, { yields: true });
  const { form: head, set } = fields;
  const table = useLines(() => linesOf(entry), entry, lineAsSent);
  const { lines, change, patch, remove } = table;
  useAskBack(table.hasTypedRows);
  const [faults, setFaults] = useState(entry?.errors ?? []);
  const accounts = useFresh(fetchPostableAccounts, ONCE);
  const types = useFresh(fetchDimensionTypes, ONCE);
  const [valuesOf] = useState(dimensionLists);
  const [showAt, setShowAt] = useState<number | null>(null);
  const faultAt = useRef<number>(null); // the place of the first line with a fault
  const leads = useRef(true); // to there, until the user has been there

  const byId = mapOf(accounts.data);
  const checks = precheck(lines, byId);
  const { controls } = checks;
  const hasFault = (code: string) => faults.some((fault) => fault.code === code);
  const asksReason = hasFault('period_soft_closed_reason_required');

  /** Marks the lines, and leads to the first one. */
  const showFaults = (found: PostingError[]) => {
    setFaults(found);
    leads.current = true;
    if (found.some(({ line }) => line)) setShowAt(faultAt.current);
  };
  const save = async (action: EntryInput['action']) => {
    if (!head.memo.trim()) return refuse(t('mobile.acc3.gl.err.memo_required'));
    if (hasBadAmount(lines)) return refuse(t('mobile.crm2.bad_number'));
    const open = linesWithoutAccount(lines);
    if (open.length > 0) {
      const message = t('mobile.acc3.acc.je_pick_account');
      showFaults(open.map((line) => ({ code: NO_ACCOUNT, message, line })));
      const title = `${t('mobile.fin2.gl.line')} ${open.join(', ')}: ${message}`;
      if (action === 'post') return refuse(title);
      const yes = t('mobile.acc3.gl.save_draft');
      if (!(await ask({ title, message: t('mobile.acc3.ui.line_left_out'), yes }))) return;
    }
    setShowAt(null);
    await record.act(
      action,
      async () => {
        const form = pressedForm() ?? {}; // it stays the same one while the accounts are waited for
        // Without the accounts the lines would lose their analytic values.
        const known = accounts.data ?? (await fetchPostableAccounts());
        if (!accounts.data) accounts.setData(known);
        const body = bodyOf(head, lines, mapOf(known), { action, today: businessToday() });
        return pressedIn(form, () => saveJournal(entry?.id, body)).catch(mark);
      },
      ({ id, status, errors }) => {
        showFaults(onCards(errors, lines));
        if (errors.length === 0) {
          fields.reset();
          table.reset();
          const posted =
            status === 'pending_approval' ? 'mobile.acc3.gl.sent_for_approval' : 'mobile.acc3.gl.posted_ok';
          tell(t(action === 'post' ? posted : 'common.saved'));
        }
        if (!entry)
          leave(() => router.replace({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } }));
      },
    );
  };
  /** Shows on the lines what is wrong with them. */
  const mark = (e: unknown): never => {
    showFaults(onCards(refusedFor(e), lines));
    throw e;
  };
  const cancel = async (id: string) => {
    const title = t('mobile.acc3.gl.cancel_doc');
    if (!(await ask({ title, message: t('mobile.acc3.ui.cancel_doc_body'), yes: title, danger: true }))) return;
    await record.act(
      'cancel',
      () => journalAction(id, 'cancel'),
      () => tell(t('mobile.acc3.gl.done_cancel')),
    );
  };

  const changeLine = (key: string, no: number, fields: Partial<FormLine>) => {
    patch(key, fields);
    if (fields.account) setFaults((all) => all.filter(({ code, line }) => code !== NO_ACCOUNT || line !== no));
  };
  const removeLine = (key: string, no: number) => {
    remove(key);
    setFaults((all) => withoutLine(all, no));
  };

  const firstFault = Math.min(...faults.map(({ line }) => line ?? Number.POSITIVE_INFINITY));
  /** A line grows when it is marked, which tells its place. */
  const showFault = ({ nativeEvent }: LayoutChangeEvent) => {
    faultAt.current = nativeEvent.layout.y;
    if (leads.current) setShowAt(nativeEvent.layout.y);
    leads.current = false;
  };
  const choice = {
    list: accounts,
    options: accountChoices(accounts.data, (one) => accountName(one, i18n.language), t('mobile.acc3.gl.control_badge')),
  };
  const warning =
    asksReason && controls.length === 0
      ? t('mobile.acc3.gl.soft_closed_warning')
      : [
          t('mobile.acc3.gl.control_warning', { codes: controls.join(', ') || '—' }),
          controls.length > 0 && t('mobile.acc3.gl.control_needs'),
        ]
          .filter(Boolean)
          .join(' ');
  return (
    <FormScreen
      saveLabel={t('mobile.acc3.gl.post')}
      onSave={() => save('post')}
      record={{ ...record, showMine: showMineOf(fields, table) }}
      disabled={!head.memo.trim() || !checks.balanced}
      secondaryLabel={t('mobile.acc3.gl.save_draft')}
      onSecondary={() => save('draft')}
      error={refusal ?? accounts.error}
      showAt={record.sending ? null : showAt}
      onDelete={entry ? () => cancel(entry.id) : undefined}
      deleteLabel={t('mobile.acc3.gl.cancel_doc')}
      deleteIcon="cancel"
    >
      {entry?.status === 'draft' && entry.rejection_reason && (
        <Notice tone="orange" icon="undo" text={`${t('mobile.fin2.gl.rejected_with')}: ${entry.rejection_reason}`} />
      )}
      <FormSection
        icon="notebook-edit-outline"
        title={t('mobile.acc3.gl.journal_entry')}
        subtitle={entry?.doc_no ?? undefined}
      >
        <DocDateField
          doc="journal_entry"
          label={t('mobile.acc3.gl.posting_date')}
          value={head.day}
          onChange={(day) => set({ day })}
        />
        <Field
          label={t('mobile.acc3.gl.content')}
          required
          placeholder={t('mobile.acc3.acc.je_memo_placeholder')}
          value={head.memo}
          onChangeText={(memo) => set({ memo })}
        />
      </FormSection>
      {hasFault('period_soft_closed') && (
        <Notice tone="orange" icon="lock-outline" text={t('mobile.acc3.gl.soft_closed_noperm')} />
      )}
      {(controls.length > 0 || entry?.reason || asksReason) && (
        <Notice tone="orange" text={warning}>
          <Field label={t('mobile.fin2.gl.reason')} value={head.reason} onChangeText={(reason) => set({ reason })} />
        </Notice>
      )}
      {lines.map((line, i) => (
        <View key={line.key} onLayout={i + 1 === firstFault ? showFault : undefined}>
          <LineCard
            no={i + 1}
            line={line}
            account={byId.get(line.account)}
            accounts={choice}
            types={types.data ?? []}
            valuesOf={valuesOf}
            faults={faults.filter((fault) => fault.line === i + 1).map(postingErrorText)}
            onChange={(fields) => changeLine(line.key, i + 1, fields)}
            onRemove={lines.length > 2 ? () => removeLine(line.key, i + 1) : undefined}
          />
        </View>
      ))}
      <Tap role="link" onPress={() => change((all) => [...all, blankLine()])}>
        <Text style={kit.link}>{`+ ${t('mobile.acc3.acc.je_add_line')}`}</Text>
      </Tap>
      <Checks checks={checks} hasReason={head.reason.trim() !== ''} />
      {faults.length > 0 && !refusal && (
        <Notice
          tone="red"
          icon="alert-circle-outline"
          text={[t('mobile.acc3.gl.cannot_post'), ...faults.map(postingErrorText)].join('\n')}
        />
      )}
    </FormScreen>
  );
}
