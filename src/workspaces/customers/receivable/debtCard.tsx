import { useTranslation } from 'react-i18next';
import { StyleSheet, Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { Button } from '@/ui/button';
import { fmtDate, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { colors } from '@/ui/theme';
import { useLink } from '@/ui/useLink';
import type { CustomerDebt } from '../receivables';
import { DebtDocuments } from './debtDocuments';

type Props = {
  row: CustomerDebt;
  /** Its documents are unfolded. */
  open: boolean;
  withDeposit: boolean;
  /** The user may move due dates. */
  extend: boolean;
  onToggle: () => void;
  onReceive?: () => void;
};

/** A customer who owes, with what to know before calling him. */
export function DebtCard({ row, open, withDeposit, extend, onToggle, onReceive }: Props) {
  const { t } = useTranslation();
  const link = useLink();
  const { customer_id: id, overdue_days: late, nearest_due, expected_method: method } = row;
  const name = row.customer_name || row.phone || '—';
  const card =
    link({ pathname: '/field/[id]', params: { id } }) ?? link({ pathname: '/manage/customers/[id]', params: { id } });
  const isLate = (late ?? 0) > 0;
  const due = [fmtDate(nearest_due), isLate && t('mobile.fin2.ar.late', { count: late ?? 0 })];
  return (
    <View style={styles.card}>
      <Tap onPress={card} style={kit.row}>
        <Avatar name={name} />
        <View style={kit.fill}>
          <Text style={kit.title} numberOfLines={2}>
            {name}
          </Text>
          <Text style={kit.muted}>
            {[row.phone, row.district, row.expeditor_name].filter(Boolean).join(' · ') || ' '}
          </Text>
        </View>
        <Text style={[kit.amount, { color: colors.danger }]}>{money(row.debt)}</Text>
      </Tap>
      {nearest_due && (
        <View style={[kit.wrap, styles.due]}>
          <Pill label={due.filter(Boolean).join(' · ')} tone={isLate ? 'red' : 'grey'} />
          {method && <Text style={kit.muted}>{codeText('mobile.fin2.method.', method)}</Text>}
        </View>
      )}
      {row.last_payment_at && (
        <Text style={kit.muted}>
          {t('mobile.fin2.ar.last_pay', {
            date: fmtDate(row.last_payment_at),
            amount: money(row.last_payment_amount),
          })}
        </Text>
      )}
      {withDeposit && numberOf(row.deposit_value) > 0 && (
        <Text style={kit.muted}>{t('mobile.fin2.ar.deposit', { amount: money(row.deposit_value) })}</Text>
      )}
      <View style={kit.wrap}>
        <Button
          label={t('mobile.fin2.ar.documents')}
          icon={open ? 'chevron-up' : 'chevron-down'}
          look="soft"
          size="s"
          onPress={onToggle}
        />
        {onReceive && (
          <Button label={t('mobile.fin2.ar.receive')} icon="cash-plus" look="soft" size="s" onPress={onReceive} />
        )}
      </View>
      {open && <DebtDocuments customerId={id} debt={row.debt} extend={extend} />}
    </View>
  );
}

const styles = StyleSheet.create({ card: { ...kit.card, padding: 14, gap: 8 }, due: { alignItems: 'center' } });
