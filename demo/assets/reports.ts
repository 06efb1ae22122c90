/*
 * Builds three reports from the cards: what came and went in a period, the depreciation still to
 * come, and what each employee answers for. Each is worked out on request and goes out as JSON,
 * and through `asFiles` as a workbook and a PDF made from the same figures. The first two gather
 * one row per card, then sum them by category and overall, and keep the ids of the cards behind
 * each figure.
 */
import { monthOf, shift } from '../books/assets';
import type { Company } from '../company';
import { type App, type Ctx, dec, groups, type Row, round2, sum } from '../kit';
import { pdf } from '../pdf';
import { sheet } from '../sheet';
import { sees, shown } from './show';

/** A report under its path with ".xlsx" and ".pdf", as lines of cells. */
export function asFiles(app: App, path: string, linesOf: (c: Ctx) => unknown[][]) {
  // The comma makes `sees` run before the lines are worked out, so callers of `asFiles` needn't
  // ask it themselves.
  app.get(`${path}.xlsx`, (c) => sheet(c, (sees(c), linesOf(c))));
  app.get(`${path}.pdf`, (c) =>
    pdf(
      c,
      (sees(c), linesOf(c)).map((line) => line.join('  ')),
    ),
  );
}

/**
 * The order matters: `movesOf` pairs these names with its values by position, so a column added
 * here needs its value at the same place there.
 */
const COLS = ['cost_open', 'cost_add', 'cost_disp', 'cost_close', 'acc_open', 'acc_add', 'acc_dep', 'acc_disp'].concat(
  'acc_close',
  'nbv_open',
  'nbv_close',
);

