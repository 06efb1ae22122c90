import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChoiceChips } from '@/ui/form';
import { ListFrame } from '@/ui/listFrame';
import { SelectField } from '@/ui/picker';
import { toggledSet } from '@/ui/toggled';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { withStatus } from '@/workspaces/catalog/scale/drafts';
import { HistoryCard } from '@/workspaces/catalog/scale/historyCard';
import { loadSyncHistory, SYNC_STATUSES } from '@/workspaces/catalog/scales';

const CHOICES = ['all', ...SYNC_STATUSES] as const;

export default function SyncHistoryScreen() {
  const { t } = useTranslation();
  const params = useParams<{ scale_id?: string; status?: string }>();
  const [scale, setScale] = useState(params.scale_id || null);
  const [status, setStatus] = useState(CHOICES.find((one) => one === params.status) ?? 'all');
  const [open, setOpen] = useState<ReadonlySet<string>>(new Set());
  // Watched, not asked anew: the names of the scales stay while another history is on its way.
  const { data, error, busy, refreshing, reload } = useFresh(() => loadSyncHistory(scale), { watch: scale ?? '' });

  const scales = data?.scales ?? [];
  const rows = data?.of === scale ? withStatus(data.rows, status) : null;
  const toggle = (id: string) => setOpen(toggledSet(open, id));
  return (
    <ListFrame
      items={rows}
      keyOf={(sync) => sync.id}
      row={(sync) => (
        <HistoryCard
          sync={sync}
          name={scales.find((one) => one.id === sync.scale_id)?.name ?? sync.scale_id.slice(0, 8)}
          open={open.has(sync.id)}
          onToggle={() => toggle(sync.id)}
        />
      )}
      error={busy || rows?.length ? null : error}
      empty={t('mobile.inv2.sc.history_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <SelectField
            title={t('mobile.inv2.sc.filter_scale')}
            icon="scale"
            options={[
              { id: null, label: t('mobile.inv2.sc.all_scales') },
              ...scales.map(({ id, name }) => ({ id, label: name })),
            ]}
            selectedId={scale}
            onSelect={setScale}
          />
          <ChoiceChips
            options={CHOICES}
            selected={status}
            onSelect={setStatus}
            labelOf={(one) => t(one === 'all' ? 'mobile.inv2.sc.all_statuses' : `mobile.inv2.sc.status_${one}`)}
          />
        </>
      }
    />
  );
}
