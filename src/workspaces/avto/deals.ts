import type { Amount } from '@/core/amount';
import { api, del, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { lookNow, pressedForm, pressedIn } from '@/core/sendOnce';
import { fetchLead, type NamedCar } from './leads';
import type { DealStatus, DocKey, PaymentKind } from './salesKit';
import { type AvtoCar, fetchVehicle } from './vehicles';

const PATH = '/avto/deals';
const pathOf = (id: string, end = '') => `${PATH}/${pathId(id)}${end}`;

/** A deal as the list has it. */
export type ListedDeal = {
  id: string;
  doc_no: string;
  status: DealStatus;
  vehicle: NamedCar | null;
  customer: { name: string | null } | null;
  created_at: string;
  price: Amount;
  approval_status: string | null;
  balance: Amount;
};

export type DealPayment = {
  id: string;
  kind: PaymentKind | 'deposit' | 'trade_in';
  amount: Amount;
  status: 'planned' | 'received' | 'refunded';
  /** The bank or the leasing company. */
  provider: string | null;
  months: number | null;
  received_at: string | null;
};
export type DealExtra = { id: string; name: string; qty: Amount; price: Amount };
export type TradeInCar = NamedCar & { vin: string };

export type AvtoDeal = {
  id: string;
  doc_no: string;
  status: DealStatus;
  vehicle: (NamedCar & { vin_tail: string }) | null;
  customer: { name: string | null; phone: string | null } | null;
  salesperson: string | null;
  created_at: string;
  lead_id: string | null;
  list_price: Amount;
  discount: Amount;
  price: Amount;
  /** `balance`: what is still open. The car is handed over once it is 0 or less. */
  totals: { extras: Amount; total: Amount; covered: Amount; balance: Amount };
  margin?: { cost: Amount; margin: Amount; margin_pct: number | null } | null;
  warranty_months: number | null;
  warranty_km: number | null;
  trade_in: TradeInCar | null;
  trade_in_value: Amount | null;
  /** "pending" while the owner has not decided, "rejected" once he has refused. */
  approval_status: string | null;
  approval: { id: string; kind?: string | null; decision_note: string | null } | null;
  payments: DealPayment[];
  extras: DealExtra[];
  documents: Partial<Record<DocKey, 'done' | 'pending'>>;
  delivered_at: string | null;
  cancel_reason: string | null;
  deposit_kept: boolean;
};

export type DealFilter = { q?: string; statuses?: readonly DealStatus[] };
export const fetchDeals = ({ q = '', statuses = [] }: DealFilter = {}, signal?: AbortSignal) =>
  api<ListedDeal[]>(PATH + query({ q: q.trim(), status: statuses }), { signal });
export const fetchDeal = (id: string, signal?: AbortSignal) => api<AvtoDeal>(pathOf(id), { signal });

export type NewDeal = {
  vehicle_id: string;
  lead_id: string | null;
  name: string | null;
  phone: string | null;
  /** Null: the car's list price. */
  price: string | null;
  trade_in: {
    vin: string;
    make: string;
    model: string;
    year: number | null;
    mileage_km: number | null;
    value: string;
  } | null;
  warranty_months: number | null;
  warranty_km: number | null;
  approval_note: string | null;
};
export const createDeal = createsRecord({
  kind: 'avto_deal',
  of: ({ lead_id }: NewDeal) => lead_id ?? 'drafts',
  list: async (of, signal): Promise<{ id: string; doc_no: string }[]> =>
    of === 'drafts' ? fetchDeals({ statuses: ['draft'] }, signal) : (await fetchLead(of, signal)).deals,
  same: async ({ id }, { vehicle_id, phone, price, trade_in }, signal) => {
    const [deal, car] = await Promise.all([fetchDeal(id, signal), fetchVehicle(vehicle_id, signal)]);
    return (
      deal.vehicle?.vin_tail === car.vin_tail &&
      (!phone || deal.customer?.phone === phone) &&
      Number(deal.price) === Number(price ?? deal.list_price) &&
      (deal.trade_in?.vin ?? null) === (trade_in?.vin ?? null) &&
      Number(deal.trade_in_value ?? 0) === Number(trade_in?.value ?? 0)
    );
  },
  send: (body, signal) => post<{ id: string }>(PATH, body, { signal }),
});

export type CarPrices = Pick<AvtoCar, 'list_price' | 'min_price'>;
/**
 * Opens a sale on the prices that the buyer was told: `seen`, where they are known. Have they changed since, `onChanged` gets
 * the new ones and nothing is sent; but a sale whose answer was lost is found.
 */
export async function createDealAsSeen(body: NewDeal, seen: CarPrices | null, onChanged: (now: AvtoCar) => void) {
  const form = pressedForm() ?? {};
  if (seen) {
    const { list_price, min_price } = seen;
    const now = await lookNow((signal) => fetchVehicle(body.vehicle_id, signal));
    if (!sameFields(now, { min_price, ...(body.price === null && { list_price }) })) {
      onChanged(now);
      return pressedIn(form, () => createDeal(body), true);
    }
  }
  return pressedIn(form, () => createDeal(body));
}

// ---------------------------------------------------------------- what is done with a deal

// The server answers with the deal, or with something else: the card then reads it again.

const fetchPayments = async (deal: string, signal: AbortSignal) => (await fetchDeal(deal, signal)).payments;
const fetchExtras = async (deal: string, signal: AbortSignal) => (await fetchDeal(deal, signal)).extras;

type Deposit = { id: string; amount: string; method: 'cash' | 'card' };
const deposit = createsRecord({
  kind: 'avto_deposit',
  decides: true, // seller and cashier write into one deal
  of: ({ id }: Deposit) => id,
  list: fetchPayments,
  same: ({ kind, amount }, sent) => kind === 'deposit' && Number(amount) === Number(sent.amount),
  name: () => '',
  send: ({ id, amount, method }, signal) => post<unknown>(pathOf(id, '/deposit'), { amount, method }, { signal }),
});
export const takeDeposit = (id: string, amount: string, method: 'cash' | 'card') => deposit({ id, amount, method });

export type NewPayment = {
  kind: PaymentKind;
  amount: string;
  provider: string | null;
  months: number | null;
  received: boolean;
};
const pay = createsRecord({
  kind: 'avto_deal_payment',
  decides: true,
  of: ({ id }: { id: string; body: NewPayment }) => id,
  list: fetchPayments,
  same: (there, { body: { received, ...sent } }) =>
    sameFields(there, { ...sent, status: received ? 'received' : 'planned' }),
  name: () => '',
  send: ({ id, body }, signal) => post<unknown>(pathOf(id, '/payments'), body, { signal }),
});
export const addDealPayment = (id: string, body: NewPayment) => pay({ id, body });

type Part = { id: string; deal: string };
const receive = changesState({
  kind: 'avto_payment_received',
  decides: true,
  of: (payment: Part) => payment,
  read: async ({ id, deal }, signal) => (await fetchPayments(deal, signal)).find((one) => one.id === id) ?? null,
  reached: (there) => there?.status === 'received',
  send: ({ id, deal }, signal) => post<unknown>(pathOf(deal, `/payments/${pathId(id)}/received`), {}, { signal }),
});
export const paymentReceived = (deal: string, payment: string) => receive({ id: payment, deal });

const removes = (part: 'payments' | 'extras', list: (deal: string, signal: AbortSignal) => Promise<{ id: string }[]>) =>
  changesState({
    kind: `avto_deal_${part}_deletion`,
    decides: false,
    of: (one: Part) => one,
    read: async ({ id, deal }, signal) => (await list(deal, signal)).find((one) => one.id === id) ?? null,
    reached: (there) => there === null,
    send: ({ id, deal }, signal) => del<unknown>(pathOf(deal, `/${part}/${pathId(id)}`), undefined, { signal }),
  });
const removePayment = removes('payments', fetchPayments);
const removeExtra = removes('extras', fetchExtras);
export const deleteDealPayment = (deal: string, payment: string) => removePayment({ id: payment, deal });
export const deleteDealExtra = (deal: string, extra: string) => removeExtra({ id: extra, deal });

type NewExtra = { id: string; name: string; price: string };
const sell = createsRecord({
  kind: 'avto_deal_extra',
  decides: true,
  of: ({ id }: NewExtra) => id,
  list: fetchExtras,
  same: (there, { name, price }) => sameFields(there, { name, price }),
  send: ({ id, name, price }, signal) => post<unknown>(pathOf(id, '/extras'), { name, price, qty: '1' }, { signal }),
});
export const addDealExtra = (id: string, name: string, price: string) => sell({ id, name, price });

type Paper = { id: string; doc: DocKey; done: boolean };
const tick = changesState({
  kind: 'avto_deal_document',
  decides: false,
  of: ({ id }: Paper) => id,
  read: fetchDeal,
  reached: (there, { doc, done }) => !!there && (there.documents[doc] === 'done') === done,
  send: ({ id, doc, done }, signal) => post<unknown>(pathOf(id, '/documents'), { doc, done }, { signal }),
});
export const setDealDocument = (id: string, doc: DocKey, done: boolean) => tick({ id, doc, done });

export const deliverDeal = changesState({
  kind: 'avto_delivery',
  decides: true,
  of: (id: string) => id,
  read: fetchDeal,
  reached: (there) => there?.status === 'delivered',
  send: (id, signal) => post<unknown>(pathOf(id, '/deliver'), {}, { signal }),
});

type Cancellation = { id: string; reason: string; keep_deposit: boolean };
const cancel = changesState({
  kind: 'avto_deal_cancellation',
  decides: true,
  of: ({ id }: Cancellation) => id,
  read: fetchDeal,
  reached: (there, { reason, keep_deposit }) =>
    there?.status === 'cancelled' && there.deposit_kept === keep_deposit && there.cancel_reason === reason,
  send: ({ id, ...body }, signal) => post<unknown>(pathOf(id, '/cancel'), body, { signal }),
});
export const cancelDeal = (id: string, reason: string, keepDeposit: boolean) =>
  cancel({ id, reason, keep_deposit: keepDeposit });

// ---------------------------------------------------------------- its papers

export type AvtoDealPrint = {
  doc_no: string;
  seller: { name: string } | null;
  customer: { name: string | null; phone: string | null } | null;
  vehicle_full:
    | (NamedCar & { vin: string; colour: string | null; engine: string | null; mileage_km: number | null })
    | null;
  price: Amount;
  totals: { total: Amount };
  payments: Pick<DealPayment, 'kind' | 'provider' | 'amount' | 'status'>[];
  trade_in: TradeInCar | null;
  trade_in_value: Amount | null;
  warranty_months: number | null;
  warranty_km: number | null;
};
export const fetchDealPrint = (id: string, signal?: AbortSignal) =>
  api<AvtoDealPrint>(pathOf(id, '/print'), { signal });
