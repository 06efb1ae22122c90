import { useTranslation } from 'react-i18next';
import { StyleSheet, Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { dmy } from '@/ui/days';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { colors, fonts, type Tone } from '@/ui/theme';
import type { Expense, ExpenseMethod, ExpenseStatus } from '../expenses';

const TONES: Record<ExpenseStatus, Tone> = { draft: 'grey', posted: 'green', cancelled: 'red' };

export const statusText = (status: ExpenseStatus) => codeText('mobile.fin2.exp.status_', status);
export const statusBadge = (status: ExpenseStatus) => ({ label: statusText(status), tone: TONES[status] ?? 'grey' });
export const methodText = (method: ExpenseMethod) => codeText('mobile.fin2.exp.method_', method);

/** Who may write expenses. */
export const useWritesExpenses = () =>
  useAuthStore(({ claims }) => hasPerm(claims, 'accounting.post', 'cash.write', 'ap.write'));

type Line = NonNullable<Expense['lines']>[number];
/** "2. Office" */
export const useLineName = () => {
  const { t } = useTranslation();
  return (line: Line, i: number) => `${i + 1}. ${line.description || t('mobile.fin2.exp.split_line')}`;
};

export function ExpenseHead({ x }: { x: Expense }) {
  return (
    <Panel gap={4}>
      <Text style={[styles.total, x.status === 'cancelled' && styles.gone]}>{money(x.total)}</Text>
      <Pill {...statusBadge(x.status)} />
    </Panel>
  );
}

export function ExpenseFacts({ x }: { x: Expense }) {
  const { t } = useTranslation();
  const { payment_method: method } = x;
  return (
    <>
      <Panel gap={2}>
        <Pair label={t('mobile.expense.date')} value={dmy(x.doc_date)} />
        <Pair label={t('mobile.expense.category')} value={x.category_name} none="—" />
        <Pair label={t('mobile.expense.how_paid')} value={methodText(method)} />
        {(method === 'cash' || method === 'bank') && (
          <Pair label={t(`mobile.expense.from_${method}`)} value={x.cash_location_name} none="hide" />
        )}
        {method === 'accountable' && <Pair label={t('mobile.expense.who_paid')} value={x.employee_name} none="—" />}
        <Pair label={t('mobile.expense.pay_to')} value={x.supplier_name} none="—" />
        {method === 'ap' && <Pair label={t('mobile.fin2.exp.pay_date')} value={dmy(x.due_date)} none="hide" />}
        <Pair label={t('mobile.fin2.contract')} value={x.contract_number} none="hide" />
        <Pair label={t('mobile.expense.invoice_no')} value={x.invoice_no} none="hide" />
        <Pair label={t('mobile.fin2.exp.eqaime')} value={x.eqaime_serial} none="hide" />
        <Pair label={t('mobile.fin2.exp.campaign')} value={x.campaign_name} none="hide" />
      </Panel>
      {x.memo ? (
        <Panel title={t('mobile.expense.memo')}>
          <Text style={kit.text} selectable>
            {x.memo}
          </Text>
        </Panel>
      ) : null}
      <SplitPanel x={x} />
      <Panel gap={2}>
        <Pair label={t('mobile.expense.sum_amount')} value={money(x.net_amount)} />
        <Pair label={`${t('mobile.expense.vat')} ${numberOf(x.vat_rate)}%`} value={money(x.vat_amount)} />
        <Pair line="above" bold="both" label={t('mobile.expense.total')} value={money(x.total)} />
      </Panel>
    </>
  );
}

function SplitPanel({ x }: { x: Expense }) {
  const { t } = useTranslation();
  const nameOf = useLineName();
  const net = numberOf(x.net_amount);
  if (!x.lines?.length) return null;
  return (
    <Panel title={t('mobile.fin2.exp.split')} gap={2}>
      {x.lines.map((line, i) => (
        <Pair
          key={line.id}
          label={nameOf(line, i) + (net === 0 ? '' : ` · ${Math.round((numberOf(line.amount) / net) * 100)}%`)}
          value={money(line.amount)}
        />
      ))}
    </Panel>
  );
}

const styles = StyleSheet.create({
  total: { ...fonts.display, fontSize: 26, color: colors.text, fontVariant: ['tabular-nums'] },
  gone: { color: colors.textMuted, textDecorationLine: 'line-through' },
});
