import type { TFunction } from 'i18next';
import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { dmy } from '@/ui/days';
import { fmtDateTime, joined, money, unbroken } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { kit, ONE_LINE } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import type { InternalCreditLine, InternalCreditPayment } from './calls';
import { isBehind, LINE_TONE, scheduleTotals } from './contract';

const split = (t: TFunction, principal: Amount, interest: Amount) =>
  `${t('mobile.kredit4.int.col_principal')} ${money(principal)} · ${t('mobile.kredit4.int.col_interest')} ${money(interest)}`;

/** What is due when, and what has been paid of it. */
export function Schedule({ lines }: { lines: readonly InternalCreditLine[] }) {
  const { t } = useTranslation();
  return (
    <View style={s.card}>
      {lines.map((line, i) => (
        <Line key={line.n} line={line} first={i === 0} />
      ))}
      <View style={[s.line, kit.divided]}>
        <Text style={kit.strong}>{t('mobile.kredit4.day.total')}</Text>
        {scheduleTotals(lines).map(({ column, sum }) => (
          <Pair
            key={column}
            bold={column === 'payment' ? 'both' : undefined}
            label={t(`mobile.kredit4.int.col_${column}`)}
            value={money(sum)}
          />
        ))}
      </View>
    </View>
  );
}

function Line({ line, first }: { line: InternalCreditLine; first: boolean }) {
  const { t } = useTranslation();
  const waived = Number(line.waived) > 0 ? ` (−${money(line.waived)})` : '';
  const late = line.days_late > 0 ? ` · ${t('mobile.kredit4.int.days_late', { count: line.days_late })}` : '';
  return (
    <View style={[s.line, !first && kit.divided, isBehind(line) && s.behind]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]}>{`${line.n}. ${dmy(line.due_date)}`}</Text>
        <Text style={kit.amount}>{money(line.payment)}</Text>
      </View>
      <Text style={kit.muted}>{unbroken(split(t, line.principal, line.interest) + waived)}</Text>
      <View style={kit.row}>
        <Text style={[s.status, { color: LINE_TONE[line.status] }]}>
          {codeText('mobile.kredit4.int.ln_', line.status) + late}
        </Text>
        <Text style={kit.muted}>{unbroken(`${t('mobile.kredit4.int.col_paid')} ${money(line.paid)}`)}</Text>
      </View>
    </View>
  );
}

export function Payment({ payment }: { payment: InternalCreditPayment }) {
  const { t } = useTranslation();
  return (
    <View style={[s.card, s.line]}>
      <View style={kit.row}>
        <Text style={[kit.strong, kit.fill]} numberOfLines={ONE_LINE}>
          {(payment.doc_no ?? '') + (payment.kind === 'close' ? ` · ${t('mobile.kredit4.int.close_early')}` : '')}
        </Text>
        <Text style={kit.amount}>{money(payment.amount)}</Text>
      </View>
      <Text style={kit.muted}>{joined(fmtDateTime(payment.created_at), payment.user_name)}</Text>
      <Text style={kit.muted}>{unbroken(split(t, payment.principal_part, payment.interest_part))}</Text>
      {payment.note ? <Text style={kit.text}>{payment.note}</Text> : null}
    </View>
  );
}

const s = StyleSheet.create({
  card: { ...kit.card, overflow: 'hidden' },
  line: { paddingHorizontal: 14, paddingVertical: 10, gap: 3 },
  behind: { backgroundColor: TINT.red.bg },
  status: { ...kit.muted, flex: 1, fontWeight: '700' },
});
