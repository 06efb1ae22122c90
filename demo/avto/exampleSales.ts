/*
 * Fills the sales side of the demo from small tables of literals: leads, test drives, deals with
 * their approvals, and scrapped cars. tellSales is the entry and sets the order. The cars must
 * already be in the tables, leads come before the drives and deals that take customers from them,
 * and the lists that tellDeals pushes to are created just before it runs. Rows refer to each other
 * by index, from which the ids are derived, so the literal tables have to be changed together.
 */
import type { Company } from '../company';
import { at, dec, past, type Row, uuid } from '../kit';
import { PEOPLE } from '../people';
import { LICENCE } from './carPicture';
import { carId } from './exampleCars';

type Tables = Company['tables'];

/**
 * Evaluated on each call, so leads and deals both hand out work from the current list of people,
 * in the same order.
 */
const sellers = () => PEOPLE.filter((one) => one.key.startsWith('car-') && one.perms.includes('avto.sales'));

// stage | source | name | phone | car for sale, or a wish | next step | when, in days and time | why it was lost
type Lead = [
  string,
  string,
  string | null,
  string | null,
  number | string,
  string | null,
  [number, string] | null,
  string?,
];
/**
 * DRIVES and DEALS name these rows by position and repeat the car that is wanted: row 6 wants car
 * 15, and the first deal joins lead 6 with car 15. Add new rows at the end, or the later ones get
 * the wrong customer.
 */
const LEADS: Lead[] = [
  ['new', 'classifieds', 'Pərviz Axundlu', '050 214 33 08', 3, 'Zəng etmək', [-1, '18:00']],
  ['new', 'instagram', null, '+994 55 701 44 19', 'Ağ krossover, 25 000-ə qədər', 'Şəkil göndərmək', [0, '18:00']],
  ['contact', 'whatsapp', 'Səidə Mikayılova', '070 330 12 90', 6, 'Test-drayva dəvət', [1, '10:00']],
  ['contact', 'walk_in', 'Kənan Bağırlı', null, 'Dizel universal', null, null],
  ['test_drive', 'referral', 'Elnur Səmədzadə', '051 665 28 71', 9, 'Qiyməti danışmaq', [-3, '11:00']],
  ['test_drive', 'phone', 'Vüsalə Nağıyeva', '050 918 40 02', 12, 'Kredit şərtini demək', [3, '11:00']],
  ['offer', 'website', 'Tahir Quluzadə', '055 240 17 66', 15, 'Cavab gözləmək', [0, '18:00']],
  ['offer', 'classifieds', 'Aqşin Dadaşov', '077 502 91 34', 18, null, [2, '15:00']],
  ['deposit', 'walk_in', 'Mələk Rüstəmli', '050 377 65 20', 'K4, qara', 'Sənədləri hazırlamaq', [1, '15:00']],
  ['won', 'classifieds', 'Rəsul Vəlizadə', '055 819 03 47', 'T7 Cross', null, null],
  ['won', 'referral', 'Nərgiz Abbaslı', '070 144 58 82', 'K2', null, null],
  ['lost', 'instagram', 'Cavanşir Əsgərli', '051 290 77 15', 'S300', null, null, 'price'],
  ['lost', 'other', 'Lamiyə Hacızadə', '050 633 21 09', 21, null, null, 'elsewhere'],
  ['lost', 'phone', 'Fərid Məcidov', '077 415 86 30', 'Elektromobil', null, null, 'price'],
];
const leadId = (i: number) => uuid(`car lead ${i}`);

