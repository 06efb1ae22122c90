/*
 * Fills a company's sales tables with example leads, activities, deals and offers. The entries of
 * LEADS, followed by 110 generated ones, go through book.newLead and their acts through book.plan;
 * the deals are then pushed into tables.crmDeals and point back to leads by their place in that
 * list. Statuses, stages, plans, sources, customers and campaigns are picked by place too, so
 * those tables have to be filled before tellCrm runs. Dates are counted in days from today, so the
 * example keeps its shape whenever it is built.
 */
import type { Company } from '../company';
import { at, day, past, type Row, uuid } from '../kit';
import { someone } from '../story/names';
import { crmBook } from './book';

/**
 * What is told of one lead. What is left out gets a default in tellCrm: the first status, today,
 * the owner 'seller', no customer, no campaign and no activities.
 */
type Told = {
  /** By its place in the list of statuses. */
  status?: number;
  /** When it came, in days from today. */
  came?: number;
  /**
   * The key of a person, such as 'sales-head', which person() turns into an id.
   */
  owner?: string;
  /**
   * A place in tables.customers. Zero is a real place, so it has to be compared with undefined and
   * not tested for truth; the same goes for campaign.
   */
  customer?: number;
  campaign?: number;
  /**
   * Laid over the finished lead last, so it wins over the generated phone, email and city.
   */
  more?: object;
  /**
   * The third part is laid over the planned activity last, after its lead and owner.
   */
  acts?: [kind: string, subject: string, more: object][];
};

const SHOPS =
  'Günəş Market,Mərcan Kafesi,Sahil Restoranı,Xəzri Supermarket,Nur Mini-market,Ləzzət Evi,Ulduz Kafesi,Bulvar'.split(
    ',',
  );
const open = (days: number, time = '11:00') => ({ due_at: at(days, time) });
/**
 * Because more comes last, it can add a result and could replace even the status or the time.
 */
const done = (days: number, more: object = {}) => ({ status: 'done', done_at: past(days, '12:30'), ...more });

/**
 * Two entries of LEADS, places 14 and 15, share this address, so the example holds a pair with the
 * same email.
 */
const SAME = 'sifaris@nurmarket.example';
/** Leads in every state, with all that was done for them. */
const LEADS: Told[] = [
  { came: 0, acts: [] },
  { came: -1, campaign: 0, acts: [['call', 'İlk zəng', open(0, '23:30')]] },
  {
    ...{ came: -6, status: 1, campaign: 0 },
    acts: [
      ['call', 'Qiymətləri danışmaq', open(1, '10:00')],
      ['call', 'Soyuducunu soruşmaq', open(2, '15:00')],
      ['call', 'İlk zəng', done(-2, { call_result: 'no_answer', duration_min: 0 })],
    ],
  },
  {
    ...{ came: -20, status: 2, campaign: 1 },
    acts: [
      ['call', 'Təklifi izah etmək', open(-2, '12:00')],
      ['call', 'Təklifi soruşmaq', done(0, { call_result: 'no_answer' })],
      ['call', 'Tanışlıq', done(-15, { call_result: 'talked', duration_min: 7, outcome: 'Təklif istədi' })],
    ],
  },
  {
    ...{ came: -30, status: 3, more: { dev_ref: 'Rəflərin ölçüsü fərqlidir' } },
    acts: [['task', 'Rəf planını çəkmək', done(-15, { outcome: 'Plan hazırdır' })]],
  },
  {
    ...{ came: -12, status: 4, more: { trial_until: day(9), users_count: 4, branches_count: 2, budget: '500.00' } },
    acts: [
      ['meeting', 'Mağazada görüş', { ...open(-1, '15:00'), ends_at: at(-1, '16:00'), place: 'Nizami küç. 12' }],
      ['email', 'Şərtləri göndərmək', done(-5)],
    ],
  },
  {
    ...{ came: -9, status: 2 },
    acts: [
      [
        'meeting',
        'Onlayn təqdimat',
        { ...open(3, '14:00'), ends_at: at(3, '15:30'), link: 'https://meet.tarquen.example/7' },
      ],
      ['sms', 'Ünvanı göndərmək', done(-3)],
    ],
  },
  {
    ...{ came: -50, status: 5, customer: 0, campaign: 0 },
    acts: [
      ['call', 'Yeni çeşid', done(-18, { call_result: 'talked', outcome: 'Nümunə istədi' })],
      ['meeting', 'Mağazada görüş', done(-30, { meeting_result: 'wants_offer' })],
      ['call', 'Yay aksiyasını danışmaq', open(1, '10:00')],
    ],
  },
  { came: -44, status: 5, customer: 6, campaign: 1, acts: [['note', 'Müqavilə imzalanıb', done(-40)]] },
  {
    ...{
      came: -35,
      status: 6,
      campaign: 1,
      more: { lost_reason_id: uuid('lost reason 0'), lost_note: '10% baha saydı' },
    },
    acts: [['call', 'Son zəng', done(-21, { call_result: 'talked' })]],
  },
  { came: -33, status: 7, acts: [['call', 'Zəng', done(-32, { call_result: 'wrong_number' })]] },
  { came: -4, owner: 'sales-head', acts: [['task', 'Məsul təyin etmək', open(0, '23:00')]] },
  { came: -2, owner: 'sales-head', status: 1, acts: [['call', 'Tanışlıq', { status: 'cancelled', due_at: at(-1) }]] },
  {
    ...{ came: -8, status: 10, more: { phone: null, whatsapp: '+994 70 811 20 30', material: 'Qiymət siyahısı' } },
    acts: [['call', 'Siyahını soruşmaq', open(3)]],
  },
  { came: -5, status: 9, more: { email: SAME, city: 'Sumqayıt' }, acts: [['call', 'Yenidən zəng', open(2, '16:00')]] },
  { came: -3, more: { email: SAME }, acts: [['call', 'İlk zəng', open(2, '12:00')]] },
  { came: -90, status: 8, owner: 'sales-head', acts: [['call', 'Yenidən zəng', open(6)]] },
];

