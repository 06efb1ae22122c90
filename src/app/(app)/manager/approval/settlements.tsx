import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { ChipSet } from '@/ui/chipSet';
import { DateField } from '@/ui/dateField';
import { Across, SearchBox } from '@/ui/form';
import { fmtDate, joined, money, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { SelectField } from '@/ui/picker';
import { ListRow } from '@/ui/rows';
import { statusTone } from '@/ui/theme';
import { useBusinessToday } from '@/ui/useDay';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import {
  fetchSettlementCounts,
  fetchSettlementQueue,
  QUEUE_STATUSES,
  type QueueStatus,
} from '@/workspaces/distribution/approvals';
import { fetchDeposits } from '@/workspaces/distribution/settlements';
import { expeditorsIn } from '@/workspaces/manager/approval/rules';

export default function SettlementQueue() {
  const { t } = useTranslation();
  const router = useRouter();
  const [status, setStatus] = useState<QueueStatus>('pending_approval');
  const [text, setText] = useState('');
  const [expeditorId, setExpeditor] = useState<string | null>(null);
  const [dateFrom, setFrom] = useState('');
  const [dateTo, setTo] = useState('');
  const q = useDebounced(text, 400).trim();
  const filter = { expeditorId, dateFrom, dateTo };
  const watch = JSON.stringify([q, filter]);

  const queue = useFresh(() => fetchSettlementQueue(status, q, filter), { question: status, watch });
  const counts = useFresh(() => fetchSettlementCounts(q, filter), { watch: status + watch });
  const { data: deposits } = useFresh(() => fetchDeposits('all'), { focus: false });
  const expeditors = expeditorsIn(deposits?.rows ?? []);
  const max = useBusinessToday();
  return (
    <ListFrame
      items={queue.data}
      keyOf={(row) => row.id}
      row={(row) => (
        <ListRow
          title={row.customer_name || NONE}
          lines={1}
          value={money(row.billed_total ?? row.sold_total)}
          subtitle={joined(
            row.doc_no,
            row.location_name,
            fmtDate(row.settlement_date),
            row.submitted_by_name,
            row.sales_order_no,
          )}
          badge={{
            label: codeText('cons.status.', row.status),
            tone: statusTone(row.status === 'pending_approval' ? 'pending' : row.status),
          }}
          onPress={() =>
            router.navigate({ pathname: '/manager/approval/[type]/[id]', params: { type: 'settlement', id: row.id } })
          }
        />
      )}
      head={
        <>
          <ChipSet
            tabs
            look="tint"
            options={QUEUE_STATUSES}
            value={status}
            onChange={setStatus}
            labelOf={(one) =>
              joined(
                one === 'pending_approval' ? t('cons.sa.tab_pending') : codeText('cons.status.', one),
                String(counts.data?.[one] ?? 0),
              )
            }
          />
          <SearchBox placeholder={t('dist.sa.search_ph')} value={text} onChangeText={setText} />
          {expeditors.length > 0 && (
            <SelectField
              title={t('mobile.dist4.panel.expeditor')}
              icon="account-tie-outline"
              options={[{ id: null, label: t('mobile.dist4.panel.any_expeditor') }, ...expeditors]}
              selectedId={expeditorId}
              onSelect={setExpeditor}
            />
          )}
          <Across>
            <DateField sheet clearable max={max} label={t('mgrdash.from')} value={dateFrom} onChange={setFrom} />
            <DateField sheet clearable max={max} label={t('mgrdash.to')} value={dateTo} onChange={setTo} />
          </Across>
        </>
      }
      error={queue.error ?? counts.error}
      errorAbove
      empty={t('cons.settle.empty')}
      refreshing={queue.refreshing}
      onRefresh={() => {
        queue.reload(true);
        counts.reload();
      }}
    />
  );
}
