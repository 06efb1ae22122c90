import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { changesState, changesTotals, createsRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields } from '@/core/sameFields';
import { joined } from '@/ui/format';

export type SubcontractInput = {
  supplier_id: string;
  product_id: string;
  qty: string;
  service_unit_price: string;
  source_location_id: string | null;
  vendor_location_id: string | null;
  fg_location_id: string | null;
  due_date: string | null;
  notes: string | null;
  lines: { product_id: string; qty: string }[];
};
/** Goods that somebody else makes from the company's materials. */
export type Subcontract = Omit<SubcontractInput, 'qty' | 'service_unit_price' | 'lines'> & {
  id: string;
  sc_no: string;
  status: 'draft' | 'sent' | 'received' | 'invoiced' | 'cancelled';
  supplier_name: string | null;
  product_name: string | null;
  qty: Amount;
  received_qty: Amount;
  service_unit_price: Amount;
  service_cost: Amount;
  total_cost: Amount;
  source_location_name: string | null;
  vendor_location_name: string | null;
  fg_location_name: string | null;
  bom_id: string | null;
  payable_id: string | null;
  lines: {
    id: string;
    product_name: string | null;
    required_qty: Amount;
    sent_qty: Amount;
    consumed_qty: Amount;
    returned_qty: Amount;
    at_vendor: Amount;
  }[];
  cost_per_unit: {
    material_lines: { name: string | null; qty_per_unit: Amount; cost: Amount }[];
    materials: Amount;
    service: Amount;
    total: Amount;
  };
};

const PATH = '/manufacturing/subcontracts';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;
export const fetchSubcontracts = (signal?: AbortSignal) => api<Subcontract[]>(PATH, { signal });
export const fetchSubcontract = (id: string, signal?: AbortSignal) => api<Subcontract>(at(id), { signal });

export const createSubcontract = createsRecord({
  kind: 'subcontract',
  forOne: true,
  of: ({ supplier_id }: SubcontractInput) => supplier_id,
  list: (_, signal) => fetchSubcontracts(signal),
  // The list does not show the ids of the supplier and the product.
  same: async ({ id }, { lines: _, ...sent }, signal) => sameFields(await fetchSubcontract(id, signal), sent),
  name: ({ sc_no, supplier_name }) => joined(sc_no, supplier_name),
  send: (body, signal) => post<Subcontract>(PATH, body, { signal }),
});

/** Nothing of the company's materials lies there any more. */
const isBack = ({ lines }: Subcontract) => lines.every((line) => Number(line.at_vendor) === 0);
const REACHED = {
  send: ({ status }: Subcontract) => status === 'sent',
  invoice: ({ status }: Subcontract) => status === 'invoiced',
  cancel: ({ status }: Subcontract) => status === 'cancelled',
  return: isBack,
};
type Step = { id: string; action: keyof typeof REACHED; body: { invoice_no?: string | null } };
const takeStep = changesState({
  kind: 'subcontract_step',
  decides: true,
  of: ({ id }: Step) => id,
  read: fetchSubcontract,
  reached: (there, { action }) => there !== null && REACHED[action](there),
  send: ({ id, action, body }, signal) => post<Subcontract>(at(id, `/${action}`), body, { signal }),
});
export const subcontractAction = async (id: string, action: Step['action'], body: Step['body'] = {}) =>
  (await takeStep({ id, action, body })) as Subcontract;

type Received = { qty: string; lot_no: string | null; expiry_date: string | null };
const receive = changesTotals({
  kind: 'subcontract_receipt',
  decides: true, // several take goods in
  of: ({ id }: { id: string; body: Received }) => id,
  read: fetchSubcontract,
  totals: ({ received_qty }) => ({ received: Number(received_qty) }),
  change: ({ body }) => ({ received: Number(body.qty) }),
  send: ({ id, body }, signal) => post<Subcontract>(at(id, '/receive'), body, { signal }),
});
export const receiveSubcontract = async (id: string, body: Received) => (await receive({ id, body })) as Subcontract;
