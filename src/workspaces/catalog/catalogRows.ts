import type { Category, Product } from '@/core/catalog';
import { searcher } from '@/ui/search';
import type { StockStatus } from '@/workspaces/inventory/stock';

export const SORTS = ['name_asc', 'name_desc', 'price_asc', 'price_desc'] as const;
export type Sort = (typeof SORTS)[number];
export const FILTERS = ['all', 'in', 'low', 'out'] as const;
export type Filter = (typeof FILTERS)[number];

export type CatalogData = {
  products: Product[];
  categories: Map<string, Category>;
  stock: Map<string, StockStatus>;
};

/** Finds a product by its names, its codes and the name of its category. */
export const productSearcher = ({ products, categories }: CatalogData) =>
  searcher(products, (p) => [p.name_az, p.name_ru, p.barcode, p.plu_code, categories.get(p.category_id ?? '')?.name]);

const names = new Intl.Collator('az');
const byName = (a: Product, b: Product) => names.compare(a.name_az, b.name_az);
const ORDER: Record<Sort, (a: Product, b: Product) => number> = {
  name_asc: byName,
  name_desc: (a, b) => byName(b, a),
  price_asc: (a, b) => a.sale_price - b.sale_price || byName(a, b),
  price_desc: (a, b) => b.sale_price - a.sale_price || byName(a, b),
};

export const sorted = (products: readonly Product[], sort: Sort) => products.toSorted(ORDER[sort]);
