import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { errorText } from '@/ui/errors';
import { fmtDateTime, joined, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { fetchPendingPayments, type PaymentRow } from '@/workspaces/field/payments';

/** The payments, and the changes of payments, that wait for a decision. */
export default function PaymentApprovals() {
  const { t } = useTranslation();
  const router = useRouter();
  const { data, error, refreshing, reload } = useFresh(fetchPendingPayments, { errorText });
  const open = (row: PaymentRow, kind: 'request' | 'change') =>
    router.navigate({ pathname: '/field/payment', params: { id: row.id, kind } });
  return (
    <ListFrame
      items={data}
      keyOf={({ kind, id }) => `${kind} ${id}`}
      row={(row) => {
        const title = joined(row.customer_name, row.collector_name);
        const at = fmtDateTime(row.taken_at);
        if (row.kind !== 'change') {
          return (
            <ListRow
              icon={row.signed ? 'draw-pen' : 'alert-outline'}
              tint={row.signed ? 'orange' : 'red'}
              title={title}
              lines={3}
              subtitle={joined(row.doc_no, at, row.edited && t('mobile.pay.edited'))}
              subLines={3}
              value={money(row.amount)}
              onPress={() => open(row, 'request')}
            />
          );
        }
        const cancels = row.change_kind === 'cancel';
        return (
          <ListRow
            icon={cancels ? 'cancel' : 'pencil-outline'}
            tint={cancels ? 'red' : 'purple'}
            title={title}
            lines={3}
            subLines={4}
            subtitle={joined(t(cancels ? 'mobile.pay.change_cancel' : 'mobile.pay.change_edit'), row.doc_no, at)}
            value={
              cancels ? money(row.old_amount ?? row.amount) : `${money(row.old_amount ?? 0)} → ${money(row.amount)}`
            }
            onPress={() => open(row, 'change')}
          />
        );
      }}
      error={data ? null : error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      empty={t('mobile.pay.none_pending')}
    />
  );
}
