import { useTranslation } from 'react-i18next';
import type { PortalRole } from '@/core/portal';
import { ChoiceChips, Field } from '@/ui/form';

export type PortalUserForm = { phone: string; name: string; portal_role: PortalRole };
type Props = { form: PortalUserForm; set: (change: Partial<PortalUserForm>) => void; roles: readonly PortalRole[] };

/** Who is invited to the portal, and what he may do there. */
export function PortalUserFields({ form, set, roles }: Props) {
  const { t } = useTranslation();
  return (
    <>
      <Field
        label={t('portal.phone')}
        required
        keyboardType="phone-pad"
        value={form.phone}
        onChangeText={(phone) => set({ phone })}
      />
      <Field label={t('portal.name')} autoCapitalize="words" value={form.name} onChangeText={(name) => set({ name })} />
      <ChoiceChips
        label={t('portal.role')}
        options={roles}
        selected={form.portal_role}
        onSelect={(portal_role) => set({ portal_role })}
        labelOf={(role) => t(`portal.role_${role}`)}
      />
    </>
  );
}
