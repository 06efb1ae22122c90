import { useState } from 'react';
import { useTranslation } from 'react-i18next';
import { KeyboardRoom } from '@/platform/keyboard';
import { ChipSet } from '@/ui/chipSet';
import { ListFrame } from '@/ui/listFrame';
import { kit } from '@/ui/styles';
import { useFresh } from '@/ui/useFresh';
import { fetchApprovals } from '@/workspaces/avto/approvals';
import { AvtoTabs } from '@/workspaces/avto/avtoTabs';
import { avtoErr } from '@/workspaces/avto/errors';
import { ApprovalCard } from '@/workspaces/avto/sale/approvalCard';

const FILTERS = ['pending', 'approved', 'rejected'] as const;

/** What the salespeople ask the owner, and what he has said. */
export default function AvtoApprovals() {
  const { t } = useTranslation();
  const [status, setStatus] = useState<(typeof FILTERS)[number]>('pending');
  const [pending, setPending] = useState(0);
  const [reasons, setReasons] = useState<Record<string, string>>({}); // by request: its card may scroll away
  const fetchPending = async () => {
    const found = await fetchApprovals();
    setPending(found.length);
    return found;
  };
  const isPending = status === 'pending';
  const list = useFresh(isPending ? fetchPending : () => fetchApprovals(status), {
    question: status,
    errorText: avtoErr,
  });
  const count = useFresh(isPending ? null : fetchPending, { question: status, errorText: avtoErr });
  const reload = (pull?: boolean) => Promise.all([list.reload(pull), count.reload()]);
  return (
    <KeyboardRoom style={kit.page}>
      <ListFrame
        items={list.data}
        keyOf={(one) => one.id}
        row={(one) => (
          <ApprovalCard
            approval={one}
            reason={reasons[one.id] ?? ''}
            onReason={(reason) => setReasons((all) => ({ ...all, [one.id]: reason }))}
            reload={reload}
          />
        )}
        error={list.error ?? count.error}
        errorAbove
        empty={t('salesA.no_approvals')}
        refreshing={list.refreshing}
        onRefresh={() => reload(true)}
        head={
          <>
            <AvtoTabs active="approvals" pending={pending} />
            <ChipSet
              look="segment"
              tabs
              options={FILTERS}
              value={status}
              onChange={setStatus}
              labelOf={(one) => t(`salesA.as_${one}`)}
            />
          </>
        }
      />
    </KeyboardRoom>
  );
}
