/*
 * Edits a department, or creates one when the route has no id. The department is picked from the
 * fetched list, edited as form values and sent through departmentBody, after which the screen
 * closes. The form has no number fields, so saving goes straight to the request without a check of
 * its own.
 */
import { useTranslation } from 'react-i18next';
import { Field, FormSection, ToggleRow } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { fromList } from '@/ui/listRecordForm';
import { useClose } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { useStaffRights } from '@/workspaces/hr/employee/rights';
import { hrErr } from '@/workspaces/hr/errors';
import { CodeField, DepartmentField } from '@/workspaces/hr/org/fields';
import { departmentBody, departmentForm, NEW_DEPARTMENT } from '@/workspaces/hr/org/forms';
import { fetchDepartments, saveDepartment } from '@/workspaces/hr/organisation';

export default function DepartmentScreen() {
  const { id } = useParams();
  // Another id means another department, so the key discards the old form state instead of
  // carrying it over.
  return <DepartmentForm key={id} id={id} />;
}

function DepartmentForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  // Without this right the form can still be read, but its save button stays disabled.
  const { writes } = useStaffRights();
  const close = useClose('/manage/hr/org');
  // A null loader stands for a new department: nothing is looked up and NEW_DEPARTMENT supplies
  // the values.
  const record = useForm(id ? () => fromList(fetchDepartments(), id) : null, departmentForm, NEW_DEPARTMENT, {
    errorText: hrErr,
  });
  const { form, set } = record;
  useHeader({ title: id ? form.name || t('mobile.hr2.w.departments') : t('mobile.hr2.w.new_department') });
  // Code and name must hold more than spaces before saving is possible. The parent field gets this
  // department's id as except, to keep a department from being chosen as its own parent; for a new
  // one there is no id to leave out.
  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      disabled={!writes || !form.code.trim() || !form.name.trim()}
      onSave={() => record.act('save', () => saveDepartment(id, departmentBody(form)), close)}
    >
      <FormSection icon="sitemap-outline" title={t('mobile.hr2.w.departments')}>
        <CodeField value={form.code} onChange={(code) => set({ code })} />
        <Field required label={t('mobile.hr2.w.name')} value={form.name} onChangeText={(name) => set({ name })} />
        <DepartmentField
          title={t('mobile.hr2.w.parent')}
          value={form.parent}
          onChange={(parent) => set({ parent })}
          except={id}
        />
        <Field label={t('mobile.hr2.w.cost_centre')} value={form.centre} onChangeText={(centre) => set({ centre })} />
        <ToggleRow title={t('mobile.hr2.w.active')} value={form.active} onChange={(active) => set({ active })} />
      </FormSection>
    </FormScreen>
  );
}
