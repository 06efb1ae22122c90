import { useTranslation } from 'react-i18next';
import { View } from 'react-native';
import { ChoiceChips, Field, FormSection } from '@/ui/form';
import { decimal, joined, money } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { DecimalField } from '@/ui/numberField';
import { isBadNumber, num, sendDec } from '@/ui/numbers';
import { PageState } from '@/ui/pageState';
import { Tap } from '@/ui/tap';
import { RadioMark } from '@/ui/tickBox';
import { useClose } from '@/ui/useClose';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { Mechanics } from '@/workspaces/avto/order/jobs';
import { useJobTypes } from '@/workspaces/avto/service/jobTypes';
import { addJob, fetchMechanics, type JobUrgency } from '@/workspaces/avto/serviceOrders';

const URGENCIES: readonly JobUrgency[] = ['normal', 'urgent', 'recommended'];
const START = {
  type: null as string | null,
  /** It has a name of its own; the type doesn't count then. */
  free: false,
  name: '',
  norm: '',
  mechanic: null as string | null,
  urgency: 'normal' as JobUrgency,
};

export default function AddJob() {
  const { wo = '' } = useParams();
  return <JobForm key={wo} order={wo} />;
}

/** One more job for a work order. */
function JobForm({ order }: { order: string }) {
  const { t } = useTranslation();
  const close = useClose(`/avto/service/order/${encodeURIComponent(order)}`);
  const types = useJobTypes();
  const mechanics = useFresh(fetchMechanics, { errorText: avtoErr });
  const record = useForm(null, (typed: typeof START) => typed, START, { errorText: avtoErr });
  const { form, set } = record;
  const type = types.data?.find(({ id }) => id === form.type);
  const name = form.name.trim();
  const isNorm = form.norm.trim() === '' || (!isBadNumber(form.norm) && num(form.norm) >= 0);
  const save = () => {
    const { free, mechanic, urgency } = form;
    const job = free
      ? { job_type_id: null, name, norm_hours: sendDec(form.norm) }
      : { job_type_id: form.type, name: null, norm_hours: null };
    const body = { ...job, mechanic_id: mechanic, urgency };
    return record.act('save', () => addJob({ order, called: free ? name : (type?.name ?? ''), body }), close);
  };
  return (
    <FormScreen
      record={record}
      saveLabel={t('svcA.add_job')}
      onSave={save}
      disabled={form.free ? name === '' || !isNorm : !type}
    >
      <FormSection title={t('svcA.job')}>
        <View accessibilityRole="radiogroup">
          {types.data?.map((one, i) => (
            <Choice
              key={one.id}
              first={i === 0}
              title={one.name}
              sub={joined(
                t('svcA.norm_n', { n: decimal(Number(one.norm_hours)) }),
                one.rate !== null && `${money(one.rate)} / ${t('svcA.h')}`,
              )}
              on={!form.free && form.type === one.id}
              onPress={() => set({ type: one.id, free: false })}
            />
          ))}
          {!types.data && <PageState inline error={types.error} onRetry={() => types.reload()} />}
          <Choice title={t('svcA.free_job')} on={form.free} onPress={() => set({ free: true })} />
        </View>
        {form.free && (
          <>
            <Field
              required
              label={t('svcA.job_name')}
              value={form.name}
              onChangeText={(typed) => set({ name: typed })}
            />
            <DecimalField label={t('svcA.norm_h')} value={form.norm} onChange={(norm) => set({ norm })} />
          </>
        )}
      </FormSection>
      <FormSection title={t('svcA.mechanic')}>
        <Mechanics
          of={mechanics}
          value={form.mechanic}
          onChange={(id) => set({ mechanic: id === form.mechanic ? null : id })}
        />
      </FormSection>
      <FormSection title={t('mobile.avto.urgency')}>
        <ChoiceChips
          options={URGENCIES}
          selected={form.urgency}
          onSelect={(urgency) => set({ urgency })}
          labelOf={(urgency) => t(`svcA.u_${urgency}`)}
        />
      </FormSection>
    </FormScreen>
  );
}

type ChoiceProps = { title: string; sub?: string; on: boolean; first?: boolean; onPress: () => void };

const Choice = ({ on, onPress, ...row }: ChoiceProps) => (
  <Tap role="radio" on={on} onPress={onPress}>
    <InnerRow {...row} lead={<RadioMark on={on} />} />
  </Tap>
);