function exampleLeads(): Row[] {
  const staff = sellers();
  return LEADS.map(([stage, source, name, phone, wanted, next_action, when, lost_reason = null], i) => {
    // Takes the staff in turn. If nobody qualifies, the divisor stays 1 and the missing person
    // becomes null.
    const assigned = staff[i % Math.max(1, staff.length)]?.name ?? null;
    // A number is an index among the cars for sale and fills vehicle_id; text goes to wish. One of
    // the two is null in every row.
    const isCar = typeof wanted === 'number';
    // Row 4 gets a long history of 24 events, the others 1 to 3. They lie a day apart, the newest
    // first.
    const notes = i === 4 ? 24 : 1 + (i % 3);
    return {
      ...{ id: leadId(i), stage, source, customer: { name, phone }, assigned, created_at: past(-i - 2, '10:20') },
      ...{ vehicle_id: isCar ? carId('for_sale', wanted) : null, wish: isCar ? null : wanted },
      budget: i % 3 ? dec(12_000 + i * 1_500) : null,
      payment_wish: ['cash', 'credit', null, 'leasing', 'installment', 'trade_in'][i % 6],
      trade_in_note: i % 6 === 5 ? 'T5, 2014, 190 min km' : null,
      ...{ next_action, next_action_at: when && at(when[0], when[1]) },
      ...{ lost_reason, lost_note: lost_reason === 'price' && i === 11 ? '2 000 ₼ bahadır' : null },
      events: Array.from({ length: notes }, (_, n) => ({
        kind: ['call', 'whatsapp', 'note', 'visit'][n % 4],
        message: ['Qiyməti soruşdu', 'Şəkil göndərildi', 'Həyat yoldaşı ilə baxacaq', 'Salona gəldi'][n % 4],
        ...{ at: past(-1 - n, '16:40'), actor: assigned },
      })),
    };
  });
}

// status | day | from | to | lead, or a walk-in | car for sale | with the licence's photo
const DRIVES: [string, number, string, string, number | null, number, boolean][] = [
  ['booked', 1, '12:00', '12:30', 2, 6, false],
  ['booked', 0, '23:00', '23:30', 5, 12, true],
  ['started', 0, '00:05', '00:50', null, 8, true],
  ['done', -3, '15:00', '15:45', 4, 9, true],
  ['cancelled', -1, '17:00', '17:30', null, 20, false],
];
function exampleDrives(leads: Row[]): Row[] {
  return DRIVES.map(([status, days, from, to, lead, car, hasLicence], i) => {
    // Start mileage and fuel are known once a drive has started, the end mileage when it is done:
    // 48,226 - 48,210 is 16 km.
    const drove = status === 'started' || status === 'done';
    // The test is for null because lead 0 is a valid index. The customer is the lead's own object
    // and not a copy, so a change to one shows in the other. A licence id is set here, and
    // tellSales adds the file that belongs to it.
    return {
      ...{
        id: uuid(`test drive ${i}`),
        status,
        vehicle_id: carId('for_sale', car),
        lead_id: lead === null ? null : leadId(lead),
      },
      ...{ starts_at: at(days, from), ends_at: at(days, to), created_at: past(days - 1, '10:00') },
      customer: lead === null ? { name: 'Şahin Orucov', phone: '050 700 11 22' } : leads[lead].customer,
      ...{ start_km: drove ? 48_210 : null, fuel_pct: drove ? 50 : null, end_km: status === 'done' ? 48_226 : null },
      ...{ licence_file_id: hasLicence ? uuid(`licence ${i}`) : null, signature_file_id: null },
    };
  });
}

// status | stage and number of the car | lead | price below the list price | payments | what else is special
type Payment = [kind: string, share: number, status: string];
/**
 * The shares are parts of the whole sum due. In the paid and delivered rows they add up to 1; a
 * deposit row leaves the rest open or planned. The last field picks a special case in tellDeals,
 * and no row has more than one.
 */
