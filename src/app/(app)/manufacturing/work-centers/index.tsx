import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { joined, qty, serverQty } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { hoursPerDay } from '@/workspaces/manufacturing/workCenter/form';
import { fetchWorkCentersAll, type WorkCenter } from '@/workspaces/manufacturing/workCenters';

const ICONS = { machine: 'cog-outline', line: 'transit-connection-horizontal' } as const;

/** The machines, lines and places where operations are done. */
export default function WorkCenters() {
  const { t } = useTranslation();
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'manufacturing.plan', 'manufacturing.settings.manage'));
  const to = { pathname: '/manufacturing/work-centers/[id]', params: { id: 'new' } } as const;
  return (
    <DataList
      load={() => fetchWorkCentersAll()}
      keyExtractor={({ id }) => id}
      searchText={({ code, name }) => `${code} ${name}`}
      renderItem={(center) => <Row center={center} />}
      emptyText={t('mobile.mfg2.core.wc.empty')}
      add={writes ? { label: t('mobile.mfg2.core.wc.new_title'), to } : null}
    />
  );
}

function Row({ center }: { center: WorkCenter }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, kind, active, alternative_name } = center;
  return (
    <ListRow
      icon={kind === 'manual' ? 'hand-back-right-outline' : (ICONS[kind] ?? 'hand-back-right-outline')}
      tint={active ? 'green' : 'grey'}
      title={joined(center.code, center.name)}
      subLines={3}
      subtitle={joined(
        codeText('mobile.mfg2.core.wc.kind_', kind),
        t('mobile.mfg2.core.wc.hours_per_day', { h: qty(hoursPerDay(center)) }),
        `${serverQty(center.efficiency_pct)}%`,
        alternative_name && `${t('mobile.mfg2.core.wc.alternative')}: ${alternative_name}`,
      )}
      badge={active ? null : { label: t('mobile.mfg2.core.wc.inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manufacturing/work-centers/[id]', params: { id } })}
    />
  );
}
