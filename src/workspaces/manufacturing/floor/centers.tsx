import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { joined } from '@/ui/format';
import { ListRow, SectionLabel } from '@/ui/rows';
import { fetchWorkCenters, type WorkCenter } from '../workCenters';

const ICONS = {
  manual: 'hand-back-right-outline',
  line: 'transit-connection-variant',
  machine: 'cog-outline',
} as const;

/** Chooses the work centre at which the phone stands. */
export function CenterChoice({ onChoose }: { onChoose: (id: string) => void }) {
  const { t } = useTranslation();
  return (
    <DataList<WorkCenter>
      load={fetchWorkCenters}
      keyExtractor={({ id }) => id}
      header={<SectionLabel>{t('mobile.mfg2.floor.pick_wc')}</SectionLabel>}
      emptyText={t('mobile.mfg2.floor.no_wcs')}
      renderItem={({ id, code, name, kind }) => (
        <ListRow
          icon={ICONS[kind] ?? ICONS.machine}
          tint="green"
          title={name}
          subtitle={joined(code, codeText('mobile.mfg2.core.wc.kind_', kind))}
          onPress={() => onChoose(id)}
        />
      )}
    />
  );
}
