import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import type { Amount } from '@/core/amount';
import type { Range } from '@/ui/days';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import type { StatementSection } from './reports';

type Props = Range & {
  title: string;
  /** The title without this. */
  totalLabel?: string;
  rows: StatementSection['rows'];
  total: Amount;
  /** A line that belongs to no account; one of 0 is left out. */
  extra?: { label: string; amount: Amount };
};

/** A block of a statement: its accounts, each of which opens its card for the period, and their total. */
export function ReportSection({ title, totalLabel = title, rows, total, extra, from, to }: Props) {
  const { t } = useTranslation();
  const router = useRouter();
  const open = (id: string) =>
    router.navigate({ pathname: '/manage/finance/accounting/account/[id]', params: { id, from, to } });
  return (
    <Panel caps title={title} gap={0}>
      {rows.map(({ account_id, code, name, balance }) => (
        <Tap key={account_id} onPress={() => open(account_id)} style={[kit.divided, styles.row]}>
          <Text style={[kit.muted, styles.code]}>{code}</Text>
          <Text style={[kit.text, kit.fill]} numberOfLines={2}>
            {name}
          </Text>
          <Text style={kit.amount}>{money(balance)}</Text>
        </Tap>
      ))}
      {extra && numberOf(extra.amount) !== 0 && (
        <Pair line="above" label={extra.label} value={money(extra.amount)} bold="value" />
      )}
      {rows.length === 0 && !extra && <Text style={kit.muted}>{t('mobile.fin2.gl.empty')}</Text>}
      <Pair line="above" bold="both" label={totalLabel} value={money(total)} />
    </Panel>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, paddingVertical: 9 },
  code: { width: 52 },
});
