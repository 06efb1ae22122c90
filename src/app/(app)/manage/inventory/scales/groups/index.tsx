import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { loadScaleGroups, type ScaleGroupRow } from '@/workspaces/catalog/scales';

export default function ScaleGroupsList() {
  const { t } = useTranslation();
  const router = useRouter();
  const manages = useAuthStore((session) => hasPerm(session.claims, 'scale.manage'));
  const details = ({ place, departments, product_ids }: ScaleGroupRow) =>
    joined(
      place,
      departments.length > 0 &&
        `${t('mobile.inv2.sc.depts_count', { count: departments.length })}: ${departments.join(', ')}`,
      product_ids.length > 0 && t('mobile.inv2.sc.products_count', { count: product_ids.length }),
    );
  const badgeOf = ({ departments, product_ids, active }: ScaleGroupRow) => {
    if (departments.length + product_ids.length === 0)
      return { label: t('mobile.inv2.sc.group_empty_warning'), tone: 'orange' } as const;
    return active ? null : ({ label: t('mobile.mgmt.status_inactive'), tone: 'grey' } as const);
  };
  return (
    <DataList
      load={loadScaleGroups}
      keyExtractor={(group) => group.id}
      searchText={(group) => [group.name, ...group.departments, group.place].filter(Boolean).join(' ')}
      emptyText={t('mobile.inv2.sc.groups_empty')}
      add={manages ? { label: t('mobile.inv2.sc.group_new_title'), to: '/manage/inventory/scales/groups/new' } : null}
      renderItem={(group) => (
        <ListRow
          icon="folder-multiple-outline"
          tint="purple"
          title={group.name}
          subtitle={details(group)}
          subLines={4}
          badge={badgeOf(group)}
          onPress={
            manages
              ? () => router.navigate({ pathname: '/manage/inventory/scales/groups/[id]', params: { id: group.id } })
              : undefined
          }
        />
      )}
    />
  );
}
