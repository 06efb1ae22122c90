import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { isRefusal } from '@/core/api';
import { ToldError } from '@/core/sendOnce';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { type AlertButton, alert } from '@/platform/alert';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { InnerRow } from '@/ui/innerRow';
import { Panel } from '@/ui/panel';
import { Avatar, Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import type { Tone } from '@/ui/theme';
import { useRowAction } from '@/ui/useRecord';
import { deactivatePortalUser, fetchPortalAccess, resetPortalUser } from '@/workspaces/customers/customers';
import { showTempPassword } from '@/workspaces/customers/portal';
import type { PortalUser } from '@/workspaces/customers/records';

type Action = 'reset' | 'deactivate';

/** What is to be done for a portal user. */
const choose = (user: PortalUser) =>
  new Promise<Action | null>((resolve) => {
    const { t } = i18n;
    const button = (text: string, what: Action | null, style?: AlertButton['style']): AlertButton => ({
      text,
      style,
      onPress: () => resolve(what),
    });
    alert(user.name || user.phone, user.phone, [
      button(t(user.is_active ? 'mobile.portal.reset_password' : 'mobile.portal.reactivate'), 'reset'),
      ...(user.is_active ? [button(t('mobile.portal.deactivate'), 'deactivate', 'destructive')] : []),
      button(t('mobile.ui.cancel'), null, 'cancel'),
    ]);
  });

/** Without an answer nobody knows the new password, and the old one may be gone. */
const newPassword = (customer: string, user: string) =>
  resetPortalUser(customer, user).catch((e) => {
    throw isRefusal(e) ? e : new ToldError(i18n.t('mobile.portal.reset_unsure'));
  });

const stateOf = (user: PortalUser): { label: string; tone: Tone } => {
  if (!user.is_active) return { label: i18n.t('portal.inactive'), tone: 'grey' };
  if (user.must_change_password) return { label: i18n.t('mobile.portal.not_signed_in'), tone: 'orange' };
  return { label: i18n.t('portal.active'), tone: 'green' };
};

type PersonProps = { customerId: string; user: PortalUser; first: boolean; mayEdit: boolean; reload: () => unknown };

function Person({ customerId, user, first, mayEdit, reload }: PersonProps) {
  const { t } = useTranslation();
  const { act } = useRowAction(reload, {
    title: t('mobile.portal.access'),
    row: user,
    // A new password also lets in somebody whom a colleague has shut out meanwhile.
    still: async (signal) => {
      const users = await fetchPortalAccess(customerId, signal);
      return users.find((one) => one.id === user.id)?.is_active === user.is_active;
    },
  });
  const press = async () => {
    const action = await choose(user);
    if (action === 'deactivate') await act(action, () => deactivatePortalUser(customerId, user.id));
    if (action === 'reset') {
      await act(
        action,
        () => newPassword(customerId, user.id),
        ({ phone, temp_password }) => temp_password && showTempPassword(t, phone, temp_password),
      );
    }
  };
  return (
    <InnerRow
      first={first}
      lead={<Avatar name={user.name || user.phone} />}
      title={user.name || user.phone}
      sub={joined(user.name && user.phone, codeText('portal.role_', user.portal_role))}
      onPress={mayEdit ? press : undefined}
    >
      <View>
        <Pill {...stateOf(user)} />
      </View>
    </InnerRow>
  );
}

type Props = {
  customerId: string;
  users: readonly PortalUser[];
  mayEdit: boolean;
  reload: () => unknown;
  onInvite: () => void;
};

/** The customer's people who order through the portal. */
export function PortalAccess({ customerId, users, mayEdit, reload, onInvite }: Props) {
  const { t } = useTranslation();
  const invite = mayEdit && <Button size="s" look="soft" label={`+ ${t('mobile.portal.invite')}`} onPress={onInvite} />;
  return (
    <Panel title={t('mobile.portal.access')} right={invite} gap={2}>
      {users.length === 0 && <Text style={kit.muted}>{t('mobile.portal.no_access')}</Text>}
      {users.map((user, i) => (
        <Person key={user.id} first={i === 0} customerId={customerId} user={user} mayEdit={mayEdit} reload={reload} />
      ))}
    </Panel>
  );
}
