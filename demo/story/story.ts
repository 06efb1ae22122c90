import { at, day, dec, dice, now, past, type Row, sum, uuid } from '../kit';
import { COMPANY, PEOPLE } from '../people';
import { makeGoods } from './goods';

// One company that every workspace tells a part of: it buys, stores, sells and delivers food and household goods in Baku.
// Each makes its own records from these (`uuid('customer 3')` is always the fourth customer) and dates them from today.

const DISTRICTS: [string, number, number][] = [
  ['Binəqədi', 40.452, 49.822],
  ['Qaradağ', 40.317, 49.62],
  ['Xəzər', 40.412, 50.131],
  ['Yasamal', 40.385, 49.812],
  ['Nərimanov', 40.403, 49.871],
  ['Nəsimi', 40.383, 49.841],
  ['Nizami', 40.401, 49.945],
  ['Pirallahı', 40.471, 50.325],
  ['Sabunçu', 40.443, 49.948],
  ['Səbail', 40.361, 49.834],
  ['Suraxanı', 40.414, 50.005],
  ['Xətai', 40.383, 49.879],
];
const STREETS =
  'Nizami küç.,Şərifzadə küç.,Azadlıq pr.,Xocalı pr.,Zığ şossesi,Sülh küç.,Çinarlı küç.,Dənizçilər küç.,Üzeyir Hacıbəyli küç.,Gənclik pr.'.split(
    ',',
  );
const SHOPS =
  'Bərəkət,Ulduz,Gənclik,Xəzri,Araz Yolu,Savalan,Nərgiz,Şəfəq,Dostluq,Firuzə,Qızılgül,Səadət,Turan,Mərcan,Sahil,Lalə,Çıraq,Əsgəran,İnci,Ocaqlı,Üfüq,Yaşıl Həyət,Göy Göl,Şəlalə,Zəfəran,Qoşa Qala,Küknar,Novruz,Ağ Şəhər,Dəmirçi'.split(
    ',',
  );
const TRADES = ['Market', 'Mini-market', 'Restoranı', 'Ərzaq mağazası', 'Kafesi', 'Supermarket'];
const MEN = 'Vüqar,İlqar,Cavid,Ruslan,Ömər,Əkrəm,Şahin,Tərlan,Zaur,Fərid'.split(',');
const WOMEN = 'Gülnar,Şəbnəm,Ülviyyə,Çinarə,Nərmin,Aytən,Röya,Sevinc,İradə,Könül'.split(',');
const FAMILIES = 'Əliyev,Məmmədov,Həsənov,Quliyev,Hüseynov,Səfərov,Kərimov,Tağıyev,Abbasov,Nəsirov,İsmayılov'.split(
  ',',
);

/** The name of anybody: always the same for a number. */
export function someone(i: number): string {
  const family = FAMILIES[(i * 7) % FAMILIES.length];
  return i % 2 ? `${WOMEN[(i >> 1) % WOMEN.length]} ${family}a` : `${MEN[(i >> 1) % MEN.length]} ${family}`;
}

const place = (key: string, name: string, location_type: string, lat: number, lng: number, more: object = {}): Row => ({
  id: uuid(`location ${key}`),
  name,
  code: key.toUpperCase(),
  location_type,
  active: true,
  is_damaged_bucket: false,
  latitude: dec(lat, 6),
  longitude: dec(lng, 6),
  ...more,
});

function makePlaces() {
  const locations = [
    place('main', 'Mərkəzi anbar', 'warehouse', 40.4215, 49.9472),
    place('narim', 'Nərimanov mağazası', 'store', 40.4032, 49.8706),
    place('yasam', 'Yasamal mağazası', 'store', 40.3846, 49.8147),
    place('north', 'Xırdalan anbarı', 'warehouse', 40.4489, 49.7556),
    place('damag', 'Zədəli mallar', 'warehouse', 40.4215, 49.9472, { is_damaged_bucket: true }),
    place('bayil', 'Köhnə Bayıl anbarı', 'warehouse', 40.3401, 49.8305, { active: false }),
  ];
  const node = (key: string, name: string, kind: string, shop: number | null): Row => ({
    id: uuid(`money ${key}`),
    name,
    kind,
    currency_code: 'AZN',
    shop_location_id: shop === null ? null : locations[shop].id,
    active: true,
  });
  const moneyNodes = [
    node('narim', 'Nərimanov kassası', 'drawer', 1),
    node('yasam', 'Yasamal kassası', 'drawer', 2),
    node('safe', 'Nərimanov seyfi', 'safe', 1),
    node('bank', 'Əsas bank hesabı', 'bank', null),
    node('cards', 'Kart ödənişləri hesabı', 'bank', null),
  ];
  const priceLists = [
    ['wholesale', 'Topdan satış', 8, true],
    ['restaurants', 'Restoran və kafelər', 5, true],
    ['old', 'Keçən ilin qiymətləri', 3, false],
  ].map(([key, name, discount_pct, active]): Row => ({ id: uuid(`price list ${key}`), name, discount_pct, active }));
  return { locations, moneyNodes, priceLists };
}

