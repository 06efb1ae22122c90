import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { sameTerms } from '@/core/sameFields';
import { i18n } from '@/i18n/i18n';
import { Button } from '@/ui/button';
import { ask, tell } from '@/ui/dialog';
import { fmtDate, joined, money } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import { useRowAction } from '@/ui/useRecord';
import { finErr } from '@/workspaces/finance/errors';
import { decideBank, type PendingBankAccount } from '@/workspaces/finance/parties';
import { approveEntries, fetchApprovals, type Outcome } from './approvals';
import type { JournalEntry } from './entries';
import { postingErrorText } from './posting';

/** The control accounts of an entry; all of its accounts when none are known. */
export function controlCodes({ lines }: Pick<JournalEntry, 'lines'>, controls: ReadonlySet<string>) {
  const codes = [...new Set(lines.map((line) => line.account_code))];
  return (controls.size > 0 ? codes.filter((code) => controls.has(code)) : codes).join(', ');
}

/** Why an entry was not posted. */
export function faultsOf({ errors, error_code, error_message }: JournalEntry) {
  const faults = errors?.length > 0 ? errors : [{ code: error_code ?? '', message: error_message ?? '' }];
  return faults.map(postingErrorText).join('\n');
}

/** What somebody agrees to who approves it. */
export const entryTerms = ({ id, entry_date, memo, lines }: JournalEntry) => [id, entry_date, memo, lines];

export function tellOutcome({ ok, failed, others }: Outcome) {
  const { t } = i18n;
  const done = failed > 0 ? t('mobile.acc3.gl.bulk_partial', { ok, failed }) : t('mobile.acc3.gl.bulk_ok', { n: ok });
  const missed = others > 0 ? t('mobile.acc3.gl.bulk_others', { n: others }) : undefined;
  tell(ok + failed === 0 && missed ? missed : done, ok + failed === 0 ? undefined : missed);
}

type PendingProps = {
  entry: JournalEntry;
  controls: ReadonlySet<string>;
  /** For who may approve. */
  choice?: { on: boolean; onTick: () => void };
  reload: () => unknown;
  onPress: () => void;
};

export function PendingCard({ entry, controls, choice, reload, onPress }: PendingProps) {
  const { t } = useTranslation();
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: finErr,
    row: entry,
    still: async (signal) => {
      const now = (await fetchApprovals(signal)).pending.find(({ id }) => id === entry.id);
      return !now || sameTerms(entryTerms(now), entryTerms(entry));
    },
  });
  const { doc_no, memo, reason, lines, entry_date, created_by_name } = entry;
  return (
    <View style={[kit.card, styles.card, choice?.on && styles.on]}>
      <View style={[kit.row, styles.top]}>
        {choice && (
          <Tap
            role="checkbox"
            name={joined(doc_no || '—', memo)}
            on={choice.on}
            onPress={choice.onTick}
            style={styles.tick}
          >
            <TickBox on={choice.on} />
          </Tap>
        )}
        <Tap onPress={onPress} style={[kit.fill, styles.facts]}>
          <View style={kit.row}>
            <Text style={[kit.strong, kit.fill]}>{doc_no || '—'}</Text>
            <Text style={kit.amount}>{money(sumMoney(lines.map((line) => line.debit)))}</Text>
          </View>
          <Text style={kit.text} numberOfLines={2}>
            {memo || '—'}
          </Text>
          {reason ? <Text style={kit.muted}>{`${t('mobile.fin2.gl.reason')}: ${reason}`}</Text> : null}
          <Text style={kit.muted}>{t('mobile.acc3.gl.rule_control', { codes: controlCodes(entry, controls) })}</Text>
          <Text style={kit.muted}>{joined(fmtDate(entry_date), created_by_name || '—')}</Text>
        </Tap>
      </View>
      {choice && (
        <Button
          look="line"
          icon="check"
          label={t('mobile.acc3.gl.approve')}
          busy={busy !== null}
          onPress={() => act('approve', () => approveEntries([entry.id]), tellOutcome)}
          style={styles.approve}
        />
      )}
    </View>
  );
}

export function FailedCard({ entry, onPress }: { entry: JournalEntry; onPress: () => void }) {
  const { t } = useTranslation();
  const { doc_no, memo, entry_date } = entry;
  return (
    <Tap onPress={onPress} style={[kit.card, styles.card]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{doc_no || '—'}</Text>
        <Text style={kit.muted}>{fmtDate(entry_date)}</Text>
      </View>
      <Text style={kit.text} numberOfLines={2}>
        {memo || '—'}
      </Text>
      <Text style={kit.error}>{faultsOf(entry)}</Text>
      <Text style={kit.link}>{t('mobile.acc3.gl.fix')}</Text>
    </Tap>
  );
}

type BankProps = {
  account: PendingBankAccount;
  /** Whether this user may approve it. */
  approves: boolean;
  reload: () => unknown;
};

export function BankCard({ account, approves, reload }: BankProps) {
  const { t } = useTranslation();
  const { id, party_name, iban, bank_name, currency_code, created_at } = account;
  const { busy, act } = useRowAction(reload, {
    title: t('mobile.acc3.ui.error'),
    errorText: finErr,
    row: account,
  });
  const decide = async (what: 'approve' | 'reject') => {
    const title = t('mobile.acc3.gl.reject');
    if (what === 'reject' && !(await ask({ title, message: iban, yes: title, danger: true }))) return;
    await act(what, () => decideBank(id, what));
  };
  const decision = (what: 'approve' | 'reject') => (
    <Button
      look={what === 'approve' ? 'fill' : 'soft'}
      tone={what === 'approve' ? 'purple' : 'red'}
      label={t(`mobile.acc3.gl.${what}`)}
      busy={busy === what}
      disabled={busy !== null}
      onPress={() => decide(what)}
      style={kit.fill}
    />
  );
  return (
    <Panel gap={6}>
      <Text style={kit.strong}>{party_name}</Text>
      <Text style={styles.iban} selectable>
        {iban}
      </Text>
      <Text style={kit.muted}>{joined(bank_name, currency_code, fmtDate(created_at))}</Text>
      {approves && (
        <View style={kit.row}>
          {decision('approve')}
          {decision('reject')}
        </View>
      )}
    </Panel>
  );
}

const styles = StyleSheet.create({
  card: { padding: 14, gap: 4 },
  on: { borderColor: colors.primary, backgroundColor: TINT.purple.bg },
  approve: { marginTop: 6 },
  top: { alignItems: 'flex-start' },
  facts: { gap: 4 },
  tick: { minWidth: 32, minHeight: 32 },
  iban: { ...fonts.mono, fontSize: 14.5, color: colors.text },
});
