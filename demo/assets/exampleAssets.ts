/*
 * Fills the company with some two years of asset history, dated relative to today. It first makes
 * the opening cards with one balancing ledger entry, then walks the months, running the acts
 * planned for a month before posting its depreciation, and ends with recent purchases, requests,
 * repairs and counts. Nearly everything goes through the functions behind the routes, so the same
 * checks apply and the order matters: acts change the status of cards, and later steps look cards
 * up by status. The steps share the company's tables and one dice.
 */
import { ACCOUNTS, lastDay, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { at, day, dec, dice, type Row, round2, sum, uuid } from '../kit';
import { actsOf } from './acts';
import { countsOf } from './counts';
import { disposalsOf } from './disposals';
import { intakeOf } from './intake';
import { runsOf } from './runs';

/** What was there when the books began: a category, how many, between which costs, and their names. */
const OLD: [category: number, many: number, from: number, to: number, names: string][] = [
  [3, 3, 24_000, 64_000, 'Mərkəzi anbarın binası,Nərimanov mağazası,Xırdalan anbarı'],
  [4, 98, 540, 2500, 'Soyuducu vitrin,Tərəzi,Yükləyici,Soyuducu kamera,Kondisioner,Qablaşdırma maşını,Rəf sistemi'],
  [5, 16, 6000, 13_000, 'Furqon,Minik avtomobili,Yük maşını'],
  [1, 78, 520, 1400, 'Kassa kompüteri,Noutbuk,Çek printeri,Barkod skaneri,Server,Monitor'],
  [2, 86, 510, 900, 'Kassa masası,Ofis masası,Seyf,Şkaf,Vitrin'],
  [6, 6, 600, 1800, 'Anbar proqramı,Kassa proqramı'],
];

/** Two years of what the company owns, told with the same acts that its people have. */
export function tellAssets(company: Company) {
  const { tables, books, people } = company;
  const { assets } = books;
  const { create } = intakeOf(company);
  const acts = actsOf(company);
  const { post } = runsOf(company);
  const { dispose } = disposalsOf(company);
  const counts = countsOf(company);
  const by = people.find((one) => one.key === 'asset-accountant')?.name ?? null;

  const month = (n: number) => shift(monthOf(day()), n);
  /** A day of a month, which has been. */
  const on = (n: number, date = 10) => [`${month(n)}-${String(date).padStart(2, '0')}`, day()].sort()[0];
  const places = tables.locations.filter((one) => one.active && one.location_type !== 'car');
  const staff = tables.employees.filter((one) => one.active);
  const account = (code: string) => tables.accounts.find((one) => one.code === code)?.id;
  const category = (n: number) => uuid(`asset category ${n}`);
  // The rolls are drawn in sequence, so adding, dropping or reordering a call changes the costs,
  // ages and dates of the cards that follow.
  const roll = dice(18);

  // ---------------------------------------------------------------- from before

  const begins = lastDay(month(-26));
  const inUse = { status: 'in_use', source: 'opening', depreciation_start: `${month(-25)}-01` };
  for (const [n, many, from, to, names] of OLD) {
    const kind = tables.assetCategories[n - 1];
    const called = names.split(',');
    for (let i = 0; i < many; i++) {
      const life = kind.useful_life_months;
      // Cards that are not worn out must have months left for the story to write down. As long as
      // roll stays below its argument, a life of 96 gives an age of at most 68, which leaves 28
      // months.
      const age = i % 9 === 1 || life > 120 ? 3 + roll(Math.min(life - 28, 90) - 2) : life; // most are worn out by now
      const cost = from + roll((to - from) / 10) * 10;
      const left = life - age;
      const usual = cost * (1 - kind.salvage_pct / 100);
      // Straight-line wear on the cost less salvage: cost 1200, salvage 10 percent, life 60 and
      // age 20 give 1080 * 20 / 60 = 360. The card then gets the 40 months left as its useful
      // life, with the 360 as opening wear.
      const worn = round2((usual * age) / life);
      const acquired = `${month(-26 - age)}-${String(1 + roll(27)).padStart(2, '0')}`;
      const card = assets.make({
        ...inUse,
        ...{
          name: `${called[i % called.length]} ${1 + Math.floor(i / called.length)}`,
          category_id: category(n),
          useful_life_months: Math.max(left, 0),
        },
        ...{ acquisition_date: acquired, commissioning_date: acquired, opening_accumulated: worn },
        location_id: places[i % places.length].id,
        responsible_employee_id: i % 9 ? staff[(i * 5 + n) % staff.length].id : null,
        cost_center_id: tables.costCenters[i % tables.costCenters.length].id,
        ...(n === 5 && { vin: `VF1KC0000${String(40_010_000 + i * 731)}`, plate_no: `10-AB-${200 + i}` }),
        ...(n === 1 && { serial_no: `SN${73_000 + i * 17}` }),
        ...(n === 2 && i === 7 && { name: 'Ofis kreslosu', quantity: 5 }),
      });
      assets.move(card, { date: begins, kind: 'add', cost, worn });
    }
  }
  const cards = assets.cards();
  const [cost, worn] = [sum(cards, assets.cost), sum(cards, assets.worn)];
  // One entry covers the opening cards together; its third line is the negative of the net value,
  // so the three add up to zero.
  const opening = assets.post({
    date: begins,
    by,
    memo: 'Əsas vəsaitlərin ilkin qalıqları',
    lines: [
      [ACCOUNTS.cost, cost],
      [ACCOUNTS.worn, -worn],
      ['3030', worn - cost],
    ],
  });
  for (const card of cards)
    assets.tell(card, 'created', begins, { by, entry: opening, after: { cost: dec(assets.cost(card)) } });
  // Made after the opening entry was summed, which stays right because their cost is 0. They get
  // migrated in their story in place of created.
  for (const [i, name] of ['Köhnə kassa aparatı', 'Metal rəflər', 'Su nasosu'].entries()) {
    const old = { status: 'in_use', source: 'opening', incomplete: true, legacy_tax_asset_id: `legacy-${i + 1}` };
    const card = assets.make({ ...old, name, category_id: category(4), useful_life_months: 96, note: null });
    assets.move(card, { date: begins, kind: 'add', cost: 0, worn: 0 });
    assets.tell(card, 'migrated', begins, { after: { cost: '0.00' } });
  }

  // ---------------------------------------------------------------- what has happened since, month by month

  const named = (name: string) => cards.find((card) => card.name.startsWith(name) && card.status === 'in_use') as Row;
  // The number kind picks the category and also the place, supplier and employee. Fields in more
  // are spread last and override the defaults, as with source.
  const buy = (n: number, name: string, kind: number, price: number, more: object = {}) =>
    create(
      {
        ...{ name, category_id: category(kind), cost: price, acquisition_date: on(n, 5) },
        ...{ offset_account_id: account('1090'), location_id: places[kind % places.length].id, source: 'grn' },
        supplier_id: tables.suppliers[kind].id,
        responsible_employee_id: staff[kind].id,
        ...more,
      },
      by,
    );
  const start = (card: Row, n: number, date = 12) => acts.commission(card, { commissioning_date: on(n, date) }, by);
  const chairs = cards.find((card) => card.quantity === 5) as Row;
  // Carries the generator from its purchase in month -10 to the loop, which puts it to use a month
  // later.
  const late = { card: null as Row | null };
  const STORY: Record<number, () => void> = {
    [-23]: () => start(buy(-23, 'Un qablaşdırma xətti', 4, 18_400), -23),
    [-20]: () => start(buy(-20, 'Günəş panelləri', 4, 7600, { property_tax_exempt: true }), -20, 20),
    [-18]: () => {
      const change = { location_id: places[1].id, responsible_employee_id: staff[3].id, reason: 'Yeni mağazaya' };
      acts.transfer(named('Tərəzi'), { ...change, transfer_date: on(-18) }, by);
    },
    [-16]: () => {
      const more = { amount: '2400', extend_months: 12, note: 'Yeni kompressor', modernisation_date: on(-16) };
      acts.modernise(named('Soyuducu kamera'), { ...more, offset_account_id: account('1090') }, by);
    },
    [-14]: () => acts.pause(named('Yük maşını'), { date: on(-14, 2), reason: 'Qəzadan sonra təmir' }, by),
    [-13]: () => {
      // The standard is switched for this one act and put back after it, because the settings row
      // serves the whole company.
      const [settings] = tables.assetSettings;
      const { accounting_standard: chosen } = settings;
      settings.accounting_standard = 'ifrs';
      const card = named('Nərimanov mağazası');
      const new_value = dec(assets.worth(card) + 9000);
      acts.revalue(card, { kind: 'revaluation', revaluation_date: on(-13), new_value, note: 'Bazar dəyəri' }, by);
      settings.accounting_standard = chosen;
    },
    [-11]: () => {
      // Finds the lorry paused at -14; no other act in this story pauses a card before the loop
      // ends.
      const card = cards.find((one) => one.status === 'paused') as Row;
      acts.resume(card, { date: on(-11, 3), reason: 'Təmir bitib' }, by);
    },
    [-10]: () => {
      late.card = buy(-10, 'Dizel generatoru', 4, 5200);
    },
    [-7]: () =>
      acts.split(chairs, { split_date: on(-7), quantity: 2, name: 'Ofis kreslosu, iclas otağı', note: null }, by),
    [-6]: () => {
      const gone = { kind: 'write_off', disposal_date: on(-6, 18), amount_incl_vat: '0', note: 'Yanıb' };
      dispose(named('Monitor'), { ...gone, customer_id: null, settlement: null }, by, true);
    },
    [-4]: () => {
      const sold = { kind: 'sale', disposal_date: on(-4, 21), amount_incl_vat: '4720', settlement: 'cash', note: null };
      // Passing true books at once, whatever the approval limit. The price of 4720 splits into
      // 4000 net and 720 VAT.
      dispose(named('Minik avtomobili'), { ...sold, customer_id: tables.customers[3].id }, by, true);
      const memo = 'Avtomobilin pulu təsisçidədir';
      // dispose books the price on 1030 and does not call settle, so this entry shifts the full
      // 4720 from there to 1090.
      assets.post({
        ...{ date: on(-4, 21), by, memo },
        lines: [
          ['1090', 4720],
          ['1030', -4720],
        ],
      });
    },
  };
  // Months must go upwards, with acts ahead of the posting: a disposal is refused once
  // depreciation of a later month is booked on the card. The last month posted is -2, which leaves
  // the previous month unposted.
  for (let n = -25; n <= -2; n++) {
    STORY[n]?.();
    post(month(n), by);
    // The generator is dated back to month -10 after -10 and -9 were posted without it, and month
    // -9 is then run once more.
    if (n !== -9 || !late.card) continue;
    start(late.card, -10, 25); // written down late: the month is posted again
    post(month(n), by);
  }

  // ---------------------------------------------------------------- the last weeks

  acts.pause(named('Qablaşdırma maşını'), { date: on(-1, 1), reason: 'Mövsüm bitib' }, by);
  const printer = buy(-1, 'Etiket printeri', 1, 1180, { serial_no: 'EP-55012' });
  start(printer, 0, 2);
  buy(-1, 'Yeni furqon', 5, 27_800, { vin: 'VF1MA000061234567', plate_no: '99-XT-118' });
  buy(0, 'Qida sobası', 4, 3450, { source: 'manual' });
  for (const n of [1, 2]) buy(0, `Vitrin soyuducusu ${n}`, 4, 640, { source: 'stock' });
  // Stays a draft without a category and with cost 0; preview refuses to dispose of such a card.
  const raw = assets.make({ status: 'draft', name: 'Adsız avadanlıq', source: 'grn', category_id: null });
  Object.assign(raw, { acquisition_date: on(0, 1), useful_life_months: 60 });
  assets.move(raw, { date: on(0, 1), kind: 'add', cost: 0 });
  assets.tell(raw, 'created', on(0, 1), { by, after: { cost: '0.00' } });

  const sale = { kind: 'sale', disposal_date: day(), settlement: 'receivable', note: 'Yenisi alınıb' };
  const buyer = { customer_id: tables.customers[1].id };
  // Passing false leaves the approval limit to decide, so the request stays pending just when
  // price or book value exceeds it.
  dispose(named('Furqon'), { ...sale, ...buyer, amount_incl_vat: '5310' }, by, false);
  const refused = dispose(named('Yük maşını'), { ...sale, ...buyer, amount_incl_vat: '5900' }, by, false);
  // Does by hand what the decision route does on refusal. The card itself was not touched by the
  // pending request, so the lookup by name below still finds it in use.
  refused.status = 'rejected';
  assets.tell(named('Yük maşını'), 'disposal_rejected', day(), { by: people[0].name, note: 'Hələ lazımdır' });

  // Even entries get a work order and odd ones none. The dates step back five months each time, to
  // -2, -7, -12 and -17, and the amounts run 180, 275.5, 371 and 466.5.
  for (const [i, name] of ['Yük maşını', 'Soyuducu kamera', 'Kondisioner', 'Yük maşını'].entries()) {
    const card = named(name);
    const wo = i % 2 ? null : `WO-${2090 + i}`;
    const known = { work_order_id: wo && `old-${i}`, wo_no: wo, description: ['Mühərrik', null, 'Freon', 'Əyləc'][i] };
    const date = on(-2 - i * 5);
    assets.repairs().push({ id: uuid(`repair ${i}`), asset_id: card.id, date, amount: dec(180 + i * 95.5), ...known });
    assets.tell(card, 'repair', date, { by, note: known.description });
  }

  // ---------------------------------------------------------------- counts

  const keeper = people.find((one) => one.key === 'asset-keeper')?.name ?? by;
  // Scans the first lines of the list by token, as a keeper would with labels; the rest stay
  // pending.
  const seen = (count: Row, many: number, ago: number) => {
    for (const line of count.lines.slice(0, many)) {
      const card = cards.find((one) => one.id === line.asset_id) as Row;
      counts.scan(count, card.token, keeper, at(-ago, '11:20'));
    }
  };
  const old = counts.open({ count_date: day(-95), location_id: places[1].id, responsible_employee_id: staff[2].id });
  // Two lines are left unscanned so that closing turns them into missing. Scanning has to come
  // first, since a closed count refuses it.
  seen(old, old.lines.length - 2, 95);
  counts.close(old);
  // Without a location the whole company is expected; 41 lines are scanned and the count stays
  // open.
  const all = counts.open({ count_date: day(-12), note: 'İllik sayım' });
  seen(all, 41, 12);
  const now = counts.open({ count_date: day(), location_id: places[0].id, responsible_employee_id: staff[5].id });
  seen(now, 9, 0);
  // This asset is registered in another place and so is not on the list: its scan gives
  // other_location, and the bare number after it matches no card and gives unknown.
  const elsewhere = cards.find((card) => card.location_id === places[2].id && !assets.isGone(card)) as Row;
  counts.scan(now, `https://erp.tarquen.example/finance/fixed-assets/qr/${elsewhere.token}`, keeper);
  counts.scan(now, '4760012345678', keeper);
  // Index 12 lies past the nine lines scanned above. The result is set directly because the count
  // is still open, and closing is what would otherwise bring missing.
  Object.assign(now.lines[12], { result: 'missing', note: 'Təmirdədir' });
}
