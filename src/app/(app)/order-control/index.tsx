import { useEffect, useState } from 'react';
import { useTranslation } from 'react-i18next';
import { useOrderControlStore } from '@/core/push';
import { inAzOrder } from '@/ui/azOrder';
import { errorText } from '@/ui/errors';
import { ChipRow, SelectChip } from '@/ui/filters';
import { SearchBox } from '@/ui/form';
import type { IconName } from '@/ui/icon';
import { ListFrame } from '@/ui/listFrame';
import type { PickerOption } from '@/ui/picker';
import { useDebounced } from '@/ui/useDebounced';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import {
  fetchAlertPrefs,
  fetchReorderList,
  REORDER_STATUSES,
  type ReorderFilter,
  type ReorderRow,
} from '@/workspaces/manager/orderControl';
import { ReorderCard } from '@/workspaces/manager/orderControl/card';
import { PushOffNotice, StatusTiles } from '@/workspaces/manager/orderControl/head';

const notLoaded = (e: unknown) => errorText(e, { none: 'mobile.oc.load_error' });
const statusOf = (text?: string) => REORDER_STATUSES.find((one) => one === text);

/** What the lists so far offer to filter by; a later name of an agent counts. */
const NO_CHOICES = { expeditors: new Map<string, string>(), districts: new Set<string>() };
function grown({ expeditors, districts }: typeof NO_CHOICES, rows: readonly ReorderRow[]): typeof NO_CHOICES {
  const names = new Map(expeditors);
  for (const row of rows) if (row.expeditor_id) names.set(row.expeditor_id, row.expeditor_name || '?');
  const all = [...districts, ...rows.flatMap((row) => row.district || [])];
  return { expeditors: names, districts: new Set(all) };
}

export default function OrderControl() {
  const { t } = useTranslation();
  const asked = statusOf(useParams<{ status?: string }>().status);
  const [opened, setOpened] = useState(asked);
  const [filter, setFilter] = useState<ReorderFilter>({ status: asked ?? null });
  const set = (change: ReorderFilter) => setFilter((f) => ({ ...f, ...change }));
  if (asked !== opened) {
    setOpened(asked);
    if (asked) set({ status: asked });
  }
  const [typed, setTyped] = useState('');
  const q = useDebounced(typed).trim();

  const wanted = { ...filter, q };
  const whole = !q && !filter.expeditor_id && !filter.district;
  const list = useFresh(async () => ({ ...(await fetchReorderList(wanted)), whole }), {
    watch: JSON.stringify(wanted),
    errorText: notLoaded,
  });
  const { data } = list;
  const preferences = useFresh(fetchAlertPrefs);

  const [choices, setChoices] = useState(NO_CHOICES);
  useEffect(() => {
    if (!data?.whole) return;
    useOrderControlStore.setState({ late: data.counters.late });
    setChoices((known) => grown(known, data.rows));
  }, [data]);

  const chip = (name: 'expeditor_id' | 'district', title: string, icon: IconName, options: PickerOption[]) => (
    <SelectChip
      title={title}
      options={[{ id: null, label: t('mobile.oc.f_all') }, ...options.map((option) => ({ ...option, icon }))]}
      value={filter[name] ?? null}
      onChange={(id) => set({ [name]: id })}
    />
  );
  const expeditors = [...choices.expeditors].map(([id, label]) => ({ id, label }));
  const districts = [...choices.districts].map((id) => ({ id, label: id }));

  return (
    <ListFrame
      items={data?.rows ?? null}
      keyOf={(row) => row.customer_id}
      row={(row) => <ReorderCard row={row} today={data?.today ?? ''} />}
      error={list.error}
      errorAbove
      empty={t('mobile.oc.empty')}
      refreshing={list.refreshing}
      onRefresh={() => list.reload(true)}
      head={
        <>
          <PushOffNotice />
          <StatusTiles
            counters={data?.counters}
            status={filter.status ?? null}
            onChange={(status) => set({ status })}
          />
          <SearchBox placeholder={t('mobile.oc.search')} value={typed} onChangeText={setTyped} />
          {preferences.data?.scope === 'all' && (
            <ChipRow>
              {chip(
                'expeditor_id',
                t('mobile.oc.f_expeditor'),
                'account-tie-outline',
                inAzOrder(expeditors, (one) => one.label),
              )}
              {chip(
                'district',
                t('mobile.oc.f_district'),
                'map-marker-outline',
                inAzOrder(districts, (one) => one.label),
              )}
            </ChipRow>
          )}
        </>
      }
    />
  );
}
