import { useRouter } from 'expo-router';
import { useTranslation } from 'react-i18next';
import { Unsent } from '@/ui/unsent';
import { useUnsentJobs } from '@/ui/useUnsentJobs';
import { whyOf } from '@/workspaces/sales/queuedEdit';

/** Changes of orders that the server has refused: the customer would get what was ordered before. */
export function RefusedEdits() {
  const { t } = useTranslation();
  const router = useRouter();
  const refused = useUnsentJobs('order_edit').filter((job) => job.status === 'failed');
  return refused.map((job) => {
    const { order_id: id, kept } = JSON.parse(job.payload);
    return (
      <Unsent
        key={job.id}
        title={kept?.about}
        text={t('mobile.field.order_queue_failed', { error: whyOf(job) })}
        action={{
          label: t('delivery.open_order'),
          onPress: () => router.navigate({ pathname: '/field/orders/[id]', params: { id } }),
        }}
      />
    );
  });
}