/** The sums of a customer's account, from the papers that are still open. */
export function settle(customer: Row, receivables: readonly Row[]) {
  const open = receivables.filter((r) => r.customer_id === customer.id && r.status !== 'paid');
  const left = (rows: readonly Row[]) => sum(rows, (r) => r.amount) - sum(rows, (r) => r.paid_amount);
  const late = open.filter((r) => r.due_date < day());
  const first = late.map((r) => r.due_date).sort()[0];
  const debt = left(open);
  const balance = debt - Number(customer.advance_amount);
  return Object.assign(customer, {
    current_balance: dec(balance),
    debt_amount: dec(debt),
    old_debt_amount: dec(left(open.filter((r) => r.date < day(-30)))),
    overdue_amount: dec(left(late)),
    overdue_days: first ? Math.round((Date.parse(day()) - Date.parse(first)) / 86_400_000) : 0,
    available_credit: customer.credit_limit === null ? null : dec(Math.max(0, customer.credit_limit - balance)),
  });
}

const TERMS: Record<string, number> = { cash: 0, credit: 20, '7_days': 7, '15_days': 15, '30_days': 30 };

function makeCustomers(priceLists: Row[]) {
  const roll = dice(11);
  const agents = PEOPLE.filter((p) => p.role === 'expeditor');
  const receivables: Row[] = [];
  const payments: Row[] = [];
  const customers = Array.from({ length: SHOPS.length * TRADES.length }, (_, i): Row => {
    const [district, lat, lng] = DISTRICTS[(i * 5) % DISTRICTS.length];
    const trade = TRADES[Math.floor(i / SHOPS.length)];
    const agent = i % 10 === 9 ? null : agents[i % agents.length];
    const prices = trade === 'Market' ? null : priceLists[trade === 'Restoranı' || trade === 'Kafesi' ? 1 : 0];
    const payment_terms = Object.keys(TERMS)[i % 5];
    const customer: Row = {
      id: uuid(`customer ${i}`),
      doc_no: `M-${1001 + i}`,
      name: `«${SHOPS[i % SHOPS.length]}» ${trade}`,
      phone: `+99450${2_000_000 + roll(7_999_999)}`,
      email: i % 3 ? null : `musteri${i + 1}@tarquen.example`,
      contact_person: someone(i),
      address: `${STREETS[i % STREETS.length]} ${1 + roll(120)}`,
      district,
      latitude: i % 13 === 12 ? null : dec(lat + (roll(240) - 120) / 10_000, 6),
      longitude: i % 13 === 12 ? null : dec(lng + (roll(240) - 120) / 10_000, 6),
      notes: i % 8 === 3 ? 'Mal səhər saat 10-a qədər qəbul olunur.' : null,
      tier: ['bronze', 'silver', 'gold', 'platinum'][i % 4],
      status: i % 45 === 44 ? 'archived' : i % 30 === 19 ? 'inactive' : i % 30 === 9 ? 'blocked' : 'active',
      payment_terms,
      credit_limit: payment_terms === 'cash' ? null : 500 * (1 + (i % 6)),
      default_payment_method: 'cash',
      price_list_id: prices?.id ?? null,
      price_list_name: prices?.name ?? null,
      currency_code: null,
      vat_code: i % 3 === 1 ? String(1_400_000_000 + roll(99_999_999)) : null,
      consent_marketing: i % 2 === 0,
      birthday_date: i % 6 ? null : `19${70 + (i % 30)}${day(i % 90).slice(4)}`,
      expeditor_id: agent?.id ?? null,
      expeditor_name: agent?.name ?? null,
      works_with_deposit: i % 9 === 0,
      points_balance: (i * 37) % 400,
      last_sale_at: past(-(i % 40), '15:30'),
      advance_amount: i % 17 === 5 ? dec(50 + roll(200)) : '0.00',
      reorder_late: i % 3 !== 1,
    };
    for (let n = 0; n < (i + 3) % 4; n++) {
      const age = 3 + ((i * 11 + n * 23) % 75);
      const amount = 40 + roll(60_000) / 100;
      const paid = n === 0 ? 0 : n === 1 ? Math.floor(amount / 2) : amount;
      receivables.push({
        id: uuid(`receivable ${i}.${n}`),
        customer_id: customer.id,
        doc_no: `QF-${1001 + receivables.length}`,
        date: day(-age),
        due_date: day(-age + TERMS[payment_terms]),
        amount: dec(amount),
        paid_amount: dec(paid),
        currency_code: 'AZN',
        status: paid === amount ? 'paid' : paid > 0 ? 'partially_paid' : 'open',
      });
      if (paid === 0) continue;
      const confirmed = payments.length % 3 > 0;
      payments.push({
        id: uuid(`payment ${i}.${n}`),
        customer_id: customer.id,
        customer_name: customer.name,
        doc_no: `OD-${1001 + payments.length}`,
        created_at: at(-Math.floor(age / 2), '14:10'),
        method: ['cash', 'transfer', 'card'][payments.length % 3],
        amount: dec(paid),
        taken_by_name: agent?.name ?? 'Günay Əliyeva',
        confirm_status: confirmed ? 'confirmed' : 'pending',
        customer_confirmed_at: confirmed ? at(-Math.floor(age / 2) + 1, '09:00') : null,
      });
    }
    return settle(customer, receivables);
  });
  return { customers, receivables, payments };
}

