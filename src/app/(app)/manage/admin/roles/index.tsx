/*
 * Lists the roles with their permission and member counts; pressing a row opens the role for
 * editing.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { fetchRoles, type Role } from '@/workspaces/admin/roles';

export default function RolesList() {
  const { t } = useTranslation();
  // Rows are keyed by id, so a renamed role keeps its row identity after a reload.
  return (
    <DataList
      load={() => fetchRoles()}
      keyExtractor={({ id }) => id}
      renderItem={(role) => <RoleRow role={role} />}
      emptyText={t('mobile.mgmt.empty_roles')}
      add={{ label: t('mobile.roles_form.new_title'), to: '/manage/admin/roles/new' }}
    />
  );
}

function RoleRow({ role }: { role: Role }) {
  const { t } = useTranslation();
  const router = useRouter();
  // The title is name_az whatever the app language is. System roles get a badge but open the same
  // edit screen as the others.
  return (
    <ListRow
      icon="shield-account-outline"
      tint="purple"
      title={role.name_az}
      subtitle={t('mobile.mgmt.perms_members', { p: role.permission_count, m: role.member_count })}
      badge={role.is_system ? { label: t('mobile.mgmt.system'), tone: 'blue' } : null}
      onPress={() => router.navigate({ pathname: '/manage/admin/roles/[id]', params: { id: role.id } })}
    />
  );
}