export function tellCrm(company: Company) {
  const { tables } = company;
  const book = crmBook(company);
  const person = (key: string) => uuid(`person ${key}`);
  const seller = company.people.find((one) => one.key === 'seller')?.name ?? null;

  // A hundred more came from the fair, and nobody has looked at most of them.
  const more = Array.from(
    { length: 110 },
    (_, i): Told => ({
      ...{ came: -60 - i, status: i % 2 ? 6 : 1, owner: 'sales-head' },
      ...{ campaign: i % 5 ? undefined : 3, acts: i % 2 ? [] : [['call', 'Yenidən zəng', open(4 + i)]] },
    }),
  );
  // Leads are entered from the last to the first, and i turns the running number back into the
  // place in the joined list: with 17 + 110 entries, n = 0 gives i = 126 and n = 126 gives i = 0.
  // The spread makes a new array, so LEADS itself is not reversed.
  const leads = [...LEADS, ...more].reverse().map(({ status = 0, came = 0, owner = 'seller', ...told }, n) => {
    const i = LEADS.length + more.length - 1 - n;
    const created_at = past(came, '09:40');
    // The phone, shop name and answer time are worked out from i. Lead 0 gets 050 700 10 10 and
    // lead 1 gets 055 701 10 11; from place 8 on the eight shop names start again and carry the
    // number to stay apart. A lead with activities is answered 4 to 98 minutes after it came: for
    // i = 5, 115 % 95 is 20, so 24 minutes after 09:40.
    const lead = book.newLead(
      {
        ...{ name: someone(i + 80), company: i % 6 === 5 ? null : `${SHOPS[i % 8]}${i < 8 ? '' : ` ${i}`}` },
        ...{ phone: i === 4 ? null : `0${50 + (i % 2) * 5} ${700 + i} 10 ${10 + (i % 80)}`, email: null, city: 'Bakı' },
        ...{
          source_id: tables.leadSources[i % 4].id,
          status_id: tables.leadStatuses[status].id,
          owner_id: person(owner),
        },
        ...{ campaign_id: told.campaign === undefined ? null : tables.campaigns[told.campaign].id },
        ...{ customer_id: told.customer === undefined ? null : tables.customers[told.customer].id },
        answered_at: told.acts?.length ? new Date(Date.parse(created_at) + (4 + ((i * 23) % 95)) * 60_000) : null,
        ...{ created_at, status_changed_at: created_at, tags: i % 4 ? [] : ['soyuducu'], ...told.more },
      },
      seller,
    );
    // The lead has to be entered first, since its activities take their lead and owner from the
    // row that newLead returned.
    for (const [kind, subject, fields] of told.acts ?? [])
      book.plan({ kind, subject, lead_id: lead.id, owner_id: lead.owner_id, ...fields });
    return lead;
  });
  // Back in the order of LEADS, so that leads[14] is the entry at place 14. The lines below and
  // the lead numbers in DEALS rely on this.
  leads.reverse();
  // Somebody who is a customer already, and one who has written twice.
  leads[14].phone = tables.customers[2].phone;
  // The last of the generated leads, at place 126. Once merged it shows up in the lead list only
  // with state=all.
  const twice = leads.at(-1) as Row;
  twice.merged_into_id = leads[11].id;

  // Leaflets are ordered for a campaign and not yet invoiced.
  const ordered = tables.purchaseOrders.find((order) => order.status === 'confirmed');
  if (ordered) ordered.campaign_id = tables.campaigns[1].id;

  // Copies the name, unit and price out of the plan, so a later change of the plan does not reach
  // the deal. more can replace any of it, as the 10 percent discount does in the first deal.
  const line = (plan: number, qty: string, more: object = {}) => {
    const { id, name, kind, cycle, unit, price } = tables.pricePlans[plan];
    return {
      id: crypto.randomUUID(),
      plan_id: id,
      name,
      kind,
      cycle,
      qty,
      unit,
      unit_price: price,
      discount_pct: '0',
      ...more,
    };
  };
  // stage, lead and customer are places in tables.dealStages, leads and tables.customers; more is
  // laid over the finished deal.
  type Deal = [
    title: string,
    stage: number,
    lead: number | null,
    customer: number | null,
    lines: object[],
    more?: object,
  ];
  // Where a deal names both a lead and a customer, they agree with LEADS: lead 7 belongs to
  // customer 0 and lead 8 to customer 6. Change both places together.
  const DEALS: Deal[] = [
    ['Üç mağazaya çatdırılma', 2, 3, null, [line(0, '3'), line(2, '2', { discount_pct: '10' })]],
    ['Kafenin təchizatı', 1, 6, null, [line(1, '1'), line(4, '1')], { expected_close: day(-3) }],
    ['Yeni müraciət', 0, 2, null, []],
    ['Yay aksiyası üçün soyuducu', 1, 7, 0, [line(2, '4'), line(3, '1')], { expected_close: day(12) }],
    ['İkinci mağazanın təchizatı', 3, null, 0, [line(4, '1')], { won_at: past(-25) }],
    ['Hər gün çatdırılma', 3, 8, 6, [line(1, '2')], { won_at: past(-22) }],
    [
      ...(['Supermarketin rəfləri', 4, 9, null, [line(3, '2')]] as const),
      { lost_reason_id: uuid('lost reason 1'), lost_note: 'Köhnə təchizatçıda qaldı' },
    ] as unknown as Deal,
    ['Restoranın təlimi', 0, null, 12, [line(5, '6')], { owner_id: person('sales-head') }],
  ];
  for (const [i, [title, stage, lead, customer, lines, fields]] of DEALS.entries()) {
    const { id: stage_id, probability } = tables.dealStages[stage];
    // Taken out ahead of the row, because the date of the stage and the message of the event
    // depend on them.
    const { won_at = null, lost_note = null }: Partial<Row> = { ...fields };
    const created_at = past(-40 + i);
    // A deal past the first stage changed stage when it was won, or else 10 - i days ago; one
    // still in the first stage keeps the time it was made. fields come last and replace the
    // defaults for the expected close, the owner and the lost reason.
    const deal = {
      ...{ id: uuid(`crm deal ${i}`), doc_no: `SD-${1001 + i}`, title, stage_id, probability, lines },
      ...{ lead_id: lead === null ? null : leads[lead].id, owner_id: person('seller'), discount_pct: i ? '0' : '5' },
      ...{
        customer_id: customer === null ? null : tables.customers[customer].id,
        note: null,
        expected_close: day(20 + i),
      },
      ...{ created_at, stage_changed_at: stage > 0 ? (won_at ?? past(-10 + i)) : created_at },
      ...{ won_at, lost_reason_id: null, ...fields },
    } as unknown as Row;
    tables.crmDeals.push(deal);
    book.event(deal.id, 'created', {}, seller, deal.created_at);
    // The history gets one step, from the first stage straight to the present one, with nothing in
    // between.
    if (stage > 0) {
      const meta = { from: tables.dealStages[0].name, to: tables.dealStages[stage].name };
      book.event(deal.id, 'stage', { meta, message: lost_note }, seller, deal.stage_changed_at);
    }
  }
  // Taken by place: 0, 3, 4 and 6 of DEALS. This holds only if tables.crmDeals was empty before
  // the loop, and a deal put in the middle of DEALS shifts it.
  const [first, , , summer, won, , lost] = tables.crmDeals;
  const me = { name: seller };
  book.offer(first, day(-8), me, past(-20));
  book.offer(first, day(9), me, past(-4));
  book.offer(summer, day(5), me, past(-6));
  // Changes the row that book.offer returned, and logs the answer under the deal and not under the
  // offer.
  const answer = (offer: Row, status: string, when: string) => {
    offer.status = status;
    book.event(offer.deal_id, 'offer_st', { meta: { status }, message: offer.doc_no }, seller, when);
  };
  // The dates have to follow one another: this deal was made 36 days ago, offered 33, accepted 26
  // and won 25 days ago.
  answer(book.offer(won, day(-20), me, past(-33)), 'accepted', past(-26));
  answer(book.offer(lost, day(-15), me, past(-28)), 'rejected', past(-16));
  book.plan({ kind: 'task', subject: 'Ölçüləri götürmək', deal_id: summer.id, owner_id: person('seller'), ...open(2) });
}