const DEALS: [string, string, number, number | null, number, Payment[], string?][] = [
  ['draft', 'for_sale', 15, 6, 0, []],
  ['draft', 'for_sale', 18, 7, 2_400, [], 'pending'],
  ['draft', 'for_sale', 24, null, 3_100, [], 'rejected'],
  [
    'deposit',
    'reserved',
    0,
    8,
    200,
    [
      ['deposit', 0.1, 'received'],
      ['bank_credit', 0.5, 'planned'],
    ],
  ],
  ['deposit', 'reserved', 1, null, 0, [['deposit', 0.05, 'received']], 'trade_in'],
  ['deposit', 'reserved', 2, null, 1_900, [['deposit', 0.1, 'received']], 'approved'],
  [
    'paid',
    'reserved',
    3,
    null,
    0,
    [
      ['deposit', 0.1, 'received'],
      ['card', 0.9, 'received'],
    ],
  ],
  ['paid', 'reserved', 4, null, 100, [['cash', 1, 'received']], 'extra'],
  ['delivered', 'sold', 0, 9, 0, [['cash', 1, 'received']]],
  [
    'delivered',
    'sold',
    1,
    10,
    0,
    [
      ['deposit', 0.2, 'received'],
      ['leasing', 0.8, 'received'],
    ],
  ],
  ['delivered', 'sold', 9, null, 0, [['card', 1, 'received']]],
  ['cancelled', 'for_sale', 30, null, 0, [['deposit', 0.05, 'received']], 'kept'],
];

function tellDeals(tables: Tables) {
  const staff = sellers();
  DEALS.forEach(([status, stage, number, lead, less, payments, special], i) => {
    // The cast hides a miss: if stage and number name no car, the next line throws. The indexes
    // here must stay below the counts in exampleCars.
    const car = tables.avtoCars.find((one) => one.id === carId(stage, number)) as Row;
    const list = Number(car.list_price ?? car.sold_price);
    // A car that is already sold keeps its sold price, and less has no effect on it. Otherwise
    // less comes off the list price: 20,300 with 2,400 off is 17,900.
    const price = car.sold_price ?? dec(list - less);
    const created_at = past(-1 - i, '11:15');
    const salesperson = staff[i % Math.max(1, staff.length)]?.name ?? null;
    const extras =
      special === 'extra' ? [{ id: uuid('car extra'), name: 'Qış təkərləri', qty: '4', price: '95.00' }] : [];
    // 380 is the one extra, 4 * 95.00, worked out by hand. Change the quantity or the price above
    // and this has to follow, or the payments no longer cover the extra.
    const due = Number(price) + extras.length * 380;
    // Payments are shares of due in whole units: 0.1 and 0.9 of 20,300 are 2,030 and 18,270. A
    // received one is dated when the deal was made, a planned one has no date. Bank credit and
    // leasing also carry a provider and 36 months.
    const deal: Row = {
      ...{ id: uuid(`car deal ${i}`), doc_no: `AS-${1_001 + i}`, status, vehicle_id: car.id, created_at, salesperson },
      lead_id: lead === null ? null : leadId(lead),
      customer:
        lead === null ? { name: `Müştəri ${i + 1}`, phone: `050 555 10 ${10 + i}` } : tables.avtoLeads[lead].customer,
      ...{
        list_price: dec(list),
        price,
        warranty_months: 6,
        warranty_km: 10_000,
        trade_in: null,
        trade_in_value: null,
      },
      payments: payments.map(([kind, share, state], n) => ({
        ...{ id: uuid(`car payment ${i} ${n}`), kind, amount: dec(Math.round(due * share)), status: state },
        provider: ['bank_credit', 'leasing'].includes(kind) ? 'Xəzri Bank' : null,
        months: ['bank_credit', 'leasing'].includes(kind) ? 36 : null,
        ...{ method: kind === 'card' ? 'card' : 'cash', received_at: state === 'received' ? created_at : null },
      })),
      extras,
      documents: payments.some(([kind]) => kind === 'bank_credit') ? { bank_approval: 'pending' } : {},
      ...{ delivered_at: status === 'delivered' ? car.timeline.sold : null, deposit_kept: special === 'kept' },
      cancel_reason: status === 'cancelled' ? 'Müştəri fikrini dəyişdi' : null,
    };
    // The car taken in counts as a payment of its own, planned and with the same amount as
    // trade_in_value. It is added after the shares are worked out, so it does not make them
    // smaller.
    if (special === 'trade_in') {
      const trade_in = { vin: 'TF5S4471081200417', make: 'Tufan', model: 'T5', year: 2014, mileage_km: 188_000 };
      Object.assign(deal, { trade_in, trade_in_value: '6500.00' });
      const worth = { id: uuid('car payment trade-in'), kind: 'trade_in', amount: '6500.00', status: 'planned' };
      deal.payments.push({ ...worth, provider: null, months: null, method: '', received_at: null });
    }
    tables.avtoDeals.push(deal);
    // Leaves just this turn of forEach; the deal is already stored. Three deals go on to an
    // approval, whose status is the special word itself.
    if (!special || !['pending', 'approved', 'rejected'].includes(special)) return;
    tables.avtoApprovals.push({
      ...{ id: uuid(`car approval ${i}`), deal_id: deal.id, kind: 'below_min', status: special, created_at },
      ...{
        data: { min_price: car.min_price, price },
        requested_by: salesperson,
        request_note: 'Nağd ödəyir, bu gün götürür',
      },
      decision_note: special === 'rejected' ? 'Bu qiymətə zərərdir' : null,
    });
  });
}

