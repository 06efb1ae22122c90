import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { FormSection } from '@/ui/form';
import { decimal } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { PageState } from '@/ui/pageState';
import { kit } from '@/ui/styles';
import { Tap } from '@/ui/tap';
import { TickBox } from '@/ui/tickBox';
import { toggled } from '@/ui/toggled';
import { BayChips, type useBays } from '../service/bayChips';
import type { useJobTypes } from '../service/jobTypes';
import type { DraftProps } from './carSection';
import { MomentChips } from './momentChips';
import { STARTS } from './moments';

/** Where the work begins, and when. */
export function BaySection({ draft, set, bays }: DraftProps & { bays: ReturnType<typeof useBays> }) {
  const { t } = useTranslation();
  if (!bays.error && !bays.data?.length) return null;
  return (
    <FormSection icon="garage-variant" title={t('svcA.bay')}>
      {bays.data ? (
        <BayChips mayClear bays={bays.data} value={draft.bay} onChange={(bay) => set({ bay })} />
      ) : (
        <PageState inline error={bays.error} onRetry={() => bays.reload()} />
      )}
      <MomentChips label={t('svcA.start')} chips={STARTS} value={draft.start} onChange={(start) => set({ start })} />
    </FormSection>
  );
}

/** What is done first. */
export function JobsSection({ draft, set, types }: DraftProps & { types: ReturnType<typeof useJobTypes> }) {
  const { t } = useTranslation();
  const tick = (id: string) => set(({ jobs }) => ({ jobs: toggled(jobs, id) }));
  return (
    <FormSection icon="wrench-outline" title={t('svcA.first_jobs')}>
      {!types.data && <PageState inline error={types.error} onRetry={() => types.reload()} />}
      {types.data?.length === 0 && <Text style={kit.muted}>{t('svcA.setup_job_types')}</Text>}
      {types.data?.map(({ id, name, norm_hours }, i) => (
        <Tap key={id} role="checkbox" on={draft.jobs.includes(id)} onPress={() => tick(id)}>
          <InnerRow
            first={i === 0}
            title={name}
            sub={t('svcA.norm_n', { n: decimal(Number(norm_hours)) })}
            lead={<TickBox on={draft.jobs.includes(id)} />}
          />
        </Tap>
      ))}
    </FormSection>
  );
}
