import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DateField } from '@/ui/dateField';
import { today } from '@/ui/days';
import { leadsToEarlier } from '@/ui/earlier';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { ListField } from '@/ui/listField';
import { useShared } from '@/ui/sharedAnswer';
import { useLeave } from '@/ui/useClose';
import { useToday } from '@/ui/useDay';
import { useForm } from '@/ui/useRecord';
import { CustomerSearch, type PickedCustomer } from '@/workspaces/customers/customerSearch';
import { projectErr } from '@/workspaces/projects/errors';
import {
  BudgetFields,
  EMPTY_HEAD,
  headBody,
  isBadHead,
  ManagerField,
  NameField,
} from '@/workspaces/projects/project/headForm';
import { createProject } from '@/workspaces/projects/projects';
import { projectMeta } from '@/workspaces/projects/useProject';

const NONE = 'none';
/** A start that nobody has chosen is the day of the save; no template chosen is the default one. */
const START = { ...EMPTY_HEAD, customer: null as PickedCustomer | null, template: '' };

/** Begins a project for a customer, with the phases and tasks of a template. */
export default function NewProject() {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const now = useToday();
  const meta = useShared(projectMeta, { errorText: projectErr });
  const record = useForm(null, () => START, START, { errorText: projectErr });
  const { form, set } = record;
  const { customer, template, support_until, ...head } = form;
  const open = (id: string) => leave(() => router.replace({ pathname: '/projects/project/[id]', params: { id } }));
  const save = async () => {
    if (!customer) return;
    const body = {
      ...headBody({ ...head, start_date: head.start_date || today() }),
      customer_id: customer.id,
      template_id: template === NONE ? null : template || null,
      use_template: template !== NONE,
    };
    await record.act(
      'save',
      () => createProject(body, customer.name).catch(leadsToEarlier(open)),
      ({ id }) => open(id),
    );
  };
  const templates = (meta.data?.templates ?? []).map(({ id, name, is_default }) => ({
    id: is_default ? '' : id,
    label: name,
  }));
  return (
    <FormScreen record={record} saveLabel={t('prj.save')} onSave={save} disabled={!customer || isBadHead(form)}>
      <FormSection icon="folder-plus-outline" title={t('prj.new')}>
        <NameField form={form} set={set} />
        <CustomerSearch
          required
          label={t('prj.customer')}
          value={customer}
          onPick={(picked) => set({ customer: picked })}
        />
        <ManagerField form={form} set={set} />
      </FormSection>
      <FormSection icon="calendar-range" title={t('mobile.prj2.dates')}>
        <DateField
          label={t('prj.start')}
          value={form.start_date || now}
          onChange={(start_date) => set({ start_date })}
        />
        <DateField
          clearable
          label={t('prj.planned_go_live')}
          value={form.planned_go_live}
          onChange={(planned_go_live) => set({ planned_go_live })}
        />
      </FormSection>
      <FormSection icon="file-tree-outline" title={t('prj.template')} subtitle={t('mobile.prj2.template_hint')}>
        <ListField
          list={meta}
          title={t('prj.template')}
          icon="file-tree-outline"
          options={[...templates, { id: NONE, label: t('prj.no_template') }]}
          selectedId={template}
          onSelect={(id) => set({ template: id ?? '' })}
        />
      </FormSection>
      <FormSection icon="cash" title={t('mobile.prj2.budget')}>
        <BudgetFields form={form} set={set} />
      </FormSection>
    </FormScreen>
  );
}
