import type { Company } from '../company';
import { dec, need } from '../kit';

/** Where the customers are: an agent sees his own, everybody else all of them. */
export function customerMap({ app, tables, books }: Company) {
  const { customers, stores } = tables;

  app.get('/customers/map', (c) => {
    const me = need(c, 'customers.read', 'field.use');
    const { expeditor_id, customer_id, store_id } = c.req.query();
    const districts = c.req.queries('district') ?? [];
    const shown = customers.filter(
      (row) => row.status !== 'archived' && (me.role !== 'expeditor' || row.expeditor_id === me.id),
    );
    const shopsOf = (id: string) => stores.filter((store) => store.customer_id === id);
    const head = ({ id, name, doc_no, district, expeditor_name }: (typeof customers)[number]) => ({
      customer_id: id,
      name,
      customer_no: doc_no,
      district,
      expeditor_name,
    });
    return c.json({
      pins: shown
        .filter((row) => row.latitude && row.longitude)
        .map((row) => ({
          ...head(row),
          shop_names: shopsOf(row.id).map((store) => store.name),
          lat: Number(row.latitude),
          lng: Number(row.longitude),
          matches:
            (districts.length === 0 || districts.includes(row.district)) &&
            (!expeditor_id || row.expeditor_id === expeditor_id) &&
            (!customer_id || row.id === customer_id) &&
            (!store_id || shopsOf(row.id).some((store) => store.id === store_id)),
          deposit_value: dec(books.deposits.value({ customer_id: row.id })),
          debt: books.customers.settled(row).debt_amount,
          last_visit_at: row.last_sale_at,
        })),
      no_location: shown.filter((row) => !row.latitude || !row.longitude).map(head),
    });
  });
}
