import type { CostingCategory } from './costing';

const MOST = 10;

/** The names from the top of the tree down to each category; of a deeper tree the last ten. */
export function categoryPaths(categories: readonly CostingCategory[]): Map<string, string> {
  const known = new Map(categories.map((category) => [category.id, category]));
  return new Map(
    categories.map((category) => {
      const names: string[] = [];
      for (
        let at: CostingCategory | undefined = category;
        at && names.length < MOST;
        at = known.get(at.parent_id ?? '')
      ) {
        names.unshift(at.name);
      }
      return [category.id, names.join(' › ')];
    }),
  );
}

/** Goods in stock change their method by a document only; others at once. */
export const hasStock = (category: CostingCategory): boolean => category.stock_product_count > 0;

/** The categories to choose from; where each lies tells those of the same name apart. */
export function categoryOptions(all: readonly CostingCategory[], offered = all) {
  const paths = categoryPaths(all);
  return offered.map(({ id, name, parent_id }) => ({ id, label: name, sub: paths.get(parent_id ?? '') }));
}
