/*
 * Lists the cash registers, with a link for adding one; pressing a row opens its edit screen.
 */
import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { ListRow } from '@/ui/rows';
import { type CashRegister, fetchRegisters } from '@/workspaces/admin/registers';

export default function RegisterList() {
  const { t } = useTranslation();
  // The arrow around fetchRegisters keeps any arguments DataList may pass to load from reaching
  // it.
  return (
    <DataList
      load={() => fetchRegisters()}
      keyExtractor={({ id }) => id}
      renderItem={(row) => <Row row={row} />}
      emptyText={t('mobile.admin_lists.empty')}
      add={{ label: t('mobile.admin_lists.new_register'), to: '/manage/admin/registers/new' }}
    />
  );
}

function Row({ row }: { row: CashRegister }) {
  const { t } = useTranslation();
  const router = useRouter();
  // The subtitle appears only for a register with pos_locked set, and the badge only for an
  // inactive one, so an ordinary register shows just its name.
  return (
    <ListRow
      icon="cash-register"
      tint="green"
      title={row.name}
      subtitle={row.pos_locked ? t('mobile.admin_lists.pos_locked') : undefined}
      badge={row.active ? null : { label: t('mobile.mgmt.status_inactive'), tone: 'grey' }}
      onPress={() => router.navigate({ pathname: '/manage/admin/registers/[id]', params: { id: row.id } })}
    />
  );
}
