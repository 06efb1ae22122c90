import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Range } from '@/ui/days';
import { unbroken } from '@/ui/format';
import { Icon } from '@/ui/icon';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { finErr } from '@/workspaces/finance/errors';
import { accountName } from './accounts';
import { BalanceGrid, closingText } from './balances';
import { type DimFilter, fetchTurnoverByDimension, type TurnoverRow } from './reports';

function useOpenCard({ from, to }: Range) {
  const router = useRouter();
  return (id: string, filter: DimFilter) =>
    router.navigate({
      pathname: '/manage/finance/accounting/account/[id]',
      params: { id, from, to, dims: JSON.stringify(filter) },
    });
}

/** Which account is open, and below each account and value which of the next ones. */
export type Opened = Record<string, string | null>;
type OpenProps = Range & { opened: Opened; onOpen: (below: string, value: string | null) => void };

const ACCOUNTS = '';

export function TurnoverCard({ row, ...p }: OpenProps & { row: TurnoverRow }) {
  const { opened, onOpen, from, to } = p;
  const { i18n } = useTranslation();
  const openCard = useOpenCard({ from, to });
  const { account_id, code, level, is_rollup, expandable } = row;
  const open = opened[ACCOUNTS] === account_id;
  return (
    <View style={[kit.card, styles.card, { marginLeft: 10 * Math.min(level, 4) }, is_rollup && styles.group]}>
      <Line
        code={code}
        label={accountName(row, i18n.language)}
        bold={is_rollup}
        value={closingText(row)}
        icon={open ? 'chevron-up' : 'chevron-down'}
        onPress={() => onOpen(ACCOUNTS, open ? null : account_id)}
      />
      {open && <BalanceGrid row={row} />}
      {open && !is_rollup && <CardLink onPress={() => openCard(account_id, {})} />}
      {open && !is_rollup && expandable && <Drill account={account_id} slot={1} filter={{}} {...p} />}
    </View>
  );
}

type DrillProps = OpenProps & { account: string; slot: number; filter: DimFilter };

/** An account's balance by the values of one analytic slot; each opens by the next slot, or its card. */
function Drill({ account, slot, filter, ...p }: DrillProps) {
  const { t } = useTranslation();
  const { opened, onOpen, from, to } = p;
  const below = `${account} ${JSON.stringify(filter)}`;
  const openCard = useOpenCard({ from, to });
  const { data, error, reload } = useFresh(() => fetchTurnoverByDimension(account, slot, from, to, filter), {
    question: JSON.stringify([account, slot, filter, from, to]),
    errorText: finErr,
  });
  if (!data) return <PageState inline error={error} onRetry={reload} />;
  const { dimension_name, next_slot, rows } = data;
  return (
    <View style={styles.drill}>
      <Text style={kit.muted}>{dimension_name ?? t('mobile.fin2.gl.analytics')}</Text>
      {rows.length === 0 && <Text style={kit.muted}>{t('mobile.fin2.gl.empty')}</Text>}
      {rows.map((row) => {
        const key = String(row.value_id);
        const narrowed = { ...filter, [slot]: row.value_id };
        const isOpen = opened[below] === key;
        return (
          <View key={key}>
            <Line
              label={row.label ?? t('mobile.fin2.gl.not_set', { name: dimension_name ?? '' })}
              value={closingText(row)}
              icon={next_slot ? (isOpen ? 'chevron-up' : 'chevron-down') : 'chevron-right'}
              onPress={() => (next_slot ? onOpen(below, isOpen ? null : key) : openCard(account, narrowed))}
            />
            {isOpen && next_slot && (
              <>
                <CardLink onPress={() => openCard(account, narrowed)} />
                <Drill account={account} slot={next_slot} filter={narrowed} {...p} />
              </>
            )}
          </View>
        );
      })}
    </View>
  );
}

type LineProps = {
  code?: string;
  label: string;
  bold?: boolean;
  value: string;
  icon: 'chevron-up' | 'chevron-down' | 'chevron-right';
  onPress: () => void;
};

const Line = ({ code, label, bold, value, icon, onPress }: LineProps) => (
  <Tap onPress={onPress} style={styles.line}>
    {code && <Text style={kit.muted}>{code}</Text>}
    <Text style={[bold ? kit.strong : kit.text, kit.fill]} numberOfLines={2}>
      {label}
    </Text>
    <Text style={kit.amount}>{unbroken(value)}</Text>
    <Icon name={icon} size={20} color={colors.textMuted} />
  </Tap>
);

function CardLink({ onPress }: { onPress: () => void }) {
  const { t } = useTranslation();
  return (
    <Tap role="link" onPress={onPress} style={styles.link}>
      <Text style={kit.link}>{t('mobile.fin2.gl.open_card')}</Text>
    </Tap>
  );
}

const styles = StyleSheet.create({
  card: { paddingHorizontal: 12, paddingVertical: 6, gap: 4 },
  group: { backgroundColor: colors.well },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, minHeight: 44 },
  drill: { marginLeft: 10 },
  link: { minHeight: 36, justifyContent: 'center' },
});
