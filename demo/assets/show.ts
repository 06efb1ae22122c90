/*
 * Turns stored asset cards into the form that answers carry, and holds the rights checks and the
 * card lookup that asset routes share. `shown` returns functions bound to one company: `row` is
 * the short form, and `card` builds on it with names, accounts, the schedule and the disposals.
 * Values are worked out by the asset book as numbers and go through `dec` last. Nothing here
 * changes a table.
 */
import type { Company } from '../company';
import { type Ctx, dec, find, groups, need, type Row, sum } from '../kit';

/** Who may see fixed assets: one of these is enough. */
export const SEES = ['fixed_assets.view', 'fixed_assets.manage', 'fixed_assets.run', 'fixed_assets.settings'];
export const sees = (c: Ctx) => need(c, ...SEES);
export const manages = (c: Ctx) => need(c, 'fixed_assets.manage');
export const runs = (c: Ctx) => need(c, 'fixed_assets.run');

/** How cards are told in answers. */
export function shown({ tables, books: { assets } }: Company) {
  // Gives null both for a missing id and for one that no row has. Rows without a `name` are told
  // by their `label`.
  const nameIn = (rows: Row[], id: string | null | undefined): string | null => {
    const row = rows.find((one) => one.id === id);
    return row ? (row.name ?? row.label) : null;
  };
  const accountOf = (id: string | null | undefined) => {
    const account = tables.accounts.find((one) => one.id === id);
    return account ? `${account.code} ${account.name}` : null;
  };
  // An account set on the card itself goes before that of its category; with neither there is
  // none, which `card` turns into null.
  const expenseOf = (card: Row): string => card.expense_account_id ?? assets.categoryOf(card)?.expense_account_id;

  const row = (card: Row): Row => {
    const category = assets.categoryOf(card);
    return {
      id: card.id,
      asset_no: card.asset_no,
      name: card.name,
      status: card.status,
      category: category?.name ?? null,
      category_en: category?.name_en ?? null,
      category_ru: category?.name_ru ?? null,
      serial_no: card.serial_no ?? null,
      vin: card.vin ?? null,
      plate_no: card.plate_no ?? null,
      location: nameIn(tables.locations, card.location_id),
      responsible: nameIn(tables.employees, card.responsible_employee_id),
      commissioning_date: card.commissioning_date ?? null,
      depreciation_start: card.depreciation_start ?? null,
      cost: dec(assets.cost(card)),
      accumulated: dec(assets.worn(card)),
      nbv: dec(assets.worth(card)),
    };
  };
  // With 12 months in a year, 0 posted gives 'planned', 12 'posted' and 5 'partial'.
  const stateOf = (posted: number, all: number) => (posted === 0 ? 'planned' : posted === all ? 'posted' : 'partial');
  // Tells the plan twice from the same months: summed by year and month by month.
  function schedule(card: Row) {
    const months = assets.plan(card);
    // A period such as '2025-03' falls under '2025'. The year's `accumulated` and `nbv` are those
    // of its last month, not sums, so the plan has to be in order of time.
    const years = groups(months as unknown as Row[], (one) => one.period.slice(0, 4)).map(([year, some]) => ({
      year: Number(year),
      months: some.length,
      status: stateOf(some.filter((one) => one.posted).length, some.length),
      amount: dec(sum(some, (one) => one.amount)),
      accumulated: dec(some[some.length - 1].worn),
      nbv: dec(some[some.length - 1].nbv),
    }));
    return {
      months_count: months.length,
      total: dec(sum(months, (one) => one.amount)),
      years,
      months: months.map(({ period, amount, nbv, posted }) => ({
        period: `${period}-01`,
        amount: dec(amount),
        nbv: dec(nbv),
        status: posted ? 'posted' : 'planned',
      })),
    };
  }
  const disposal = (one: Row) => ({ ...one, customer: nameIn(tables.customers, one.customer_id) });
  const card = (one: Row): Row => {
    const category = assets.categoryOf(one);
    // Takes `token`, `moves` and `pauses` out of the answer; `pauses` is still needed for
    // `paused_from`. Every other stored field goes out through `own`, so a new internal field on a
    // card must be named here to stay inside.
    const { token: _, moves: __, pauses, ...own } = one;
    // Stays empty for a card that was not split off another, which makes `split_from` null below.
    const from = one.split_from_id && find(assets.cards(), one.split_from_id);
    // The order of the spreads matters: values from `row` replace stored ones of the same name,
    // and the keys after it replace both. Events are copied before sorting, so the stored list
    // keeps its order. The category's salvage percentage is told only while the card's own
    // `salvage` is null.
    return {
      ...own,
      ...row(one),
      events: [...(one.events as Row[])].sort((a, b) => a.date.localeCompare(b.date)),
      tax_group: one.tax_group ?? category?.tax_group ?? null,
      supplier: nameIn(tables.suppliers, one.supplier_id),
      cost_center: nameIn(tables.costCenters, one.cost_center_id),
      expense_account_id: expenseOf(one) ?? null,
      expense_account: accountOf(expenseOf(one)),
      expense_account_overridden: !!one.expense_account_id,
      offset_account: accountOf(one.offset_account_id),
      split_from: from ? { asset_no: from.asset_no } : null,
      property_tax_exempt: !!one.property_tax_exempt,
      ic_transfers: one.ic_transfers ?? [],
      salvage: dec(assets.salvage(one)),
      salvage_pct_category: one.salvage === null && category ? category.salvage_pct : null,
      method: one.method ?? category?.method ?? 'straight_line',
      opening_accumulated: dec(one.opening_accumulated ?? 0),
      monthly: dec(assets.monthly(one)),
      revaluation_reserve: dec(one.revaluation_reserve ?? 0),
      impairment_loss: dec(one.impairment_loss ?? 0),
      accounting_standard: tables.assetSettings[0].accounting_standard,
      paused_from: one.status === 'paused' ? (pauses.at(-1)?.date ?? null) : null,
      schedule: schedule(one),
      disposals: assets
        .disposals()
        .filter((of) => of.asset_id === one.id)
        .map(disposal),
    };
  };
  return { row, card, disposal, nameIn, accountOf, expenseOf };
}

/** The card that a request names. */
export const cardIn = ({ books: { assets } }: Company, c: Ctx) => find(assets.cards(), c.req.param('id'));
