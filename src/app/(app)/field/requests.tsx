import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { useFresh } from '@/ui/useFresh';
import { useParams } from '@/ui/useParams';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { INBOX_KINDS, type InboxItem, type InboxKind, useFieldInbox } from '@/workspaces/field/inbox';
import { forgetArrived } from '@/workspaces/field/newCustomer';
import { InboxRow } from '@/workspaces/field/request/inboxRow';
import { UnsentRequests } from '@/workspaces/field/request/unsentRequests';

const TABS = ['all', 'pending', 'rejected', 'approved'] as const;
type Tab = (typeof TABS)[number];

/** What the agent has asked of the office, and what became of it. */
export default function FieldRequests() {
  const { t } = useTranslation();
  const { status } = useParams<{ status?: string }>();
  const [tab, setTab] = useState<Tab>(TABS.find((one) => one === status) ?? 'all');
  const [kind, setKind] = useState<InboxKind | null>(null);
  const items = useFieldInbox((store) => store.items);
  const refresh = useFieldInbox((store) => store.refresh);
  const unsent = useUnsentJobs('create_customer_request');
  const {
    data: asked,
    busy,
    refreshing,
    reload,
  } = useFresh(
    async () => {
      await Promise.all([refresh(), forgetArrived().catch(() => {})]);
      return true;
    },
    { watch: unsent.map(({ id }) => id).join() }, // what has left the phone is in the office's list now
  );

  const ofKind = items?.filter((item) => !kind || item.kind === kind) ?? [];
  const inTab = (of: Tab) => (item: InboxItem) => of === 'all' || item.status === of;
  const showsUnsent = (tab === 'all' || tab === 'pending') && (!kind || kind === 'customer');
  return (
    <ListFrame
      items={items && ofKind.filter(inTab(tab))}
      keyOf={(item) => `${item.kind} ${item.id}`}
      row={(item) => <InboxRow item={item} />}
      error={asked && !items && !busy ? t('mobile.mgmt.load_failed') : null}
      empty={t('mobile.field.rq_empty')}
      refreshing={refreshing}
      onRefresh={() => reload(true)}
      head={
        <>
          <ChipSet
            tabs
            scroll
            look="tint"
            options={TABS}
            value={tab}
            onChange={setTab}
            labelOf={(one) => `${t(`mobile.field.rt_${one}`)} ${ofKind.filter(inTab(one)).length}`}
          />
          <ChipSet
            scroll
            look="pill"
            options={INBOX_KINDS}
            value={kind ?? undefined}
            onChange={(one) => setKind(one === kind ? null : one)}
            labelOf={(one) => t(`mobile.field.kind_${one}`)}
          />
          {showsUnsent && <UnsentRequests jobs={unsent} />}
        </>
      }
    />
  );
}
