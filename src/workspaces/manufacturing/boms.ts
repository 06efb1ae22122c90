import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState, createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';

export const BOM_TYPES = [
  'standard',
  'recipe',
  'assembly',
  'repacking',
  'disassembly',
  'packaging',
  'semi_finished',
] as const;
export type BomType = (typeof BOM_TYPES)[number];
export const COMPONENT_TYPES = [
  'raw_material',
  'semi_finished',
  'packaging',
  'consumable',
  'labor',
  'machine',
  'overhead',
  'by_product',
  'scrap',
] as const;
export type ComponentType = (typeof COMPONENT_TYPES)[number];
/** Issued by hand, or written off when the operation finishes. */
export const ISSUE_METHODS = ['manual', 'backflush'] as const;
export type IssueMethod = (typeof ISSUE_METHODS)[number];
export type BomStatus = 'draft' | 'pending' | 'approved' | 'active' | 'rejected' | 'archived' | 'inactive' | 'expired';

/** What one batch needs of one component; without a product it is a flat cost, such as labour. */
export type BomLineInput = {
  line_no: number;
  component_product_id: string | null;
  component_type: ComponentType;
  qty: string;
  uom: string;
  wastage_pct: string;
  /** Null: the product's cost price. */
  unit_cost: string | null;
  is_optional: boolean;
  cost_included: boolean;
  issue_location_id: string | null;
  notes: string | null;
  substitute_product_id: string | null;
  issue_method: IssueMethod;
  /** The number of the routing's operation that needs it; null: any. */
  operation_seq: number | null;
};
export type BomLine = Omit<BomLineInput, 'qty' | 'wastage_pct' | 'issue_method'> & {
  qty: Amount;
  wastage_pct: Amount;
  issue_method?: string | null;
  component_name: string | null;
};

export type BomInput = {
  product_id: string;
  name: string;
  category: string | null;
  bom_type: BomType;
  /** How much of the product one batch yields. */
  output_qty: string;
  uom: string;
  expected_scrap_pct: string;
  is_default: boolean;
  effective_from: string | null;
  effective_to: string | null;
  notes: string | null;
  lines: BomLineInput[];
};
/** The recipe of a product. */
export type Bom = Omit<BomInput, 'output_qty' | 'expected_scrap_pct' | 'lines'> & {
  id: string;
  bom_no: string;
  version: number;
  product_name: string | null;
  status: BomStatus;
  output_qty: Amount;
  expected_scrap_pct: Amount;
  lines: BomLine[];
};
/** As the list has it. */
export type BomRow = Omit<Bom, 'lines'> & { line_count: number; estimated_cost_per_unit: Amount | null };

export type BomTreeNode = {
  name: string;
  level: number;
  component_type: string;
  qty: Amount | null;
  uom: string;
  unit_cost: Amount | null;
  cost: Amount;
  cost_included: boolean;
  /** The component's own recipe. */
  bom_id: string | null;
  bom_no: string | null;
  children: BomTreeNode[];
};
/** What a batch consists of over all levels, and what it costs. */
export type BomTree = {
  product_name: string | null;
  qty: Amount | null;
  uom: string;
  nodes: BomTreeNode[] | null;
  material_cost: Amount | null;
  hours: Amount | null;
  labor_cost: Amount;
  machine_cost: Amount;
  overhead_pct: Amount;
  overhead_cost: Amount;
  total_cost: Amount;
  unit_cost: Amount | null;
};

const PATH = '/manufacturing/boms';
const at = (id: string, act = '') => `${PATH}/${pathId(id)}${act}`;

export const fetchBoms = (filter: { status?: string; product_id?: string } = {}, signal?: AbortSignal) =>
  api<BomRow[]>(PATH + query(filter), { signal });
export const fetchBom = (id: string, signal?: AbortSignal) => api<Bom>(at(id), { signal });
export const fetchBomTree = (id: string) => api<BomTree>(at(id, '/tree'));

const createBom = createsRecord({
  kind: 'bom',
  forOne: true,
  of: ({ product_id }: BomInput) => product_id,
  list: (product_id, signal) => fetchBoms({ product_id }, signal),
  same: async (row, { lines, ...head }, signal) =>
    sameFields(row, head) && sameRows((await fetchBom(row.id, signal)).lines, lines),
  name: ({ bom_no, name }) => `${bom_no} · ${name}`,
  send: (body, signal) => post<Bom>(PATH, body, { signal }),
});
/** Without an id a new one. Only a draft and a rejected one can be changed. */
export const saveBom = savesRecord(createBom, (id, body) => put<Bom>(at(id), body));

type Step = { id: string; status: 'approved' | 'active' | 'archived'; lines: readonly BomLine[] };
const takeStep = changesState({
  kind: 'bom_status',
  decides: true,
  of: ({ id }: Step) => id,
  read: fetchBom,
  reached: (there, { status, lines }) => there?.status === status && sameRows(there.lines, lines),
  send: ({ id, status }, signal) => post<Bom>(at(id, '/status'), { status }, { signal }),
});
/** Moves the recipe on, with the lines that the user has seen in it. */
export const setBomStatus = async ({ id, lines }: Pick<Bom, 'id' | 'lines'>, status: Step['status']) =>
  (await takeStep({ id, status, lines })) as Bom;

/** `product_id` tells in which list it stands. */
export const deleteBom = deletesRecord(
  'bom_deletion',
  ({ product_id }: { id: string; product_id: string }, signal) => fetchBoms({ product_id }, signal),
  PATH,
);
