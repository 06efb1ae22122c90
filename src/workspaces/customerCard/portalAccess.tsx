import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { type AlertButton, alert } from '@/platform/alert';
import { Button } from '@/ui/button';
import { tell } from '@/ui/dialog';
import { anyError } from '@/ui/errors';
import { joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { deactivatePortalUser, resetPortalUser } from '@/workspaces/customers/customers';
import { showTempPassword } from '@/workspaces/customers/portal';
import type { PortalUser } from '@/workspaces/customers/records';

type Reload = () => Promise<unknown>;

/** Offers what can be done for a portal user. It is over once that is done, so that a second press does nothing. */
export const portalActions = (customerId: string, user: PortalUser, reload: Reload): Promise<void> =>
  new Promise((over) => {
    const { t } = i18n;
    const button = (text: string, work: () => Promise<unknown>, style?: AlertButton['style']): AlertButton => ({
      text,
      style,
      onPress: () =>
        work()
          .catch((e) => tell(t('mobile.portal.access'), anyError(e, 'save')))
          .finally(over),
    });
    const reset = async () => {
      const { phone, temp_password } = await resetPortalUser(customerId, user.id);
      reload().catch(() => {});
      if (temp_password) showTempPassword(t, phone, temp_password);
    };
    const deactivate = async () => {
      await deactivatePortalUser(customerId, user.id);
      reload().catch(() => {});
    };
    alert(user.name || user.phone, user.phone, [
      button(t(user.is_active ? 'mobile.portal.reset_password' : 'mobile.portal.reactivate'), reset),
      ...(user.is_active ? [button(t('mobile.portal.deactivate'), deactivate, 'destructive')] : []),
      { text: t('mobile.ui.cancel'), style: 'cancel', onPress: over },
    ]);
  });

type Props = {
  customerId: string;
  users: readonly PortalUser[];
  mayEdit: boolean;
  reload: Reload;
  onInvite: () => void;
};

/** The customer's people who order through the portal. */
export function PortalAccess({ customerId, users, mayEdit, reload, onInvite }: Props) {
  const { t } = useTranslation();
  const state = (user: PortalUser): { label: string; tone: Tone } => {
    if (!user.is_active) return { label: t('portal.inactive'), tone: 'grey' };
    if (user.must_change_password) return { label: t('mobile.portal.not_signed_in'), tone: 'orange' };
    return { label: t('portal.active'), tone: 'green' };
  };
  const invite = mayEdit && <Button size="s" look="soft" label={`+ ${t('mobile.portal.invite')}`} onPress={onInvite} />;
  return (
    <Panel title={t('mobile.portal.access')} right={invite} gap={2}>
      {users.length === 0 && <Text style={kit.muted}>{t('mobile.portal.no_access')}</Text>}
      {users.map((user, i) => (
        <InnerRow
          key={user.id}
          first={i === 0}
          lead={<Avatar name={user.name || user.phone} />}
          title={user.name || user.phone}
          sub={joined(user.name && user.phone, codeText('portal.role_', user.portal_role))}
          onPress={mayEdit ? () => portalActions(customerId, user, reload) : undefined}
        >
          <View>
            <Pill {...state(user)} />
          </View>
        </InnerRow>
      ))}
    </Panel>
  );
}
