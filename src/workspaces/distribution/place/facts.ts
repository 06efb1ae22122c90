import type { StockLocation } from '@/core/company/places';
import { numberOf, sumQty } from '@/ui/numbers';
import { useFresh } from '@/ui/useFresh';
import { fetchCustomerProfile } from '@/workspaces/customers/customers';
import { fetchSettlement, fetchSettlements, type SettlementLine } from '../settlements';
import { type ConsignmentStore, fetchFreeStock, fetchPlacements, fetchStoreOverview } from '../stores';

const given = async (store: string) => {
  const [placements, overview] = await Promise.all([
    fetchPlacements(store).catch(() => []),
    fetchStoreOverview(store).catch(() => null),
  ]);
  return { placements, overview };
};
type Given = Awaited<ReturnType<typeof given>>;

/** What the last booked count found sold, less what its own refill brings. */
async function soldAt(store: string) {
  const [last] = await fetchSettlements({ store, status: 'posted' });
  if (!last) return [];
  const { lines, extra_placement_no, extra_placement_status } = await fetchSettlement(last.id);
  const refilled = extra_placement_no && extra_placement_status !== 'cancelled';
  const left = ({ sold_qty, extra_qty }: SettlementLine) => sumQty([sold_qty, refilled ? -numberOf(extra_qty) : 0]);
  return lines.map((line) => ({ ...line, qty: left(line) })).filter(({ qty }) => qty > 0);
}
const debtOf = async (customer: string) =>
  numberOf((await fetchCustomerProfile(customer)).financial_summary.current_balance);

/** What is known of a shop beside the shop itself. What can't be had is left out of the form. */
export function useStoreFacts(store: ConsignmentStore | undefined) {
  const id = store?.id ?? '';
  const customer = store?.customer_id ?? '';
  const about = useFresh(id ? () => given(id) : null, { question: id, focus: false });
  const sold = useFresh(id ? () => soldAt(id) : null, { question: id, focus: false });
  const debt = useFresh(customer ? () => debtOf(customer) : null, { question: customer, focus: false });
  return { about: about.data, sold: sold.data ?? [], debt: debt.data };
}

/** How much of the products is free at a warehouse. While others are looked up, what was known stays. */
export function useFreeStock(source: string | null, products: readonly string[]) {
  const ids = [...new Set(products)].sort();
  const asks = source && ids.length > 0 ? () => fetchFreeStock(source, ids).catch(() => ({})) : null;
  const { data, reload } = useFresh<Awaited<ReturnType<typeof fetchFreeStock>>>(asks, {
    question: source ?? '',
    watch: ids.join(),
    focus: false,
  });
  const freeOf = (product: string) => {
    const free = data?.[product];
    return free === undefined ? null : numberOf(free);
  };
  return { freeOf, reload };
}

/** The warehouse that the shop's goods came from, else the one of its expeditor, else the only one there is. */
export function usualSource(places: readonly StockLocation[], about: Given | null): string | null {
  const offered = (id: string | null | undefined) => places.find((place) => place.id === id)?.id;
  const usual = offered(about?.placements[0]?.source_location_id) ?? offered(about?.overview?.home_warehouse_id);
  return usual ?? (places.length === 1 ? places[0].id : null);
}
