import { useRouter } from 'expo-router';
import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { hasPerm, useAuthStore } from '@/core/session';
import { ChipSet } from '@/ui/chipSet';
import { fmtDate, joined, NONE } from '@/ui/format';
import { ListFrame } from '@/ui/listFrame';
import { Notice } from '@/ui/notice';
import { ListRow } from '@/ui/rows';
import { useFresh } from '@/ui/useFresh';
import { fetchPendingPayments } from '@/workspaces/field/payments';
import { KIND, kindOf } from '@/workspaces/manager/approval/kinds';
import {
  APPROVAL_KINDS,
  fetchInbox,
  inboxChanged,
  inboxTotal,
  useApprovalsStore,
} from '@/workspaces/manager/approvals';
import { ManagerTabs } from '@/workspaces/manager/managerTabs';

const CHIPS = ['all', ...APPROVAL_KINDS] as const;

/** One request for the list and for the count that other screens show. */
async function loadInbox() {
  useApprovalsStore.getState().refresh();
  return (await fetchInbox()) ?? null;
}

export default function Approvals() {
  const { t } = useTranslation();
  const router = useRouter();
  const [chosen, setChosen] = useState<(typeof CHIPS)[number]>('all');
  const paysToo = useAuthStore((session) => hasPerm(session.claims, 'payment.approve'));
  const { data: inbox, error, refreshing, reload } = useFresh(loadInbox);
  const payments = useFresh(paysToo ? fetchPendingPayments : null);
  const waiting = payments.error ? 0 : (payments.data?.length ?? 0);

  const countOf = (chip: (typeof CHIPS)[number]) =>
    chip === 'all' ? inboxTotal(inbox ?? undefined) : (inbox?.[KIND[chip].count] ?? 0);
  return (
    <ListFrame
      items={inbox?.items.filter(({ type }) => chosen === 'all' || type === chosen) ?? null}
      keyOf={({ type, id }) => `${type}|${id}`}
      row={({ type, id, title, doc_no, created_at }) => {
        const { icon, tone, label } = kindOf(type);
        return (
          <ListRow
            icon={icon}
            tint={tone}
            title={title || NONE}
            lines={1}
            subtitle={joined(t(label), doc_no, fmtDate(created_at))}
            onPress={() => router.navigate({ pathname: '/manager/approval/[type]/[id]', params: { type, id } })}
          />
        );
      }}
      head={
        <>
          <ManagerTabs active="approvals" count={inbox ? countOf('all') : undefined} />
          <ChipSet
            look="tint"
            options={CHIPS}
            value={chosen}
            onChange={setChosen}
            labelOf={(chip) => joined(t(chip === 'all' ? 'mgrdash.all' : KIND[chip].label), String(countOf(chip)))}
          />
          {waiting > 0 && (
            <Notice
              tone="orange"
              icon="cash-check"
              text={t('mobile.pay.approvals_n', { n: waiting })}
              onPress={() => router.navigate('/field/payment-approvals')}
            />
          )}
          {chosen === 'settlement' && (
            <Notice
              tone="purple"
              icon="scale-balance"
              text={t('cons.sa.title')}
              onPress={() => router.navigate('/manager/approval/settlements')}
            />
          )}
        </>
      }
      error={error}
      errorAbove
      empty={t('mobile.mgr.ap_empty')}
      emptyIcon="check-all"
      refreshing={refreshing}
      onRefresh={() => {
        inboxChanged();
        reload(true);
        payments.reload();
      }}
    />
  );
}
