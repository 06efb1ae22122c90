/*
 * Works out tax depreciation by asset group and year, and serves it as a book, an export, a
 * closing step and a view of one card. `group` does the reckoning and calls itself for the year
 * before, so closings run forward from `FIRST` as openings. Only locks and choices are stored, in
 * `tables.assetTaxYears`; the figures are worked out anew from cards, repairs and disposals on
 * each request. Years are closed in order, and a locked year takes no more choices.
 */
import type { Company } from '../company';
import { body, type Ctx, day, dec, type Row, refuse, round2, sum } from '../kit';
import { asFiles } from './reports';
import { cardIn, runs, sees } from './show';

/** The highest rate of each group, and the share of its value that repairs may reach. */
const GROUPS: Record<string, [rate: number, repairs: number]> = {
  buildings: [7, 2],
  machinery: [20, 5],
  computers: [25, 5],
  vehicles: [25, 5],
  intangible: [10, 0],
  other: [20, 3],
};
/** Small companies may take more off these. */
const RAISED = ['machinery', 'computers', 'other'];
/**
 * These names are fields of a group, keys of the totals and columns of the export, in this order.
 */
const SUMS = ['opening', 'additions', 'disposals', 'repairs_over_limit', 'base', 'depreciation'].concat(
  'carry_forward_out',
  'closing',
  'negative_income',
);
const thisYear = Number(day().slice(0, 4));

