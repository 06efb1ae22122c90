import { useRouter } from 'expo-router';
import { useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { ToldError, UnsureError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { ask, tell } from '@/ui/dialog';
import { Field, FormSection } from '@/ui/form';
import { FormScreen, Locked } from '@/ui/formScreen';
import { useClose, useLeave } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { createEmployeeUser, deleteEmployee, fetchEmployee, loginLike, saveEmployee } from '../employees';
import { hrErr } from '../errors';
import { JobFields } from './jobFields';
import { LoginFields } from './loginFields';
import { bodyOf, faultOf, loginOf, NEW_LOGIN, START, toForm } from './master';
import { PersonFields } from './personFields';

const LIST = '/manage/hr/employees';

/** Who somebody is and what they do here; without an id a new employee. */
export function EmployeeForm({ id }: { id?: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const close = useClose(LIST);
  const writes = useAuthStore(({ claims }) => hasPerm(claims, 'hr.write', 'payroll.run'));
  const links = useAuthStore(({ claims }) => hasPerm(claims, 'admin.users.manage'));
  const mayPay = useAuthStore(({ claims }) => hasPerm(claims, 'payroll.view_amounts'));
  const record = useForm(id ? () => fetchEmployee(id) : null, toForm, START, { errorText: hrErr });
  const { form, set, data } = record;
  const seesPay = mayPay && data?.monthly_salary !== null;
  const asked = useRef(false); // for a new login: its answer may have been lost

  /** Saves the employee and then makes the login. Of a new employee the answer tells why there is none. */
  const send = async () => {
    const login = links && form.user_id === NEW_LOGIN ? loginOf(form) : null;
    const body = bodyOf(form, { seesPay, links });
    if (login && id && asked.current) body.user_id = await loginLike(id, login); // null would take it away again
    const saved = await saveEmployee(id ?? null, body);
    if (!login) return { id: saved.id };
    asked.current = true;
    try {
      await createEmployeeUser(saved.id, login, { password: form.password || null, pin: form.pin || null });
      return { id: saved.id };
    } catch (e) {
      const failed = e instanceof UnsureError ? '' : t('mobile.hr2.x.user_failed');
      const why = hrErr(e, 'save');
      if (!id) return { id: saved.id, failed: failed || t('common.error'), why };
      throw failed ? new ToldError(`${failed}: ${why}`) : e;
    }
  };
  const save = () => {
    const fault = faultOf(form);
    if (fault) return record.refuse(t(fault));
    return record.act('save', send, (saved) => {
      if (id) return close();
      if (saved.failed) tell(saved.failed, saved.why);
      const pathname = saved.failed ? '/manage/hr/employees/edit' : '/manage/hr/employees/[id]';
      leave(() => router.replace({ pathname, params: { id: saved.id } }));
    });
  };
  const remove = async () => {
    const sure = await ask({
      title: t('mobile.employees_form.delete_confirm_title'),
      message: t('mobile.employees_form.delete_confirm_message'),
      yes: t('common.delete'),
      danger: true,
    });
    if (sure)
      await record.act(
        'delete',
        () => deleteEmployee(id as string),
        () => leave(() => router.dismissTo(LIST)),
      );
  };

  return (
    <FormScreen
      record={record}
      saveLabel={t('common.save')}
      readOnly={!writes}
      onSave={save}
      onDelete={id ? remove : undefined}
      deleteLabel={t('mobile.employees_form.delete')}
    >
      <Locked on={!writes}>
        <PersonFields form={form} set={set} of={data} />
        <JobFields form={form} set={set} of={data} seesPay={seesPay}>
          {links && <LoginFields form={form} set={set} of={data} />}
        </JobFields>
        <FormSection icon="note-text-outline" title={t('mobile.hr2.w.notes')}>
          <Field
            multiline
            accessibilityLabel={t('mobile.hr2.w.notes')}
            placeholder={t('mobile.mgmt.notes_placeholder')}
            value={form.notes}
            onChangeText={(notes) => set({ notes })}
          />
        </FormSection>
      </Locked>
    </FormScreen>
  );
}
