import { isRefusal } from '@/core/api';
import { dropJob, enqueueJob, type OutboxJob, unsyncedJobs } from '@/core/outbox';
import { drainOutbox } from '@/core/sync';
import { refreshSyncCounts, useSyncStore } from '@/core/syncStore';
import { timeLimit } from '@/core/timeLimit';
import { randomUUID } from '@/platform/device';
import { type CustomerRequestInput, createCustomerRequest, fetchMyCustomerRequests } from './requests';

const SEND = 15_000;
const KIND = 'create_customer_request';

/** The number as the server wants it, with "+" and the country; null when digits are missing. */
export function normalPhone(typed: string): string | null {
  const text = typed.trim();
  const digits = text.replace(/\D/g, '');
  if (digits.length < 9) return null;
  const whole = text.startsWith('+');
  if (whole && !digits.startsWith('994')) return `+${digits}`;
  // Without the country, 99 is an operator of its own: 99 450 12 34.
  const own = whole || digits.length > 9 ? digits.replace(/^994/, '') : digits;
  return `+994${own.replace(/^0/, '')}`;
}

async function keep(request: CustomerRequestInput): Promise<null> {
  await enqueueJob(randomUUID(), KIND, request);
  refreshSyncCounts().catch(() => {});
  return null;
}

/**
 * Asks for a new customer: at once, or when there is a network again (null). Throws a refusal, and
 * when the phone can't keep the request either. Nothing has come of it then.
 */
export async function requestCustomer(request: CustomerRequestInput) {
  if (!useSyncStore.getState().online) return keep(request);
  try {
    const answer = await timeLimit(SEND, (signal) => createCustomerRequest(request, signal));
    drainOutbox().catch(() => {}); // what waited for a network may go now
    return answer;
  } catch (e) {
    if (isRefusal(e)) throw e;
    return keep(request);
  }
}

type Known = { name?: string | null; phone?: string | null; address?: string | null; status: string };
const same = (a?: string | null, b?: string | null) => (a ?? '').trim() === (b ?? '').trim();

/** The office has this request already: only its answer had been lost, or the agent has sent it again. */
export const hasArrived = (request: Partial<CustomerRequestInput>, mine: readonly Known[]) =>
  mine.some(
    (one) =>
      one.status !== 'rejected' &&
      same(one.name, request.name) &&
      same(one.phone, request.phone) &&
      same(one.address, request.address),
  );

/** The same, asked of the server about a queued request that it has refused. */
export const requestIsSettled = async (request: object) => hasArrived(request, await fetchMyCustomerRequests());

export function requestOf({ payload }: OutboxJob): Partial<CustomerRequestInput> {
  try {
    return JSON.parse(payload) ?? {};
  } catch {
    return {};
  }
}

/** Takes refused requests off the phone that the office has all the same. */
export async function forgetArrived() {
  const refused = (await unsyncedJobs(KIND)).filter(({ status }) => status === 'failed');
  if (refused.length === 0) return;
  const mine = await fetchMyCustomerRequests();
  const arrived = refused.filter((job) => hasArrived(requestOf(job), mine));
  for (const { id } of arrived) await dropJob(id);
  if (arrived.length > 0) await refreshSyncCounts();
}
