import type { Href } from 'expo-router';
import type { Amount } from '@/core/amount';
import { ApiError } from '@/core/api';
import { MAYBE_BOOKED, type OutboxJob, type Refused, readRefused } from '@/core/outbox';
import { i18n } from '@/i18n/i18n';
import { anyError } from './errors';
import { joined, money, unbroken } from './format';

/** What a queued write says of itself when the server has not taken it. */
export type Told = {
  /** What it is, such as "Satış". */
  name: string;
  sum?: Amount | null;
  /** Why, where the server's own words don't do. */
  reason?: string;
  /** What else has to be known to enter it by hand. */
  more?: (string | false | null | undefined)[];
  /** Once refused, it would be refused again: it stays only until somebody has read of it. */
  isOver?: boolean;
  /** What else can be done about it, such as opening the order. */
  action?: { label: string; opens: Href };
};
/** By the kind of the write. The payload is what the workspace has queued. What only doesn't get through is "pending". */
export type Kinds = Record<string, (payload: never, refused: Refused, status: OutboxJob['status']) => Told>;

/** Why a queued write was refused, in the words that a workspace has for failures. What is stored as a text stays as it is. */
export const refusalText = (refused: Refused, wording: (e: unknown) => string = anyError): string =>
  typeof refused === 'string'
    ? refused
    : wording(new ApiError(409, String(refused.message ?? refused.code), '', refused));

const isMaybe = (refused: Refused) => typeof refused !== 'string' && refused.code === MAYBE_BOOKED;

/** A queued write in words. */
export function tellJob(kinds: Kinds, job: OutboxJob) {
  const refused = readRefused(job.last_error ?? '');
  const { kept, ...payload } = JSON.parse(job.payload);
  const told: Told = kinds[job.kind]?.(payload as never, refused, job.status) ?? {
    name: i18n.t('mobile.ui.unsent_other'),
  };
  const sum = told.sum ?? (kept?.taken || null);
  const maybe = isMaybe(refused);
  return {
    ...told,
    id: job.id,
    isRefused: job.status === 'failed',
    isOver: told.isOver && job.status === 'failed', // what has only failed to get through still waits
    title: unbroken(joined(told.name, kept?.about, sum != null && money(sum))),
    maybe,
    reason: maybe ? i18n.t('mobile.common.booked.maybe') : (told.reason ?? refusalText(refused)),
  };
}
