import { post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import type { LatLng } from '@/platform/position';
import { joined } from '@/ui/format';
import { placeOf } from '@/workspaces/courier/calls';
import { lookupCustomers } from '@/workspaces/customers/lookup';
import type { FormCustomer } from './form/orderForm';

type NewCustomer = {
  name: string;
  phone: string;
  address: string | null;
  latitude: string | null;
  longitude: string | null;
  location_source: 'manual' | null;
};
type Made = { id: string; doc_no: string | null; name: string; phone: string | null };

const create = createsRecord({
  kind: 'delivery_customer',
  forOne: true,
  of: (input: NewCustomer) => input.phone,
  list: async (phone, signal): Promise<Made[]> =>
    (await lookupCustomers(phone, 'any', undefined, signal)).map((row) => ({
      id: row.customer_id,
      doc_no: row.customer_no ?? null,
      name: row.name,
      phone: row.phone ?? null,
    })),
  same: (row, input) => row.name === input.name,
  name: ({ doc_no, name, phone }) => joined(doc_no, name, phone),
  send: (input, signal) => post<Made>('/customers', input, { signal }),
});

/** A customer from the order form, with the place typed so far. */
export async function createDeliveryCustomer(
  name: string,
  phone: string,
  address: string | null,
  pin: LatLng | null,
): Promise<FormCustomer> {
  const place = pin && placeOf({ lat: pin.latitude, lng: pin.longitude });
  const made = await create({
    name,
    phone,
    address,
    latitude: place?.lat ?? null,
    longitude: place?.lng ?? null,
    location_source: pin ? 'manual' : null,
  });
  return { id: made.id, no: made.doc_no, name: made.name, phone: made.phone ?? phone };
}
