/*
 * Lists a customer's unpaid documents with their age and outstanding amount, and offers to pay
 * them. It neither filters nor sorts: rows appear in the order given, so the caller provides them
 * oldest first.
 */
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { Button } from '@/ui/button';
import { daysSince } from '@/ui/days';
import { fmtDate, joined, money } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useNow } from '@/ui/useDay';
import type { CustomerCardSummary } from '@/workspaces/customers/summary';
import { ageBucket, n } from './rules';

/**
 * Leaving out `onPay` removes the button; an empty `debts` removes it too and shows a text
 * instead.
 */
type Props = { debts: CustomerCardSummary['debt']; onPay?: () => void };

/** The documents still to be paid, the oldest first. */
export function DebtCard({ debts, onPay }: Props) {
  const { t } = useTranslation();
  const now = useNow();
  return (
    <Panel title={t('mobile.field.open_debt')} gap={2}>
      {debts.length === 0 && <Text style={kit.muted}>{t('mobile.field.no_debt')}</Text>}
      {debts.map((row, i) => {
        // One age feeds both the text and the bucket, so the two cannot disagree; `now` is shared
        // by all rows.
        const days = daysSince(row.created_at, now);
        return (
          <InnerRow
            key={row.id}
            first={i === 0}
            title={row.doc_no || '—'}
            sub={joined(fmtDate(row.created_at), t('mobile.field.days_open', { n: days }), ageBucket(days))}
            value={money(n(row.outstanding))}
            color={TINT.red.fg}
          />
        );
      })}
      {debts.length > 0 && onPay && <Button look="soft" label={`${t('mobile.field.pay_debt')} ›`} onPress={onPay} />}
    </Panel>
  );
}