const SUPPLIERS =
  'Abşeron Süd Zavodu,Şirvan Un Kombinatı,Göyçay Şirə,Lənkəran Çay,Xəzər Logistika,Gəncə Konserv,Mərmərə Təmizlik,Köhnə Tədarük MMC'.split(
    ',',
  );
const makeSuppliers = () =>
  SUPPLIERS.map(
    (name, i): Row => ({
      id: uuid(`supplier ${i}`),
      doc_no: `T-${1001 + i}`,
      name,
      contact_person: someone(i + 40),
      phone: `+99412${4_010_000 + i * 371}`,
      voen: String(1_300_000_011 + i * 7919),
      payment_terms: Object.keys(TERMS)[i % 5],
      active: i !== 7,
      status: i === 7 ? 'inactive' : 'active',
    }),
  );

const TITLES = ['Anbardar', 'Sürücü', 'Satıcı', 'Mexanik', 'Ofisiant', 'Aşpaz', 'Operator', 'Texnik'];
const makeEmployees = () => {
  const users = PEOPLE.filter((p) => p.name && p.company === COMPANY);
  const names = [...users.map((p) => p.name as string), ...Array.from({ length: 16 }, (_, i) => someone(i + 60))];
  return names.map((name, i): Row => {
    const [first_name, last_name] = name.split(' ');
    return {
      id: uuid(`employee ${i}`),
      employee_no: String(101 + i),
      name,
      first_name,
      last_name,
      phone: users[i]?.phone ?? `+99455${3_000_000 + i * 7013}`,
      user_id: users[i]?.id ?? null,
      role_title: users[i]?.title ?? TITLES[i % TITLES.length],
      employment_type: 'PERMANENT',
      employment_status: i === 25 ? 'TERMINATED' : 'ACTIVE',
      hired_at: day(-200 - i * 61),
      active: i !== 25,
    };
  });
};

