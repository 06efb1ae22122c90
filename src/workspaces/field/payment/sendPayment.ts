import { ApiError, isRefusal } from '@/core/api';
import { dropJob, enqueueJob, type Kept, markJobDone } from '@/core/outbox';
import { ToldError } from '@/core/sendOnce';
import { hasPerm, useAuthStore } from '@/core/session';
import { refreshSyncCounts } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { i18n } from '@/i18n/i18n';
import { isConnected } from '@/platform/network';
import { type FieldPayment, type PaymentRow, takePayment } from '../payments';

const SEND = 15_000;

/**
 * Records money that has been taken: on the server, or on the phone until there is a network (null). It is on the phone
 * before it is sent, so that it outlives the app; the server takes each reference once.
 */
export async function sendPayment(payment: FieldPayment, customer?: string): Promise<PaymentRow | null> {
  // Without a network nobody else would refuse it, and the money would never get into the books.
  if (!hasPerm(useAuthStore.getState().claims, 'ar.write')) throw new ToldError(i18n.t('mobile.common.no_right'));
  const { client_ref: id } = payment;
  const kept: Kept = { about: customer };
  const failure = await enqueueJob(id, 'field_payment', { ...payment, kept }).then(
    () => null,
    (e) => ({ e }),
  );
  const settle = async (work: Promise<unknown>) => {
    if (!failure) await work.catch(() => {});
    refreshSyncCounts().catch(() => {});
  };
  const onPhone = (e: unknown) => {
    if (failure) throw e;
    refreshSyncCounts().catch(() => {});
    return null;
  };
  if ((await isConnected().catch(() => null)) === false) return onPhone(failure?.e);
  try {
    const row = await timeLimit(SEND, (signal) => takePayment(payment, signal));
    await settle(markJobDone(id));
    return row;
  } catch (e) {
    const failed = e instanceof ApiError && e.status === 500;
    if (!isRefusal(e) && !failed) return onPhone(e); // a gateway gives up on what may be booked
    await settle(dropJob(id));
    throw e;
  }
}
