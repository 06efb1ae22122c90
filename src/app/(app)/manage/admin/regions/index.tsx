/*
 * Lists the regions, with a link for adding one; pressing a row opens its edit screen.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { fetchRegions, type Region } from '@/workspaces/admin/regions';

export default function RegionList() {
  const { t } = useTranslation();
  // Rows are keyed by name, which is also what the edit route receives, so names have to be
  // unique.
  return (
    <DataList
      load={() => fetchRegions()}
      keyExtractor={({ name }) => name}
      renderItem={(row) => <Row row={row} />}
      emptyText={t('mobile.admin_lists.empty')}
      add={{ label: t('mobile.admin_lists.new_region'), to: '/manage/admin/regions/new' }}
    />
  );
}

function Row({ row }: { row: Region }) {
  const { t } = useTranslation();
  const router = useRouter();
  // Only inactive regions carry a badge. The name is passed as a parameter and fills the [name]
  // part of the path.
  return (
    <ListRow
      icon="map-marker-radius-outline"
      tint="teal"
      title={row.name}
      subtitle={t('mobile.admin_lists.customers_n', { n: row.customers })}
      badge={row.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/admin/regions/[name]', params: { name: row.name } })}
    />
  );
}