/** How much of each product lies where. Shops hold a part of the goods; a few have run out. */
function makeStock(products: Row[], locations: Row[]): Row[] {
  const roll = dice(5);
  return products.flatMap((product, i) =>
    [0, 1 + (i % 2), 3].slice(0, i % 5 ? 2 : 3).map((where) => ({
      id: `${product.id}.${locations[where].id}`,
      product_id: product.id,
      location_id: locations[where].id,
      qty_on_hand: i % 23 === 7 ? 0 : i % 97 === 3 ? -2 : roll(where ? 40 : 300),
    })),
  );
}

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
    const price = line.unit_price ?? product?.sale_price ?? 0;
    return {
      ...line,
      id: line.id ?? crypto.randomUUID(),
      line_no: i + 1,
      product_name: product?.name_az ?? '—',
      unit: product?.unit ?? 'pcs',
      qty: String(line.qty),
      unit_price: dec(Number(price)),
      line_total: dec(Number(price) * Number(line.qty)),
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

function makeOrders(customers: Row[], products: Row[]): Row[] {
  const agent = PEOPLE.find((p) => p.key === 'agent');
  return Array.from({ length: 60 }, (_, i) => {
    const own = i < OF_ONE_CUSTOMER.length; // the first customer orders through the portal
    const status = own ? OF_ONE_CUSTOMER[i] : ['submitted', 'draft', 'rejected', ...STEPS][i % 10];
    const source = own || i === 10 || i === 20 ? 'portal' : i % 3 ? 'expeditor' : 'office';
    const step_index = STEPS.indexOf(status);
    const made = -Math.floor(i / 3);
    const goods = Array.from({ length: 2 + (i % 4) }, (_, n) => products[(i * 31 + n * 97) % products.length]);
    return newOrder(customers[own ? 0 : (i * 2) % customers.length], {
      id: uuid(`order ${i}`),
      doc_no: `SF-${2260 - i}`,
      status,
      source,
      entry_date: day(made),
      delivery_date: day(made + 1),
      created_at: past(made, '10:15'),
      created_by: source === 'expeditor' ? agent?.id : null,
      handover_expeditor_id: step_index >= 4 ? agent?.id : null,
      expeditor_name: step_index >= 4 ? agent?.name : null,
      step_index,
      step_times: Object.fromEntries(STEPS.slice(0, step_index + 1).map((step, n) => [step, past(made, `1${n}:30`)])),
      reject_reason: status === 'rejected' ? 'Kredit limiti keçilib' : null,
      ...fillLines(
        products,
        goods.map((p, n) => ({ id: uuid(`order line ${i}.${n}`), product_id: p.id, qty: 6 * (1 + ((i + n) % 8)) })),
      ),
    });
  });
}

/** Goods that stand in the customers' shops and are paid for once they are sold. */
const makeDeposits = (customers: Row[], products: Row[]): Row[] =>
  customers
    .filter((customer) => customer.works_with_deposit)
    .flatMap((customer, i) =>
      products.slice(i * 3, i * 3 + 6).map((product, n) => ({
        id: uuid(`deposit ${i}.${n}`),
        customer_id: customer.id,
        store_id: uuid(`store ${i}`),
        store_name: customer.name,
        product_id: product.id,
        product_name: product.name_az,
        unit: product.unit,
        on_hand: 4 + ((i + n * 3) % 9),
        unit_price: dec(Number(product.sale_price)),
      })),
    );

/** What the agents have sent for a decision. */
function makeRequests(customers: Row[]) {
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
  return {
    customerRequests: [
      newcomer(0, '«Gilavar» Market', 'pending'),
      newcomer(1, '«Sübh» Kafesi', 'pending'),
      newcomer(2, '«Körpü» Mini-market', 'approved'),
    ],
    depositReturns: [asked('deposit return', 1, 'KQ', 'pending'), asked('deposit return', 2, 'KQ', 'approved')],
    settlements: [asked('settlement', 0, 'HS', 'pending'), asked('settlement', 3, 'HS', 'rejected')],
  };
}

const SETTINGS = {
  name: COMPANY,
  voen: '1403456781',
  vat_regime: 'standard',
  primary_language: 'az',
  base_currency_code: 'AZN',
  allow_negative_stock: false,
  so_approval_normal: false,
  so_approval_expeditor: true,
  so_approval_portal: true,
  so_default_delivery: 'expeditor',
  customer_branches_enabled: true,
  pos_discount_max_pct_cashier: '10',
  pos_discount_max_pct_manager: '30',
  pos_cashier_can_return: true,
  pos_return_passcode_set: true,
  loyalty_points_per_azn: '1',
  loyalty_points_redeem_rate: '0.01',
  birthday_discount_pct: '5',
  purchase_invoice_mode: 'on_receipt',
  scale_barcode_enabled: true,
  scale_barcode_prefix: '22',
  scale_plu_digits: 5,
  scale_value_digits: 5,
  scale_value_type: 'weight',
  scale_value_divisor: 1000,
  quick_entry_catalog_edit: true,
};

export function makeStory(products: number): Record<string, Row[]> {
  const places = makePlaces();
  const goods = makeGoods(products);
  const trade = makeCustomers(places.priceLists);
  return {
    ...places,
    ...goods,
    ...trade,
    ...makeRequests(trade.customers),
    regions: DISTRICTS.map(([name]) => ({ id: uuid(`region ${name}`), name, active: true })),
    suppliers: makeSuppliers(),
    employees: makeEmployees(),
    stock: makeStock(goods.products, places.locations),
    salesOrders: makeOrders(trade.customers, goods.products),
    deposits: makeDeposits(trade.customers, goods.products),
    settings: [{ id: uuid('settings'), ...SETTINGS }],
  };
}
