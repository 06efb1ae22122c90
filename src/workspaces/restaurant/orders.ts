import { create } from 'zustand';
import type { Amount } from '@/core/amount';
import { api, del, post } from '@/core/api';
import { changesState, createsRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { onOtherUser } from '@/core/stored';
import { timeLimit } from '@/core/timeLimit';
import { fmtTime, joined } from '@/ui/format';
import { payTypeText } from './texts';

export const PAYMENT_TYPES = ['cash', 'card', 'credit'] as const;
export type PaymentType = (typeof PAYMENT_TYPES)[number];

export type RestaurantOrderLine = {
  id: string;
  name: string;
  qty: Amount;
  modifiers: { name: string }[];
  /** "added" until it goes to the kitchen, then "sent", "preparing", "ready", "served"; or "voided", "cancelled". */
  status: string;
  /** Given free. */
  comped: boolean;
  line_total: Amount;
};
export type OrderPayment = { id: string; type: string; amount: Amount; tip: Amount; paid_at?: string | null };
export type RestaurantOrder = {
  id: string;
  order_no: string | null;
  /** "dine_in", "takeaway", "delivery", "quick" or "staff_meal". */
  order_mode: string;
  table_code: string | null;
  customer_name: string | null;
  customer_phone: string | null;
  delivery_address: string | null;
  status: string;
  /** "unpaid", "partial" or "paid". */
  payment_status: string;
  /** A guest has placed it by the table's code, and nobody has accepted it yet. */
  needs_acceptance: boolean;
  subtotal: Amount;
  service_charge: Amount;
  total: Amount;
  paid_total: Amount;
  delivery_status: string | null;
  opened_at: string;
  lines: RestaurantOrderLine[];
  payments: OrderPayment[];
};

const PATH = '/restaurant/pos/orders';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

export const fetchOpenOrders = (restaurant_id: string, signal?: AbortSignal) =>
  api<RestaurantOrder[]>(PATH + query({ restaurant_id }), { signal });
export const fetchOrder = (id: string, signal?: AbortSignal) => api<RestaurantOrder>(at(id), { signal });

export type NewOrder = {
  /** Sent again under the same one, it is the same order. */
  client_uuid: string;
  restaurant_id: string;
  order_mode: string;
  table_id?: string;
  customer_name?: string | null;
  customer_phone?: string | null;
  delivery_address?: string | null;
  delivery_fee?: string;
};
const SOON = 20_000; // guests wait, and nothing is lost: the next press sends the same order
export const openOrder = (body: NewOrder) => timeLimit(SOON, (signal) => post<RestaurantOrder>(PATH, body, { signal }));

// ---------------------------------------------------------------- lines

type NewLine = {
  order_id: string;
  menu_item_id: string;
  /** What the item and the chosen options are called: by these a line is found again. */
  name: string;
  modifiers: readonly { id: string; name: string }[];
};
const namesOf = (modifiers: readonly { name: string }[]) =>
  modifiers
    .map(({ name }) => name)
    .sort()
    .join('\n');
/** Of one dish alone: without an answer to it the others go on. */
const dishOn = (order: string, dish: string) => ({ id: `${order} ${dish}`, order, dish });
const FOR_DISH = 10_000; // the guests are waiting
/** One portion. What else a colleague puts on the order meanwhile is not asked about: it can't be this one. */
export const addLine = createsRecord({
  kind: 'restaurant_line',
  limit: FOR_DISH,
  of: ({ order_id, name }: NewLine) => dishOn(order_id, name),
  list: async ({ order, dish }, signal) => (await fetchOrder(order, signal)).lines.filter(({ name }) => name === dish),
  same: (there, { modifiers }) => Number(there.qty) === 1 && namesOf(there.modifiers) === namesOf(modifiers),
  name: ({ name, modifiers }) => [name, ...modifiers.map((one) => one.name)].join(', '),
  decides: true,
  send: ({ order_id, menu_item_id, modifiers }, signal) =>
    post<RestaurantOrder>(
      at(order_id, '/lines'),
      { menu_item_id, qty: '1', modifier_ids: modifiers.map(({ id }) => id) },
      { signal },
    ),
});

type OfLine = { id: string; line_id: string; reason: string };
const lineOf = (order: RestaurantOrder | null, { line_id }: OfLine) => order?.lines.find(({ id }) => id === line_id);
/** Of a line alone: two lines of an order are two matters. */
const place = ({ id, line_id }: OfLine) => ({ id: `${id} ${line_id}`, order: id });
type LinePlace = ReturnType<typeof place>;
const readOrder = ({ order }: LinePlace, signal: AbortSignal) => fetchOrder(order, signal);

const remove = changesState({
  kind: 'restaurant_line_removal',
  decides: false,
  of: place,
  read: readOrder,
  reached: (there, input: OfLine) => there !== null && !lineOf(there, input),
  send: ({ id, line_id }, signal) => del<RestaurantOrder>(at(id, `/lines/${pathId(line_id)}`), undefined, { signal }),
});
const voiding = changesState({
  kind: 'restaurant_line_void',
  decides: true,
  of: place,
  read: readOrder,
  reached: (there, input: OfLine) => lineOf(there, input)?.status === 'voided',
  send: ({ id, line_id, reason }, signal) =>
    post<RestaurantOrder>(at(id, `/lines/${pathId(line_id)}/void`), { reason }, { signal }),
});
const comping = changesState({
  kind: 'restaurant_line_comp',
  decides: true,
  of: place,
  read: readOrder,
  reached: (there, input: OfLine) => lineOf(there, input)?.comped === true,
  send: ({ id, line_id, reason }, signal) =>
    post<RestaurantOrder>(at(id, `/lines/${pathId(line_id)}/comp`), { reason }, { signal }),
});
type Changed = Promise<RestaurantOrder>;
/** Takes out what has not gone to the kitchen. */
export const removeLine = (id: string, line_id: string) => remove({ id, line_id, reason: '' }) as Changed;
export const voidLine = (id: string, line_id: string, reason: string) => voiding({ id, line_id, reason }) as Changed;
export const compLine = (id: string, line_id: string, reason: string) => comping({ id, line_id, reason }) as Changed;

// ---------------------------------------------------------------- the order moves on

/** Nothing more is done with it. */
export const isFinished = ({ status }: Pick<RestaurantOrder, 'status'>) =>
  ['closed', 'cancelled', 'voided'].includes(status);
export const isUnsent = ({ status }: Pick<RestaurantOrderLine, 'status'>) => status === 'added';

const STEPS = {
  accept: (there: RestaurantOrder) => !there.needs_acceptance,
  send: (there: RestaurantOrder) => !there.lines.some(isUnsent),
  'staff-meal': isFinished,
  close: isFinished,
};
type Step = keyof typeof STEPS;
const takeStep = changesState({
  kind: 'restaurant_order_step',
  decides: false,
  of: ({ id }: { id: string; step: Step }) => id,
  read: fetchOrder,
  reached: (there, { step }) => there !== null && STEPS[step](there),
  send: ({ id, step }, signal) => post<RestaurantOrder>(at(id, `/${step}`), {}, { signal }),
});
const stepBy = (step: Step) => (id: string) => takeStep({ id, step }) as Changed;
export const acceptOrder = stepBy('accept');
export const sendToKitchen = stepBy('send');
export const finalizeStaffMeal = stepBy('staff-meal');
export const closeOrder = stepBy('close');

export type Payment = { type: PaymentType; amount: string; tip: string };
const pay = createsRecord({
  kind: 'restaurant_payment',
  of: ({ id, type }: Payment & { id: string }): { id: string; way: string } => ({ id, way: type }),
  // The sum may be booked otherwise, as of a large note; the way it was paid is not.
  list: async ({ id, way }, signal) => (await fetchOrder(id, signal)).payments.filter(({ type }) => type === way),
  same: (there, { id: _, ...sent }) => sameFields(there, sent),
  name: ({ type, paid_at }) => joined(payTypeText(type), paid_at && fmtTime(paid_at)), // several may have one sum
  decides: true,
  send: ({ id, ...body }, signal) => post<unknown>(at(id, '/pay'), body, { signal }),
});
export const payOrder = (id: string, payment: Payment) => pay({ id, ...payment });

/** For the card of an order: a dish or a payment whose answer was lost shows there, so the next one is a further one. */
export async function fetchOrderCard(id: string): Promise<RestaurantOrder> {
  const order = await fetchOrder(id);
  const dishes = [...new Set(order.lines.map(({ name }) => name))].map((name) => addLine.settle(dishOn(id, name)));
  const found = await Promise.all([...dishes, pay.settle({ id, way: '' })]);
  return found.some((one) => one !== null) ? fetchOrder(id).catch(() => order) : order;
}

/** An order as the waiter sees it while he adds dishes: the card that waits below shows it, too. */
export const useOrderSeen = create<{ order: RestaurantOrder | null }>(() => ({ order: null }));
onOtherUser(() => useOrderSeen.setState({ order: null }));
