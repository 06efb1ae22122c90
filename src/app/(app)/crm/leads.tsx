import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { useStore } from 'zustand';
import { Button } from '@/ui/button';
import { ChipSet } from '@/ui/chipSet';
import { SearchBox } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { Panel } from '@/ui/panel';
import { ExcelButton } from '@/ui/serverFiles';
import { useShared } from '@/ui/sharedAnswer';
import { kit } from '@/ui/styles';
import { colors } from '@/ui/theme';
import { useFresh } from '@/ui/useFresh';
import { usePaged } from '@/ui/usePaged';
import { useParams } from '@/ui/useParams';
import { crmErr } from '@/workspaces/crm/errors';
import { LeadFilterPanel } from '@/workspaces/crm/lead/filterPanel';
import { LeadRow, PickLeadRow } from '@/workspaces/crm/lead/leadRow';
import { PickBar } from '@/workspaces/crm/lead/pickBar';
import { makePicks, type PickStore, togglePick } from '@/workspaces/crm/lead/picks';
import { useLeadFilters } from '@/workspaces/crm/lead/useLeadFilters';
import { activeView, KeepView, ViewChips } from '@/workspaces/crm/lead/views';
import { fetchViews, type LeadFilters, toQuery } from '@/workspaces/crm/leadFilters';
import { fetchLeads, leadsExcel } from '@/workspaces/crm/leads';
import type { CrmMeta } from '@/workspaces/crm/meta';
import type { ListedLead } from '@/workspaces/crm/records';
import { crmMeta } from '@/workspaces/crm/setup';

/** The leads that the user works with, by what comes next and much else. */
export default function CrmLeads() {
  const { t } = useTranslation();
  const { filters, typed, type, set, apply } = useLeadFilters(useParams());
  const [applied, setApplied] = useState(0); // how often all filters were replaced: the view that was being named is gone
  const replace = (all: LeadFilters) => {
    apply(all);
    setApplied(applied + 1);
  };
  const [open, setOpen] = useState(false);
  const [picks] = useState(makePicks);
  const { data: meta } = useShared(crmMeta, { focus: true });
  const saved = useFresh(fetchViews);
  const views = saved.data ?? [];
  const asked = toQuery(filters ?? {});
  const list = usePaged(filters && ((offset) => fetchLeads(asked, offset)), JSON.stringify(filters), {
    errorText: crmErr,
  });
  const active = filters ? activeView(filters, views) : undefined;
  const isFiltered = Object.keys(filters ?? {}).some((name) => name !== 'q');
  return (
    <View style={kit.page}>
      <ListFrame
        items={list.items}
        keyOf={({ id }) => id}
        row={(lead) => <Row lead={lead} picks={picks} />}
        error={list.error}
        errorAbove
        empty={t('crm.empty')}
        refreshing={list.refreshing}
        onRefresh={() => list.reload(true)}
        onEnd={list.loadMore}
        more={list.loadingMore}
        head={
          <>
            <AddButton label={t('crm.new_lead')} to={'/crm/lead/new'} />
            <SearchBox inset placeholder={t('crm.search_ph')} value={typed} onChangeText={type} />
            <ViewChips views={views} active={active} onApply={replace} />
            <View style={kit.wrap}>
              <Button
                size="s"
                look={isFiltered ? 'soft' : 'line'}
                icon={open ? 'chevron-up' : 'chevron-down'}
                label={t('mobile.crm.filters')}
                onPress={() => setOpen(!open)}
              />
              {isFiltered && (
                <Button size="s" look="line" icon="close" label={t('crm.views.clear')} onPress={() => replace({})} />
              )}
              <ExcelButton path={leadsExcel(asked)} name="crm-lidler" />
              <Ways meta={meta} picks={picks} />
            </View>
            {open && filters && <LeadFilterPanel filters={filters} set={set} meta={meta} />}
            {meta && filters && <Statuses meta={meta} counts={list.page?.counts} filters={filters} set={set} />}
            {list.items && <Text style={kit.strong}>{t('crm.count', { n: list.total })}</Text>}
            {filters && (
              <KeepView
                key={applied}
                filters={filters}
                views={views}
                active={active}
                shares={!!meta?.sees_all}
                onChange={(next) => saved.setData(next)}
              />
            )}
          </>
        }
      />
      <PickBar picks={picks} shown={list.items ?? []} users={meta?.users ?? []} onDone={list.reload} />
    </View>
  );
}

function Row({ lead, picks }: { lead: ListedLead; picks: PickStore }) {
  const picking = useStore(picks, ({ ids }) => ids !== null);
  const on = useStore(picks, ({ ids }) => !!ids?.has(lead.id));
  return (
    <Panel pad={0} edge={on ? colors.primary : undefined} style={{ paddingHorizontal: 14 }}>
      {picking ? (
        <PickLeadRow lead={lead} on={on} onPress={() => togglePick(picks, lead.id)} />
      ) : (
        <LeadRow first lead={lead} />
      )}
    </Panel>
  );
}

/** What only some may do with many leads. */
function Ways({ meta, picks }: { meta: CrmMeta | null; picks: PickStore }) {
  const { t } = useTranslation();
  const router = useRouter();
  const picking = useStore(picks, ({ ids }) => ids !== null);
  return (
    <>
      {meta?.sees_all && (
        <Button
          leads
          size="s"
          look="line"
          icon="file-upload-outline"
          label={t('mobile.crm2.imp.short')}
          onPress={() => router.navigate('/crm/import')}
        />
      )}
      {meta?.can_assign && (
        <Button
          size="s"
          look="line"
          icon={picking ? 'close' : 'checkbox-multiple-marked-outline'}
          label={t(picking ? 'common.cancel' : 'mobile.crm2.bulk.select')}
          onPress={() => picks.setState({ ids: picking ? null : new Set() })}
        />
      )}
    </>
  );
}

type StatusesProps = {
  meta: CrmMeta;
  /** Missing until the list has answered. */
  counts?: Record<string, number>;
  filters: LeadFilters;
  set: (change: LeadFilters) => void;
};

/** How many leads stand in each status. One that is no longer in use shows while it still has some. */
function Statuses({ meta, counts, filters, set }: StatusesProps) {
  const { t } = useTranslation();
  const { status } = filters;
  const shown = meta.statuses.filter(({ id, is_active }) => is_active || !!counts?.[id] || id === status);
  const of = (id: string) => shown.find((one) => one.id === id);
  if (shown.length === 0) return null;
  return (
    <ChipSet
      scroll
      tabs
      look="pill"
      options={['', ...shown.map(({ id }) => id)]}
      value={status ?? ''}
      onChange={(id) => set({ status: id === status ? undefined : id })}
      labelOf={(id) => (id ? [of(id)?.name, counts && (counts[id] ?? 0)].join(' ').trim() : t('crm.all'))}
      dotOf={(id) => of(id)?.color}
    />
  );
}
