import type { Company } from '../company';
import { day, dec, dice, later, type Row, uuid } from '../kit';
import { figures } from './day';
import { businessDay, type House } from './house';
import { lineFor } from './orders';
import { countLine, wasteOf } from './stock';

// An evening in full swing: tables in every state, bills half paid, tickets that wait, and the weeks before.

const house = (key: string, name: string, more: object): Row => ({
  id: uuid(`restaurant ${key}`),
  ...{ code: key.toUpperCase(), name, restaurant_type: 'full_service', timezone: 'Asia/Baku', currency_code: 'AZN' },
  ...{ location_id: null, kitchen_location_id: null, bar_location_id: null, business_day_cutoff: '06:00:00' },
  ...{ order_modes: 'dine_in,takeaway,delivery,quick,staff_meal', service_charge_pct: '10.00' },
  ...{ qr_ordering_mode: 'staff_approval', qr_trust_onsite_network: true, qr_require_otp: false, active: true },
  ...more,
});

/** Two restaurants with their floors, and one that has closed. The café keeps no stock of its own. */
export function tellFloor({ tables, books }: Company) {
  const { locations, products, restaurants, diningAreas, restTables, restRecipes } = tables;
  const [main] = locations;
  const store = { ...main, id: uuid('location restaurant'), name: 'Restoran anbarı', code: 'REST' };
  locations.push(store);
  const goods = [...new Set(restRecipes.flatMap(({ lines }) => lines.map((line: Row) => line.product_id)))];
  const used = products.filter((one) => goods.includes(one.id));
  for (const [i, product] of used.entries()) {
    const move = { product_id: product.id, location_id: store.id, delta: i % 4 === 3 ? 1.5 : 24.5, reason: 'opening' };
    books.stock.move({ ...move, ts: `${day(-60)}T06:00:00.000Z` });
  }
  restaurants.push(
    house('khazar', 'Xəzər restoranı', {
      ...{ location_id: store.id, kitchen_location_id: store.id },
      minimums: Object.fromEntries(used.map(({ id }) => [id, '4.000'])),
    }),
    house('sahil', 'Sahil kafesi', {
      restaurant_type: 'cafe',
      service_charge_pct: '0',
      order_modes: 'dine_in,takeaway',
    }),
    house('yay', 'Yay terrası', { active: false }),
  );
  const [first, second] = restaurants;
  const area = (restaurant: Row, name: string, sort_order: number) => {
    const row = { id: uuid(`area ${name}`), restaurant_id: restaurant.id, name, sort_order, active: true };
    diningAreas.push(row);
    return row.id;
  };
  const [hall, terrace, bar] = [area(first, 'Əsas zal', 0), area(first, 'Terras', 1), area(second, 'Salon', 0)];
  const table = (restaurant: Row, code: string, area_id: string | null, capacity: number, more: object = {}) =>
    restTables.push({
      ...{ id: uuid(`table ${restaurant.code} ${code}`), restaurant_id: restaurant.id, area_id, code, name: null },
      ...{ capacity, shape: 'square', pos_x: 0, pos_y: 0, width: 80, height: 80, waiter_section: null, active: true },
      ...{ notes: null, state: 'available', qr_token: area_id ? uuid(`qr ${code}`) : null, ...more },
    });
  for (let i = 1; i <= 9; i++) table(first, `T${String(i).padStart(2, '0')}`, hall, i % 3 ? 4 : 6);
  table(first, 'V01', terrace, 8, { state: 'reserved' });
  table(first, 'V02', terrace, 8, { state: 'cleaning' });
  table(first, 'V03', terrace, 2, { state: 'blocked' });
  table(first, 'BAR', null, 2);
  table(first, 'T99', hall, 4, { active: false });
  for (let i = 1; i <= 4; i++) table(second, `K${i}`, bar, 2);
}

const PEOPLE = ['waiter', 'head-waiter'];
const DAYS = 40;

