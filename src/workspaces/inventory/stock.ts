import { api, fetchAllPages } from '@/core/api';

export type StockLocation = { id: string; name: string; active: boolean };
export type StockStatus = 'in' | 'low' | 'out';

export const fetchPlaces = () => api<StockLocation[]>('/locations');
export const fetchActivePlaces = async () => (await fetchPlaces()).filter((place) => place.active);

type StockRow = { product_id: string; qty_on_hand: string | number; reorder_threshold: string | number | null };

/** How the stock of each product stands, all places together. Products without stock rows are missing. */
export async function fetchStockStatus(): Promise<Map<string, StockStatus>> {
  const stock = new Map<string, { sum: number; threshold: string | number | null }>();
  for (const row of await fetchAllPages<StockRow>('/inventory/stock')) {
    const known = stock.get(row.product_id) ?? { sum: 0, threshold: row.reorder_threshold };
    stock.set(row.product_id, { ...known, sum: known.sum + (Number(row.qty_on_hand) || 0) });
  }
  const status = ({ sum, threshold }: { sum: number; threshold: string | number | null }) =>
    sum <= 0 ? 'out' : threshold !== null && sum <= Number(threshold) ? 'low' : 'in';
  return new Map([...stock].map(([id, row]) => [id, status(row)]));
}
