import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { fmtDate, money } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors, fonts } from '@/ui/theme';
import type { CashBookLine, CashBookReport } from '../cash';
import { Flow } from '../places';

type Day = CashBookReport['days'][number];
export type BookRowData = { key: string } & (
  | { part: 'head' | 'foot'; day: Day }
  | { part: 'line'; line: CashBookLine }
);

/** A busy till has thousands of lines a month, so each is a row of its own in the list; together they look like a card a day. */
export const bookRows = (book: CashBookReport | null): BookRowData[] =>
  (book?.days ?? []).flatMap((day) => [
    { key: day.day, part: 'head', day },
    ...day.lines.map((line, i): BookRowData => ({ key: `${day.day} ${i}`, part: 'line', line })),
    { key: `${day.day} end`, part: 'foot', day },
  ]);

export function BookRow({ row, onOpen }: { row: BookRowData; onOpen?: (entry: string) => void }) {
  const { t } = useTranslation();
  if (row.part === 'line') return <Line line={row.line} onOpen={onOpen} />;
  const { day, opening, receipts, payments, closing } = row.day;
  if (row.part === 'head')
    return (
      <View style={[styles.part, styles.head]}>
        <Text style={kit.heading} accessibilityRole="header">
          {fmtDate(day)}
        </Text>
        <Pair label={t('mobile.fin2.cb.day_opening')} value={money(opening)} />
      </View>
    );
  return (
    <View style={[styles.part, styles.foot]}>
      <View style={kit.divided} />
      <Pair label={t('mobile.fin2.cb.receipts')} value={money(receipts)} />
      <Pair label={t('mobile.fin2.cb.payments')} value={money(payments)} />
      <Pair label={t('mobile.fin2.cb.day_closing')} value={money(closing)} bold="both" />
    </View>
  );
}

function Line({ line, onOpen }: { line: CashBookLine; onOpen?: (entry: string) => void }) {
  const { entry_id, doc_no, memo, description, corr_accounts, receipt, payment } = line;
  const comesIn = Number(receipt) !== 0;
  return (
    <Tap onPress={onOpen && (() => onOpen(entry_id))} style={[styles.part, styles.line]}>
      <View style={kit.fill}>
        <Text style={styles.number}>{doc_no || '—'}</Text>
        {memo ? (
          <Text style={kit.text} numberOfLines={2}>
            {memo}
          </Text>
        ) : null}
        {description && description !== memo ? (
          <Text style={kit.muted} numberOfLines={2}>
            {description}
          </Text>
        ) : null}
        {corr_accounts.length > 0 && <Text style={kit.muted}>{corr_accounts.join(', ')}</Text>}
      </View>
      {(comesIn || Number(payment) !== 0) && <Flow amount={comesIn ? receipt : payment} comesIn={comesIn} />}
    </Tap>
  );
}

const styles = StyleSheet.create({
  part: {
    paddingHorizontal: 14,
    borderLeftWidth: 1,
    borderRightWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.surface,
  },
  head: { paddingTop: 14, paddingBottom: 4, borderTopWidth: 1, borderTopLeftRadius: 18, borderTopRightRadius: 18 },
  line: { flexDirection: 'row', gap: 12, paddingVertical: 8 },
  foot: {
    gap: 4,
    paddingBottom: 14,
    marginBottom: 12,
    borderBottomWidth: 1,
    borderBottomLeftRadius: 18,
    borderBottomRightRadius: 18,
  },
  number: { ...fonts.monoBold, fontSize: 14, color: colors.primary },
});
