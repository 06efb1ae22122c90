import { useTranslation } from 'react-i18next';
import { isWholePhone, signInPhone } from '@/core/phone';
import { hasPerm, useAuthStore } from '@/core/session';
import { FormSection } from '@/ui/form';
import { FormScreen } from '@/ui/formScreen';
import { useClose } from '@/ui/useClose';
import { useParams } from '@/ui/useParams';
import { useForm } from '@/ui/useRecord';
import { fetchCustomerProfile, invitePortalUser } from '@/workspaces/customers/customers';
import { showNewPassword } from '@/workspaces/customers/portal';
import { PortalUserFields, type PortalUserForm } from '@/workspaces/customers/portalUserFields';
import { type CustomerProfile, PORTAL_ROLES } from '@/workspaces/customers/records';

const noInvitation: PortalUserForm = { phone: '+994', name: '', portal_role: 'admin' };
const invitationOf = ({ phone, name }: CustomerProfile): PortalUserForm => ({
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
    if (!isWholePhone(form.phone)) return record.refuse(t('mobile.customers_form.required_phone'));
    const user = { ...form, phone: signInPhone(form.phone) };
    await record.act('invite', async () => showNewPassword(t, await invitePortalUser(customer, user)), close);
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
        <PortalUserFields form={form} set={set} roles={PORTAL_ROLES} />
      </FormSection>
    </FormScreen>
  );
}
