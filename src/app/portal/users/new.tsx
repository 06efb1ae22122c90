import { useTranslation } from 'react-i18next';
import { createPortalUser, type PortalRole } from '@/core/portal';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { keepDigits } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useForm } from '@/ui/useRecord';
import { showTempPassword } from '@/workspaces/customers/portal';
import { portalError } from '@/workspaces/portal/shared';
import { ROLES } from '@/workspaces/portal/userRow';

const START = { phone: '+994', name: '', role: 'editor' as PortalRole };

export default function PortalNewUser() {
  const { t } = useTranslation();
  const close = useClose('/portal/users');
  const record = useForm(null, () => START, START, { errorText: portalError });
  const { form, set } = record;

  const invite = () => {
    if (keepDigits(form.phone).length < 9) return record.refuse(t('mobile.customers_form.required_phone'));
    const send = async () => {
      const user = { phone: form.phone.trim(), name: form.name.trim() || null, portal_role: form.role };
      const { phone, temp_password } = await createPortalUser(user);
      if (temp_password) await new Promise<void>((seen) => showTempPassword(t, phone, temp_password, seen));
    };
    return record.act('invite', send, close);
  };
  return (
    <FormScreen saveLabel={t('mobile.portal.invite')} onSave={invite} record={record}>
      <FormSection icon="account-plus-outline" title={t('portal.new_user')} subtitle={t('mobile.portal.invite_sub')}>
        <Field
          label={t('portal.phone')}
          required
          keyboardType="phone-pad"
          value={form.phone}
          onChangeText={(phone) => set({ phone })}
        />
        <Field
          label={t('portal.name')}
          autoCapitalize="words"
          value={form.name}
          onChangeText={(name) => set({ name })}
        />
        <FieldLabel>{t('portal.role')}</FieldLabel>
        <ChoiceChips
          options={ROLES}
          selected={form.role}
          onSelect={(role) => set({ role })}
          labelOf={(role) => t(`portal.role_${role}`)}
        />
      </FormSection>
    </FormScreen>
  );
}
