import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChoiceChips, Field, FieldLabel, FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { keepDigits } from '@/ui/numbers';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchCustomerProfile, invitePortalUser } from '@/workspaces/customers/customers';
import { showTempPassword } from '@/workspaces/customers/portal';
import { type CustomerProfile, PORTAL_ROLES, type PortalRole } from '@/workspaces/customers/records';

type Invitation = { phone: string; name: string; portal_role: PortalRole };
const noInvitation: Invitation = { phone: '+994', name: '', portal_role: 'admin' };
const invitationOf = ({ phone, name }: CustomerProfile): Invitation => ({
  ...noInvitation,
  phone: phone || noInvitation.phone,
  name: name ?? '',
});

export default function PortalInviteScreen() {
  const { customer } = useParams<{ customer?: string }>();
  return <Invite key={customer} customer={customer} />;
}

function Invite({ customer }: { customer?: string }) {
  const { t } = useTranslation();
  const close = useClose('/manage/customers/list');
  const writes = useAuthStore((session) => hasPerm(session.claims, 'customers.write'));
  const record = useForm(customer ? () => fetchCustomerProfile(customer) : null, invitationOf, noInvitation, {
    terms: () => undefined,
  });
  const { form, set } = record;

  const invite = async () => {
    if (!customer) return;
    if (keepDigits(form.phone).length < 9) return record.refuse(t('mobile.customers_form.required_phone'));
    const send = async () => {
      const { phone, temp_password } = await invitePortalUser(customer, form);
      if (temp_password) await new Promise<void>((seen) => showTempPassword(t, phone, temp_password, seen));
    };
    await record.act('invite', send, close);
  };
  return (
    <FormScreen
      saveLabel={t('mobile.portal.invite')}
      onSave={invite}
      record={{ ...record, missing: false }} // whoever is quicker than the customer's record types it himself
      disabled={!writes}
    >
      <FormSection
        icon="key-outline"
        title={t('mobile.portal.invite_title')}
        subtitle={t('mobile.portal.invite_staff_sub')}
      >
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
          options={PORTAL_ROLES}
          selected={form.portal_role}
          onSelect={(portal_role) => set({ portal_role })}
          labelOf={(role) => t(`portal.role_${role}`)}
        />
      </FormSection>
    </FormScreen>
  );
}
