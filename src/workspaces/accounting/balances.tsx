import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { textOf } from '@/i18n/i18n';
import { FitText } from '@/ui/fitText';
import { money, NONE } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { kit } from '@/ui/styles';
import type { Balances } from './reports';

export const debitText = (amount: Amount | null) => `${textOf('mobile.fin2.gl.dt')} ${money(amount)}`;
export const creditText = (amount: Amount | null) => `${textOf('mobile.fin2.gl.kt')} ${money(amount)}`;

/** A closing balance on its side. */
export function closingText({ closing_debit, closing_credit }: Pick<Balances, 'closing_debit' | 'closing_credit'>) {
  if (numberOf(closing_debit) !== 0) return debitText(closing_debit);
  return numberOf(closing_credit) !== 0 ? creditText(closing_credit) : NONE;
}

/** What there was, what came and what is left, on both sides. */
export function BalanceGrid({ row }: { row: Balances }) {
  const { t } = useTranslation();
  const line = (label: string, ...cells: string[]) => (
    <View style={styles.line}>
      <Text style={[kit.muted, styles.label]}>{label}</Text>
      {cells.map((cell, i) => (
        <FitText key={i} style={[styles.cell, label ? kit.strong : kit.muted]}>
          {cell}
        </FitText>
      ))}
    </View>
  );
  const amount = (value: Amount | null) => (numberOf(value) === 0 ? NONE : money(value));
  return (
    <View>
      {line('', t('mobile.fin2.gl.debit'), t('mobile.fin2.gl.credit'))}
      {line(t('mobile.fin2.gl.opening'), amount(row.opening_debit), amount(row.opening_credit))}
      {line(t('mobile.fin2.gl.turnover'), amount(row.debit), amount(row.credit))}
      {line(t('mobile.fin2.gl.closing'), amount(row.closing_debit), amount(row.closing_credit))}
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: 8, paddingVertical: 3 },
  label: { flex: 2 },
  cell: { flex: 3, textAlign: 'right', fontVariant: ['tabular-nums'] },
});
