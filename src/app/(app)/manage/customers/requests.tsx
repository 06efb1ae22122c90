import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorIn } from '@/ui/errors';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { TextSheet } from '@/ui/textSheet';
import { useFresh } from '@/ui/useFresh';
import { useRowAction } from '@/ui/useRecord';
import { RequestCard } from '@/workspaces/customers/request/requestCard';
import {
  type CustomerRequest,
  fetchCustomerRequestList,
  REQUEST_STATES,
  type RequestState,
  rejectCustomerRequest,
} from '@/workspaces/customers/requests';

const rejectError = errorIn('so.aq.err_');

type RowProps = {
  request: CustomerRequest;
  open: boolean;
  decides: boolean;
  onToggle: () => void;
  reload: () => unknown;
};

function RequestRow({ request, open, decides, onToggle, reload }: RowProps) {
  const { t } = useTranslation();
  const router = useRouter();
  const { busy, act } = useRowAction(reload, { title: request.name, errorText: rejectError, row: request });
  const [asks, setAsks] = useState(false);
  const reject = (reason: string) => {
    setAsks(false);
    return act('reject', () => rejectCustomerRequest(request.id, reason));
  };
  return (
    <>
      <RequestCard
        request={request}
        open={open}
        onToggle={onToggle}
        onCustomer={(id) => router.navigate({ pathname: '/manage/customers/[id]', params: { id } })}
        busy={busy !== null}
        onReject={decides ? () => setAsks(true) : undefined}
        onApprove={() =>
          router.navigate({
            pathname: '/manager/approval/[type]/[id]',
            params: { type: 'customer_request', id: request.id },
          })
        }
      />
      <TextSheet
        visible={asks}
        title={t('custreq.reject')}
        placeholder={t('custreq.reject_placeholder')}
        confirm={t('custreq.reject')}
        danger
        onSubmit={reject}
        onClose={() => setAsks(false)}
        max={500}
      />
    </>
  );
}

export default function CustomerRequests() {
  const { t } = useTranslation();
  const decides = useAuthStore((session) => hasPerm(session.claims, 'customers.requests.approve'));
  const [tab, setTab] = useState<RequestState>('pending');
  const { data, error, refreshing, reload } = useFresh(() => fetchCustomerRequestList(tab), { question: tab });
  const [openId, setOpenId] = useState<string | null>(null);
  return (
    <ListFrame
      items={data}
      keyOf={(one) => one.id}
      row={(one) => (
        <RequestRow
          request={one}
          open={one.id === openId}
          decides={decides}
          onToggle={() => setOpenId(one.id === openId ? null : one.id)}
          reload={reload}
        />
      )}
      error={data?.length ? null : error}
      empty={t('custreq.empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <Text style={kit.muted}>{t('custreq.hint')}</Text>
          <FilterChips
            options={REQUEST_STATES.map((key) => ({ key, label: t(`custreq.status.${key}`) }))}
            value={tab}
            onChange={(state) => {
              setTab(state);
              setOpenId(null);
            }}
          />
        </>
      }
    />
  );
}
