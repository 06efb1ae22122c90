import { useEffect, useRef } from 'react';
import { useTranslation } from 'react-i18next';
import { dropJob, type OutboxJob, orderEditJob, readRefused } from '@/core/outbox';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { Button } from '@/ui/button';
import { Notice } from '@/ui/notice';
import { useFresh } from '@/ui/useFresh';
import { editRefusal } from './errors';

export const whyOf = ({ last_error }: OutboxJob): string => editRefusal(readRefused(last_error ?? ''));

type Props = {
  orderId: string;
  /** It waits no longer: the server has taken or refused it. */
  onGone: () => void;
};

/** Tells that a change of the order is still on this phone, or why the server has not taken it. */
export function QueuedEdit({ orderId, onGone }: Props) {
  const { t } = useTranslation();
  const { data: job, setData, reload } = useFresh(() => orderEditJob(orderId), { question: orderId });
  useEffect(() => useSyncStore.subscribe(() => reload()), [reload]); // it counts anew whenever a write has been sent or refused
  const state = job?.status;
  const was = useRef(state);
  useEffect(() => {
    if (was.current && state !== was.current) onGone();
    was.current = state;
  }, [state, onGone]);
  if (!job) return null;
  if (job.status === 'pending') {
    return <Notice tone="orange" icon="cloud-upload-outline" text={t('mobile.field.order_queued')} />;
  }
  const drop = async () => {
    await dropJob(job.id);
    setData(null);
    refreshSyncCounts().catch(() => {});
  };
  return (
    <Notice tone="red" icon="sync-alert" text={t('mobile.field.order_queue_failed', { error: whyOf(job) })}>
      <Button size="s" look="line" tone="red" label={t('mobile.field.order_queue_drop')} onPress={drop} />
    </Notice>
  );
}
