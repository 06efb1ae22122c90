import { keysOf, newKey } from '@/core/mergeRows';
import { toLatLng } from '@/core/position';
import type { LatLng } from '@/platform/position';
import { dec, dotted, isBadMoney, isBadQty, numberOf, sumMoney } from '@/ui/numbers';
import { placeOf } from '@/workspaces/courier/calls';
import type { CustomerDeliveryDefaults, DeliveryOrderInput, DeliveryProduct, OfficeOrder, Source } from '../orders';

export type FormCustomer = { id: string; no: string | null; name: string; phone: string };
export type FormLine = { key: string; product: DeliveryProduct; qty: string; unit_price: string; serial_no: string };
type Place = { address: string; flat: string; floor: string; entrance: string; pin: LatLng | null };
export type OrderForm = Place & {
  customer: FormCustomer | null;
  customer_name: string;
  customer_phone: string;
  source: Source;
  time_window: string;
  payment_type: 'cash' | 'card' | 'prepaid';
  delivery_fee: string;
  courier_id: string | null;
  urgent: boolean;
  note: string;
  lines: FormLine[];
  /** What the chosen customer has filled in: it goes with him as long as nobody has changed it. */
  filled: Partial<Place>;
};

export const NEW_ORDER: OrderForm = {
  customer: null,
  customer_name: '',
  customer_phone: '',
  source: 'instagram',
  time_window: '',
  payment_type: 'cash',
  delivery_fee: '',
  courier_id: null,
  urgent: false,
  note: '',
  lines: [],
  filled: {},
  address: '',
  flat: '',
  floor: '',
  entrance: '',
  pin: null,
};

export function formOf(order: OfficeOrder): OrderForm {
  const { customer_id: id, customer_name, customer_phone } = order;
  const [name, phone] = [customer_name ?? '', customer_phone ?? ''];
  const keys = keysOf(order.lines, (line) => line.product_id);
  const place: Place = {
    address: order.address ?? '',
    flat: order.flat ?? '',
    floor: order.floor ?? '',
    entrance: order.entrance ?? '',
    pin: toLatLng(order.lat, order.lng),
  };
  return {
    ...place,
    customer: id ? { id, no: null, name, phone } : null,
    customer_name: name,
    customer_phone: phone,
    source: order.source,
    payment_type: order.payment_type,
    delivery_fee: dec(order.delivery_fee),
    courier_id: order.courier_id,
    urgent: order.urgent,
    note: order.note ?? '',
    time_window: order.time_window ?? '',
    filled: place, // it is this customer's door: another one's goods don't go there
    lines: order.lines.map((line, i) => ({
      key: keys[i],
      qty: dec(line.qty),
      unit_price: dec(line.unit_price),
      serial_no: line.serial_no ?? '',
      product: {
        id: line.product_id ?? '',
        name: line.name,
        barcode: line.barcode ?? null,
        sale_price: line.unit_price,
        availability: 'none',
        anbar_qty: '0',
        topdan: [],
      },
    })),
  };
}

/** What can't change any more once the order has left. */
export function fixedOf(order: OfficeOrder) {
  const { lines, payment_type, delivery_fee } = formOf(order);
  return { lines, payment_type, delivery_fee };
}

export const newLine = (product: DeliveryProduct): FormLine => ({
  key: newKey(),
  product,
  qty: '1',
  unit_price: String(product.sale_price),
  serial_no: '',
});

/** Only what differs: the rest of the form goes on following the order. */
export const changed = (before: OrderForm, now: OrderForm): Partial<OrderForm> =>
  Object.fromEntries(Object.entries(now).filter(([name, value]) => value !== before[name as keyof OrderForm]));

// ---------------------------------------------------------------- the customer

const samePin = (a: LatLng | null, b: LatLng | null | undefined) =>
  a?.latitude === b?.latitude && a?.longitude === b?.longitude;

