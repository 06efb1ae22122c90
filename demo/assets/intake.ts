/*
 * Brings assets in by three ways: a card typed by hand, units taken out of stock, and opening
 * balances from a workbook. The first two both go through `create`, which checks the input, makes
 * the card, posts the entry, then adds the move and the event. The workbook goes through `read`,
 * which only checks and computes, so preview and import judge a file by the same rules. The import
 * then writes the cards itself, under one entry for all rows. Every route asks `manages` before it
 * does its work.
 */
import { ACCOUNTS, lastDay, monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { body, type Ctx, choose, day, dec, find, type Row, refuse, round2, sum } from '../kit';
import { readLines, sheet } from '../sheet';
import { cardIn, manages, shown } from './show';

type Sent = Record<string, any>;
const DESCRIBED = [
  'name',
  'serial_no',
  'vin',
  'plate_no',
  'supplier_id',
  'expense_account_id',
  'cost_center_id',
  'note',
];

/** How assets come in: bought and written down by hand, or taken from the goods. */
export function intakeOf({ tables, books }: Company) {
  const { assets, stock } = books;
  function create(sent: Sent, by?: string | null): Row {
    const { cost: typed, acquisition_date: date, offset_account_id, ...fields } = sent;
    // Kept as a number from here on, because the comparisons and the signed entry lines below need
    // one.
    const cost = Number(typed);
    const category = tables.assetCategories.find((one) => one.id === sent.category_id);
    if (!category) return refuse(422, 'fa_category_invalid', 'Kateqoriyanı seçin.');
    if (cost > 0 && !offset_account_id) refuse(422, 'fa_offset_required', 'Əks hesabı seçin.');
    if (Number(sent.salvage) > cost) refuse(422, 'fa_salvage_above_cost', 'Dəyərdən çoxdur.');
    // Asked before `make`, as are the refusals above, so that input turned down here leaves no
    // card behind.
    assets.mustBeOpen(date);
    // `fields` goes first so that the worked-out values win over what was sent. An absent salvage
    // stays null, since `Number(null)` would turn it into a real 0, and an absent useful life
    // comes from the category.
    const card = assets.make({
      ...fields,
      acquisition_date: date,
      offset_account_id,
      salvage: sent.salvage == null ? null : Number(sent.salvage),
      useful_life_months: sent.useful_life_months ?? category.useful_life_months,
    });
    // The two signed lines cancel out: a cost of 500 puts 500 on the waiting account and -500 on
    // the offset account. A cost of 0 posts nothing, which is why the offset account is demanded
    // only above 0.
    const entry = cost
      ? assets.post({
          date,
          by,
          memo: `${card.asset_no} ${card.name}`,
          lines: [
            [ACCOUNTS.waiting, cost],
            [offset_account_id, -cost],
          ],
        })
      : null;
    card.acquisition_entry = entry && { id: entry.id, doc_no: entry.doc_no };
    // The move is added even at cost 0 and without an entry, because the movement report counts
    // moves, not journal entries.
    assets.move(card, { date, kind: 'add', cost });
    assets.tell(card, 'created', date, { by, entry, after: { cost: dec(cost) } });
    return card;
  }
  function fromStock(sent: Sent, by?: string | null): Row[] {
    const { product_id, location_id, qty, category_id, date, name, one_card_per_unit } = sent;
    const product = find(tables.products, product_id);
    // The cost per unit is the product's own cost price. A missing or zero price is refused below,
    // as the cards would come in without a value.
    const price = Number(product.cost_price);
    if (!(qty > 0)) refuse(422, 'fa_qty_required', 'Miqdarı yazın.');
    if (!Number.isInteger(qty)) refuse(422, 'fa_whole_units', 'Tam ədəd olmalıdır.');
    if (!category_id) refuse(422, 'fa_category_required', 'Kateqoriyanı seçin.');
    if (stock.qty(product_id, location_id) < qty) refuse(409, 'fa_not_enough_stock', 'Mal çatmır.');
    if (!price) refuse(409, 'fa_no_average_cost', 'Orta maya dəyəri yoxdur.');
    // One element per card, each holding that card's quantity. For a qty of 3 at a price of 40,
    // separate cards give [1, 1, 1] and three costs of 40; a joint card gives [3] and one cost of
    // 120.
    const units = one_card_per_unit ? Array.from({ length: qty }, () => 1) : [qty];
    const cards = units.map((quantity) => {
      const offset_account_id = tables.accounts.find((one) => one.code === '205')?.id;
      const more = { name: name ?? product.name_az, category_id, quantity, source: 'stock', location_id };
      return create({ ...more, cost: price * quantity, acquisition_date: date, offset_account_id }, by);
    });
    // The goods leave stock once, for the whole qty, and only after the cards exist, because the
    // move refers to the first card's number even when several were made.
    stock.move({ product_id, location_id, delta: -qty, reason: 'fixed_asset', ref_doc_no: cards[0].asset_no });
    return cards;
  }
  return { create, fromStock };
}

export function assetIntake(company: Company) {
  const { app, tables, books } = company;
  const { assets, stock } = books;
  const { create, fromStock } = intakeOf(company);
  const show = shown(company);

  app.post('/fixed-assets/assets', async (c) => {
    const me = manages(c);
    return c.json(show.card(create(await body(c), me.name)), 201);
  });
  app.put('/fixed-assets/assets/:id', async (c) => {
    const me = manages(c);
    const card = cardIn(company, c);
    const sent = await body(c);
    // Only fields that were sent and really differ count as changed. Null and undefined are
    // treated as equal, so sending null for a field that was never filled makes no event, while a
    // field left out of the request keeps its value.
    const changed = DESCRIBED.filter((name) => name in sent && (sent[name] ?? null) !== (card[name] ?? null));
    const of = (row: Sent) => Object.fromEntries(changed.map((name) => [name, row[name] ?? null]));
    // Has to run before the assignment below: `of(card)` reads the old values, and afterwards
    // "before" and "after" would be the same.
    if (changed.length > 0) assets.tell(card, 'edited', day(), { by: me.name, before: of(card), after: of(sent) });
    Object.assign(card, of(sent), { property_tax_exempt: !!sent.property_tax_exempt });
    return c.json(show.card(card));
  });

  app.get('/fixed-assets/stock-items', (c) => {
    manages(c);
    const { location_id } = c.req.query();
    const found = choose(c, tables.products, { search: ['name_az', 'barcode'] });
    const usual = found.filter((product) => product.fa_category_id);
    // The set drops products that are in both lists and keeps the first place of each, so those
    // with an asset category lead. At most 60 products are looked at, across all fitting
    // locations, and at most 50 lines are sent.
    const items = [...new Set([...usual, ...found])].slice(0, 60).flatMap((product) =>
      tables.locations
        .filter((place) => place.active && place.location_type !== 'car' && (!location_id || place.id === location_id))
        .flatMap((place) => {
          const on_hand = stock.qty(product.id, place.id);
          // A product yields one line per location where some is on hand, and none where the stock
          // is zero or below.
          if (on_hand <= 0) return [];
          const avg_cost = Number(product.cost_price) ? product.cost_price : null;
          const known = { fa_category_id: product.fa_category_id ?? null, name: product.name_az, unit: product.unit };
          return [{ product_id: product.id, location_id: place.id, on_hand, avg_cost, ...known }];
        }),
    );
    return c.json(items.slice(0, 50));
  });
  app.post('/fixed-assets/from-stock', async (c) => {
    const me = manages(c);
    const cards = fromStock(await body(c), me.name);
    return c.json({ assets: cards.map(show.card) }, 201);
  });

  // ---------------------------------------------------------------- from before, in a workbook

  const COLUMNS = [
    'asset_no',
    'name',
    'category',
    'acquisition_date',
    'commissioning_date',
    'cost',
    'accumulated',
  ].concat(...['remaining_months', 'location', 'responsible', 'tax_group', 'serial_no']);
  // Marks the cards an import may fill in; a row naming any other existing card is an error.
  const isMissing = (card: Row) => card.incomplete;
  app.get('/fixed-assets/opening/template.xlsx', (c) => {
    manages(c);
    // The template comes already filled with the incomplete cards, so that their numbers lead back
    // to them on import. Cost and accumulated are left blank for the user to enter.
    const old = assets.cards().filter(isMissing).map(show.row);
    return sheet(c, [
      COLUMNS,
      ...old.map((one) => COLUMNS.map((name) => (['cost', 'accumulated'].includes(name) ? '' : (one[name] ?? '')))),
    ]);
  });
  // Turns the uploaded sheet into rows and a preview without changing any card. Wrong cells are
  // collected rather than refused one at a time, so the user sees them all together; only missing
  // columns stop the reading at once.
  async function read(c: Ctx) {
    const [head = [], ...lines] = await readLines(c);
    const names = head.map((name) => name.trim());
    if (!['name', 'category', 'cost'].every((name) => names.includes(name)))
      refuse(422, 'missing_columns', 'Sütunlar çatmır.');
    const opening_date = String((await c.req.parseBody()).opening_date ?? day());
    const errors: Row[] = [];
    const seen = new Set<string>();
    const rows = lines.flatMap((line, i) => {
      if (!line.some(Boolean)) return [];
      // The number as seen in the sheet: the header is row 1, so the first line, with i = 0, is
      // row 2. Blank lines are skipped but still counted, which keeps later numbers right.
      const row = i + 2;
      const cell = Object.fromEntries(names.map((name, n) => [name, (line[n] ?? '').trim()])) as Sent;
      const wrong = (field: string, code: string) => errors.push({ id: `${row} ${field}`, row, field, code });
      const card = assets.cards().find((one) => one.asset_no === cell.asset_no);
      const category = tables.assetCategories.find((one) => [one.code, one.name].includes(cell.category));
      // A decimal comma is accepted, so "1250,5" reads as 1250.5. An empty cell reads as 0, which
      // is fine for accumulated but is reported for cost as not positive.
      const [cost, worn] = [cell.cost, cell.accumulated].map((text) => Number((text || '0').replace(',', '.')));
      // A typed "0" is a non-empty text and therefore counts as zero months; only a blank cell
      // falls back to the category's useful life.
      const months = cell.remaining_months ? Number(cell.remaining_months) : (category?.useful_life_months ?? 0);
      if (!cell.name) wrong('name', 'required');
      if (!category) wrong('category', cell.category ? 'unknown_category' : 'required');
      if (Number.isNaN(cost)) wrong('cost', 'invalid');
      else if (!(cost > 0)) wrong('cost', 'positive');
      if (worn > cost) wrong('accumulated', 'above_cost');
      if (worn < 0) wrong('accumulated', 'not_negative');
      // With no months left nothing more could be written off, so the asset must be fully worn:
      // cost 1000 with 1000 accumulated passes, with 400 it is an error.
      if (months === 0 && worn < cost) wrong('remaining_months', 'zero_needs_full_depreciation');
      if (cell.acquisition_date > opening_date) wrong('acquisition_date', 'after_opening_date');
      if (card && !isMissing(card)) wrong('asset_no', 'asset_exists');
      if (cell.asset_no && seen.has(cell.asset_no)) wrong('asset_no', 'duplicate_in_file');
      seen.add(cell.asset_no);
      // Cost 1200 with 300 accumulated and 36 months left gives 900 / 36 = 25 a month. Zero months
      // gives 0 instead of a division by zero.
      const monthly = months ? round2((cost - worn) / months) : 0;
      return [{ row, cell, card, category, cost, worn, months, monthly }];
    });
    // Rows with errors are summed too, so a cost that isn't a number counts as 0 and doesn't spoil
    // the total.
    const sums = (of: 'cost' | 'worn' | 'monthly') => dec(sum(rows, (one) => one[of] || 0));
    // Depreciation starts in the month after the opening date: an opening on 2024-12-31 gives a
    // start of 2025-01-01.
    const preview = {
      ...{ count: rows.length, cost: sums('cost'), accumulated: sums('worn'), monthly: sums('monthly') },
      nbv: dec(sum(rows, (one) => one.cost - one.worn || 0)),
      start: `${shift(monthOf(opening_date), 1)}-01`,
      opening_date,
      errors: errors.map(({ id: _, ...one }) => one),
      rows: rows.map(({ row, cell, card, category, cost, worn, months, monthly }) => ({
        ...{ row, asset_no: cell.asset_no || null, name: cell.name || null, category: category?.name ?? null },
        action: card && isMissing(card) ? 'complete' : 'create',
        acquisition_date: cell.acquisition_date || null,
        ...{ cost: dec(cost || 0), accumulated: dec(worn || 0), nbv: dec(cost - worn || 0) },
        ...{ remaining_months: months, monthly: dec(monthly) },
      })),
    };
    return { rows, preview };
  }
  app.post('/fixed-assets/opening/preview', async (c) => c.json((manages(c), (await read(c)).preview)));
  // The file is read and checked again here, so nothing depends on an earlier preview, and a
  // single error stops the import before the first write.
  app.post('/fixed-assets/opening/import', async (c) => {
    const me = manages(c);
    const { rows, preview } = await read(c);
    if (preview.errors.length > 0) refuse(422, 'fa_import_errors', 'Səhvləri düzəldin.');
    if (rows.length === 0) refuse(422, 'fa_import_empty', 'Sətir yoxdur.');
    const date = preview.opening_date;
    // One entry carries all rows. Its lines cancel out because net value is cost less accumulated:
    // 1000 of cost stands against -300 and -700.
    const entry = assets.post({
      date,
      by: me.name,
      memo: 'Əsas vəsaitlərin ilkin qalıqları',
      lines: [
        [ACCOUNTS.cost, Number(preview.cost)],
        [ACCOUNTS.worn, -Number(preview.accumulated)],
        ['3030', -Number(preview.nbv)],
      ],
    });
    for (const { cell, card, category, cost, worn, months } of rows) {
      const one = card ?? assets.make(cell.asset_no ? { asset_no: cell.asset_no } : {});
      // The useful life becomes the months still left, and what was worn before is kept apart in
      // `opening_accumulated`. Without an acquisition date the card gets the last day of the month
      // twelve months before the opening month.
      Object.assign(one, {
        ...{ name: cell.name, category_id: category?.id, status: 'in_use', source: 'opening', incomplete: false },
        acquisition_date: cell.acquisition_date || lastDay(shift(monthOf(date), -12)),
        commissioning_date: cell.commissioning_date || cell.acquisition_date || date,
        ...{ depreciation_start: preview.start, useful_life_months: months, opening_accumulated: worn },
        location_id: tables.locations.find((place) => place.name === cell.location)?.id ?? one.location_id ?? null,
        serial_no: cell.serial_no || null,
      });
      // This move carries the accumulated part along with the cost, so the movement report can
      // show both as added.
      assets.move(one, { date, kind: 'add', cost, worn });
      assets.tell(one, card ? 'opening_completed' : 'created', date, {
        by: me.name,
        entry,
        after: { cost: dec(cost) },
      });
    }
    const completed = rows.filter((one) => one.card).length;
    return c.json({ created: rows.length - completed, completed, doc_no: entry.doc_no }, 201);
  });
}