/** The orders of the day that runs, and before them those of the last weeks. */
export function tellOrders(company: Company, rules: House) {
  const { tables, people } = company;
  const { restaurants, restTables, menuItems, modifierGroups } = tables;
  const [first, second] = restaurants;
  const staff = PEOPLE.map((key) => people.find((one) => one.key === key)!);
  const dish = (name: string) => menuItems.find((one) => one.name === name) as Row;
  const ago = (minutes: number) => new Date(Date.now() - 60_000 * minutes).toISOString();

  let made = 0;
  const order = (restaurant: Row, order_mode: string, minutes: number, lines: Row[], more: object = {}): Row => {
    const { id: waiter_id, name: waiter_name } = staff[made % 2];
    return {
      ...{
        id: uuid(`restaurant order ${++made}`),
        order_no: `R-${4900 + made}`,
        restaurant_id: restaurant.id,
        order_mode,
      },
      ...{ table_id: null, customer_name: null, customer_phone: null, delivery_address: null, delivery_fee: '0.00' },
      ...{ delivery_status: null, status: 'open', needs_acceptance: false, guests: 2, payments: [], lines },
      ...{ business_date: businessDay(restaurant), opened_at: ago(minutes), waiter_id, waiter_name, ...more },
    };
  };
  let lines = 0;
  const line = (name: string, status: string, minutes = 0, more: object = {}, options: Row[] = []) =>
    lineFor(dish(name), options, {
      ...{ id: uuid(`restaurant line ${++lines}`), status, sent_at: status === 'added' ? null : ago(minutes), ...more },
    });
  const paid = (type: string, amount: string, tip = '0.00') => ({
    ...{ id: uuid(`restaurant payment ${++lines}`), type, amount, tip, paid_at: ago(1) },
  });
  const at = (code: string) => ({ table_id: restTables.find((one) => one.code === code)?.id });
  const rare = modifierGroups[0].modifiers[0];

  const evening = () => [
    order(
      first,
      'dine_in',
      48,
      [
        line('Quzu tikə kabab', 'preparing', 16, { qty: '2.000' }, [rare]),
        line('Çoban salatı', 'served', 40),
        line('Ayran', 'served', 40),
        line('Bakı paxlavası', 'added'),
      ],
      at('T01'),
    ),
    order(
      first,
      'dine_in',
      75,
      [
        line('Səbzi plov', 'served', 60, { qty: '2.000' }),
        line('Nar şirəsi', 'served', 60),
        line('Çay dəsgahı', 'served', 20),
      ],
      { ...at('T03'), payments: [paid('card', '25.00', '3.00')], guests: 4 },
    ),
    order(first, 'dine_in', 90, [line('Toyuq kabab', 'served', 70)], {
      ...at('T05'),
      payments: [paid('cash', '20.00')],
      status: 'paid',
    }),
    order(first, 'dine_in', 4, [], at('T07')),
    order(
      first,
      'dine_in',
      30,
      [
        line('Düşbərə', 'ready', 11, { comped: true, comp_reason: 'Gec gəldi' }),
        line('Piti', 'voided', 25, { void_reason: 'Səhv sifariş' }),
      ],
      at('T08'),
    ),
    order(first, 'dine_in', 6, [line('Limonad', 'added'), line('Pizza pendirli', 'added')], {
      ...at('T09'),
      needs_acceptance: true,
    }),
    order(first, 'dine_in', 20, [line('Espresso', 'served', 15)], at('T99')),
    order(first, 'quick', 3, [line('Kapuçino', 'sent', 2)]),
    order(first, 'takeaway', 12, [line('Ətli pide', 'preparing', 11, { notes: 'Soğansız' })], {
      customer_name: 'Aysel',
      customer_phone: '+994501112233',
      delivery_status: 'received',
    }),
    order(
      first,
      'delivery',
      25,
      [line('Pizza qarışıq', 'ready', 20), line('Qazlı içki 0,33 l', 'ready', 20, { qty: '2.000' })],
      {
        customer_name: 'Ramin Əzizov',
        customer_phone: '+994552223344',
        delivery_address: 'Nizami küç. 48, mənzil 17, blok 2',
        delivery_fee: '3.00',
        delivery_status: 'ready',
      },
    ),
    order(first, 'delivery', 50, [line('Quzu lülə kabab', 'served', 45, { qty: '3.000' })], {
      customer_name: 'Nərmin',
      customer_phone: '+994703334455',
      delivery_address: 'Həsən Əliyev küç. 96',
      delivery_fee: '0.00',
      delivery_status: 'dispatched',
    }),
    order(first, 'staff_meal', 15, [line('Mərci şorbası', 'served', 14), line('Armudu çay', 'served', 14)]),
    order(second, 'dine_in', 22, [line('Latte', 'sent', 5)], at('K1')),
  ];

  /** Closed ones of earlier days, the same at every start. */
  const before = () => {
    const roll = dice(26);
    const sold = menuItems.filter(({ active, price }) => active && Number(price) < 40);
    const favourites = sold.filter((_, i) => i % 4 === 0);
    const rows: Row[] = [];
    for (let n = 0; n <= DAYS; n++) {
      for (const restaurant of [first, second]) {
        for (let i = 5 + roll(restaurant === first ? 7 : 2); i > 0; i--) {
          const mode = roll(5) ? 'dine_in' : 'takeaway';
          const dishes = [...Array(2 + roll(4))].map(() => {
            const from = roll(3) ? favourites : sold;
            return line(from[roll(from.length)].name, 'served', 90, { qty: dec(1 + roll(2), 3) });
          });
          const one = order(restaurant, mode, 24 * 60 * n + 120 + 20 * i, dishes, {
            ...{ status: 'closed', guests: 1 + roll(5) },
            business_date: businessDay(restaurant, Date.now() - n * 86_400_000),
          });
          const { total } = rules.totals(one);
          one.payments = [paid(roll(3) ? 'card' : 'cash', dec(total), roll(3) ? '0.00' : dec(1 + roll(5)))];
          rows.push(one);
        }
      }
    }
    const errors = ['Gəlir hesabı təyin olunmayıb.', null, 'Kassa tapılmadı: Sahil kafesi.'];
    for (const [i, posting_error] of errors.entries()) {
      Object.assign(rows[20 + 15 * i], { posting_error, posting_stays: i === 2 });
    }
    return rows;
  };
  later(tables, 'restOrders', () => [...evening(), ...before()]);

  later(tables, 'restDays', () =>
    [...Array(30)].flatMap((_, n) =>
      [first, second].map((restaurant): Row => {
        const business_date = businessDay(restaurant, Date.now() - (n + 1) * 86_400_000);
        const there = tables.restOrders.filter(
          (one) => one.restaurant_id === restaurant.id && one.business_date === business_date,
        );
        const id = uuid(`restaurant day ${restaurant.code} ${n}`);
        return { id, restaurant_id: restaurant.id, business_date, ...figures(there, rules) };
      }),
    ),
  );
}

