/*
 * Answers questions about the cards without changing them: the filtered list and its workbook,
 * labels, single cards, the choices for forms, and a summary. List and workbook share `chosen`, so
 * both follow the same filters. The summary sets the cards' cost and accumulated depreciation
 * against the balances worked out from the journal and reports how far they are apart.
 */
import type { Company } from '../company';
import { choose, dec, notFound, type Row, round2, sum } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';
import { cardIn, sees, shown } from './show';

/** The cards, what forms choose from, and the sums over all. */
export function assetRegister(company: Company) {
  const { app, tables, books, companyOf, people } = company;
  const { assets } = books;
  const show = shown(company);

  // Applies the query's filters one after another; a filter that wasn't given lets every card
  // through.
  const chosen = (c: Parameters<typeof sees>[0]) => {
    const {
      status,
      category_id,
      location_id,
      responsible_id,
      acquired_from = '',
      acquired_to = '9999',
    } = c.req.query();
    // "active" is not compared with the card's status but means any card that isn't gone. Dates
    // are compared as text, so the defaults '' and '9999' leave the range open, and a card with no
    // date passes only while no lower bound is given.
    return choose(c, assets.cards(), { search: ['name', 'asset_no', 'serial_no', 'vin', 'plate_no', 'token'] })
      .filter((card) => !status || (status === 'active' ? !assets.isGone(card) : card.status === status))
      .filter((card) => !category_id || card.category_id === category_id)
      .filter((card) => !location_id || card.location_id === location_id)
      .filter((card) => !responsible_id || card.responsible_employee_id === responsible_id)
      .filter(({ acquisition_date = '' }) => acquisition_date >= acquired_from && acquisition_date <= acquired_to);
  };
  app.get('/fixed-assets/assets', (c) => {
    sees(c);
    return c.json(chosen(c).map(show.row));
  });
  app.get('/fixed-assets/assets/export.xlsx', (c) => {
    sees(c);
    const names = ['Nömrə', 'Adı', 'Kateqoriya', 'Məkan', 'İlkin dəyər', 'Amortizasiya', 'Qalıq dəyəri'];
    const rows = chosen(c).map(show.row);
    return sheet(c, [
      names,
      ...rows.map((one) => [one.asset_no, one.name, one.category, one.location, one.cost, one.accumulated, one.nbv]),
    ]);
  });
  app.get('/fixed-assets/assets/labels.pdf', (c) => {
    sees(c);
    const { ids = '', base } = c.req.query();
    // A set makes repeated ids harmless: a card is printed once however often it is named. The
    // order is that of the cards, not of the ids.
    const wanted = new Set(ids.split(','));
    const cards = assets.cards().filter((card) => wanted.has(card.id));
    // Three lines per card: its number and name, the address that holds its token, and an empty
    // line to part it from the next.
    return pdf(
      c,
      cards.flatMap((card) => [`${card.asset_no} ${card.name}`, `${base}/finance/fixed-assets/qr/${card.token}`, '']),
    );
  });
  // Looks a card up by the token printed in the label's address, not by its id.
  app.get('/fixed-assets/assets/by-qr/:token', (c) => {
    sees(c);
    return c.json(show.card(assets.cards().find((one) => one.token === c.req.param('token')) ?? notFound()));
  });
  // Comes after the export and label routes, because ":id" would also fit "export.xlsx" and
  // "labels.pdf" in a router that takes the first match.
  app.get('/fixed-assets/assets/:id', (c) => {
    sees(c);
    return c.json(show.card(cardIn(company, c)));
  });

  app.get('/fixed-assets/lov', (c) => {
    const me = c.get('person');
    if (!me) sees(c);
    // Rows without a `name` show their `label` instead, so lists of different shape can share
    // this.
    const named = (rows: Row[]) => rows.map((one) => ({ id: one.id, name: one.name ?? one.label }));
    const categories = tables.assetCategories.filter((one) => one.active);
    return c.json({
      categories: categories.map(({ id, code, name, name_en, name_ru, useful_life_months, salvage_pct }) => ({
        ...{ id, code, name, name_en, name_ru },
        ...{ useful_life_months, salvage_pct },
      })),
      accounts: tables.accounts
        .filter((one) => one.active && !one.is_group)
        .map(({ id, code, name, name_en = null, name_ru = null, type }) => ({
          id,
          code,
          name,
          name_en,
          name_ru,
          type,
        })),
      locations: named(tables.locations.filter((one) => one.active && one.location_type !== 'car')),
      employees: named(tables.employees.filter((one) => one.active)),
      suppliers: named(tables.suppliers),
      cost_centers: named(tables.costCenters),
      tax_groups: ['buildings', 'machinery', 'computers', 'vehicles', 'intangible', 'other'],
    });
  });
  app.get('/fixed-assets/companies', (c) => {
    sees(c);
    // Several people can belong to one company, so the names are made unique first; the company
    // being worked in is left out.
    const others = [...new Set(people.map((one) => one.company))].filter((name) => name !== company.name);
    return c.json(
      others.map((name) => ({ id: name, name: companyOf(people.find((one) => one.company === name)).name })),
    );
  });

  app.get('/fixed-assets/summary', (c) => {
    sees(c);
    const cards = assets.cards().filter((card) => !assets.isGone(card));
    // Both sides of the later comparison are rounded, since it uses `===` and sums of fractions
    // could differ by a tiny remainder.
    const [cost, worn] = [round2(sum(cards, assets.cost)), round2(sum(cards, assets.worn))];
    // Entries in any status other than these two don't count towards the balances.
    const lines = tables.journal
      .filter((entry) => ['posted', 'reversed'].includes(entry.status))
      .flatMap((entry) => entry.lines as Row[]);
    // Debit less credit, so an account that mostly gets credits comes out negative. That is why
    // 1120 has its sign turned below, to compare with the positive sum of the cards.
    const balance = (code: string) =>
      round2(
        sum(
          lines.filter((line) => line.account_code === code),
          (line) => line.debit - line.credit,
        ),
      );
    // What isn't in use yet stands on 113, beside expenses that belong to no card so far.
    const waiting = cards.filter((card) => ['draft', 'not_in_use'].includes(card.status));
    // Cards not in use are added by their own cost, as the balance of 113 would bring in foreign
    // expenses. With 900 on 1110 and 100 on waiting cards, the ledger side is 1000.
    const [glCost, glWorn] = [round2(balance('1110') + sum(waiting, assets.cost)), -balance('1120')];
    const next = assets.nextRun();
    return c.json({
      cost: dec(cost),
      accumulated: dec(worn),
      nbv: dec(cost - worn),
      next_plan: dec(sum(cards, (card) => sum(assets.due(card, next), (one) => one.amount))),
      next_period: `${next}-01`,
      incomplete_opening: cards.filter((card) => card.incomplete).length,
      matches_gl: cost === glCost && worn === glWorn,
      gl_cost: dec(glCost),
      cost_difference: dec(cost - glCost),
      gl_accumulated: dec(glWorn),
      accumulated_difference: dec(worn - glWorn),
    });
  });
}
