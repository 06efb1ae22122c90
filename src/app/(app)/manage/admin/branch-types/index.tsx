import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { type BranchType, fetchBranchTypes } from '@/workspaces/admin/branchTypes';

export default function BranchTypeList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchBranchTypes()}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <Row row={row} />}
      emptyText={t('mobile.admin_lists.empty')}
      add={{ label: t('mobile.admin_lists.new_branch_type'), to: '/manage/admin/branch-types/new' }}
    />
  );
}

function Row({ row }: { row: BranchType }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      icon="store-cog-outline"
      tint="orange"
      title={row.name}
      subtitle={t('mobile.admin_lists.branches_n', { n: row.branches })}
      badge={row.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/admin/branch-types/[id]', params: { id: row.id } })}
    />
  );
}
