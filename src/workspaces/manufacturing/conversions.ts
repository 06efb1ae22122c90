import type { Amount } from '@/core/amount';
import { api, post } from '@/core/api';
import { createsRecord } from '@/core/booked';
import { areNamed } from '@/core/catalog';
import { sameFields } from '@/core/sameFields';
import { joined } from '@/ui/format';

// Goods that become other goods without an order: put into other packs, or taken apart.

export type RepackingInput = {
  source_product_id: string;
  source_qty: string;
  output_product_id: string;
  output_qty: string;
  packaging_cost: string;
  labor_cost: string;
};
export type Repacking = {
  id: string;
  rp_no: string;
  source_name?: string | null;
  output_name?: string | null;
  source_qty: Amount;
  output_qty: Amount;
  total_cost: Amount;
  unit_cost?: Amount | null;
  created_at: string;
};
const REPACKING = '/manufacturing/repacking';
export const fetchRepackings = (signal?: AbortSignal) => api<Repacking[]>(REPACKING, { signal });
export const createRepacking = createsRecord({
  kind: 'repacking',
  forOne: true,
  decides: true, // a colleague may do the same, and it does not tell who has
  of: ({ source_product_id }: RepackingInput) => source_product_id,
  list: (_, signal) => fetchRepackings(signal),
  same: async (there, sent) =>
    sameFields(there, sent) &&
    (await areNamed([there.source_name, sent.source_product_id], [there.output_name, sent.output_product_id])),
  name: ({ rp_no, source_name }) => joined(rp_no, source_name),
  send: (body, signal) => post<Repacking>(REPACKING, body, { signal }),
});

export type DisassemblyInput = {
  source_product_id: string;
  source_qty: string;
  allocation_method: 'quantity' | 'percentage' | 'manual' | 'market';
  /** Without a product it is waste. */
  outputs: { output_product_id: string | null; qty: string; cost_share: string; is_waste: boolean }[];
};
export type Disassembly = {
  id: string;
  do_no: string;
  source_name?: string | null;
  source_qty: Amount;
  total_cost: Amount;
  created_at: string;
  outputs: { output_name?: string | null; qty: Amount; allocated_cost: Amount }[];
};
const DISASSEMBLY = '/manufacturing/disassembly';
export const fetchDisassemblies = (signal?: AbortSignal) => api<Disassembly[]>(DISASSEMBLY, { signal });
export const createDisassembly = createsRecord({
  kind: 'disassembly',
  forOne: true,
  decides: true, // a colleague may do the same, and it does not tell who has
  of: ({ source_product_id }: DisassemblyInput) => source_product_id,
  list: (_, signal) => fetchDisassemblies(signal),
  same: async (there, { source_product_id, source_qty, outputs }) =>
    sameFields(there, { source_qty }) &&
    there.outputs.length === outputs.length &&
    outputs.every(({ qty }, i) => Number(there.outputs[i].qty) === Number(qty)) &&
    (await areNamed(
      [there.source_name, source_product_id],
      ...outputs.map(({ output_product_id }, i) => [there.outputs[i].output_name, output_product_id] as const),
    )),
  name: ({ do_no, source_name }) => joined(do_no, source_name),
  send: (body, signal) => post<Disassembly>(DISASSEMBLY, body, { signal }),
});
