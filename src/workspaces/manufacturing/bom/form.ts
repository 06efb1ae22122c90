import type { PickProduct } from '@/core/catalog';
import { EMPTY_KEY, isNewKey, keysOf, newKey } from '@/core/mergeRows';
import { sameFields } from '@/core/sameFields';
import { dec, dotted, isBadCost, isBadNumber, isBadQty, num, numberOf, roundMoney } from '@/ui/numbers';
import type { Bom, BomInput, BomLine, BomLineInput } from '../boms';
import type { Routing } from '../routings';
import { unitCode } from './units';

/** A component as it is edited; an empty `unit_cost` means the product's own. */
export type LineForm = Omit<BomLineInput, 'line_no' | 'unit_cost'> & {
  key: string;
  unit_cost: string;
  component_name: string | null;
};
export type BomForm = Pick<
  BomInput,
  'name' | 'bom_type' | 'output_qty' | 'uom' | 'expected_scrap_pct' | 'is_default'
> & { product_id: string | null; category: string; notes: string; lines: readonly LineForm[] };

const EMPTY: Omit<LineForm, 'key'> = {
  component_product_id: null,
  component_name: null,
  component_type: 'raw_material',
  qty: '1',
  uom: 'pcs',
  wastage_pct: '0',
  unit_cost: '',
  is_optional: false,
  cost_included: true,
  issue_location_id: null,
  notes: null,
  substitute_product_id: null,
  issue_method: 'manual',
  operation_seq: null,
};
export const newLine = (): LineForm => ({ ...EMPTY, key: newKey() });
/** One that was added here and then forgotten. */
const isForgotten = ({ key, ...line }: LineForm) => isNewKey(key) && sameFields(line, EMPTY);

export const START: BomForm = {
  product_id: null,
  ...{ name: '', category: '', bom_type: 'recipe', output_qty: '1', uom: 'pcs', expected_scrap_pct: '0' },
  ...{ is_default: false, notes: '', lines: [newLine()] },
};

const toLine = (line: BomLine, key: string): LineForm => ({
  key,
  component_product_id: line.component_product_id,
  component_name: line.component_name,
  component_type: line.component_type,
  qty: dec(line.qty),
  uom: unitCode(line.uom) || 'pcs',
  wastage_pct: dec(line.wastage_pct),
  unit_cost: dec(line.unit_cost),
  is_optional: line.is_optional,
  cost_included: line.cost_included,
  issue_location_id: line.issue_location_id ?? null,
  notes: line.notes,
  substitute_product_id: line.substitute_product_id ?? null,
  issue_method: line.issue_method === 'backflush' ? 'backflush' : 'manual',
  operation_seq: line.operation_seq ?? null,
});
const toLines = (lines: readonly BomLine[]) => {
  const keys = keysOf(lines, (line) => line.component_product_id ?? line.component_type);
  return lines.map((line, i) => toLine(line, keys[i]));
};
export const toForm = (bom: Bom): BomForm => ({
  product_id: bom.product_id,
  name: bom.name,
  category: bom.category ?? '',
  bom_type: bom.bom_type,
  output_qty: dec(bom.output_qty),
  uom: unitCode(bom.uom) || 'pcs',
  expected_scrap_pct: dec(bom.expected_scrap_pct),
  is_default: bom.is_default,
  notes: bom.notes ?? '',
  lines: bom.lines.length > 0 ? toLines(bom.lines) : [{ ...EMPTY, key: EMPTY_KEY }],
});

/** What stands in the way of saving, and in which line. */
export function faultOf(form: BomForm) {
  if (!form.product_id) return { key: 'mobile.mfg2.m1.bom.err_no_product' } as const;
  if (!form.name.trim()) return { key: 'mobile.mfg2.m1.bom.err_no_name' } as const;
  if ([form.output_qty, form.expected_scrap_pct].some(isBadQty)) return { key: 'mobile.crm2.bad_number' } as const;
  for (const [i, line] of form.lines.entries()) {
    if (!(num(line.qty) > 0) || isBadQty(line.qty)) return { key: 'mobile.mfg2.errors.bad_qty', line: i + 1 } as const;
    if (isBadNumber(line.wastage_pct) || isBadCost(line.unit_cost))
      return { key: 'mobile.crm2.bad_number', line: i + 1 } as const;
  }
  return null;
}

export const lineAsSent = ({ key: _, component_name: __, ...line }: LineForm) => ({
  ...line,
  qty: dotted(line.qty),
  wastage_pct: dotted(line.wastage_pct) || '0',
  unit_cost: dotted(line.unit_cost) || null,
});
/** `now` is the saved recipe, whose other fields stay. */
export const toBody = (form: BomForm, now: Bom | null): BomInput => ({
  ...form,
  product_id: form.product_id as string,
  name: form.name.trim(),
  category: form.category.trim() || null,
  output_qty: dotted(form.output_qty) || '1',
  expected_scrap_pct: dotted(form.expected_scrap_pct) || '0',
  effective_from: now?.effective_from ?? null,
  effective_to: now?.effective_to ?? null,
  notes: form.notes.trim() || null,
  lines: form.lines.filter((line) => !isForgotten(line)).map((line, i) => ({ ...lineAsSent(line), line_no: i + 1 })),
});

type Products = ReadonlyMap<string, Pick<PickProduct, 'cost_price'>>;
/** What a component costs when nobody has typed it: its product's cost price. */
export const ownCost = ({ component_product_id }: LineForm, products: Products | undefined): number =>
  numberOf(products?.get(component_product_id ?? '')?.cost_price);

/** What the components of a batch cost, and those of one unit. */
export function materialCost({ lines, output_qty }: BomForm, products: Products) {
  let batch = 0;
  for (const line of lines) {
    if (!line.cost_included) continue;
    const each = line.unit_cost.trim() ? numberOf(line.unit_cost) : ownCost(line, products);
    batch += numberOf(line.qty) * (1 + numberOf(line.wastage_pct) / 100) * each;
  }
  return { batch: roundMoney(batch), unit: batch / (numberOf(output_qty) || 1) };
}

/** The number of an operation as it is typed; nothing means any. */
export const seqOf = (text: string): number | null =>
  text.trim() === '' ? null : Math.max(0, Math.floor(numberOf(text)));

/** The operations in which a component can be needed: those by which the product is usually made. */
export function operationsOf(routings: readonly Pick<Routing, 'is_default' | 'operations'>[]) {
  const routing = routings.find((one) => one.is_default) ?? routings[0];
  return [...(routing?.operations ?? [])].sort((a, b) => a.seq - b.seq);
}
