import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { fetchCashLocations } from '@/core/company/moneyPlaces';
import { pathId } from '@/core/paths';
import { isBadMoney, numberOf } from '@/ui/numbers';

export type CourierCashState = {
  name: string | null;
  phone: string | null;
  cash_on_hand: Amount;
  cash_since_close: Amount;
  card_since_close: Amount;
  last_close: { at: string; amount: Amount; expected: Amount } | null;
  orders: {
    id: string;
    doc_no: string;
    customer_name: string | null;
    paid_with: 'cash' | 'card' | null;
    delivered_at: string;
    sales_order_doc_no: string | null;
    receipt_no: string | null;
    cash: Amount;
    card: Amount;
  }[];
  desks: Desk[];
  goods: { name: string; qty: Amount }[];
  returns_not_restocked: number;
};
export type Desk = { id: string; name: string };
export type CloseDayResult = {
  expected: Amount;
  received: Amount;
  /** What stays on the courier. */
  cash_on_hand: Amount;
  /** Null when the answer was lost. */
  restocked_orders: number | null;
};

const courier = (id: string) => `/delivery/couriers/${pathId(id)}`;
export const fetchCourierCash = (id: string, signal?: AbortSignal) =>
  api<CourierCashState>(`${courier(id)}/cash`, { signal });

type Close = { courier: string; amount: string; note?: string; cash_location_id: string | null };
const close = createsRecord({
  kind: 'courier_close',
  decides: true,
  of: (input: Close) => input.courier,
  // Each close leaves its time on the courier.
  list: async (id, signal) => {
    const { last_close, cash_on_hand } = await fetchCourierCash(id, signal);
    return last_close ? [{ id: last_close.at, ...last_close, cash_on_hand }] : [];
  },
  same: (last, { amount }) => Number(last.amount) === Number(amount),
  send: ({ courier: id, ...body }, signal) => post<CloseDayResult>(`${courier(id)}/close-day`, body, { signal }),
});
/** Takes over the courier's cash; without a desk it goes to the warehouse's. */
export async function closeCourierDay(
  courier: string,
  amount: string,
  note: string | undefined,
  cash_location_id: string | null,
): Promise<CloseDayResult> {
  const answer = await close({ courier, amount, note, cash_location_id });
  if ('received' in answer) return answer;
  return { ...answer, received: answer.amount, restocked_orders: null };
}

/** The company's own place for the cash that is still with the couriers. */
const ON_COURIERS = 'Kuryerlərdəki nağd pul';
const DESKS = ['drawer', 'safe', 'petty_cash'];
/** Where a courier can hand his cash in. */
export const fetchCloseDesks = async (): Promise<Desk[]> =>
  (await fetchCashLocations()).filter(
    ({ active, kind, name }) => active && DESKS.includes(kind) && name !== ON_COURIERS,
  );

/** Whether the typed amount can be taken over. */
export const canClose = (typed: string): boolean =>
  typed.trim() !== '' && !isBadMoney(typed) && numberOf(typed, 0, -1) >= 0;
