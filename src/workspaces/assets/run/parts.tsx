import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { textOf } from '@/i18n/i18n';
import { fmtDate, joined, unbroken } from '@/ui/format';
import { Notice } from '@/ui/notice';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts, TINT } from '@/ui/theme';
import { EntryLink } from '../kit';
import type { FaRun, RunPosting, RunRow } from '../runs';
import { amt, cardPath, fmtMonth } from '../texts';
import { entryLine } from './rules';

/** What the month comes to, and where it stands. */
export function RunSummary({ run }: { run: FaRun }) {
  const { t } = useTranslation();
  const posted = run.status === 'posted';
  return (
    <Panel gap={4}>
      <Pair label={t('mobile.fa3.assets_count')} value={run.asset_count} />
      <Pair bold="both" label={t('mobile.fa3.month_total')} value={amt(run.total)} />
      <Pair
        label={t('mobile.fa3.status')}
        value={codeText('mobile.fa3.run_st.', run.status)}
        color={posted ? TINT.green.fg : undefined}
      />
      {posted && numberOf(run.difference) !== 0 && (
        <Text style={styles.warning}>{t('mobile.fa3.difference_pending', { amount: amt(run.difference) })}</Text>
      )}
      {run.rows.length > 0 && <Text style={kit.muted}>{unbroken(entryLine(run))}</Text>}
    </Panel>
  );
}

type HindranceProps = {
  run: FaRun;
  /** Missing while the month can't be changed. */
  onMonth?: (month: string) => void;
};

/** Why the month can't be posted now. */
export function Hindrance({ run: { blocked, expected_period, lock }, onMonth }: HindranceProps) {
  const { t } = useTranslation();
  if (!blocked && lock === 'open') return null;
  const expected = fmtMonth(expected_period);
  return (
    <Notice
      tone="orange"
      text={blocked ? textOf(`mobile.fa3.err.${blocked}`, { expected, defaultValue: blocked }) : undefined}
    >
      {!!blocked && !!expected_period && onMonth && (
        <Tap role="link" onPress={() => onMonth(expected_period.slice(0, 7))}>
          <Text style={kit.link}>{t('mobile.fa3.go_to_month', { month: expected })}</Text>
        </Tap>
      )}
      {lock !== 'open' && <Text style={styles.warning}>{codeText('mobile.fa3.lock.', lock)}</Text>}
    </Notice>
  );
}

/** What an asset loses in the month. */
export function RunAsset({ row, posted }: { row: RunRow; posted: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const where = joined(row.expense_account, row.cost_center);
  return (
    <Tap onPress={() => router.navigate(cardPath(row.asset_id))} style={[kit.card, styles.asset]}>
      <View style={kit.row}>
        <Text style={styles.number}>{row.asset_no}</Text>
        <Text style={kit.amount}>{unbroken(amt(row.amount))}</Text>
      </View>
      <Text style={kit.text}>{row.name}</Text>
      {!!where && <Text style={kit.muted}>{where}</Text>}
      <Text style={kit.muted}>
        {unbroken(
          `${t('mobile.fa3.nbv_before')}: ${amt(row.nbv_before)} → ${t('mobile.fa3.nbv_after')}: ${amt(row.nbv_after)}`,
        )}
      </Text>
      {posted && numberOf(row.difference) !== 0 && (
        <Text style={styles.warning}>{`${t('mobile.fa3.difference')}: ${amt(row.difference)}`}</Text>
      )}
    </Tap>
  );
}

/** An asset that the month leaves out, and why. */
export function LeftOut({ asset }: { asset: FaRun['excluded'][number] }) {
  const router = useRouter();
  return (
    <Tap role="link" onPress={() => router.navigate(cardPath(asset.asset_id))} style={styles.left}>
      <Text style={styles.warning}>
        {`${asset.asset_no} ${asset.name}: ${codeText('mobile.fa3.reason.', asset.reason)}`}
      </Text>
    </Tap>
  );
}

export function Postings({ postings }: { postings: RunPosting[] }) {
  const { t } = useTranslation();
  if (postings.length === 0) return null;
  return (
    <Panel title={t('mobile.fa3.postings')}>
      {postings.map(({ id, seq, total, created_at, journal_entry_id, doc_no }) => (
        <View key={id} style={[kit.row, styles.posting]}>
          <Pill
            tone="green"
            label={seq === 1 ? t('mobile.fa3.first_posting') : t('mobile.fa3.adjustment', { n: seq - 1 })}
          />
          <Text style={kit.amount}>{unbroken(amt(total))}</Text>
          <Text style={kit.muted}>{fmtDate(created_at)}</Text>
          {journal_entry_id && <EntryLink label={doc_no} id={journal_entry_id} />}
        </View>
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({
  warning: { ...fonts.bodyMedium, fontSize: 14, color: colors.warning },
  asset: { gap: 2, paddingHorizontal: 14, paddingVertical: 10 },
  number: { ...fonts.mono, flex: 1, fontSize: 13, color: colors.textMuted },
  left: { paddingVertical: 6 },
  posting: { flexWrap: 'wrap', rowGap: 2 },
});
