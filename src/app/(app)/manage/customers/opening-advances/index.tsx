import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipRow, FilterChip, PeriodChip, SelectChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import { fmtDate, money } from '@/ui/format';
import { AddButton } from '@/ui/listKit';
import { PagedList } from '@/ui/pagedList';
import { ListRow } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { listOpeningAdvances } from '@/workspaces/customers/accounts';
import { aavTone, STATUSES } from '@/workspaces/customers/openingAdvance/rules';

export default function OpeningAdvances() {
  const { t } = useTranslation();
  const router = useRouter();
  const { customer } = useParams<{ customer?: string }>();
  const may = useAuthStore((session) => hasPerm(session.claims, 'customers.opening_advance'));
  const [typed, setTyped] = useState('');
  const [status, setStatus] = useState<string | null>(null);
  const [period, setPeriod] = useState({ from: '', to: '' });
  const filters = {
    q: useDebounced(typed, 350).trim(),
    status: status ?? undefined,
    date_from: period.from,
    date_to: period.to,
    customer_id: customer,
  };
  const list = usePaged((offset) => listOpeningAdvances(filters, offset), JSON.stringify(filters));
  return (
    <PagedList
      list={list}
      keyOf={(one) => one.id}
      row={(one) => (
        <ListRow
          icon="cash-refund"
          tint="teal"
          title={`${one.doc_no ?? ''} · ${one.customer_name || '—'}`}
          subtitle={[one.date && fmtDate(one.date), one.note].filter(Boolean).join(' · ')}
          value={money(one.amount)}
          badge={{ label: t(`mobile.cust3.oa.status_${one.status}`), tone: aavTone(one.status) }}
          onPress={() =>
            router.navigate({ pathname: '/manage/customers/opening-advances/[id]', params: { id: one.id } })
          }
        />
      )}
      empty={t('mobile.cust3.oa.empty')}
      head={
        <>
          {may && (
            <AddButton
              label={t('mobile.cust3.oa.new')}
              to={{ pathname: '/manage/customers/opening-advances/new', params: customer ? { customer } : {} }}
            />
          )}
          <Text style={kit.muted}>{t('mobile.cust3.oa.subtitle')}</Text>
          <SearchBox inset placeholder={t('mobile.cust3.oa.search_ph')} value={typed} onChangeText={setTyped} />
          <ChipRow>
            <PeriodChip title={t('mobile.cust3.oa.period')} value={period} onChange={setPeriod} />
            <SelectChip
              title={t('mobile.cust3.oa.status')}
              options={[
                { id: null, label: t('mobile.cust3.oa.all') },
                ...STATUSES.map((id) => ({ id, label: t(`mobile.cust3.oa.status_${id}`) })),
              ]}
              value={status}
              onChange={setStatus}
            />
            {period.from + period.to !== '' && (
              <FilterChip label={t('mobile.sales2.f_clear')} onPress={() => setPeriod({ from: '', to: '' })} />
            )}
          </ChipRow>
          {!!list.items?.length && (
            <Text style={kit.strong}>
              {t('mobile.cust3.oa.total', { count: list.total, amount: money(list.page?.amount ?? 0) })}
            </Text>
          )}
        </>
      }
    />
  );
}
