import type { Company } from '../company';
import { find, type Row, uuid } from '../kit';

// Which goods a category holds, how their cost is worked out, and how much of them there is.

export const METHODS = ['avco', 'fifo', 'standard'];

// Everything else below them inherits.
const OWN: Record<string, string> = {
  İçkilər: 'fifo',
  'Ev təsərrüfatı': 'standard',
  Mətbəx: 'avco',
  Qənnadı: 'standard',
};
// Goods for the holidays, which nobody has ordered yet.
const SEASON = [
  ['Bayram malları', null],
  ['Qənnadı', 'Bayram malları'],
  ['Hədiyyə qutuları', 'Qənnadı'],
  ['Şamlar', 'Bayram malları'],
] as const;

export type Goods = ReturnType<typeof makeGoods>;

export function makeGoods({ tables }: Company) {
  const { categories, products } = tables;
  const idOf = (name: string) => uuid(`season ${name}`);
  for (const [name, above] of SEASON) categories.push({ id: idOf(name), name, parent_id: above && idOf(above) });
  for (const category of categories) category.costing_method = OWN[category.name] ?? null;

  const companyMethod = (): string => tables.costSettings[0].default_method;
  /** The method of a category, and the one above it that has it; none for the company's. */
  const method = (id: string | null | undefined): { method: string; source: Row | null } => {
    const category = categories.find((one) => one.id === id);
    if (!category) return { method: companyMethod(), source: null };
    if (category.costing_method) return { method: category.costing_method, source: category };
    return method(category.parent_id);
  };
  /** The category and what inherits its method; of the company, whatever has none of its own. */
  const heirs = (id: string | null): string[] =>
    categories
      .filter((one) => one.parent_id === id && !one.costing_method)
      .flatMap((one) => [one.id, ...heirs(one.id)]);
  const below = (id: string): string[] => [
    id,
    ...categories.filter((one) => one.parent_id === id).flatMap((one) => below(one.id)),
  ];

  return {
    method,
    companyMethod,
    below,
    /** The goods whose method a change of the category's, or of the company's, would change. */
    inheriting(category: string | null): Row[] {
      const ids = new Set<string | null>(heirs(category));
      if (category) ids.add(category);
      return products.filter((one) => one.active && (ids.has(one.category_id) || (!category && !one.category_id)));
    },
    /** The goods at standard price, all or those of a category. */
    atStandard(category: string | null): Row[] {
      const inside = category && new Set(below(category));
      const methods = new Map(categories.map((one) => [one.id, method(one.id).method]));
      return products.filter(
        (one) => one.active && methods.get(one.category_id) === 'standard' && (!inside || inside.has(one.category_id)),
      );
    },
    /** What lay of each product, everywhere or at one place, at the end of a day. */
    quantities(day: string, place?: string): Map<string, number> {
      const end = new Date(Date.parse(`${day}T00:00:00+04:00`) + 86_400_000).toISOString();
      const there = (row: Row) => !place || row.location_id === place;
      const all = new Map<string, number>();
      const add = (product: string, n: number) =>
        all.set(product, Math.round(((all.get(product) ?? 0) + n) * 1000) / 1000);
      for (const row of tables.stock) if (there(row)) add(row.product_id, row.qty_on_hand);
      for (const move of tables.stockMoves) if (move.ts >= end && there(move)) add(move.product_id, -move.delta);
      return all;
    },
    nameOf: (id: string | null) => (id ? find(categories, id).name : null),
  };
}
