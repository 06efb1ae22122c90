/*
 * Sets up the lists the sales work is built on, from statuses and sources to price plans and offer
 * settings, and serves them to the client. Each constant becomes a table whose ids are made from a
 * key and the place in the list, so other code can name a row without looking it up. It has to run
 * before the example leads and the saved views, which pick rows by place.
 */
import type { Company } from '../company';
import { dec, may, need, type Row, uuid } from '../kit';
import { SEES_ALL } from './book';

/**
 * The example leads choose a status by its place here, so new ones belong at the end. The last two
 * do so and use sort to appear earlier: 25 puts a status between the second, at 20, and the third,
 * at 30.
 */
const STATUSES: [name: string, kind: string, action: string, color: string | null, active?: boolean, sort?: number][] =
  [
    ['Yeni', 'open', 'none', '#2563EB'],
    ['Zəng gözləyir', 'open', 'callback', '#EA8C00'],
    ['Təklif hazırlanır', 'open', 'offer', '#7C3AED'],
    ['Tələb hazırlanır', 'open', 'dev', '#0891B2'],
    ['Sınaqda', 'open', 'trial', '#0D9488'],
    ['Müştəri oldu', 'won', 'none', '#1F9D55'],
    ['İtirildi', 'lost', 'none', '#DC2626'],
    ['Səhv müraciət', 'junk', 'none', null],
    ['Köhnə siyahı', 'open', 'none', '#64748B', false],
    ['Cavab vermir', 'open', 'retry', '#CA8A04', true, 25],
    ['Material göndərilir', 'open', 'material', '#DB2777', true, 26],
  ];
/**
 * The last one is no longer active, and the example leads take turns among the first four.
 */
const SOURCES = ['Sayt', 'Instagram', 'Google', 'Tövsiyə', 'Sərgi 2019'];
const REASONS = ['Qiymət', 'Başqa təchizatçı', 'Vaxtı deyil', 'Cavab vermir'];
/**
 * The example deals name a stage by place, and their history starts from the first one.
 */
const STAGES: [name: string, kind: string, probability: number, color: string | null, active?: boolean][] = [
  ['Yeni', 'open', 10, '#2563EB'],
  ['Danışıqlar', 'open', 40, '#EA8C00'],
  ['Təklif verilib', 'open', 70, '#7C3AED'],
  ['Qazanılıb', 'won', 100, '#1F9D55'],
  ['İtirilib', 'lost', 0, null],
  ['Tender', 'open', 30, '#64748B', false],
];
type Plan = [code: string, name: string, kind: string, cycle: string, price: string, unit: string | null];
/**
 * perUser is the price of one further user and included the number already paid for. With no
 * included number each user is charged: the last plan, at 0 and 6 for each, costs 30 for 5 users.
 */
const PLANS: [...Plan, perUser?: number, included?: number][] = [
  ['CAT-H', 'Həftəlik çatdırılma', 'subscription', 'month', '45.00', 'mağaza'],
  ['CAT-G', 'Hər gün çatdırılma', 'subscription', 'month', '120.00', 'mağaza'],
  ['SOY', 'Soyuducu icarəsi', 'addon', 'quarter', '90.00', 'ədəd'],
  ['REF', 'Rəf planı və yenilənməsi', 'addon', 'year', '600.00', null],
  ['QUR', 'Mağazanın təchizatı', 'implementation', 'once', '850.00', null],
  ['TEL', 'Satıcıların təlimi', 'service', 'once', '60.00', 'saat'],
  ['OLD', 'Köhnə tarif', 'subscription', 'month', '30.00', null],
  ['SIF', 'Sifariş proqramı', 'subscription', 'month', '30.00', null, 8, 3],
  ['ANB', 'Anbar proqramı', 'subscription', 'month', '40.00', null, 10],
  ['GIR', 'Satıcının girişi', 'addon', 'month', '0', 'satıcı', 6],
];

/** What the company has set up for its sales work. */
export function crmMeta({ app, tables, people, name: company }: Company) {
  // Fields come last, so the statuses can replace the sort that is taken from the place. The id
  // depends on the place, so moving an entry gives it another id and breaks links such as
  // uuid('lost reason 0').
  const row = (key: string, i: number, fields: object): Row => ({ id: uuid(`${key} ${i}`), sort: i + 1, ...fields });
  tables.leadStatuses = STATUSES.map(([name, kind, action, color, is_active = true, sort], i) =>
    row('lead status', i, { name, kind, action, color, is_active, sort: sort ?? 10 * (i + 1) }),
  );
  tables.leadSources = SOURCES.map((name, i) => row('lead source', i, { name, is_active: i < 4 }));
  tables.lostReasons = REASONS.map((name, i) => row('lost reason', i, { name, is_active: true }));
  tables.dealStages = STAGES.map(([name, kind, probability, color, is_active = true], i) =>
    row('deal stage', i, { name, kind, probability, color, is_active }),
  );
  tables.pricePlans = PLANS.map(([code, name, kind, cycle, price, unit, perUser, included], i) =>
    row('price plan', i, {
      ...{ code, name, kind, cycle, price, unit, product: 'Təchizat', is_active: code !== 'OLD', description: null },
      ...{ per_user_price: perUser ? dec(perUser) : null, included_users: included ?? null },
    }),
  );
  const texts = ['subtitle', 'deployment', 'intro', 'services', 'terms', 'highlight', 'contacts'];
  // Every offer text starts as null, both in the settings and in their defaults, where two of them
  // are then given.
  const none = Object.fromEntries(texts.map((name) => [`offer_${name}`, null]));
  tables.offerSettings = [
    {
      id: 'offer settings',
      ...{ offer_valid_days: 14, vat_rate: '18', prices_with_vat: true, yearly_discount_pct: '10', offer_logo: null },
      ...none,
      defaults: { ...none, offer_intro: 'Sizin üçün təklifimiz', offer_terms: 'Ödəniş 10 gün ərzində' },
    },
  ];

  app.get('/crm/meta', (c) => {
    const me = need(c);
    // Only people of this company who have the crm module can be offered as owners.
    const sellers = people.filter((one) => one.company === company && one.modules.includes('crm'));
    // These are the same rights that the owner routes ask for, so can_assign tells the client
    // whether they will accept the user.
    const sees_all = may(me, ...SEES_ALL);
    return c.json({
      ...{ statuses: tables.leadStatuses, sources: tables.leadSources, lost_reasons: tables.lostReasons },
      users: sellers.map(({ id, name }) => ({ id, name })),
      ...{ me: me.id, sees_all, can_assign: sees_all },
    });
  });
  app.get('/crm/deals-meta', (c) => {
    need(c);
    // There is a single row of settings, and it goes out without its id.
    const { id: _, ...offer_settings } = tables.offerSettings[0];
    return c.json({ stages: tables.dealStages, plans: tables.pricePlans, offer_settings });
  });
}
