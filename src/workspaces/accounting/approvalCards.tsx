import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/ui/button';
import { fmtDate, joined, money } from '@/ui/format';
import { sumMoney } from '@/ui/numbers';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { TickBox } from '@/ui/tickBox';
import type { PendingBankAccount } from '@/workspaces/finance/parties';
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

type PendingProps = {
  entry: JournalEntry;
  controls: ReadonlySet<string>;
  /** For who may approve. */
  decides?: { on: boolean; busy: boolean; onTick: () => void; onApprove: () => void };
  onPress: () => void;
};

export function PendingCard({ entry, controls, decides, onPress }: PendingProps) {
  const { t } = useTranslation();
  const { doc_no, memo, reason, lines, entry_date, created_by_name } = entry;
  return (
    <Tap onPress={onPress} style={[kit.card, styles.card, decides?.on && styles.on]}>
      <View style={kit.row}>
        {decides && (
          <Tap
            role="checkbox"
            name={joined(doc_no || '—', memo)}
            on={decides.on}
            onPress={decides.onTick}
            style={styles.tick}
          >
            <TickBox on={decides.on} />
          </Tap>
        )}
        <Text style={[kit.strong, kit.fill]}>{doc_no || '—'}</Text>
        <Text style={kit.amount}>{money(sumMoney(lines.map((line) => line.debit)))}</Text>
      </View>
      <Text style={kit.text} numberOfLines={2}>
        {memo || '—'}
      </Text>
      {reason ? <Text style={kit.muted}>{`${t('mobile.fin2.gl.reason')}: ${reason}`}</Text> : null}
      <Text style={kit.muted}>{t('mobile.acc3.gl.rule_control', { codes: controlCodes(entry, controls) })}</Text>
      <Text style={kit.muted}>{joined(fmtDate(entry_date), created_by_name || '—')}</Text>
      {decides && (
        <Button
          look="line"
          icon="check"
          label={t('mobile.acc3.gl.approve')}
          busy={decides.busy}
          onPress={decides.onApprove}
          style={styles.approve}
        />
      )}
    </Tap>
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
  busy: string | null;
  onDecide?: (decision: 'approve' | 'reject') => void;
};

export function BankCard({ account, busy, onDecide }: BankProps) {
  const { t } = useTranslation();
  const { id, party_name, iban, bank_name, currency_code, created_at } = account;
  const decision = (what: 'approve' | 'reject') => (
    <Button
      look={what === 'approve' ? 'fill' : 'soft'}
      tone={what === 'approve' ? 'purple' : 'red'}
      label={t(`mobile.acc3.gl.${what}`)}
      busy={busy === `${what} ${id}`}
      onPress={() => onDecide?.(what)}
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
      {onDecide && (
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
  tick: { minWidth: 32, minHeight: 32, justifyContent: 'center' },
  iban: { ...fonts.mono, fontSize: 14.5, color: colors.text },
});
