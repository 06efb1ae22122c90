import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { fetchUoms, type Uom } from '@/core/company/units';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';

export default function UnitList() {
  const { t } = useTranslation();
  return (
    <DataList
      load={() => fetchUoms()}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <Row row={row} />}
      emptyText={t('mobile.mgmt.empty_units')}
      add={{ label: t('mobile.units_form.new_title'), to: '/manage/admin/units/new' }}
    />
  );
}

function Row({ row }: { row: Uom }) {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <ListRow
      icon="ruler"
      tint="orange"
      title={row.code}
      subtitle={row.name_az ?? undefined}
      badge={row.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/admin/units/[id]', params: { id: row.id } })}
    />
  );
}
