import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { DataList } from '@/ui/dataList';
import { fmtDate, joined } from '@/ui/format';
import { ListRow } from '@/ui/rows';
import { toneOf } from '@/ui/theme';
import { callerOf, fetchRequests, type ServiceRequest } from '@/workspaces/service/requests';
import { priorityText, REQ_TONE, reqStatusText } from '@/workspaces/service/texts';

/** Who has called for service. */
export default function ServiceRequests() {
  const { t } = useTranslation();
  const manages = useAuthStore(({ claims }) => hasPerm(claims, 'service_request.manage'));
  return (
    <DataList
      load={() => fetchRequests()}
      keyExtractor={({ id }) => id}
      searchText={(one) => joined(one.req_no, one.customer_name, one.contact_name, one.phone, one.service_type)}
      renderItem={(request) => <RequestRow request={request} />}
      emptyText={t('mobile.svc2.req.empty')}
      add={manages ? { label: t('mobile.svc2.req.new'), to: '/service/requests/new' } : null}
    />
  );
}

function RequestRow({ request }: { request: ServiceRequest }) {
  const router = useRouter();
  const { id, status, created_at } = request;
  return (
    <ListRow
      icon="inbox-arrow-down-outline"
      tint="teal"
      title={callerOf(request)}
      subtitle={joined(
        request.req_no,
        request.service_type,
        priorityText(request.priority),
        created_at && fmtDate(created_at),
      )}
      subLines={3}
      badge={{ label: reqStatusText(status), tone: toneOf(REQ_TONE, status) }}
      onPress={() => router.navigate({ pathname: '/service/requests/[id]', params: { id } })}
    />
  );
}
