import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Text, View } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { Button } from '@/ui/button';
import { CardTitle } from '@/ui/cards';
import { fmtDate } from '@/ui/format';
import { Pair } from '@/ui/pair';
import { Panel } from '@/ui/panel';
import { RecordPage } from '@/ui/recordPage';
import { Pill } from '@/ui/rows';
import { kit } from '@/ui/styles';
import { toneOf } from '@/ui/theme';
import { useLeave } from '@/ui/useClose';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { svcErr } from '@/workspaces/service/errors';
import { fetchRequest } from '@/workspaces/service/lists';
import { callerOf, convertRequest, type ServiceRequest } from '@/workspaces/service/requests';
import { PRIORITY_TONE, priorityText, REQ_TONE, reqStatusText } from '@/workspaces/service/texts';

/** What its work order is made for. */
const terms = ({ customer_id, work_order_id }: ServiceRequest) => [customer_id, work_order_id];

export default function RequestScreen() {
  const { id } = useParams<{ id: string }>();
  return <RequestCard key={id} id={id} />;
}

function RequestCard({ id }: { id: string }) {
  const { t } = useTranslation();
  const router = useRouter();
  const leave = useLeave();
  const claims = useAuthStore((session) => session.claims);
  const record = useRecord(() => fetchRequest(id), { errorText: svcErr, terms });
  useHeader({ title: record.data?.req_no ?? t('mobile.svc2.req.one') });
  const openOrder = { pathname: '/service/work-orders/[id]' } as const;
  const convert = ({ customer_id }: ServiceRequest) => {
    if (!customer_id) return record.refuse(t('mobile.svc2.req.err_no_customer'));
    return record.act(
      'convert',
      () => convertRequest({ id, customer_id }),
      (order) => leave(() => router.replace({ ...openOrder, params: { id: order } })),
    );
  };
  const quote = ({ customer_id, customer_name, service_type, description }: ServiceRequest) =>
    router.navigate({
      pathname: '/service/quotations/new',
      params: {
        ...{ request: id, customer: customer_id ?? '', customer_name: customer_name ?? '' },
        ...{ service_type: service_type ?? '', description: description ?? '' },
      },
    });
  return (
    <RecordPage record={record}>
      {(request) => {
        const { status, priority, requested_date, work_order_id } = request;
        return (
          <>
            <Panel>
              <CardTitle>{callerOf(request)}</CardTitle>
              <View style={kit.wrap}>
                <Pill label={reqStatusText(status)} tone={toneOf(REQ_TONE, status)} />
                <Pill label={priorityText(priority)} tone={toneOf(PRIORITY_TONE, priority)} />
              </View>
              <View>
                <Pair label={t('mobile.svc2.wo.customer')} value={request.customer_name} none="hide" />
                <Pair label={t('mobile.svc2.req.contact')} value={request.contact_name} none="hide" />
                <Pair label={t('mobile.svc2.req.phone')} value={request.phone} none="hide" />
                <Pair label={t('mobile.svc2.wo.address')} value={request.address} none="hide" />
                <Pair label={t('mobile.svc2.wo.service_type')} value={request.service_type} none="hide" />
                <Pair
                  label={t('mobile.svc2.req.requested_date')}
                  value={requested_date && fmtDate(requested_date)}
                  none="hide"
                />
                <Pair label={t('mobile.svc2.created')} value={fmtDate(request.created_at)} />
              </View>
              {!!request.description && <Text style={kit.text}>{request.description}</Text>}
            </Panel>
            {work_order_id && (
              <Button
                leads
                icon="clipboard-text-outline"
                label={t('mobile.svc2.req.view_wo')}
                onPress={() => router.navigate({ ...openOrder, params: { id: work_order_id } })}
              />
            )}
            {!work_order_id && hasPerm(claims, 'work_order.create') && (
              <Button
                icon="clipboard-plus-outline"
                label={t('mobile.svc2.req.convert')}
                busy={record.busy === 'convert'}
                onPress={async () => convert(request)}
              />
            )}
            {!work_order_id && request.customer_id && hasPerm(claims, 'service_quotation.manage') && (
              <Button
                leads
                look="soft"
                icon="file-document-edit-outline"
                label={t('mobile.svc2.req.to_quote')}
                onPress={() => quote(request)}
              />
            )}
          </>
        );
      }}
    </RecordPage>
  );
}
