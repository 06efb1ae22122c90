import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Bin } from '@/ui/bin';
import { Button } from '@/ui/button';
import { ask } from '@/ui/dialog';
import { Across, Field, FormSection, ToggleRow } from '@/ui/form';
import { decimal } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { InnerRow } from '@/ui/innerRow';
import { DecimalField } from '@/ui/numberField';
import { dotted } from '@/ui/numbers';
import { useAllAdded, useUnadded } from '@/ui/unadded';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { avtoErr } from '@/workspaces/avto/errors';
import { KmField } from '@/workspaces/avto/numbers';
import { hasHours, isUnreadable, jobTypeForm, jobTypeOf, NEW_TYPE } from '@/workspaces/avto/service/jobTypeForm';
import {
  type AvtoJobNorm,
  addJobNorm,
  deleteJobNorm,
  fetchJobTypes,
  saveJobType,
} from '@/workspaces/avto/serviceLists';

export default function JobType() {
  const { id } = useParams();
  return <TypeForm key={id} id={id} />;
}

/** A standard job: a new one, or the one with this id. */
function TypeForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const close = useClose('/avto/service/setup');
  const load = async () => (await fetchJobTypes()).find((type) => type.id === id);
  const record = useForm(id ? load : null, jobTypeForm, NEW_TYPE, { errorText: avtoErr });
  const { form, set } = record;
  const allAdded = useAllAdded(record.refuse);
  const save = async () => {
    if (isUnreadable(form)) return record.refuse(t('mobile.crm2.bad_number'));
    if (!allAdded()) return;
    await record.act('save', () => saveJobType(id, jobTypeOf(form)), close);
  };
  return (
    <FormScreen record={record} saveLabel={t('avto.save')} onSave={save} disabled={!form.name.trim()}>
      <FormSection icon="wrench-clock" title={t('svcA.job')}>
        <Field required label={t('svcA.job_name')} value={form.name} onChangeText={(name) => set({ name })} />
        <Field label={t('svcA.category')} value={form.category} onChangeText={(category) => set({ category })} />
        <Across>
          <DecimalField label={t('svcA.norm_h')} value={form.norm} onChange={(norm) => set({ norm })} />
          <DecimalField
            label={t('svcA.rate_h')}
            value={form.rate}
            onChange={(rate) => set({ rate })}
            placeholder={t('svcA.default')}
          />
        </Across>
        <Across>
          <KmField
            label={t('svcA.every_km')}
            value={form.km}
            onChange={(km) => set({ km })}
            keyboardType="number-pad"
          />
          <KmField
            label={t('svcA.every_months')}
            value={form.months}
            onChange={(months) => set({ months })}
            keyboardType="number-pad"
          />
        </Across>
        {id && (
          <ToggleRow title={t('mobile.avto2.active')} value={form.active} onChange={(active) => set({ active })} />
        )}
      </FormSection>
      {id && <Norms type={id} norms={record.data?.norms ?? []} act={record.act} />}
    </FormScreen>
  );
}

type NormsProps = {
  type: string;
  norms: readonly AvtoJobNorm[];
  act: (name: string, work: () => Promise<unknown>, after?: () => void) => Promise<unknown>;
};
const NO_NORM = { make: '', model: '', hours: '' };

/** The cars on which the job takes another time. They are stored at once, apart from the form. */
function Norms({ type, norms, act }: NormsProps) {
  const { t } = useTranslation();
  const [typed, setTyped] = useState(NO_NORM);
  const set = (change: Partial<typeof NO_NORM>) => setTyped((now) => ({ ...now, ...change }));
  const make = typed.make.trim();
  useUnadded(t('mobile.avto2.norms'), Object.values(typed).join('').trim() !== '');
  const add = () => {
    const body = { make, model: typed.model.trim() || null, norm_hours: dotted(typed.hours) };
    return act(
      'norm',
      () => addJobNorm({ type, body }),
      () => setTyped(NO_NORM),
    );
  };
  const carsOf = (norm: AvtoJobNorm) => `${norm.make} ${norm.model ?? t('svcA.all_models')}`;
  const remove = async (norm: AvtoJobNorm) => {
    const question = { title: t('mobile.avto2.delete_norm_q'), message: carsOf(norm), yes: t('common.delete') };
    if (await ask({ ...question, danger: true })) await act('delete', () => deleteJobNorm({ id: norm.id, type }));
  };
  return (
    <FormSection icon="car-cog" title={t('mobile.avto2.norms')} subtitle={t('svcA.norms_hint')}>
      {norms.map((norm, i) => (
        <InnerRow
          key={norm.id}
          first={i === 0}
          title={carsOf(norm)}
          value={`${decimal(norm.norm_hours)} ${t('svcA.h')}`}
          right={<Bin name={`${t('common.delete')}: ${carsOf(norm)}`} onPress={() => remove(norm)} />}
        />
      ))}
      <Across>
        <Field label={t('avto.make')} value={typed.make} onChangeText={(value) => set({ make: value })} />
        <Field
          label={`${t('avto.model')} (${t('svcA.optional')})`}
          value={typed.model}
          onChangeText={(model) => set({ model })}
        />
      </Across>
      <DecimalField label={t('svcA.norm_h')} value={typed.hours} onChange={(hours) => set({ hours })} />
      <Button
        look="soft"
        icon="plus"
        label={t('mobile.avto2.add_norm')}
        disabled={!make || !hasHours(typed.hours)}
        onPress={add}
      />
    </FormSection>
  );
}