/** The depreciation that the tax rules allow, by group and year. A closed year gives the next one its opening. */
export function assetTaxBook(company: Company) {
  const { app, tables, books } = company;
  const { assets } = books;
  const FIRST = thisYear - 2; // the first year that is kept here
  // Both earlier years start locked. The current year has no row until it is closed or a choice is
  // saved for it.
  tables.assetTaxYears = [FIRST, FIRST + 1].map((year) => ({ id: String(year), locked: true, choices: {} }));
  // A rate below the usual 20 leaves something to carry: on a base of 1000 with no coefficient,
  // 1000 * (20 - 15) / 100 = 50 goes to the next year.
  tables.assetTaxYears[0].choices.machinery = { rate: '15', carry_forward_used: null, opening: null };
  const yearOf = (year: number) => tables.assetTaxYears.find((one) => one.id === String(year));

  const groupOf = (card: Row) => card.tax_group ?? assets.categoryOf(card)?.tax_group;
  const inYear = (year: number) => (one: Row) => one.date.startsWith(`${year}-`);
  type Found = Row & Record<string, any>;

  // Amounts stay plain numbers here so that the next year and the totals can reckon with them;
  // `asAmounts` formats them later. Null means that the group has nothing to show for the year.
  function group(name: string, year: number): Found | null {
    const [usual, share] = GROUPS[name];
    const cards = assets.cards().filter((card) => groupOf(card) === name && card.commissioning_date);
    // Dates are compared as text. For 2024 a card that ended in '2023-12' is out and one that
    // ended in '2024-03' is still in; without an `end` the comparison is false and the card stays.
    const members = cards.filter((card) => card.commissioning_date <= `${year}-12-31` && !(card.end < `${year}-01`));
    const before = year > FIRST ? group(name, year - 1) : null;
    // A group without members is kept when it has a year before, since that closing must still be
    // carried on.
    if (year < FIRST || (members.length === 0 && !before)) return null;
    const { locked = false, choices = {} } = (yearOf(year) ?? {}) as Record<string, any>;
    const chosen = choices[name] ?? {};

    // The worth in the books at the end of the year before, used when there is neither a previous
    // closing nor a chosen opening. A card below zero counts as zero.
    const first = round2(sum(cards, (card) => Math.max(0, assets.worth(card, `${year - 1}-12-31`))));
    const manual = !before && chosen.opening != null;
    const opening = before ? before.closing : manual ? Number(chosen.opening) : first;
    const came = (card: Row) => (card.moves as Row[]).filter((one) => one.kind === 'add' && inYear(year)(one));
    // What was already worn when an asset came is taken off: a cost of 1000 with 200 worn adds
    // 800.
    const additions = round2(sum(cards.flatMap(came), (one) => (one.cost ?? 0) - (one.worn ?? 0)));
    const rule = tables.assetSettings[0].tax_disposal_rule;
    const gone = assets.disposals().filter((one) => one.status === 'posted' && inYear(year)(one));
    const own = gone.filter((one) => cards.some((card) => card.id === one.asset_id));
    // By the rule 'proceeds' a sale at 1180 with 180 VAT takes 1000 out of the group; by another
    // rule the book value goes out.
    const disposals = round2(sum(own, (one) => (rule === 'proceeds' ? one.amount_incl_vat - one.vat : one.nbv)));
    const spent = assets.repairs().filter((one) => inYear(year)(one) && cards.some((card) => card.id === one.asset_id));
    const repairs = round2(sum(spent, (one) => one.amount));
    const repair_limit = round2((opening * share) / 100);
    // With an opening of 10000 and a share of 5, the limit is 500, so repairs of 800 add 300 to
    // the base.
    const over = round2(Math.max(0, repairs - repair_limit));
    // May fall below zero: an opening of 1000 with disposals of 1500 gives -500. The base is then
    // 0 and the 500 is told as `negative_income`.
    const whole = round2(opening + additions - disposals + over);
    const base = Math.max(0, whole);
    // The coefficient lifts the rate only for groups in `RAISED`, and a null one counts as 1.
    const most = usual * (RAISED.includes(name) ? Number(tables.assetSettings[0].small_business_coefficient ?? 1) : 1);
    const rate = chosen.rate != null ? Number(chosen.rate) : most;
    const carried = before?.carry_forward_out ?? 0;
    const used = Number(chosen.carry_forward_used ?? 0);
    // A base of 1000 at 15 with 50 carried in gives 150 + 50 = 200. It can't exceed the base, so
    // the closing doesn't fall below zero.
    const depreciation = round2(Math.min(base, (base * rate) / 100 + used));
    const total = sum(members, (card) => Math.max(0, assets.worth(card)));
    // Splits a group amount by the worth of each card: 200 over cards worth 300 and 100 gives 150
    // and 50. When the total is zero each share is 0.
    const part = (card: Row, of: number) => dec(total ? (of * Math.max(0, assets.worth(card))) / total : 0);
    const closing = round2(base - depreciation);
    // What goes on to the next year is the part carried in and not used, plus what the chosen rate
    // left below the highest one.
    return {
      id: name,
      group: name,
      ...{ locked, opening, additions, disposals, repairs, repair_limit, base, rate, depreciation, closing },
      opening_source: before ? 'previous_year' : manual ? 'manual' : 'register',
      repair_limit_pct: share,
      repairs_over_limit: over,
      rate_chosen: chosen.rate != null,
      max_effective: most,
      carry_forward_in: carried,
      carry_forward_used: used,
      carry_forward_out: round2(carried - used + (base * (most - rate)) / 100),
      negative_income: Math.max(0, -whole),
      assets: members.map((card) => ({
        id: card.id,
        kind: card.legacy_tax_asset_id && card.incomplete ? 'legacy' : 'card',
        ...{ asset_no: card.asset_no, name: card.name },
        share: part(card, depreciation),
        closing: part(card, closing),
      })),
    };
  }
  const groupsOf = (year: number) => Object.keys(GROUPS).flatMap((name) => group(name, year) ?? []);
  // Turns every number into text, rates included, so checks must use the result of `group` and not
  // this one.
  const asAmounts = (row: Row) =>
    Object.fromEntries(
      Object.entries(row).map(([name, value]) => [name, typeof value === 'number' ? dec(value) : value]),
    );
  /** What the company's own books have taken off in a year. */
  const ownOf = (cards: Row[], year: number) =>
    sum(
      cards.flatMap((card) => (card.moves as Row[]).filter((one) => one.kind === 'dep' && inYear(year)(one))),
      (one) => one.worn,
    );
  const isOpenBefore = (year: number) => year > FIRST && !yearOf(year - 1)?.locked;
  const yearIn = (c: Ctx) => Number(c.req.param('year'));
  function bookOf(year: number) {
    const groups = groupsOf(year);
    return {
      locked: !!yearOf(year)?.locked,
      previous_year_open: isOpenBefore(year),
      groups: groups.map(asAmounts),
      total: Object.fromEntries(SUMS.map((name) => [name, dec(sum(groups, (one) => one[name]))])),
      accounting_depreciation: dec(ownOf(assets.cards(), year)),
      disposal_rule: tables.assetSettings[0].tax_disposal_rule ?? 'proceeds',
      coefficient: tables.assetSettings[0].small_business_coefficient,
    };
  }

  const PATH = '/fixed-assets/tax-book/:year{[0-9]+}';
  app.get(PATH, (c) => c.json((sees(c), bookOf(yearIn(c)))));
  asFiles(app, `${PATH}/export`, (c) => [
    ['Qrup', ...SUMS],
    ...groupsOf(yearIn(c)).map((one) => [one.group, ...SUMS.map((name) => dec(one[name]))]),
  ]);
  app.post(`${PATH}/close`, (c) => {
    runs(c);
    const year = yearIn(c);
    if (yearOf(year)?.locked) refuse(409, 'fa_tax_year_locked', 'Vergi ili bağlıdır.');
    if (isOpenBefore(year)) refuse(409, 'fa_tax_previous_open', 'Əvvəlki ili bağlayın.');
    if (groupsOf(year).length === 0) refuse(409, 'fa_tax_nothing', 'Bağlanacaq heç nə yoxdur.');
    const known = yearOf(year);
    // An existing row is only locked, so the choices saved in it stay.
    if (known) known.locked = true;
    else tables.assetTaxYears.push({ id: String(year), locked: true, choices: {} });
    return c.json(bookOf(year));
  });
  app.put(`${PATH}/:group`, async (c) => {
    runs(c);
    const year = yearIn(c);
    const found = group(c.req.param('group'), year);
    const sent = await body(c);
    if (!found) return refuse(422, 'fa_bad_tax_group', 'Belə qrup yoxdur.');
    if (found.locked) refuse(409, 'fa_tax_year_locked', 'Vergi ili bağlıdır.');
    // A rate that is not sent passes, because comparing undefined is false; the same holds for the
    // carried part below.
    if (sent.rate > found.max_effective) refuse(422, 'fa_tax_rate_above_max', 'Dərəcə yüksəkdir.');
    if (sent.carry_forward_used > found.carry_forward_in)
      refuse(422, 'fa_tax_cf_above_available', 'Bu qədər qalmayıb.');
    if (sent.opening != null && found.opening_source === 'previous_year')
      refuse(422, 'fa_tax_opening_from_previous', 'Əvvəlki ildən götürülür.');
    if (!yearOf(year)) tables.assetTaxYears.push({ id: String(year), locked: false, choices: {} });
    // Replaces the earlier choice of the group whole: a rate left out now falls back to the
    // highest. The group is then reckoned again for the answer.
    (yearOf(year) as Row).choices[found.group] = sent;
    return c.json(asAmounts(group(found.group, year) as Row));
  });

  app.get('/fixed-assets/assets/:id/tax', (c) => {
    sees(c);
    const card = cardIn(company, c);
    const name = groupOf(card) ?? 'other';
    // Years in which the card was no member of its group are left out. The base of one card is put
    // together from its shares of depreciation and closing.
    const years = [FIRST, FIRST + 1, thisYear].flatMap((year) => {
      const found = group(name, year);
      const own = found?.assets.find((one: Row) => one.id === card.id);
      if (!found || !own) return [];
      const [tax, accounting] = [Number(own.share), ownOf([card], year)];
      return [
        {
          ...{ year, locked: found.locked, rate: found.rate, closing: own.closing },
          base: dec(tax + Number(own.closing)),
          tax: dec(tax),
          accounting: dec(accounting),
          difference: dec(accounting - tax),
        },
      ];
    });
    return c.json({ group: name, difference_total: dec(sum(years, (one) => one.difference)), years });
  });
}
