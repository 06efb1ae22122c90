import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined, money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { ListRow } from '@/ui/rows';
import { colors, TINT, type Tone } from '@/ui/theme';
import { fetchSupplierPayments, type SupplierPayment, settleAdvance } from '@/workspaces/purchasing/payments';

const NEWEST = 20; // an advance whose answer was lost stands among them
const loadPage = async (offset: number) => {
  const page = await fetchSupplierPayments(offset);
  const newest = offset === 0 ? page.items.slice(0, NEWEST) : [];
  await Promise.all([...new Set(newest.map((row) => row.supplier_id))].map(settleAdvance));
  return page;
};

export default function SupplierPaymentsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const pays = useAuthStore(({ claims }) => hasPerm(claims, 'ap.write'));
  const badgeOf = (p: SupplierPayment): { label: string; tone: Tone } | null => {
    if (p.status === 'cancelled') return { label: t('apc.cancelled'), tone: 'red' };
    if (p.is_advance) {
      const left = numberOf(p.unapplied_amount);
      const label = left > 0 ? t('mobile.pur2.sp.advance_left', { amount: money(left) }) : t('mobile.pur2.sp.advance');
      return { label, tone: 'teal' };
    }
    return numberOf(p.amount) < 0 ? { label: t('mobile.pur2.sp.refund'), tone: 'green' } : null;
  };
  return (
    <DataList
      loadPage={loadPage}
      keyExtractor={(p) => p.id}
      add={pays ? { label: t('mobile.pur2.sp.new_title'), to: '/manage/purchasing/supplier-payments/new' } : null}
      searchText={(p) => joined(p.supplier_name, p.note, p.account)}
      emptyText={t('mobile.pur2.sp.empty')}
      renderItem={(p) => {
        const cancelled = p.status === 'cancelled';
        const refund = numberOf(p.amount) < 0;
        return (
          <ListRow
            avatar={p.supplier_name}
            title={p.supplier_name}
            subtitle={joined(fmtDate(p.created_at), codeText('accounts.', p.account), p.note)}
            badge={badgeOf(p)}
            value={money(cancelled ? (p.cancelled_amount ?? p.amount) : Math.abs(numberOf(p.amount)))}
            valueColor={refund && !cancelled ? TINT.green.fg : colors.text}
            valueStruck={cancelled}
            onPress={
              refund
                ? undefined
                : () => router.navigate({ pathname: '/manage/purchasing/supplier-payments/[id]', params: { id: p.id } })
            }
          />
        );
      }}
    />
  );
}
