import type { Amount } from '@/core/amount';
import { ApiError, api, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { i18n, textOf } from '@/i18n/i18n';
import { businessToday } from '@/ui/days';
import { detailOf } from '@/ui/errors';
import { bakuDay } from '@/ui/format';
import { roundMoney } from '@/ui/numbers';
import type { KassaBank } from './payments';

type Place = { id: string; name: string };

/** Money on its way from one place to another, until the receiver has said yes. */
export type CashTransfer = {
  id: string;
  doc_no?: string | null;
  from: Place;
  to: Place;
  amount: Amount;
  note?: string | null;
  created_at: string;
};

export type KassaMovement = {
  id?: string;
  /** "payment", or a transfer. */
  kind: string;
  status?: string | null;
  title: string;
  at: string;
  /** Below 0 it has left the kassa. */
  amount: Amount;
};

/** The cash box that the agent's collections go into; an agent may have none. */
export type KassaState = {
  kassa:
    | (Place & {
        balance: Amount;
        /** What is free to be sent. */
        available: Amount;
        pending_out: Amount;
        collected_today: Amount;
        sent_today: Amount;
      })
    | null;
  pending: CashTransfer[];
  /** Today's, as the server orders them. */
  movements: KassaMovement[];
  targets: (Place & { group: 'kassa' | 'expeditor' | 'bank' })[];
  banks?: KassaBank[];
};

export type Decision = 'accept' | 'reject' | 'cancel';

export const fetchMyKassa = (signal?: AbortSignal) => api<KassaState>('/field/kassa', { signal });

export type CashInput = { to_location_id: string; amount: string; note: string | null };
type Sent = { id: string; amount: number; to: string | null; name?: string; due?: boolean };

/**
 * What has left the kassa: what still waits for its receiver, and what was accepted already. An accepted one does not say
 * which transfer it was, so those of an amount are counted, and the numbers of those that wait are taken already.
 */
function sentFrom({ kassa, pending, movements }: KassaState): Sent[] {
  const waiting = pending
    .filter(({ from }) => from.id === kassa?.id)
    .map(({ id, amount, to }) => ({ id, amount: Number(amount), to: to.id, name: to.name }));
  const accepted = movements
    .filter(({ kind, status, amount }) => kind !== 'payment' && status !== 'pending' && Number(amount) < 0)
    .map(({ amount }) => ({ amount: -Number(amount), to: null }));
  const counts = new Map<number, number>();
  const counted = [...accepted, ...waiting.map(({ amount }) => ({ amount, to: null, due: true }))].map((one) => {
    const count = (counts.get(one.amount) ?? 0) + 1;
    counts.set(one.amount, count);
    return { ...one, id: `${one.amount} ${count}` };
  });
  return [...waiting, ...counted];
}

export const sendCash = createsRecord({
  kind: 'kassa_transfer',
  of: (_: CashInput) => 'kassa',
  list: async (_, signal) => sentFrom(await fetchMyKassa(signal)),
  by: ({ due }) => (due ? 'nobody yet' : null), // the number held for one that waits is no new transfer
  same: (sent, input) =>
    roundMoney(sent.amount) === Number(input.amount) && (sent.to === null || sent.to === input.to_location_id),
  send: (input, signal) => post<CashTransfer>('/cash/transfers', input, { signal }),
});

/** For the screen that shows the kassa: a transfer whose answer was lost shows there now, so the next one is another one. */
export async function fetchSettledKassa() {
  const state = await fetchMyKassa(); // first, or old figures would invite to send it again
  return (await sendCash.settle('kassa')) ? fetchMyKassa().catch(() => state) : state;
}

type CashDecision = {
  transfer: Pick<CashTransfer, 'id' | 'amount' | 'from' | 'to' | 'created_at'>;
  action: Decision;
  reason?: string;
};

/** Whether money that no longer waits has moved. It may have been decided on the other side meanwhile. */
const hasMoved = ({ kassa, movements }: KassaState, { from, amount, created_at }: CashDecision['transfer']) => {
  const change = from.id === kassa?.id ? -Number(amount) : Number(amount);
  return movements.some(
    (move) =>
      move.kind !== 'payment' &&
      move.status !== 'pending' &&
      roundMoney(Number(move.amount)) === change &&
      !(Date.parse(move.at) < Date.parse(created_at)),
  );
};

export const decideCash = changesState({
  kind: 'kassa_decision',
  decides: true,
  of: ({ transfer }: CashDecision) => transfer.id,
  read: (_, signal) => fetchMyKassa(signal),
  reached: (state, { transfer, action }) =>
    state !== null &&
    !state.pending.some(({ id }) => id === transfer.id) &&
    // Only today's moves are told: money sent before may have been accepted yesterday, so it does not count as kept.
    (action === 'accept'
      ? hasMoved(state, transfer)
      : !hasMoved(state, transfer) && bakuDay(transfer.created_at) === businessToday()),
  send: ({ transfer, action, reason }, signal) =>
    post<unknown>(`/cash/transfers/${pathId(transfer.id)}/${action}`, reason ? { reason } : {}, { signal }),
});

/** Why a transfer of money or goods has failed. */
export function xferErr(e: unknown): string {
  if (!(e instanceof ApiError)) return e instanceof Error ? e.message : String(e);
  const { message, available } = detailOf(e);
  const text = typeof message === 'string' && message ? message : e.message;
  const key = `mobile.xfer.err.${e.code}`;
  return e.code && i18n.exists(key) ? textOf(key, { available: available ?? '' }) : text;
}
