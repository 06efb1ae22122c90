import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { shareExcel } from '@/core/files';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { FieldLabel, SearchBox } from '@/ui/form';
import { joined, money } from '@/ui/format';
import { Rows } from '@/ui/longPage';
import { numberOf } from '@/ui/numbers';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { kit } from '@/ui/styles';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { fetchListBranchTypes, fetchListBusinesses, fetchRegionNames } from '@/workspaces/customers/customers';
import {
  AGING_LEVELS,
  AGING_METHODS,
  BRANCH_BUCKETS,
  type BranchAgingFilter,
  branchAgingExcel,
  bucketText,
  fetchBranchAging,
} from '@/workspaces/reports/aging';
import { useOpenDocument } from '@/workspaces/reports/openDocument';
import { Exports } from '@/workspaces/reports/report/exports';
import { Kpi, Kpis } from '@/workspaces/reports/report/kpis';
import { FromTo } from '@/workspaces/reports/report/periodBar';
import { Pick } from '@/workspaces/reports/report/pick';
import { ReportPage } from '@/workspaces/reports/report/reportPage';
import { FactRow, inkOf } from '@/workspaces/reports/report/rows';

const ANY = { method: 'due', as_of: '', date_from: '', date_to: '', region: null, branch_type: null, business: null };
const LATE = ['d61_90', 'd90'];

/** What the branches of customers owe and for how long, or the businesses that they belong to. */
export default function BranchAging() {
  const { t } = useTranslation();
  const open = useOpenDocument();
  const given = useParams().level === 'business' ? 'business' : 'branch';
  const [chosen, setChosen] = useState({ ...ANY, level: given } as Omit<BranchAgingFilter, 'q'>);
  const set = (change: Partial<typeof chosen>) => setChosen((now) => ({ ...now, ...change }));
  const [text, setText] = useState('');
  const filter = { ...chosen, q: useDebounced(text).trim() };
  const { level, method } = filter;
  const report = useFresh(() => fetchBranchAging(filter), { question: JSON.stringify(filter) });
  const regions = useFresh(fetchRegionNames, { focus: false });
  const types = useFresh(fetchListBranchTypes, { focus: false });
  const businesses = useFresh(fetchListBusinesses, { focus: false });

  const file = `${level === 'branch' ? 'filial' : 'biznes'}-aging`;
  useHeader({
    title: t(`mobile.rep3.r.${level}_aging`),
    headerRight: () => <Exports excel={() => shareExcel(branchAgingExcel(filter), file)} />,
  });
  const { data } = report;
  const totals = data && data.rows.length > 0 ? data.totals : null;
  return (
    <ReportPage
      report={report}
      filters={
        <>
          <ChipSet
            tabs
            look="segment"
            options={AGING_LEVELS}
            value={level}
            onChange={(level) => set({ level })}
            labelOf={(one) => t(`mobile.rep3.by_${one}`)}
          />
          <FieldLabel>{t('mobile.rep3.ag_method')}</FieldLabel>
          <ChipSet
            look="tint"
            options={AGING_METHODS}
            value={method}
            onChange={(method) => set({ method })}
            labelOf={(one) => t(`mobile.rep3.ag_method_${one}`)}
          />
          <SearchBox placeholder={t('mobile.rep3.search_customer')} value={text} onChangeText={setText} />
          <DateField
            clearable
            label={t('mobile.rep3.as_of_date')}
            value={chosen.as_of}
            onChange={(as_of) => set({ as_of })}
          />
          <FromTo
            clear
            names={[t('mobile.rep3.invoice_from'), t('mobile.rep3.invoice_to')]}
            value={chosen}
            onChange={({ date_from, date_to }) => set({ date_from, date_to })}
          />
          <Pick
            label={t('mobile.rep3.zone')}
            list={regions}
            options={(regions.data ?? []).map((name) => ({ id: name, label: name }))}
            value={chosen.region}
            onChange={(region) => set({ region })}
          />
          <Pick
            label={t('mobile.rep3.branch_type')}
            list={types}
            options={(types.data ?? []).map(({ id, name }) => ({ id, label: name }))}
            value={chosen.branch_type}
            onChange={(branch_type) => set({ branch_type })}
          />
          <Pick
            label={t('mobile.rep3.business')}
            list={businesses}
            options={(businesses.data ?? []).map(({ customer_id, name }) => ({ id: customer_id, label: name }))}
            value={chosen.business}
            onChange={(business) => set({ business })}
          />
          <Text style={kit.muted}>{t(`mobile.rep3.ag_hint_${method}`)}</Text>
        </>
      }
    >
      {totals && (
        <>
          <Kpis>
            <Kpi label={t('mobile.rep3.ag_debt')} value={money(totals.debt)} tone="out" />
            <Kpi label={t('mobile.rep3.advance')} value={money(totals.advance)} tone="in" />
            <Kpi wide label={t('mobile.rep3.ag_balance')} value={money(totals.balance)} />
          </Kpis>
          <Panel title={t('mobile.rep3.total')} gap={2}>
            {method === 'due' && (
              <Pair label={t('mobile.rep3.ag_not_due')} value={money(totals.not_due)} bold="value" />
            )}
            {BRANCH_BUCKETS.map((bucket) => (
              <Pair
                key={bucket}
                label={bucketText(bucket, method)}
                value={money(totals[bucket])}
                color={LATE.includes(bucket) && numberOf(totals[bucket]) !== 0 ? inkOf('out') : undefined}
                bold="value"
              />
            ))}
          </Panel>
        </>
      )}
      {data && (
        <Rows
          rows={data.rows}
          row={(one, first) => (
            <FactRow
              first={first}
              title={one.name}
              sub={
                level === 'branch'
                  ? joined(one.customer_no, one.business_name, one.branch_type, one.zone)
                  : joined(one.customer_no, t('mobile.rep3.n_branches', { count: one.branch_count ?? 0 }), one.zone)
              }
              value={money(one.balance)}
              facts={[
                method === 'due' && numberOf(one.not_due) !== 0 && [t('mobile.rep3.ag_not_due'), money(one.not_due)],
                ...BRANCH_BUCKETS.map(
                  (bucket) =>
                    numberOf(one[bucket]) !== 0 && ([bucketText(bucket, method), money(one[bucket])] as const),
                ),
                [t('mobile.rep3.ag_debt'), money(one.debt)],
                numberOf(one.advance) !== 0 && [t('mobile.rep3.advance'), money(one.advance)],
              ]}
              onPress={open('customer', one.customer_id)}
            />
          )}
          empty={t('mobile.rep3.ag_empty')}
        />
      )}
    </ReportPage>
  );
}
