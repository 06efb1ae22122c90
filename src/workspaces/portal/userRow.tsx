import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { isRefusal } from '@/core/api';
import { fetchPortalUsers, type PortalRole, type PortalUser, updatePortalUser } from '@/core/portal';
import { ToldError } from '@/core/sendOnce';
import { codeText } from '@/i18n/codeText';
import { BottomSheet } from '@/ui/bottomSheet';
import { Button } from '@/ui/button';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { useRowAction } from '@/ui/useRecord';
import { showTempPassword } from '@/workspaces/customers/portal';
import { portalError } from './shared';

export const ROLES: readonly PortalRole[] = ['viewer', 'editor', 'admin'];

type Change = Parameters<typeof updatePortalUser>[1];
const rightsOf = ({ portal_role, is_active }: PortalUser) => `${portal_role} ${is_active}`;

type Props = { user: PortalUser; isMe: boolean; reload: () => unknown };

/** One of the customer's people. Nobody changes his own account here. */
export function UserRow({ user, isMe, reload }: Props) {
  const { t } = useTranslation();
  const [isOpen, setOpen] = useState(false);
  const { busy, act } = useRowAction(reload, {
    title: t('portal.error'),
    row: user,
    errorText: portalError,
    still: async (signal) => {
      const now = (await fetchPortalUsers(signal)).find(({ id }) => id === user.id);
      return now !== undefined && rightsOf(now) === rightsOf(user);
    },
  });
  const { name, phone, portal_role, is_active } = user;
  const role = codeText('portal.role_', portal_role);
  const change = (what: Change) => () => {
    setOpen(false);
    const send = () =>
      updatePortalUser(user.id, what).catch((e) => {
        // Without an answer nobody knows the new password, and the old one may be gone.
        throw 'reset_password' in what && !isRefusal(e) ? new ToldError(t('mobile.portal.reset_unsure')) : e;
      });
    return act('change', send, (answer) => {
      if (answer?.temp_password) showTempPassword(t, phone, answer.temp_password);
    });
  };
  const badge = isMe
    ? ({ label: t('mobile.portal.you'), tone: 'purple' } as const)
    : is_active
      ? null
      : ({ label: t('portal.inactive'), tone: 'grey' } as const);
  return (
    <>
      <ListRow
        avatar={name || phone}
        title={name || phone}
        subtitle={joined(name && phone, role)}
        badge={badge}
        onPress={busy ? undefined : () => setOpen(true)}
      />
      <BottomSheet visible={isOpen} title={name || phone} sub={role} onClose={() => setOpen(false)}>
        {!isMe && (
          <>
            {ROLES.filter((one) => one !== portal_role).map((one) => (
              <Button
                key={one}
                look="soft"
                size="l"
                label={t('mobile.portal.make_role', { role: t(`portal.role_${one}`) })}
                onPress={change({ portal_role: one })}
              />
            ))}
            <Button
              look="soft"
              size="l"
              label={t('mobile.portal.reset_password')}
              onPress={change({ reset_password: true })}
            />
            <Button
              look={is_active ? 'line' : 'soft'}
              tone={is_active ? 'red' : 'purple'}
              size="l"
              label={t(is_active ? 'mobile.portal.deactivate' : 'mobile.portal.activate')}
              onPress={change({ is_active: !is_active })}
            />
          </>
        )}
        <Button look="line" size="l" label={t('mobile.ui.cancel')} onPress={() => setOpen(false)} />
      </BottomSheet>
    </>
  );
}
