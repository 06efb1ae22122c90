import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { FilterField } from '@/ui/filterSheet';
import { ToggleRow } from '@/ui/form';
import { Panel } from '@/ui/panel';
import { LEAD_SORTS, LEAD_STATES, type LeadFilters, NEXT_STEPS } from '../leadFilters';
import { activeOf, type CrmMeta } from '../meta';

type Props = { filters: LeadFilters; set: (change: LeadFilters) => void; meta: CrmMeta | null };

/** All that leads can be chosen by, besides their status. */
export function LeadFilterPanel({ filters, set, meta }: Props) {
  const { t } = useTranslation();
  const chips = (
    name: 'next' | 'meeting' | 'idle' | 'source' | 'state' | 'sort',
    label: string,
    options: readonly string[],
    labelOf: (value: string) => string,
  ) => (
    <FilterField label={label}>
      <ChipSet
        options={options}
        value={filters[name] ?? options[0]}
        onChange={(value) => set({ [name]: value })}
        labelOf={(value) => (value === '' ? t('crm.all') : labelOf(value))}
      />
    </FilterField>
  );
  const sources = activeOf(meta?.sources ?? []);
  return (
    <Panel gap={12}>
      {chips('next', t('crm.f2.next'), ['', ...NEXT_STEPS], (value) => t(`crm.f2.next_${value as 'today'}`))}
      {chips('meeting', t('crm.f2.meeting'), ['', 'yes', 'no'], (value) => t(`crm.f2.meeting_${value as 'yes'}`))}
      {chips('idle', t('crm.f2.idle'), ['', '7', '14', '30'], (n) => t('crm.f2.idle_n', { n }))}
      {chips('state', t('mobile.crm.state'), LEAD_STATES, (value) => t(`crm.state_${value as 'open'}`))}
      {sources.length > 0 &&
        chips(
          'source',
          t('crm.f.source'),
          ['', ...sources.map(({ id }) => id)],
          (id) => sources.find((one) => one.id === id)?.name ?? '',
        )}
      {chips('sort', t('crm.sort'), LEAD_SORTS, (value) => t(`crm.sort_${value as 'next'}`))}
      {meta?.sees_all && (
        <ToggleRow
          title={t('crm.only_mine')}
          value={filters.mine === '1'}
          onChange={(on) => set({ mine: on ? '1' : undefined })}
        />
      )}
    </Panel>
  );
}
