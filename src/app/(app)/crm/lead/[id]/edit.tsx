import { useTranslation } from 'react-i18next';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { crmErr } from '@/workspaces/crm/errors';
import { LeadFields } from '@/workspaces/crm/lead/fields';
import { canSave, isSameForm, leadBody, leadForm } from '@/workspaces/crm/lead/form';
import { fetchLead, updateLead } from '@/workspaces/crm/leads';

export default function CrmEditLead() {
  const { id } = useParams<{ id: string }>();
  return <EditLead key={id} id={id} />;
}

/** The data of a lead. */
function EditLead({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose({ pathname: '/crm/lead/[id]', params: { id } });
  const record = useForm(() => fetchLead(id), leadForm, leadForm(), { errorText: crmErr });
  const { data, form, set } = record;
  return (
    <FormScreen
      record={record}
      saveLabel={t('crm.save')}
      onSave={() => record.act('save', () => updateLead(id, leadBody(form)), close)}
      disabled={!data || (isSameForm(form, leadForm(data)) && !record.refusal) || !canSave(form)} // after a lost answer it may be there already
    >
      <LeadFields form={form} set={set} of={data} />
    </FormScreen>
  );
}
