/*
 * Builds sample orders at every stage of their way, and the requests that agents send for a
 * decision. makeOrders chooses a status, derives the step times and handover fields from its place
 * in STEPS, has fillLines price the goods, and lays the result over the defaults of newOrder.
 * fillLines and newOrder are exported as well, so a change to them also reaches other callers.
 */
import { day, dec, now, past, type Row, sum, uuid } from '../kit';
import { PEOPLE } from '../people';
import { DISTRICTS, STREETS, someone } from './names';

/**
 * The order is the progress of an order. Comparisons with 4 below mean "handed to the agent or
 * later", so a step inserted before that one shifts them.
 */
const STEPS = [
  'submitted',
  'confirmed',
  'preparing',
  'ready',
  'handed_to_expeditor',
  'expeditor_received',
  'completed',
];
const OF_ONE_CUSTOMER = [...STEPS, 'completed', 'rejected', 'cancelled'];

/** The lines of an order as the server completes them: names, units and totals. */
export function fillLines(products: readonly Row[], lines: readonly Row[]) {
  const filled = lines.map((line, i) => {
    const product = products.find((p) => p.id === line.product_id);
    // A gift costs nothing whatever price it carries; its list price is kept in a field of its
    // own. Otherwise the line's own price wins over the product's, and an unknown product without
    // a price counts as 0.
    const price = line.is_gift ? 0 : Number(line.unit_price ?? product?.sale_price ?? 0);
    const line_total = price * Number(line.qty) - Number(line.discount_amount ?? 0);
    const vat_rate = Number(product?.vat_rate ?? 0);
    // The unit and gift price stand before the spread, so the line may override them; what follows
    // it always replaces the line's values. VAT is taken out of a total that includes it: 118 at
    // 18% holds 118 * 18 / 118 = 18.
    return {
      unit: product?.unit ?? 'pcs',
      ...(line.is_gift && { gift_list_price: dec(Number(product?.sale_price ?? 0)) }),
      ...line,
      id: line.id ?? crypto.randomUUID(),
      line_no: i + 1,
      product_name: product?.name_az ?? '—',
      qty: String(line.qty),
      unit_price: dec(price),
      line_total: dec(line_total),
      vat_rate,
      vat_amount: dec((line_total * vat_rate) / (100 + vat_rate)),
    };
  });
  return { lines: filled, total: dec(sum(filled, (line) => line.line_total)) };
}

/** An order of a customer, waiting for its approval. */
export const newOrder = (customer: Row, fields: Row): Row => ({
  status: 'submitted',
  source: 'portal',
  expeditor_type: 'pre_order',
  customer_id: customer.id,
  customer_name: customer.name,
  location_id: uuid('location main'),
  payment_terms: customer.payment_terms,
  due_date: null,
  currency_code: 'AZN',
  fx_rate: '1',
  fx_manual: false,
  entry_date: day(),
  delivery_date: null,
  delivery_method: 'expeditor',
  notes: null,
  version: 1,
  created_at: now(),
  created_by: null,
  handover_expeditor_id: null,
  expeditor_name: null,
  approval_required: true,
  steps: STEPS,
  step_index: 0,
  step_times: { submitted: now() },
  reject_reason: null,
  ...fields,
});

