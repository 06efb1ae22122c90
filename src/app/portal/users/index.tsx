import { useTranslation } from 'react-i18next';
import { fetchPortalUsers, usePortalStore } from '@/core/portal';
import { ListFrame } from '@/ui/listFrame';
import { AddButton } from '@/ui/listKit';
import { useFresh } from '@/ui/useFresh';
import { portalError } from '@/workspaces/portal/shared';
import { UserRow } from '@/workspaces/portal/userRow';

export default function PortalUsers() {
  const { t } = useTranslation();
  const me = usePortalStore((s) => s.me?.customer_user_id);
  const { data, error, refreshing, reload } = useFresh(() => fetchPortalUsers(), { errorText: portalError });
  return (
    <ListFrame
      items={data}
      keyOf={({ id }) => id}
      row={(user) => <UserRow user={user} isMe={user.id === me} reload={reload} />}
      head={<AddButton label={t('portal.new_user')} to="/portal/users/new" />}
      error={error}
      errorAbove
      empty={t('mobile.mgmt.empty_users')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
    />
  );
}