export function assetReports(company: Company) {
  const { app, tables, books } = company;
  const { assets } = books;
  const show = shown(company);
  const told = (card: Row) => ({ asset_id: card.id, asset_no: card.asset_no, name: card.name });
  // An id that matches no category, such as the '' used for cards without one, still gives a full
  // row, with null names and a label meaning "without category".
  const categoryOf = (id: string) => {
    const row = tables.assetCategories.find((one) => one.id === id);
    const names = { category_en: row?.name_en ?? null, category_ru: row?.name_ru ?? null };
    return { category_id: row?.id ?? null, code: row?.code ?? '—', category: row?.name ?? 'Kateqoriyasız', ...names };
  };
  const byCategory = <R extends { card: Row }>(rows: R[]) =>
    groups(rows as unknown as Row[], (one) => one.card.category_id ?? '') as unknown as [string, R[]][];

  // ---------------------------------------------------------------- what came and went

  function movesOf(card: Row, start: string, end: string): Record<string, number> {
    // Sums one field over a card's moves of one kind whose date fits. A move lacking the field
    // counts as 0, as with depreciation moves, which carry `worn` but no cost.
    const of = (kind: string, field: 'cost' | 'worn', fits: (date: string) => boolean) =>
      sum(
        (card.moves as Row[]).filter((one) => one.kind === kind && fits(one.date)),
        (one) => one[field] ?? 0,
      );
    // The start day belongs to the period, not to the opening balance, so no move is counted
    // twice.
    const before = (date: string) => date < start;
    const inside = (date: string) => date >= start && date <= end;
    // The opening balance is what was added and depreciated before the start, less what was
    // disposed of.
    const at = (field: 'cost' | 'worn') =>
      of('add', field, before) + of('dep', field, before) - of('disp', field, before);
    const [cost, worn] = [at('cost'), at('worn')];
    const [cost_add, cost_disp] = [of('add', 'cost', inside), of('disp', 'cost', inside)];
    const acc = [of('add', 'worn', inside), of('dep', 'worn', inside), of('disp', 'worn', inside)];
    // Closing is opening plus what came less what went. A cost of 1000 with 200 added and 300
    // disposed closes at 900; 400 worn with 50 depreciated and 100 disposed closes at 350, which
    // leaves a net value of 550.
    const [cost_close, acc_close] = [cost + cost_add - cost_disp, worn + acc[0] + acc[1] - acc[2]];
    const values = [
      cost,
      cost_add,
      cost_disp,
      cost_close,
      worn,
      ...acc,
      acc_close,
      cost - worn,
      cost_close - acc_close,
    ];
    return Object.fromEntries(COLS.map((name, i) => [name, round2(values[i])]));
  }
  function movement(c: Ctx) {
    // Without an end no date lies inside the period, and without a start nothing counts as
    // opening, so both are needed for a full report.
    const { start = '', end = '' } = c.req.query();
    // Cards whose figures are all zero are dropped, so those that came after the period don't
    // appear.
    const rows = assets
      .cards()
      .map((card) => ({ card, values: movesOf(card, start, end) }))
      .filter(({ values }) => COLS.some((name) => values[name] !== 0));
    // Used for each category and for the grand total alike. `assets` lists, for every column, the
    // cards with a figure other than zero in it.
    const totalOf = (some: typeof rows) => ({
      ...Object.fromEntries(COLS.map((name) => [name, dec(sum(some, ({ values }) => values[name]))])),
      assets: Object.fromEntries(
        COLS.map((name) => [name, some.filter(({ values }) => values[name] !== 0).map(({ card }) => card.id)]),
      ),
    });
    return {
      rows: byCategory(rows).map(([id, some]) => ({ ...categoryOf(id), ...totalOf(some) })),
      total: totalOf(rows),
      details: rows.map(({ card, values }) => ({
        ...told(card),
        ...Object.fromEntries(COLS.map((name) => [name, dec(values[name])])),
      })),
    };
  }
  // Fits both reports: forecast rows keep their figures under `values`, movement rows hold them
  // directly.
  const lines = (rows: Record<string, any>[], cols: string[]) => [
    ['', ...cols],
    ...rows.map((row) => [row.category ?? row.name, ...cols.map((name) => row.values?.[name] ?? row[name])]),
  ];
  app.get('/fixed-assets/reports/movement', (c) => c.json((sees(c), movement(c))));
  asFiles(app, '/fixed-assets/reports/movement', (c) => lines(movement(c).rows, COLS));

  // ---------------------------------------------------------------- what is to come

  function forecast(c: Ctx) {
    const { start = '', horizon } = c.req.query();
    const years = horizon === '5y';
    const first = monthOf(start);
    // For a start of 2025-03-01 the twelve months run from "03.2025" to "02.2026"; with "5y" the
    // names are "2025" to "2029".
    const periods = years
      ? Array.from({ length: 5 }, (_, i) => String(Number(start.slice(0, 4)) + i))
      : Array.from({ length: 12 }, (_, i) => `${shift(first, i).slice(5)}.${shift(first, i).slice(0, 4)}`);
    // Must build exactly the texts used in `periods`, because a planned month finds its column by
    // this name.
    const nameOf = (month: string) => (years ? month.slice(0, 4) : `${month.slice(5)}.${month.slice(0, 4)}`);
    const rows = assets.cards().flatMap((card) => {
      const values: Record<string, number> = {};
      // Months already posted are left out. In the yearly view the first year counts only from the
      // starting month, and all its months add up in one column.
      for (const { period, amount, posted } of assets.plan(card))
        if (!posted && period >= first && periods.includes(nameOf(period)))
          values[nameOf(period)] = round2((values[nameOf(period)] ?? 0) + amount);
      return Object.keys(values).length > 0 ? [{ card, values }] : [];
    });
    const sums = (some: typeof rows) =>
      Object.fromEntries(periods.map((name) => [name, dec(sum(some, ({ values }) => values[name] ?? 0))]));
    // Adds the period sums as already formatted, so the total agrees with the figures shown beside
    // it.
    const total = (some: typeof rows) => dec(sum(Object.values(sums(some)), Number));
    return {
      periods,
      rows: byCategory(rows).map(([id, some]) => ({
        ...categoryOf(id),
        values: sums(some),
        total: total(some),
        assets: Object.fromEntries(
          periods.map((name) => [name, some.filter(({ values }) => values[name]).map(({ card }) => card.id)]),
        ),
      })),
      totals: sums(rows),
      total: total(rows),
      details: rows.map((one) => ({ ...told(one.card), values: sums([one]), total: total([one]) })),
    };
  }
  app.get('/fixed-assets/reports/forecast', (c) => c.json((sees(c), forecast(c))));
  asFiles(app, '/fixed-assets/reports/forecast', (c) => lines(forecast(c).rows, forecast(c).periods));

  // ---------------------------------------------------------------- who answers for what

  function responsible() {
    const cards = assets.cards().filter((card) => !assets.isGone(card));
    const sums = (some: Row[]) => ({
      count: some.length,
      cost: dec(sum(some, assets.cost)),
      accumulated: dec(sum(some, assets.worn)),
      nbv: dec(sum(some, assets.worth)),
    });
    // Cards with no responsible employee share the group '', which goes out with a null id.
    const rows = groups(cards, (card) => card.responsible_employee_id ?? '').map(([id, some]) => ({
      employee_id: id || null,
      employee: show.nameIn(tables.employees, id),
      ...sums(some),
      assets: some.map((card) => {
        const { category, location, serial_no, status, cost, nbv } = show.row(card);
        return { ...told(card), category, location, serial_no, status, cost, nbv };
      }),
    }));
    // A missing name sorts as the Cyrillic "я", which comes after Latin letters, so the cards
    // nobody answers for stand last.
    return { rows: rows.sort((a, b) => (a.employee ?? 'я').localeCompare(b.employee ?? 'я', 'az')), ...sums(cards) };
  }
  app.get('/fixed-assets/reports/responsible', (c) => c.json((sees(c), responsible())));
  asFiles(app, '/fixed-assets/reports/responsible', () =>
    responsible().rows.map((one) => [one.employee ?? '—', one.count, one.cost, one.nbv]),
  );
}