// status | bought back for | metal | parts: name, condition, price, in stock, still counted
const SCRAPS: [string, string | null, string, [string, string, string, number, boolean][]][] = [
  [
    'open',
    null,
    '0.00',
    [
      ['Sol ön qapı', 'B', '180.00', 1, true],
      ['Mühərrik 1.6', 'A', '1450.00', 1, true],
    ],
  ],
  [
    'open',
    '1200.00',
    '310.00',
    [
      ['Akkumulyator', 'C', '45.00', 0, true],
      ['Arxa bamper', 'B', '90.00', 0, false],
    ],
  ],
  [
    'closed',
    null,
    '640.50',
    [
      ['Sürət qutusu', 'A', '980.00', 0, true],
      ['Ön fara, sağ', 'B', '120.00', 1, true],
    ],
  ],
  ['closed', '900.00', '505.00', []],
];
/**
 * There are as many rows as scrapped cars, so i pairs them one to one. A closed row has all three
 * documents, while of the open ones just the second is deregistered. No metal money means no
 * weight either.
 */
const exampleScraps = (): Row[] =>
  SCRAPS.map(([status, buy_price, metal_amount, parts], i) => ({
    ...{ id: uuid(`car scrap ${i}`), vehicle_id: carId('scrapped', i), status, buy_price, metal_amount },
    ...{ reason: ['Qəzadan sonra təmirə dəyməz', 'Mühərrik işləmir'][i % 2], final_km: 214_300 + i * 9_100 },
    documents:
      status === 'closed' ? { deregistered: true, plates_returned: true, metal_act: true } : { deregistered: i === 1 },
    ...{ metal_kg: metal_amount === '0.00' ? null : '780', created_at: past(-4 - i * 20, '12:00') },
    parts: parts.map(([name, condition, price, in_stock, active], n) => ({
      ...{ product_id: uuid(`used part ${i} ${n}`), name, condition, price, in_stock, active, oem: null },
    })),
  }));

/** Leads, test drives, deals in every state, what the owner was asked, and cars that went to their parts. */
export function tellSales(tables: Tables) {
  // Drives and deals both read customers from this table, so it has to be filled first.
  tables.avtoLeads = exampleLeads();
  tables.avtoDrives = exampleDrives(tables.avtoLeads);
  // Puts the licence picture among the files of the car that was driven, under the id that the
  // drive refers to. Drives without a licence are passed over. The car gets a new array, so the
  // old one is left as it was.
  for (const { licence_file_id: id, vehicle_id } of tables.avtoDrives) {
    const car = id && tables.avtoCars.find((one) => one.id === vehicle_id);
    if (car) car.files = [...(car.files ?? []), { id, kind: 'drive', type: 'image/svg+xml', data: LICENCE }];
  }
  // tellDeals only pushes, so both lists must exist before it is called.
  tables.avtoDeals = [];
  tables.avtoApprovals = [];
  tellDeals(tables);
  tables.avtoScraps = exampleScraps();
}
