import { fetchCategories, fetchProducts, type Product } from '@/core/catalog';
import { inAzOrder } from '@/ui/azOrder';
import { searcher } from '@/ui/search';
import { fetchStockStatus, type StockStatus } from './stock';

export const SORTS = ['name_asc', 'name_desc', 'price_asc', 'price_desc'] as const;
export type Sort = (typeof SORTS)[number];
export const FILTERS = ['all', 'in', 'low', 'out'] as const;
export type Filter = (typeof FILTERS)[number];

/** The whole catalogue, made ready for a search at each keystroke. */
export async function loadCatalog() {
  const [products, categories, stock] = await Promise.all([
    fetchProducts(),
    fetchCategories().catch(() => []),
    fetchStockStatus().catch(() => new Map<string, StockStatus>()),
  ]);
  const names = new Map(categories.map(({ id, name }) => [id, name]));
  const categoryOf = (p: Product) => names.get(p.category_id ?? '');
  const find = searcher(
    inAzOrder(products, (p) => p.name_az),
    (p) => [p.name_az, p.name_ru, p.barcode, p.plu_code, categoryOf(p)],
  );
  find.ahead();
  return { find, categoryOf, stock };
}
export type Catalog = Awaited<ReturnType<typeof loadCatalog>>;

// What comes in is in the order of names, and equal prices stay in it.
const ORDER: Record<Sort, (rows: readonly Product[]) => readonly Product[]> = {
  name_asc: (rows) => rows,
  name_desc: (rows) => [...rows].reverse(),
  price_asc: (rows) => [...rows].sort((a, b) => a.sale_price - b.sale_price),
  price_desc: (rows) => [...rows].sort((a, b) => b.sale_price - a.sale_price),
};

export function shownProducts({ find, stock }: Catalog, query: string, filter: Filter, sort: Sort) {
  const found = find(query);
  return ORDER[sort](filter === 'all' ? found : found.filter((p) => stock.get(p.id) === filter));
}
