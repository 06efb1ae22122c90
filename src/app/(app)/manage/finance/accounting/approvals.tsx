import { useRouter } from 'expo-router';
import { type ReactElement, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { fetchPostableAccounts } from '@/core/company/ledgerAccounts';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { ErrorLine } from '@/ui/errorLine';
import { joined } from '@/ui/format';
import { orNone } from '@/ui/listField';
import { ListFrame } from '@/ui/listFrame';
import { SectionLabel } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { useFresh } from '@/ui/useFresh';
import { useRecord } from '@/ui/useRecord';
import { BankCard, entryTerms, FailedCard, PendingCard, tellOutcome } from '@/workspaces/accounting/approvalCards';
import { approveEntries, fetchApprovals, type Outcome, retryEntries } from '@/workspaces/accounting/approvals';
import { finErr } from '@/workspaces/finance/errors';
import { fetchPendingBanks } from '@/workspaces/finance/parties';

/** One line of the page: only what is in view is drawn. */
type Row = { key: string; show: () => ReactElement };
const loadBanks = orNone(() => fetchPendingBanks());

/** What waits for a second person in the ledger, and what could not be posted. */
export default function ApprovalsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const claims = useAuthStore((session) => session.claims);
  const [approves, posts] = [hasPerm(claims, 'accounting.approve'), hasPerm(claims, 'accounting.post')];
  const [ticked, setTicked] = useState<readonly string[]>([]);
  const queue = useRecord(() => fetchApprovals(), {
    errorText: finErr,
    title: t('mobile.acc3.ui.error'), // the page may be scrolled far down
    terms: ({ pending, errors }, action) =>
      (action === 'retry' ? errors : pending.filter(({ id }) => ticked.includes(id))).map(entryTerms),
  });
  const accounts = useFresh(fetchPostableAccounts);
  const banks = useFresh(loadBanks, { errorText: finErr });

  const { pending = [], errors = [], drafts = 0 } = queue.data ?? {};
  const chosen = pending.map(({ id }) => id).filter((id) => ticked.includes(id));
  const all = chosen.length === pending.length;
  const controls = new Set((accounts.data ?? []).flatMap((one) => (one.manual_posting === false ? [one.code] : [])));
  const reload = async (pull = false) => {
    await Promise.all([queue.reload(pull), accounts.reload(), banks.reload()]);
  };

  const inBulk = (name: string, work: () => Promise<Outcome>) =>
    queue.act(name, work, (outcome) => {
      setTicked([]);
      tellOutcome(outcome);
    });
  const open = (id: string) => router.navigate({ pathname: '/manage/finance/accounting/journal/[id]', params: { id } });

  const text = (key: string, words: string): Row => ({ key, show: () => <Text style={kit.muted}>{words}</Text> });
  const label = (key: string, words: string, count: number): Row => {
    const title = joined(words, String(count));
    return { key, show: () => <SectionLabel>{title}</SectionLabel> };
  };
  const rows: Row[] = [
    text('hint', t('mobile.acc3.gl.approvals_hint')),
    label('pending', t('mobile.acc3.gl.waiting_approval'), pending.length),
  ];
  if (pending.length === 0) rows.push(text('none', t('mobile.acc3.gl.nothing_waiting')));
  else if (approves)
    rows.push({
      key: 'bulk',
      show: () => (
        <View style={kit.wrap}>
          <Button
            look="soft"
            icon={all ? 'checkbox-marked' : 'checkbox-blank-outline'}
            label={t('mobile.acc3.gl.select_all')}
            onPress={() => setTicked(all ? [] : pending.map(({ id }) => id))}
          />
          <Button
            label={t('mobile.acc3.gl.approve_selected') + (chosen.length > 0 ? ` (${chosen.length})` : '')}
            busy={queue.busy === 'selected'}
            disabled={chosen.length === 0}
            onPress={() => inBulk('selected', () => approveEntries(chosen))}
          />
        </View>
      ),
    });
  for (const entry of pending) {
    const { id } = entry;
    const on = chosen.includes(id);
    const tick = () => setTicked(on ? chosen.filter((one) => one !== id) : [...chosen, id]);
    const choice = approves ? { on, onTick: tick } : undefined;
    rows.push({
      key: id,
      show: () => (
        <PendingCard
          entry={entry}
          controls={controls}
          choice={choice}
          reload={() => queue.reload()}
          onPress={() => open(id)}
        />
      ),
    });
  }

  rows.push(label('errors', t('mobile.acc3.gl.posting_errors'), errors.length));
  if (errors.length === 0) rows.push(text('no errors', t('mobile.acc3.gl.no_errors')));
  else if (posts)
    rows.push({
      key: 'retry',
      show: () => (
        <Button
          look="soft"
          icon="refresh"
          label={t('mobile.acc3.gl.retry_all')}
          busy={queue.busy === 'retry'}
          onPress={() => inBulk('retry', () => retryEntries(errors.map(({ id }) => id)))}
        />
      ),
    });
  for (const entry of errors)
    rows.push({ key: entry.id, show: () => <FailedCard entry={entry} onPress={() => open(entry.id)} /> });
  rows.push(text('error hint', t('mobile.acc3.gl.error_hint')));

  const waiting = banks.data ?? [];
  if (waiting.length > 0) {
    rows.push(label('banks', t('mobile.acc3.fin.pending_bank_accounts'), waiting.length));
    for (const account of waiting)
      rows.push({
        key: account.id,
        show: () => <BankCard account={account} approves={approves} reload={() => banks.reload()} />,
      });
    rows.push(text('bank hint', t('mobile.acc3.fin.bank_change_hint')));
  } else if (banks.error) rows.push({ key: 'banks', show: () => <ErrorLine text={banks.error ?? ''} /> });
  if (drafts > 0)
    rows.push({
      key: 'drafts',
      show: () => (
        <Tap role="link" onPress={() => router.navigate('/manage/finance/accounting/journal?status=draft')}>
          <Text style={kit.link}>{t('mobile.acc3.gl.drafts_count', { n: drafts })}</Text>
        </Tap>
      ),
    });

  return (
    <ListFrame
      items={queue.data && rows}
      keyOf={({ key }) => key}
      row={({ show }) => show()}
      error={queue.error}
      errorAbove
      refreshing={queue.refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
