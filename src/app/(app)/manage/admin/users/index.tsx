import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { codeText } from '@/i18n/codeText';
import { DataList } from '@/ui/dataList';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchAdminUsers, type UserAccount } from '@/workspaces/admin/users';

export default function UsersList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchAdminUsers()}
      keyExtractor={({ id }) => id}
      renderItem={(user) => <UserRow user={user} />}
      searchText={({ name, phone, email }) => [name, phone, email].join(' ')}
      searchPlaceholder={t('mobile.mgmt.search_users')}
      emptyText={t('mobile.mgmt.empty_users')}
      add={{ label: t('mobile.users_form.new_title'), to: '/manage/admin/users/new' }}
    />
  );
}

function UserRow({ user }: { user: UserAccount }) {
  const { t } = useTranslation();
  const router = useRouter();
  const { id, role, phone, email, is_active } = user;
  const name = user.name || phone || email || '—';
  return (
    <ListRow
      avatar={name}
      title={name}
      subtitle={joined(codeText('mobile.users_form.type_', role), phone || email)}
      badge={
        is_active
          ? { label: t('mobile.mgmt.status_active'), tone: 'green' }
          : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }
      }
      onPress={() => router.navigate({ pathname: '/manage/admin/users/[id]', params: { id } })}
    />
  );
}
