import { useTranslation } from 'react-i18next';
import { isWholePhone, signInPhone } from '@/core/phone';
import { createPortalUser } from '@/core/portal';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { showNewPassword } from '@/workspaces/customers/portal';
import { PortalUserFields, type PortalUserForm } from '@/workspaces/customers/portalUserFields';
import { portalError } from '@/workspaces/portal/shared';
import { ROLES } from '@/workspaces/portal/userRow';

const START: PortalUserForm = { phone: '+994', name: '', portal_role: 'editor' };

export default function PortalNewUser() {
  const { t } = useTranslation();
  const close = useClose('/portal/users');
  const record = useForm(null, () => START, START, { errorText: portalError });
  const { form, set } = record;

  const invite = () => {
    if (!isWholePhone(form.phone)) return record.refuse(t('mobile.customers_form.required_phone'));
    const user = { ...form, phone: signInPhone(form.phone), name: form.name.trim() || null };
    return record.act('invite', async () => showNewPassword(t, await createPortalUser(user)), close);
  };
  return (
    <FormScreen saveLabel={t('mobile.portal.invite')} onSave={invite} record={record}>
      <FormSection icon="account-plus-outline" title={t('portal.new_user')} subtitle={t('mobile.portal.invite_sub')}>
        <PortalUserFields form={form} set={set} roles={ROLES} />
      </FormSection>
    </FormScreen>
  );
}
