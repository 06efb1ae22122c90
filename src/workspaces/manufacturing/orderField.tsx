import { type Chosen, SearchField } from '@/ui/listField';
import { searcher } from '@/ui/search';
import { sharedAnswer } from '@/ui/sharedAnswer';
import { fetchProductionOrders } from './productionOrders';

export type OrderChoice = Chosen & { sub?: string | null; product_id?: string | null };

/** All orders there ever were, so they are asked for when somebody opens the field, and little of each is kept. */
const orders = sharedAnswer(
  async () => {
    const all = (await fetchProductionOrders()).map(
      ({ id, po_no, product_name, product_id }): OrderChoice => ({ id, name: po_no, sub: product_name, product_id }),
    );
    return { all, find: searcher(all, ({ name, sub }) => [name, sub]) };
  },
  { renews: 60_000, personal: true },
);
export const findOrder = async (id: string): Promise<OrderChoice | null> =>
  (await orders.ask()).all.find((one) => one.id === id) ?? null;

type Props = { title: string; value: OrderChoice | null; onChange: (order: OrderChoice | null) => void };

/** Chooses a production order, or none. */
export const OrderField = (field: Props) => (
  <SearchField {...field} none="—" search={async (query) => [...(await orders.ask()).find(query)]} />
);
