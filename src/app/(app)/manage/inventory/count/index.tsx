import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { timeLimit } from '@/core/timeLimit';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined, useStatusLabel } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { ListRow } from '@/ui/rows';
import { statusTone } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { countsWithUnsent, keptCounts } from '@/workspaces/inventory/count/kept';
import { listCounts, parseCountNote, type StockCount } from '@/workspaces/inventory/counts';

const FILTERS = ['draft', 'all'] as const;
type Filter = (typeof FILTERS)[number];

const WAIT = 5000; // for the server: the count that is under way lies on the phone

/** The counts; without an answer those that the phone can open. */
async function listed(filter: Filter) {
  try {
    const status = filter === 'draft' ? 'draft' : undefined;
    return { counts: await timeLimit(WAIT, (signal) => listCounts(status, 50, signal)), kept: false };
  } catch (e) {
    const counts = isRefusal(e) ? [] : await keptCounts().catch(() => []);
    if (counts.length === 0) throw e;
    return { counts, kept: true };
  }
}

async function load(filter: Filter) {
  const [answer, unsent] = await Promise.all([listed(filter), countsWithUnsent().catch(() => new Set<string>())]);
  return { ...answer, unsent };
}

export default function StockCountListScreen() {
  const { t } = useTranslation();
  const [filter, setFilter] = useState<Filter>('draft');
  const { data, error, refreshing, reload } = useFresh(() => load(filter), { question: filter });
  const counts = data?.counts ?? null;
  return (
    <ListFrame
      items={counts}
      keyOf={({ id }) => id}
      row={(count) => <CountRow count={count} unsent={data?.unsent.has(count.id) ?? false} />}
      head={
        <>
          <AddButton label={t('mobile.inventory.count_new')} to="/manage/inventory/count/new" />
          <ChipSet
            options={FILTERS}
            value={filter}
            onChange={setFilter}
            labelOf={(one) => t(one === 'draft' ? 'mobile.mgmt.counts_drafts' : 'mobile.mgmt.counts_all')}
            look="segment"
            tabs
          />
        </>
      }
      error={data?.kept ? t('mobile.common.no_connection') : counts?.length ? null : error}
      errorAbove={data?.kept}
      empty={t(filter === 'draft' ? 'mobile.mgmt.counts_no_drafts' : 'mobile.mgmt.counts_none')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}

const TINTS = { posted: 'green', cancelled: 'grey' } as const;

function CountRow({ count, unsent }: { count: StockCount; unsent: boolean }) {
  const { t } = useTranslation();
  const router = useRouter();
  const statusLabel = useStatusLabel();
  const { status } = count;
  const told = parseCountNote(count.note);
  const where = joined(count.zone || told.zone, count.count_place || told.countPlace);
  const day = fmtDate(count.count_date || count.created_at);
  return (
    <ListRow
      icon="clipboard-check-outline"
      tint={TINTS[status as keyof typeof TINTS] ?? 'blue'}
      title={count.location_name || '—'}
      subtitle={joined(count.doc_no, count.counter_name || told.counterName, where, day)}
      badge={
        unsent && status === 'draft'
          ? { label: t('mobile.count.unsent'), tone: 'orange' }
          : { label: statusLabel(status), tone: status === 'cancelled' ? 'grey' : statusTone(status) }
      }
      onPress={() => router.navigate(`/manage/inventory/count/${count.id}`)}
    />
  );
}
