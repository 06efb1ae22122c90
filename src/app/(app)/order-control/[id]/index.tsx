import { useEffect } from 'react';
import { useTranslation } from 'react-i18next';
import { canOrderControlAll } from '@/core/push';
import { hasPerm, useAuthStore } from '@/core/session';
import { errorText } from '@/ui/errors';
import { ActionGrid, ActionTile } from '@/ui/hub';
import { RecordPage } from '@/ui/recordPage';
import { useHeader } from '@/ui/useHeader';
import { useParams } from '@/ui/useParams';
import { useRecord } from '@/ui/useRecord';
import { fetchReorderCustomer, markTaskOpened, snoozeReorder } from '@/workspaces/manager/orderControl';
import { ContactButtons } from '@/workspaces/manager/orderControl/contact';
import {
  AlertHistory,
  OrderHistory,
  ReorderFigures,
  StatusCard,
  TaskCard,
} from '@/workspaces/manager/orderControl/customerParts';

const seen = new Set<string>(); // tasks that this phone has marked
const running = new Set<string>();

/** Tells the manager that the task has been seen; once it is told, the customer's record is another. */
function useTaskSeen(task: string | undefined, told: () => void) {
  useEffect(() => {
    if (!task || seen.has(task) || running.has(task)) return;
    running.add(task);
    markTaskOpened(task)
      .then(() => {
        seen.add(task);
        told();
      })
      .catch(() => {}) // the next time it is opened
      .finally(() => running.delete(task));
  }, [task, told]);
}

export default function OrderControlCustomer() {
  const { t } = useTranslation();
  const { id, task, from } = useParams<{ id: string; task?: string; from?: string }>();
  const claims = useAuthStore((s) => s.claims);
  const record = useRecord(() => fetchReorderCustomer(id), {
    question: id,
    errorText: (e) => errorText(e, { none: 'mobile.oc.load_error' }),
  });
  useTaskSeen(task, record.reload);
  useHeader({
    title: record.data?.name ?? '',
    headerBackTitle: from === 'notifications' ? t('mobile.oc.notif_title') : undefined,
  });
  const wake = () => record.act('wake', () => snoozeReorder(id, { days: 0 }), record.setData);

  return (
    <RecordPage record={record}>
      {(customer) => {
        const { open_task, snoozed_until } = customer;
        const to = (form: 'assign' | 'snooze' | 'more') =>
          ({ pathname: `/order-control/[id]/${form}`, params: { id } }) as const;
        return (
          <>
            {open_task && <TaskCard task={open_task} told={open_task.id === task} />}
            <StatusCard customer={customer} />
            <ReorderFigures customer={customer} />
            <ContactButtons customer={customer} />
            <ActionGrid>
              {canOrderControlAll(claims) && (
                <ActionTile icon="account-arrow-right-outline" label={t('mobile.oc.assign')} to={to('assign')} />
              )}
              {hasPerm(claims, 'order_control.postpone') &&
                (snoozed_until ? (
                  <ActionTile
                    icon="bell-ring-outline"
                    label={t('mobile.oc.unsnooze')}
                    onPress={wake}
                    busy={record.busy === 'wake'}
                  />
                ) : (
                  <ActionTile icon="bell-sleep-outline" label={t('mobile.oc.snooze')} to={to('snooze')} />
                ))}
              {hasPerm(claims, 'customers.reorder.edit') && (
                <ActionTile icon="dots-horizontal" label={t('mobile.oc.more')} to={to('more')} />
              )}
            </ActionGrid>
            <OrderHistory customer={customer} />
            <AlertHistory log={customer.alert_log} />
          </>
        );
      }}
    </RecordPage>
  );
}
