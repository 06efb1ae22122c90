import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { leadsToEarlier } from '@/ui/earlier';
import { Field, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import type { Chosen } from '@/ui/listField';
import { orNull } from '@/ui/orNull';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { CustomerField, JobFields } from '@/workspaces/service/fields';
import { createRequest } from '@/workspaces/service/requests';
import type { Priority } from '@/workspaces/service/workOrders';

const START = {
  ...{ contact_name: '', phone: '', service_type: '', description: '' },
  customer: null as Chosen | null,
  priority: 'normal' as Priority,
};
/** Takes down what a caller asks for. Nothing is required: the office may fill in the rest later. */
export default function NewRequest() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const record = useForm(null, () => START, START, { errorText: svcErr });
  const { form, set } = record;
  const open = (id: string) => leave(() => router.replace({ pathname: '/service/requests/[id]', params: { id } }));
  const save = () => {
    const body = {
      customer_id: form.customer?.id ?? null,
      contact_name: orNull(form.contact_name),
      phone: orNull(form.phone),
      service_type: orNull(form.service_type),
      description: orNull(form.description),
      priority: form.priority,
      address: null,
      requested_date: null,
    };
    return record.act(
      'save',
      () => createRequest(body).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.svc2.req.create')} onSave={save}>
      <FormSection icon="account-outline" title={t('mobile.svc2.req.who')}>
        <CustomerField none="—" value={form.customer} onChange={(customer) => set({ customer })} />
        <Field
          label={t('mobile.svc2.req.contact')}
          value={form.contact_name}
          onChangeText={(contact_name) => set({ contact_name })}
        />
        <Field
          label={t('mobile.svc2.req.phone')}
          keyboardType="phone-pad"
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
        />
      </FormSection>
      <FormSection icon="wrench-outline" title={t('mobile.svc2.req.what')}>
        <JobFields form={form} set={set} />
        <Field
          multiline
          label={t('mobile.svc2.req.description')}
          value={form.description}
          onChangeText={(description) => set({ description })}
        />
      </FormSection>
    </FormScreen>
  );
}
