import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { Text } from 'react-native';
import { hasPerm, useAuthStore } from '@/core/session';
import { ReasonSheet } from '@/ui/cards';
import { tell } from '@/ui/dialog';
import { errorIn } from '@/ui/errors';
import { ListFrame } from '@/ui/listFrame';
import { FilterChips } from '@/ui/listKit';
import { kit } from '@/ui/styles';
import { useAction } from '@/ui/useAction';
import { useFresh } from '@/ui/useFresh';
import { RequestCard } from '@/workspaces/customers/request/requestCard';
import {
  type CustomerRequest,
  fetchCustomerRequestList,
  REQUEST_STATES,
  type RequestState,
  rejectCustomerRequest,
} from '@/workspaces/customers/requests';

const rejectError = errorIn('so.aq.err_');

export default function CustomerRequests() {
  const { t } = useTranslation();
  const router = useRouter();
  const decides = useAuthStore((session) => hasPerm(session.claims, 'customers.requests.approve'));
  const [tab, setTab] = useState<RequestState>('pending');
  const { data, error, refreshing, reload } = useFresh(() => fetchCustomerRequestList(tab), { question: tab });
  const [openId, setOpenId] = useState<string | null>(null);
  const [rejecting, setRejecting] = useState<CustomerRequest | null>(null);
  const { busy, run } = useAction();

  const reject = async (reason: string) => {
    if (!rejecting) return;
    await run('reject', () => rejectCustomerRequest(rejecting.id, reason).catch((e) => tell(rejectError(e, 'reject'))));
    setRejecting(null);
    reload();
  };
  const toCustomer = (id: string) => router.navigate({ pathname: '/manage/customers/[id]', params: { id } });
  return (
    <>
      <ListFrame
        items={data}
        keyOf={(one) => one.id}
        row={(one) => (
          <RequestCard
            request={one}
            open={one.id === openId}
            onToggle={() => setOpenId(one.id === openId ? null : one.id)}
            onCustomer={toCustomer}
            busy={busy !== null}
            onReject={decides ? () => setRejecting(one) : undefined}
            onApprove={() =>
              router.navigate({
                pathname: '/manager/approval/[type]/[id]',
                params: { type: 'customer_request', id: one.id },
              })
            }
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
      <ReasonSheet
        visible={rejecting !== null}
        title={t('custreq.reject')}
        placeholder={t('custreq.reject_placeholder')}
        confirmLabel={t('custreq.reject')}
        danger
        busy={busy !== null}
        onConfirm={reject}
        onClose={() => setRejecting(null)}
      />
    </>
  );
}
