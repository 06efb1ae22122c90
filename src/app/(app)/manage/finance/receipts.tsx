import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { useMenuAllowed } from '@/core/access';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { DateRangeBar } from '@/ui/dateRangeBar';
import type { Range } from '@/ui/days';
import { ExcelSquare } from '@/ui/excelSquare';
import { Figure, Figures } from '@/ui/figure';
import { Across, SearchBox } from '@/ui/form';
import { money } from '@/ui/format';
import { HeaderActions } from '@/ui/header';
import { ListField } from '@/ui/listField';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { TINT } from '@/ui/theme';
import { useToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { fetchCollectors, PAY_METHODS } from '@/workspaces/customers/receivables';
import { usePayDesks } from '@/workspaces/finance/payFields';
import { ReceiptCard } from '@/workspaces/finance/receipt/receiptCard';
import { fetchReceipts, RECEIPT_SOURCES, type ReceiptFilter, receiptsExportPath } from '@/workspaces/finance/receipts';

const [PAYMENT, RECEIPT] = ['/manage/finance/customer-payment', '/manage/finance/receipt/[id]'] as const;
const ANY: ReceiptFilter = { method: null, cash_location_id: null, received_by: null, source: null };

export default function ReceiptsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  const allowed = useMenuAllowed();
  const opens = allowed(RECEIPT);
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'ar.write')) && allowed(PAYMENT);
  const now = useToday();
  const [period, setPeriod] = useState<Range | null>(null);
  const { from, to } = period ?? { from: now, to: now };
  const [typed, setTyped] = useState('');
  const [chosen, setChosen] = useState(ANY);
  const set = (change: ReceiptFilter) => setChosen({ ...chosen, ...change });

  const filter = { ...chosen, date_from: from, date_to: to, q: useDebounced(typed).trim() };
  const path = receiptsExportPath(filter);
  const load = async () => ({ ...(await fetchReceipts(filter)), path });
  const { data: last, error, refreshing, reload } = useFresh(load, { watch: path });
  const data = error && last?.path !== path ? null : last; // no figures under a filter that did not load
  const totals = data?.totals;
  const desks = usePayDesks();
  const collectors = useFresh(fetchCollectors, { focus: false });
  useHeader({
    headerRight: () => (
      <HeaderActions>
        <ExcelSquare path={path} name="kassa-medaxili" />
      </HeaderActions>
    ),
  });

  const named = (rows: { id: string; name: string }[] | null, any: string) => [
    { id: null, label: any },
    ...(rows ?? []).map(({ id, name }) => ({ id, label: name })),
  ];
  const head = (
    <>
      {writes && <AddButton label={t('mobile.hubu.receipt_new')} to={PAYMENT} />}
      <DateRangeBar value={{ from, to }} onChange={setPeriod} />
      <Figures across={2} caps>
        <Figure
          label={t('mobile.fin2.rc.total')}
          value={money(totals?.total)}
          sub={t('mobile.fin2.rc.count', { n: totals?.count ?? 0 })}
          color={TINT.green.fg}
        />
        <Figure
          label={t('mobile.fin2.rc.cash')}
          value={money(totals?.cash)}
          sub={totals && t('mobile.fin2.rc.desk_balance', { amount: money(totals.cash_desk_balance) })}
        />
        <Figure label={t('mobile.fin2.rc.bank')} value={money(totals?.bank)} />
        <Figure
          label={t('mobile.fin2.rc.counts')}
          value={money(totals?.from_counts)}
          sub={totals?.from_counts_by_person.map(({ name, amount }) => `${name} ${money(amount)}`).join(' · ')}
          color={TINT.purple.fg}
        />
      </Figures>
      <SearchBox placeholder={t('mobile.fin2.rc.search')} value={typed} onChangeText={setTyped} />
      <ChipSet
        look="tint"
        scroll
        options={[null, ...PAY_METHODS]}
        value={chosen.method}
        onChange={(method) => set({ method: method === chosen.method ? null : method })}
        labelOf={(method) => t(method ? `mobile.fin2.method.${method}` : 'mobile.fin2.ar.any_method')}
      />
      <ChipSet
        look="tint"
        scroll
        options={[null, ...RECEIPT_SOURCES]}
        value={chosen.source}
        onChange={(source) => set({ source: source === chosen.source ? null : source })}
        labelOf={(source) => (source ? codeText('mobile.fin2.rc.source_', source) : t('mobile.fin2.rc.any_source'))}
      />
      <Across>
        <ListField
          list={desks}
          title={t('mobile.fin2.rc.desk')}
          captioned
          options={named(desks.data, t('mobile.fin2.rc.any_desk'))}
          selectedId={chosen.cash_location_id}
          onSelect={(cash_location_id) => set({ cash_location_id })}
        />
        {(collectors.data?.length || collectors.error) && (
          <ListField
            list={collectors}
            title={t('mobile.fin2.rc.who')}
            captioned
            options={named(collectors.data, t('mobile.fin2.rc.any_collector'))}
            selectedId={chosen.received_by}
            onSelect={(received_by) => set({ received_by })}
          />
        )}
      </Across>
    </>
  );
  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.id}
      row={(row) => (
        <ReceiptCard
          row={row}
          onPress={opens ? () => router.navigate({ pathname: RECEIPT, params: { id: row.id } }) : undefined}
        />
      )}
      error={error}
      errorAbove={!!data?.rows.length}
      empty={t('mobile.fin2.rc.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={head}
      foot={data && <Text style={kit.muted}>{t('mobile.fin2.rc.note')}</Text>}
    />
  );
}