/** What the last customer's defaults have filled in and nobody has changed goes with him. */
export function withoutCustomer(form: OrderForm): OrderForm {
  const { filled } = form;
  const text = (name: 'address' | 'flat' | 'floor' | 'entrance') =>
    filled[name] !== undefined && filled[name] === form[name] ? '' : form[name];
  return {
    ...form,
    customer: null,
    filled: {},
    address: text('address'),
    flat: text('flat'),
    floor: text('floor'),
    entrance: text('entrance'),
    pin: filled.pin && samePin(form.pin, filled.pin) ? null : form.pin,
  };
}

export const withCustomer = (form: OrderForm, customer: FormCustomer): OrderForm => ({
  ...withoutCustomer(form),
  customer,
  customer_name: customer.name,
  customer_phone: customer.phone,
});

/**
 * Puts in where the customer lives; an answer for another customer than the chosen one changes nothing. What has been
 * typed since it was `asked` for stays.
 */
export function withDefaults(form: OrderForm, id: string, d: CustomerDeliveryDefaults, asked = form): OrderForm {
  if (form.customer?.id !== id) return form;
  const pin = toLatLng(d.lat, d.lng);
  const all: Partial<Place> = {
    ...(d.address !== null && { address: d.address }),
    flat: d.flat ?? '',
    floor: d.floor ?? '',
    entrance: d.entrance ?? '',
    ...(pin && { pin }),
  };
  const untouched = Object.entries(all).filter(([name]) => form[name as keyof Place] === asked[name as keyof Place]);
  const filled: Partial<Place> = Object.fromEntries(untouched);
  const phone = d.phone ?? '';
  const customer = { ...form.customer, no: d.customer_no, phone };
  return { ...form, ...filled, filled, customer, customer_name: d.name, customer_phone: phone };
}

// ---------------------------------------------------------------- checking and sending

export const goodsTotal = (lines: readonly FormLine[]) =>
  sumMoney(lines.map((line) => numberOf(line.qty) * numberOf(line.unit_price)));
export const isFree = (line: FormLine) => !(numberOf(line.unit_price) > 0);

export type Fault = 'pick_customer' | 'form_required' | 'bad_number' | 'zero_price_warning' | 'no_geo_warning';
/** Why the form isn't sent. The last two are warnings: `seen` has those that the dispatcher knows of. */
export function faultOf(form: OrderForm, editable: boolean, seen: readonly Fault[]): Fault | null {
  if (!form.customer) return 'pick_customer';
  if (!form.address.trim() || form.lines.length === 0) return 'form_required';
  const { lines, delivery_fee } = form;
  if (editable) {
    const bad = lines.some((line) => isBadQty(line.qty) || isBadMoney(line.unit_price) || !(numberOf(line.qty) > 0));
    if (bad || isBadMoney(delivery_fee)) return 'bad_number';
    if (lines.some(isFree) && !seen.includes('zero_price_warning')) return 'zero_price_warning';
  }
  return !form.pin && !seen.includes('no_geo_warning') ? 'no_geo_warning' : null;
}

export const lineAsSent = ({ product, qty, unit_price, serial_no }: FormLine) => ({
  product_id: product.id,
  qty: dotted(qty),
  unit_price: dotted(unit_price) || '0',
  serial_no: serial_no || null,
});
export function bodyOf(form: OrderForm): DeliveryOrderInput {
  const { customer, pin } = form;
  return {
    customer_id: customer?.id ?? '',
    customer_name: form.customer_name,
    customer_phone: form.customer_phone,
    address: form.address,
    flat: form.flat || null,
    floor: form.floor || null,
    entrance: form.entrance || null,
    note: form.note || null,
    time_window: form.time_window || null,
    urgent: form.urgent,
    source: form.source,
    delivery_fee: dotted(form.delivery_fee) || null,
    payment_type: form.payment_type,
    courier_id: form.courier_id,
    ...(pin ? placeOf({ lat: pin.latitude, lng: pin.longitude }) : { lat: null, lng: null }),
    lines: form.lines.map(lineAsSent),
  };
}

/** Of an order that exists: the courier is given elsewhere, and what can't change any more is not sent. */
export function changesOf(form: OrderForm, editable: boolean): Partial<DeliveryOrderInput> {
  const { courier_id: _, lines, payment_type, delivery_fee, ...rest } = bodyOf(form);
  return editable ? { ...rest, lines, payment_type, delivery_fee } : rest;
}
