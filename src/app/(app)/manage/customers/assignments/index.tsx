import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { DataList } from '@/ui/dataList';
import { NONE } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { fetchAssignExpeditors } from '@/workspaces/customers/customers';

export default function AssignmentsScreen() {
  const { t } = useTranslation();
  const router = useRouter();
  return (
    <DataList
      load={fetchAssignExpeditors}
      keyExtractor={(agent) => agent.id}
      searchText={(agent) => `${agent.name ?? ''} ${agent.phone ?? ''}`}
      emptyText={t('mobile.cust2.no_expeditors')}
      renderItem={({ id, name, phone, customer_count, is_active }) => (
        <ListRow
          avatar={name || phone || NONE}
          title={name || phone || NONE}
          subtitle={t('mobile.cust2.customers_n', { n: customer_count })}
          badge={is_active === false ? { label: t('mobile.mgmt.status_inactive'), tone: 'grey' } : null}
          onPress={() =>
            router.navigate({ pathname: '/manage/customers/assignments/[id]', params: { id, name: name ?? '' } })
          }
        />
      )}
    />
  );
}