export function makeOrders(customers: Row[], products: Row[]): Row[] {
  const [agent, keeper] = ['agent', 'storekeeper'].map((key) => PEOPLE.find((p) => p.key === key));
  return Array.from({ length: 60 }, (_, i) => {
    const own = i < OF_ONE_CUSTOMER.length; // the first customer orders through the portal
    // The first ten orders show the first customer each status in turn, with completed twice.
    // Later ones cycle through ten entries: 10 is submitted, 11 a draft, 12 rejected, 19
    // completed.
    const status = own ? OF_ONE_CUSTOMER[i] : ['submitted', 'draft', 'rejected', ...STEPS][i % 10];
    const source = own || i === 10 || i === 20 ? 'portal' : i % 3 ? 'expeditor' : 'office';
    // Draft, rejected and cancelled are not steps and give -1. The slice below is then empty, so
    // such orders have no step times and count as not handed over.
    const step_index = STEPS.indexOf(status);
    const made = -Math.floor(i / 3);
    // Steps are an hour apart from 10:30, just after the creation at 10:15, and the seventh falls
    // at 16:30. The hour is a 1 followed by n, which works for up to ten steps.
    const step_times = Object.fromEntries(
      STEPS.slice(0, step_index + 1).map((step, n) => [step, past(made, `1${n}:30`)]),
    );
    // Two to five lines per order. The product list must not be empty, or the line's product would
    // be undefined and reading its id would throw.
    const goods = Array.from({ length: 2 + (i % 4) }, (_, n) => products[(i * 31 + n * 97) % products.length]);
    return newOrder(customers[own ? 0 : (i * 2) % customers.length], {
      id: uuid(`order ${i}`),
      doc_no: `SF-${2260 - i}`,
      status,
      source,
      delivery_method: source === 'office' && step_index < 4 ? 'pickup' : 'expeditor',
      goods_out: step_index >= 4,
      entry_date: day(made),
      delivery_date: day(made + 1),
      created_at: past(made, '10:15'),
      created_by: source === 'expeditor' ? agent?.id : null,
      handover_expeditor_id: step_index >= 4 ? agent?.id : null,
      expeditor_name: step_index >= 4 ? agent?.name : null,
      step_index,
      step_times,
      handed_by_name: step_index >= 4 ? keeper?.name : null,
      handed_at: step_times.handed_to_expeditor ?? null,
      received_at: step_times.expeditor_received ?? null,
      reject_reason: status === 'rejected' ? 'Kredit limiti keçilib' : null,
      ...fillLines(
        products,
        goods.map((p, n) => ({ id: uuid(`order line ${i}.${n}`), product_id: p.id, qty: 6 * (1 + ((i + n) % 8)) })),
      ),
    });
  });
}

/** What the agents have sent for a decision. */
export function makeRequests(customers: Row[]) {
  // Customers are taken nine apart, so with i up to 2 at least 19 are needed, even for newcomers.
  // The extra fields come last and replace the defaults.
  const asked = (kind: string, i: number, prefix: string, status: string, more: object = {}): Row => ({
    id: uuid(`${kind} ${i}`),
    doc_no: `${prefix}-${1001 + i}`,
    status,
    customer_id: customers[i * 9].id,
    customer_name: customers[i * 9].name,
    created_at: past(-i, '11:40'),
    created_by: PEOPLE.find((p) => p.key === 'agent')?.id,
    amount: dec(96.2 + i * 41),
    reject_reason: status === 'rejected' ? 'Say uyğun gəlmir' : null,
    ...more,
  });
  // Someone who is not a customer yet: the customer id and amount filled in by asked are set back
  // to null, and the proposed name stands in for the customer's.
  const newcomer = (i: number, name: string, status: string) =>
    asked('customer request', i, 'MS', status, {
      name,
      customer_id: null,
      customer_name: name,
      amount: null,
      phone: `+99470${5_550_100 + i}`,
      contact_person: someone(i + 80),
      address: `${STREETS[i]} ${12 + i}`,
      district: DISTRICTS[i + 3][0],
      requested_by_name: 'Rəşad Həsənov',
      requested_at: past(-i, '11:40'),
      possible_duplicates: [],
    });
  // The returns use 1 and 2, so customers 9 and 18, which makeCustomers marks as working with
  // deposit, as it does with each multiple of nine.
  return {
    customerRequests: [
      newcomer(0, '«Gilavar» Market', 'pending'),
      newcomer(1, '«Sübh» Kafesi', 'pending'),
      newcomer(2, '«Körpü» Mini-market', 'approved'),
    ],
    depositReturns: [asked('deposit return', 1, 'KQ', 'pending'), asked('deposit return', 2, 'KQ', 'approved')],
  };
}
