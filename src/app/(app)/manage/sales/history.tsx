import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { Figure, Figures } from '@/ui/figure';
import { ChipRow, FilterChip, SelectChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { fmtDateTime, joined, money, NONE } from '@/ui/format';
import { PagedList } from '@/ui/pagedList';
import { ListRow } from '@/ui/rows';
import { TINT } from '@/ui/theme';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { usePaged } from '@/ui/usePaged';
import { LookupSheet } from '@/workspaces/customers/lookupSheet';
import type { Sale } from '@/workspaces/pos/till';
import { type Days, DaysChip } from '@/workspaces/sales/daysChip';
import { saleTone } from '@/workspaces/sales/orderFlow';
import { fetchCashiers, fetchSalesTotals, listSales, type SalesFilter } from '@/workspaces/sales/sales';

const PERIODS = ['all', 'today', 'yesterday', 'this_week', 'this_month', 'last_30_days'] as const;
const METHODS = ['cash', 'card', 'credit', 'm10', 'birbank', 'mixed', 'other'] as const;
const STATUSES = [
  'completed',
  'fully_returned',
  'partially_returned',
  'cancelled',
  'credit_unpaid',
  'credit_paid',
  'archived',
] as const;
const SOURCES = ['normal', 'portal', 'expeditor'] as const;

const NO_CHIPS = { payment: null, status: null, source: null, cashier: null };
type Chips = Record<keyof typeof NO_CHIPS, string | null>;

/** Every posted sale of the company. */
export default function SalesHistory() {
  const { t } = useTranslation();
  const [typed, setTyped] = useState('');
  const [days, setDays] = useState<Days<(typeof PERIODS)[number]>>({ period: 'all', from: '', to: '' });
  const [chips, setChips] = useState<Chips>(NO_CHIPS);
  const [customer, setCustomer] = useState<{ id: string; name: string } | null>(null);
  const [looking, setLooking] = useState(false);
  const cashiers = useFresh(fetchCashiers, { focus: false }).data ?? [];

  const own = days.period === 'custom';
  const filter: SalesFilter = {
    q: useDebounced(typed).trim(),
    date_preset: days.period === 'custom' ? 'all' : days.period,
    date_from: own ? days.from : '',
    date_to: own ? days.to : '',
    payment_method: chips.payment ?? 'all',
    status: chips.status ?? 'all',
    source: chips.source ?? '',
    cashier_id: chips.cashier ?? '',
    customer_id: customer?.id ?? '',
  };
  const question = JSON.stringify(filter);
  const list = usePaged((offset) => listSales(filter, offset), question);
  const totals = useFresh(() => fetchSalesTotals(filter), { question, focus: false }).data;

  const chip = (name: keyof Chips, title: string, options: { id: string; label: string }[]) => (
    <SelectChip
      title={title}
      options={[{ id: null, label: t('mobile.sales2.f_all') }, ...options]}
      value={chips[name]}
      onChange={(id) => setChips({ ...chips, [name]: id })}
    />
  );
  const filtered = days.period !== 'all' || customer !== null || Object.values(chips).some(Boolean);
  const choose = (chosen: typeof customer) => {
    setCustomer(chosen);
    setLooking(false);
  };

  return (
    <>
      <PagedList
        list={list}
        keyOf={({ id }) => id}
        row={(sale) => <SaleRow sale={sale} />}
        empty={t('mobile.sales2.sales_empty')}
        head={
          <>
            <SearchBox inset placeholder={t('mobile.sales2.sales_search')} value={typed} onChangeText={setTyped} />
            <ChipRow>
              <DaysChip
                periods={PERIODS}
                labelOf={(period) => t(`mobile.sales2.date_${period}`)}
                value={days}
                onChange={setDays}
              />
              {chip(
                'payment',
                t('mobile.sales2.f_payment'),
                METHODS.map((id) => ({ id, label: t(`mobile.sales2.pm_${id}`) })),
              )}
              {chip(
                'status',
                t('mobile.sales2.f_status'),
                STATUSES.map((id) => ({ id, label: t(`mobile.sales2.sst_${id}`) })),
              )}
              {chip(
                'source',
                t('mobile.sales2.f_source'),
                SOURCES.map((id) => ({ id, label: t(`mobile.sales2.src_${id}`) })),
              )}
              {cashiers.length > 0 &&
                chip(
                  'cashier',
                  t('mobile.sales2.f_cashier'),
                  cashiers.map(({ id, phone, role }) => ({ id, label: `${phone || NONE} · ${role}` })),
                )}
              <FilterChip
                label={t('mobile.sales2.f_customer') + (customer ? `: ${customer.name}` : '')}
                active={customer !== null}
                onPress={() => setLooking(true)}
              />
              {filtered && (
                <FilterChip
                  label={t('mobile.sales2.f_clear')}
                  onPress={() => {
                    setDays({ ...days, period: 'all' });
                    setChips(NO_CHIPS);
                    setCustomer(null);
                  }}
                />
              )}
            </ChipRow>
            <Figures across={3}>
              <Kpi label={t('mobile.sales2.kpi_revenue')} value={money(totals?.total_revenue)} accent />
              <Kpi label={t('mobile.sales2.kpi_count')} value={totals ? String(totals.sale_count) : NONE} />
              <Kpi label={t('mobile.sales2.kpi_avg')} value={money(totals?.avg_sale)} />
            </Figures>
          </>
        }
      />
      <LookupSheet
        kind={looking ? 'name' : null}
        onClose={() => setLooking(false)}
        onAll={() => choose(null)}
        onCustomer={({ customer_id: id, name }) => choose({ id, name })}
      />
    </>
  );
}

const Kpi = ({ label, value, accent }: { label: string; value: string; accent?: boolean }) => (
  <Figure label={label} value={value} size={16} color={accent ? TINT.green.fg : undefined} />
);

function SaleRow({ sale }: { sale: Sale }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, doc_no, customer_name, status, payment_method: method, archived } = sale;
  return (
    <ListRow
      icon={archived ? 'archive-outline' : 'receipt'}
      tint={archived ? 'grey' : 'teal'}
      title={`${doc_no || NONE} · ${customer_name || t('mobile.sales2.walk_in')}`}
      subtitle={joined(fmtDateTime(sale.server_ts), method && codeText('mobile.sales2.pm_', method), sale.cashier_name)}
      badge={
        archived
          ? { label: t('mobile.sales2.archived'), tone: 'grey' }
          : { label: codeText('mobile.sales2.sst_', status), tone: saleTone(status) }
      }
      lines={3}
      subLines={3}
      value={money(sale.grand_total)}
      onPress={archived ? undefined : () => router.navigate({ pathname: '/manage/sales/[id]', params: { id } })}
    />
  );
}
