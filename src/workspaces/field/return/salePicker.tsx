import { useNavigation, useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ErrorLine } from '@/ui/errorLine';
import { errorText } from '@/ui/errors';
import { SearchBox } from '@/ui/form';
import { fmtDateTime, money } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { PageScroll } from '@/ui/pageScroll';
import { ListRow } from '@/ui/rows';
import { ScanField } from '@/ui/scan';
import { useAnswer } from '@/ui/useAnswer';
import type { Sale } from '@/workspaces/pos/till';
import { searchSales } from '@/workspaces/sales/sales';

/** Nothing more can come back of these. */
const CLOSED = ['returned', 'fully_returned', 'cancelled', 'void', 'voided'];
const bare = (no: string | null | undefined) => (no ?? '').replace(/^#/, '');
const loadError = (e: unknown) => errorText(e, { none: 'mobile.field.ret_load_error' });

/** Finds the sale of which goods come back: among the last ones, or by its receipt. */
export function ReturnSalePicker({ customerId }: { customerId?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const navigation = useNavigation();
  const [tab, setTab] = useState<'recent' | 'scan'>('recent');
  const [q, setQ] = useState('');
  const [missed, setMissed] = useState<string | null>(null);
  const typed = q.trim();
  const { data, error } = useAnswer(() => searchSales({ q, customerId, limit: 40 }), JSON.stringify([typed]), {
    wait: typed ? 300 : 0,
    keep: true,
    errorText: loadError,
  });
  /** On top of this list, which is the same route: back leads here again. A second tap finds it covered. */
  const open = ({ id, customer_id: customer }: Sale) => {
    if (!navigation.isFocused()) return;
    router.push({ pathname: '/field/return', params: { customer, sale: id } });
  };
  const scan = async (code: string) => {
    setMissed(null);
    try {
      const found = await searchSales({ q: bare(code), customerId, limit: 10 });
      const sale = found.find((one) => one.customer_id && bare(one.doc_no).toLowerCase() === bare(code).toLowerCase());
      if (sale) open(sale);
      else setMissed(t('mobile.field.ret_scan_not_found', { code }));
    } catch (e) {
      setMissed(loadError(e));
    }
  };
  const head = (
    <>
      <SearchBox
        placeholder={t('mobile.field.ret_search')}
        value={q}
        onChangeText={(text) => {
          setQ(text);
          setTab('recent');
        }}
      />
      <FilterChips
        options={[
          { key: 'recent', label: t('mobile.field.ret_recent') },
          { key: 'scan', label: t('mobile.field.ret_scan') },
        ]}
        value={tab}
        onChange={setTab}
      />
    </>
  );
  if (tab === 'scan') {
    return (
      <PageScroll>
        {head}
        <ScanField onScan={scan} hideToggle continuous />
        {missed && <ErrorLine text={missed} />}
      </PageScroll>
    );
  }
  return (
    <ListFrame
      items={data?.filter((sale) => sale.customer_id && !CLOSED.includes(sale.status)) ?? null}
      keyOf={({ id }) => id}
      head={head}
      row={(sale) => (
        <ListRow
          icon="receipt-text-outline"
          title={bare(sale.doc_no) ? `#${bare(sale.doc_no)}` : '—'}
          subtitle={fmtDateTime(sale.server_ts)}
          value={money(sale.grand_total)}
          onPress={() => open(sale)}
        />
      )}
      error={data ? null : error}
      empty={t('mobile.field.ret_no_sales')}
    />
  );
}
