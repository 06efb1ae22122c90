import type { ParseKeys } from 'i18next';
import type { Amount } from '@/core/amount';
import { keysOf, newKey } from '@/core/mergeRows';
import { dec, dotted, isBadQty, numberOf } from '@/ui/numbers';
import type { Recipe, RecipeInput, RecipeLine } from '../recipes';

export type IngredientForm = Pick<RecipeLine, 'product_id' | 'sub_recipe_id' | 'sub_recipe_name' | 'uom'> & {
  key: string;
  qty: string;
  waste_pct: string;
};
/** A recipe as it is edited, its numbers as typed. */
export type RecipeForm = {
  code: string;
  name: string;
  yield_qty: string;
  yield_uom: string;
  is_sub_recipe: boolean;
  lines: IngredientForm[];
};

export const newIngredient = (): IngredientForm => ({
  ...{ key: newKey(), product_id: null, sub_recipe_id: null, qty: '0', uom: 'g', waste_pct: '0' },
});
export const NEW_RECIPE: RecipeForm = {
  ...{ code: '', name: '', yield_qty: '1', yield_uom: 'portion', is_sub_recipe: false, lines: [] },
};

export function recipeForm({ code, name, yield_qty, yield_uom, is_sub_recipe, lines = [] }: Recipe): RecipeForm {
  const keys = keysOf(lines, (line) => line.product_id ?? line.sub_recipe_id);
  return {
    ...{ code, name, yield_qty: dec(yield_qty), yield_uom, is_sub_recipe },
    lines: lines.map(({ product_id, sub_recipe_id, sub_recipe_name, uom, ...line }, i) => ({
      ...{ key: keys[i], product_id, sub_recipe_id, sub_recipe_name, uom },
      ...{ qty: dec(line.qty), waste_pct: dec(line.waste_pct) },
    })),
  };
}

/** Why it can't be saved; null when it can. */
export function recipeFault({ code, name, yield_qty, lines }: RecipeForm): ParseKeys | null {
  if (!code.trim() || !name.trim()) return 'mobile.rest2.rec.err_code_name';
  const typed = [yield_qty, ...lines.flatMap(({ qty, waste_pct }) => [qty, waste_pct])];
  return typed.some(isBadQty) ? 'mobile.crm2.bad_number' : null;
}

export const ingredientAsSent = ({ product_id, sub_recipe_id, qty, uom, waste_pct }: IngredientForm) => ({
  ...{ product_id, sub_recipe_id, qty: dotted(qty) || '0', uom, waste_pct: dotted(waste_pct) || '0' },
});
export const recipeBody = (form: RecipeForm, now: Recipe | null): RecipeInput => ({
  code: form.code.trim(),
  name: form.name.trim(),
  yield_qty: dotted(form.yield_qty) || '1',
  yield_uom: form.yield_uom.trim() || 'portion',
  is_sub_recipe: form.is_sub_recipe,
  output_product_id: now?.output_product_id ?? null,
  instructions: now?.instructions ?? null,
  active: now?.active ?? true,
  lines: form.lines.filter((line) => line.product_id || line.sub_recipe_id).map(ingredientAsSent),
});

type Prices = ReadonlyMap<string, { cost_price: Amount | null; unit: string | null }>;
/** By what people type. */
const WEIGHTS: Partial<Record<string, number>> = {
  g: 1,
  gr: 1,
  q: 1,
  qr: 1,
  г: 1,
  гр: 1,
  kg: 1000,
  kq: 1000,
  кг: 1000,
};
const VOLUMES: Partial<Record<string, number>> = { ml: 1, мл: 1, l: 1000, lt: 1000, л: 1000 };
/** How many of a product's unit one of a line's is; 1 where they can't be compared. */
function unitsIn(line: string, product: string | null | undefined): number {
  const [one, other] = [line, product ?? ''].map((unit) => unit.trim().toLowerCase());
  const sizes = [WEIGHTS, VOLUMES].find((all) => all[one] && all[other]);
  return (sizes?.[one] ?? 1) / (sizes?.[other] ?? 1);
}
/** About what a recipe costs: what sub-recipes cost only the server knows. */
export function recipeCost({ lines, yield_qty }: Pick<RecipeForm, 'lines' | 'yield_qty'>, products?: Prices) {
  const costs = lines.map(({ product_id, qty, waste_pct, uom }) => {
    const product = products?.get(product_id ?? '');
    return (
      numberOf(qty) * unitsIn(uom, product?.unit) * (1 + numberOf(waste_pct) / 100) * numberOf(product?.cost_price)
    );
  });
  const total = costs.reduce((sum, cost) => sum + cost, 0);
  const made = numberOf(yield_qty);
  return { total, each: made > 0 ? total / made : 0 };
}
