import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { leadsToEarlier } from '@/ui/earlier';
import { FormSection } from '@/ui/form';
import { parseDmy } from '@/ui/format';
import { FormScreen } from '@/ui/formScreen';
import { type Chosen, ListField } from '@/ui/listField';
import { MoneyField } from '@/ui/numberField';
import { SelectField } from '@/ui/picker';
import { useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { CustomerField, DayText, JobFields } from '@/workspaces/service/fields';
import { useServiceEmployees } from '@/workspaces/service/lists';
import { pricingText, typedDec } from '@/workspaces/service/texts';
import { createWorkOrder, PRICING_METHODS, type PricingMethod, type Priority } from '@/workspaces/service/workOrders';

const START = {
  customer: null as Chosen | null,
  technician: null as string | null,
  service_type: '',
  priority: 'normal' as Priority,
  pricing_method: 'time_material' as PricingMethod,
  planned: '',
  fee: '0',
};

export default function NewWorkOrder() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const people = useServiceEmployees();
  const record = useForm(null, () => START, START, { errorText: svcErr });
  const { form, set, refuse } = record;
  const { customer, technician, priority, pricing_method, planned, fee } = form;
  const open = (id: string) => leave(() => router.replace({ pathname: '/service/work-orders/[id]', params: { id } }));
  const save = async () => {
    if (!customer) return refuse(t('mobile.svc2.wo.err_no_customer'));
    const planned_date = parseDmy(planned);
    if (planned.trim() && !planned_date) return refuse(t('mobile.svc2.err_date'));
    const service_fee = fee.trim() ? typedDec(fee) : '0';
    if (!service_fee) return refuse(t('mobile.svc2.err_amount'));
    const body = {
      ...{ customer_id: customer.id, technician_id: technician, priority, pricing_method, planned_date, service_fee },
      service_type: form.service_type.trim() || null,
    };
    await record.act(
      'save',
      () => createWorkOrder(body).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  return (
    <FormScreen record={record} saveLabel={t('mobile.svc2.wo.create')} onSave={save}>
      <FormSection icon="account-outline" title={t('mobile.svc2.wo.customer')}>
        <CustomerField required value={customer} onChange={(customer) => set({ customer })} />
        <ListField
          list={people}
          captioned
          title={t('mobile.svc2.wo.technician')}
          options={[{ id: null, label: '—' }, ...(people.data ?? [])]}
          selectedId={technician}
          onSelect={(technician) => set({ technician })}
          placeholder="—"
        />
      </FormSection>
      <FormSection icon="wrench-outline" title={t('mobile.svc2.wo.job')}>
        <JobFields form={form} set={set} />
        <SelectField
          captioned
          title={t('mobile.svc2.wo.pricing_method')}
          options={PRICING_METHODS.map((id) => ({ id, label: pricingText(id) }))}
          selectedId={pricing_method}
          onSelect={(id) => id && set({ pricing_method: id as PricingMethod })}
        />
        <DayText label={t('mobile.svc2.wo.planned_date')} value={planned} onChange={(planned) => set({ planned })} />
        <MoneyField label={t('mobile.svc2.wo.service_fee')} value={fee} onChange={(fee) => set({ fee })} />
      </FormSection>
    </FormScreen>
  );
}
