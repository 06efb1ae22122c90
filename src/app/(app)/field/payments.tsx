import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorText } from '@/ui/errors';
import { fmtDateTime, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton, FilterChips } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { UnsentPayments, useUnsentPayments } from '@/workspaces/field/activity/unsent';
import { methodLabel } from '@/workspaces/field/payment/editPaymentForm';
import { paymentStatus } from '@/workspaces/field/payment/texts';
import { fetchMyPayments, type PaymentRow, payTone } from '@/workspaces/field/payments';

const DAYS = 30;
const FILTERS = ['all', 'pending', 'rejected'] as const;
type Filter = (typeof FILTERS)[number];

const waits = (row: PaymentRow) => row.status === 'pending' || row.pending_change?.status === 'pending';
const SHOWS: Record<Filter, (row: PaymentRow) => boolean> = {
  all: () => true,
  pending: waits,
  rejected: (row) => row.status === 'rejected',
};

/** What the agent has taken in the last weeks. */
export default function MyPayments() {
  const { t } = useTranslation();
  const router = useRouter();
  const mayTake = useAuthStore((s) => hasPerm(s.claims, 'ar.write'));
  const unsent = useUnsentPayments();
  const { data, error, refreshing, reload } = useFresh(() => fetchMyPayments(DAYS), {
    watch: unsent.map(({ id }) => id).join(), // what has left the phone is in the list now
    errorText,
  });
  const [filter, setFilter] = useState<Filter>('all');
  const label = (one: Filter) =>
    one === 'all' ? t('mobile.activity.tab_all') : `${paymentStatus(one)} · ${data?.filter(SHOWS[one]).length ?? 0}`;
  return (
    <ListFrame
      items={data?.filter(SHOWS[filter]) ?? null}
      keyOf={({ kind, id }) => `${kind} ${id}`}
      head={
        <>
          {mayTake && <AddButton label={t('mobile.field.act_pay')} to="/field/pay" />}
          <FilterChips
            options={FILTERS.map((one) => ({ key: one, label: label(one) }))}
            value={filter}
            onChange={setFilter}
          />
          <UnsentPayments jobs={unsent} />
        </>
      }
      row={(row) => {
        const change = row.pending_change?.status === 'pending' ? row.pending_change : null;
        return (
          <ListRow
            icon={row.signed ? 'draw-pen' : 'cash'}
            tint={payTone(row.status)}
            title={[row.doc_no, row.customer_name].filter(Boolean).join(' · ')}
            lines={3}
            subtitle={`${fmtDateTime(row.taken_at)} · ${methodLabel(row.method)}`}
            subLines={3}
            value={money(row.amount)}
            badge={
              change
                ? { label: t(`mobile.pay.badge_${change.kind}_wait`), tone: 'orange' }
                : { label: paymentStatus(row.status), tone: payTone(row.status) }
            }
            onPress={() => router.navigate({ pathname: '/field/payment', params: { id: row.id, kind: row.kind } })}
          />
        );
      }}
      error={data ? null : error}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      empty={unsent.length === 0 && t('mobile.pay.none')}
    />
  );
}
