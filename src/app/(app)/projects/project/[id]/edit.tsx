import { useTranslation } from 'react-i18next';
import { pathId } from '@/core/paths';
import { changedFields } from '@/core/sameFields';
import { DateField } from '@/ui/dateField';
import { FormSection } from '@/ui/form';
import { joined } from '@/ui/format';
import { FormScreen, Locked } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { projectErr } from '@/workspaces/projects/errors';
import {
  BudgetFields,
  EMPTY_HEAD,
  headBody,
  headOf,
  isBadHead,
  ManagerField,
  NameField,
} from '@/workspaces/projects/project/headForm';
import { patchProject } from '@/workspaces/projects/projects';
import { manages } from '@/workspaces/projects/rules';
import { loadProject } from '@/workspaces/projects/useProject';

export default function EditProject() {
  const { id } = useParams<{ id: string }>();
  return <HeadForm key={id} id={id} />;
}

const DATES = [
  ['start_date', 'prj.start'],
  ['planned_go_live', 'prj.planned_go_live'],
  ['support_until', 'prj.support_until'],
] as const;

/** Changes a project's name, manager, dates and budget. */
function HeadForm({ id }: { id: string }) {
  const { t } = useTranslation();
  const close = useClose(`/projects/project/${pathId(id)}`);
  const record = useForm(() => loadProject(id), headOf, EMPTY_HEAD, { errorText: projectErr });
  const { data: project, form, set } = record;
  const isSame = project !== null && Object.keys(changedFields(headOf(project), form)).length === 0;
  const mayChange = project !== null && manages(project);
  const save = () =>
    record.act('save', (there) => patchProject(id, headBody(changedFields(headOf(there), form))), close);
  return (
    <FormScreen
      record={record}
      saveLabel={t('prj.save')}
      onSave={save}
      disabled={(isSame && !record.refusal) || isBadHead(form)} // after a lost answer it may be there already
      readOnly={!mayChange}
    >
      <Locked on={!mayChange}>
        <FormSection icon="folder-edit-outline" title={joined(project?.doc_no, project?.customer_name)}>
          <NameField form={form} set={set} />
          <ManagerField form={form} set={set} name={project?.manager_name} />
        </FormSection>
        <FormSection icon="calendar-range" title={t('mobile.prj2.dates')}>
          {DATES.map(([name, label]) => (
            <DateField
              key={name}
              clearable
              label={t(label)}
              value={form[name]}
              onChange={(date) => set({ [name]: date })}
            />
          ))}
        </FormSection>
        <FormSection icon="cash" title={t('mobile.prj2.budget')}>
          <BudgetFields form={form} set={set} />
        </FormSection>
      </Locked>
    </FormScreen>
  );
}