/** Guests who come and wait, and the papers of the kitchen's store. */
export function tellOffice({ tables }: Company) {
  const { restaurants, reservations, waitlist, restCounts, requisitions, restTransfers, restWaste } = tables;
  const { products, restRecipes } = tables;
  const [first] = restaurants;
  const own = { restaurant_id: first.id };
  const used = restRecipes
    .flatMap(({ lines }) => lines.map((line: Row) => products.find((one) => one.id === line.product_id)))
    .filter((one, i, all): one is Row => one && all.indexOf(one) === i);

  const names = ['Elnur Quliyev', 'Səidə', 'Kamil bəy', 'Leyla Həsənzadə', 'Orxan', 'Aygün Məmmədli', 'Tural'];
  for (const [i, status] of 'requested confirmed arrived seated completed cancelled no_show'.split(' ').entries()) {
    reservations.push({
      ...{ id: uuid(`reservation ${i}`), ...own, customer_name: names[i], phone: i % 3 ? `+99450222330${i}` : null },
      ...{
        res_date: day(i < 4 ? 0 : -1),
        res_time: `${18 + (i % 4)}:${i % 2 ? '30' : '00'}:00`,
        guests: 2 + i,
        status,
      },
      occasion: i === 1 ? 'Ad günü' : null,
    });
  }
  reservations.push({ ...reservations[1], id: uuid('reservation next'), res_date: day(1), res_time: '20:00:00' });
  for (const [i, status] of 'waiting notified seated left cancelled'.split(' ').entries()) {
    waitlist.push({
      ...{ id: uuid(`waitlist ${i}`), ...own, customer_name: names[6 - i], phone: i ? null : '+994507778899' },
      ...{ guests: 2 + (i % 3), est_wait_min: 15 + 5 * i, status },
    });
  }

  const count = (
    n: number,
    status: string,
    blind: boolean,
    counted: (qty: number, i: number) => number | null,
  ): Row => ({
    ...{ id: uuid(`restaurant count ${n}`), doc_no: `RS-${1010 - n}`, ...own, status, blind, count_date: day(-7 * n) },
    lines: used.map((product, i) => ({
      ...countLine(product, 24.5, counted(24.5, i)),
      id: uuid(`restaurant count ${n} ${i}`),
    })),
  });
  restCounts.push(
    count(0, 'draft', true, (qty, i) => (i < 3 ? qty : null)),
    count(1, 'draft', false, (qty, i) => (i % 2 ? qty - 1.5 : qty + 2)),
    count(2, 'posted', true, (qty, i) => (i % 3 ? qty : qty - 0.5)),
  );

  for (const [i, status] of 'draft submitted approved ordered received rejected'.split(' ').entries()) {
    requisitions.push({
      ...{ id: uuid(`requisition ${i}`), doc_no: `TL-${1010 - i}`, ...own, status },
      ...{ needed_by: i % 2 ? day(3 - i) : null, note: i === 1 ? 'Həftəsonu banket var' : null },
      lines: used.slice(i % 3, (i % 3) + 2).map(({ id, name_az, unit }, n) => ({
        ...{ product_id: id, product_name: name_az, qty: dec(10 + 5 * n, 3), uom: unit },
      })),
    });
  }
  restTransfers.push({
    ...{ id: uuid('restaurant transfer'), ...own, doc_no: 'RT-1001', transfer_date: day(-2) },
    ...{ from_location_name: 'Mərkəzi anbar', to_location_name: 'Restoran anbarı' },
    lines: used.slice(0, 3).map(({ name_az }) => ({ product_name: name_az, qty: '12.000' })),
  });
  for (const [i, reason] of ['prep_waste', 'spoilage', 'breakage', 'customer_rejection'].entries()) {
    const product = used[i % used.length];
    const much = product.unit === 'kg' ? { qty: 200 + 150 * i, uom: 'g' } : { qty: 1 + i, uom: product.unit };
    const sent = { ...own, ...much, reason, notes: i === 3 ? 'Çox duzlu olub' : null };
    const when = businessDay(first, Date.now() - (i > 1 ? 86_400_000 : 0));
    restWaste.push({ ...wasteOf(product, sent, when), id: uuid(`restaurant waste ${i}`) });
  }
}
