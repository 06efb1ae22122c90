import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { createsRecord, deletesRecord, savesRecord } from '@/core/booked';
import { pathId } from '@/core/paths';
import { sameFields, sameRows } from '@/core/sameFields';

/** An ingredient: a product, or what another recipe makes. */
export type RecipeLine = {
  product_id: string | null;
  sub_recipe_id: string | null;
  sub_recipe_name?: string | null;
  qty: Amount;
  uom: string;
  waste_pct: Amount;
};
export type Recipe = {
  id: string;
  code: string;
  name: string;
  yield_qty: Amount;
  yield_uom: string;
  /** It is an ingredient of others. */
  is_sub_recipe: boolean;
  output_product_id: string | null;
  instructions: string | null;
  active: boolean;
  cost_per_yield?: Amount | null;
  /** Only of a recipe that was read by itself. */
  lines?: RecipeLine[];
};
export type RecipeInput = Omit<Recipe, 'id' | 'cost_per_yield' | 'lines'> & {
  lines: Omit<RecipeLine, 'sub_recipe_name'>[];
};

const PATH = '/restaurant/recipes';
export const fetchRecipes = (signal?: AbortSignal) => api<Recipe[]>(PATH, { signal });
export const fetchRecipe = (id: string, signal?: AbortSignal) => api<Recipe>(`${PATH}/${pathId(id)}`, { signal });

const createRecipe = createsRecord({
  kind: 'restaurant_recipe',
  of: (_: RecipeInput) => 'all',
  list: (_, signal) => fetchRecipes(signal),
  same: async (there, { lines, ...sent }, signal) =>
    sameFields(there, sent) && sameRows((await fetchRecipe(there.id, signal)).lines, lines),
  send: (body, signal) => post<Recipe>(PATH, body, { signal }),
});
/** A change says the same when it is sent again, so a lost answer does no harm. */
export const saveRecipe = savesRecord(createRecipe, (id, body) => put<Recipe>(`${PATH}/${pathId(id)}`, body));
export const deleteRecipe = deletesRecord<{ id: string }>(
  'restaurant_recipe_deletion',
  (_, signal) => fetchRecipes(signal),
  PATH,
);
