import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { day, type Row } from 'demo/kit';
import { colleagueBooks } from 'demo/testing';
import { startAs } from 'demo/user';
import { NoAnswerError } from '@/core/api';
import { initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import { shiftMonth } from '@/ui/days';
import {
  addFaRepair,
  commissionFaAsset,
  fetchFaRepairs,
  moderniseFaAsset,
  pauseFaAsset,
  revalueFaAsset,
  splitFaAsset,
  transferFaAsset,
} from './acts';
import { createFaAsset, fetchFaAsset, fetchFaAssets, type NewAsset } from './assets';
import { closeFaCount, createFaCount, fetchFaCount, fetchFaCounts, scanFaCount } from './counts';
import { disposeFaAsset, fetchFaDisposal } from './disposals';
import { faFromStock, fetchFaStockItems } from './intake';
import { fetchFaLists } from './lists';
import { fetchFaSummary } from './reports';
import { fetchFaRun, fetchNextRun, postFaRun } from './runs';
import { closeFaTaxYear, fetchFaTaxBook, saveFaTaxChoice } from './taxBook';

beforeAll(() => initI18n());

let company: Company;
beforeEach(async () => {
  company = await startAs('owner');
});
const month = (n: number) => shiftMonth(day().slice(0, 7), n);
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const inUse = (fits: (card: Row) => boolean = () => true) =>
  company.tables.fixedAssets.find((card) => card.status === 'in_use' && card.depreciation_start && fits(card)) as Row;

async function newAsset(more: Partial<NewAsset> = {}): Promise<NewAsset> {
  const { categories, accounts } = await fetchFaLists();
  const none = { serial_no: null, vin: null, plate_no: null, supplier_id: null, cost_center_id: null, note: null };
  return {
    ...none,
    ...{ expense_account_id: null, location_id: null, responsible_employee_id: null, salvage: null },
    ...{ name: 'Çörək sobası', category_id: categories[1].id, cost: '1000', quantity: 1, property_tax_exempt: false },
    useful_life_months: 3,
    acquisition_date: `${month(-1)}-01`,
    offset_account_id: accounts.find(({ code }) => code === '1090')?.id ?? null,
    ...more,
  };
}
const use = (commissioning_date: string) => ({
  ...{ commissioning_date, location_id: null, responsible_employee_id: null, note: null },
  ...{ salvage: '0', useful_life_months: 3 },
});

test('an asset is bought, used up month by month to the qəpik, and sold; register and ledger agree all along', async () => {
  company.tables.assetSettings[0].start_rule = 'same_month';
  const { id } = await createFaAsset(await newAsset());
  await commissionFaAsset(id, use(`${month(-1)}-02`));
  const plan = (await fetchFaAsset(id)).schedule;
  expect(plan.months.map(({ amount }) => amount)).toEqual(['333.33', '333.33', '333.34']);

  const next = (await fetchNextRun())!;
  expect(next.slice(0, 7)).toBe(month(-1));
  await expect(postFaRun(month(0), 1)).rejects.toMatchObject({ code: 'fa_months_in_order' });
  const run = await fetchFaRun(next);
  expect(run.rows.find((row) => row.asset_id === id)).toMatchObject({ amount: '333.33', nbv_after: '666.67' });
  await postFaRun(next, run.total);

  const late = await createFaAsset(await newAsset({ name: 'Gec yazılan' }));
  await commissionFaAsset(late.id, use(`${month(-1)}-20`));
  const again = await fetchFaRun(next);
  expect(again).toMatchObject({ status: 'posted', difference: '333.33', can_post: true });
  await postFaRun(next, again.difference);
  expect((await fetchFaRun(next)).runs.map(({ seq, total }) => [seq, total])).toEqual([
    [1, run.total],
    [2, '333.33'],
  ]);

  const sale = { kind: 'sale', disposal_date: day(), amount_incl_vat: '590', settlement: 'cash', note: null } as const;
  const sold = await disposeFaAsset(id, { ...sale, customer_id: null }, null);
  expect(await fetchFaDisposal(sold.id)).toMatchObject({ vat: '90.00', nbv: '333.34', gain_loss: '166.66' });
  expect(await fetchFaSummary()).toMatchObject({ matches_gl: true, cost_difference: '0.00' });
});

test('modernised, revalued and split, an asset is still worth what the ledger says', async () => {
  Object.assign(company.tables.assetSettings[0], { start_rule: 'same_month', accounting_standard: 'ifrs' });
  const { id } = await createFaAsset(await newAsset({ quantity: 3, cost: '1000.01' }));
  await commissionFaAsset(id, { ...use(day()), salvage: '100' });
  const spent = { modernisation_date: day(), amount: '250.5', offset_account_id: null, extend_months: 2, note: null };
  await moderniseFaAsset(id, spent);
  const worth = { kind: 'revaluation', revaluation_date: day(), new_value: '1300.01', remaining_months: null } as const;
  await revalueFaAsset(id, { ...worth, note: 'x' });
  const made = (await splitFaAsset(id, { split_date: day(), quantity: 1, name: null, note: null })) as string;
  const cards = [await fetchFaAsset(id), await fetchFaAsset(made)];
  expect(cards.map(({ nbv, salvage, schedule }) => [nbv, salvage, schedule.total])).toEqual([
    ['866.67', '66.67', '800.00'],
    ['433.34', '33.33', '400.01'],
  ]);
  expect(await fetchFaSummary()).toMatchObject({ matches_gl: true, cost_difference: '0.00' });
});

test('what was booked before an answer was lost is found on the card, and not booked again', async () => {
  const card = inUse();
  const of = async (type: string) => (await fetchFaAsset(card.id)).events.filter((one) => one.type === type);
  const none = { offset_account_id: null, extend_months: 0, note: null };
  for (const [type, path, act] of [
    [
      'modernisation',
      'modernise',
      () => moderniseFaAsset(card.id, { ...none, modernisation_date: day(), amount: '250.5' }),
    ],
    [
      'transfer',
      'transfer',
      () => {
        const to = company.tables.locations.find((one) => one.active && one.id !== card.location_id) as Row;
        const stays = { responsible_employee_id: null, change_cost_center: false, cost_center_id: null };
        return transferFaAsset(card.id, { ...stays, transfer_date: day(), location_id: to.id, reason: 'x' });
      },
    ],
    ['paused', 'pause', () => pauseFaAsset(card.id, false, { date: day(), reason: null })],
  ] as const) {
    const before = (await of(type)).length;
    loses(`POST /fixed-assets/assets/${card.id}/${path}`);
    await act();
    expect([type, (await of(type)).length]).toEqual([type, before + 1]);
  }
  loses(`POST /fixed-assets/assets/${card.id}/repairs`);
  await addFaRepair(card.id, { repair_date: day(), amount: '75', description: null });
  expect((await fetchFaRepairs(card.id)).rows.filter(({ amount }) => amount === '75.00')).toHaveLength(1);

  const many = inUse((one) => one.quantity > 1);
  loses(`POST /fixed-assets/assets/${many.id}/split`);
  expect(await splitFaAsset(many.id, { split_date: day(), quantity: 1, name: null, note: null })).toBeNull();
});

test('what a colleague has put to use on other terms is not taken for this user', async () => {
  const card = company.tables.fixedAssets.find((one) => one.status === 'not_in_use' && one.category_id) as Row;
  colleagueBooks(company, { useful_life_months: 12 });
  const mine = commissionFaAsset(card.id, use(day()));
  mine.catch(() => {});
  await waitFor(() => pressAlert('Xeyr'));
  await expect(mine).rejects.toBeInstanceOf(NoAnswerError);
});

test('new cards, a count and a posted month are there once after a lost answer', async () => {
  const [item] = (await fetchFaStockItems('')).filter(({ on_hand }) => Number(on_hand) >= 3);
  const { categories } = await fetchFaLists();
  const { product_id, location_id } = item;
  const taken = { product_id, location_id, category_id: categories[1].id, date: day(), name: 'Rəf', note: null };
  loses('POST /fixed-assets/from-stock');
  expect(await faFromStock({ ...taken, qty: 3, one_card_per_unit: true }, item.name)).toEqual([]);
  expect(await fetchFaAssets({ q: 'Rəf', category_id: categories[1].id })).toHaveLength(3);

  loses('POST /fixed-assets/counts');
  const none = { responsible_employee_id: null, note: null };
  const count = await createFaCount({ ...none, count_date: day(), location_id: company.tables.locations[3].id });
  expect((await fetchFaCounts())[0].id).toBe(count.id);

  const next = month(-1);
  const { total } = await fetchFaRun(next);
  loses('POST /fixed-assets/runs');
  expect(await postFaRun(next, total)).toMatchObject({ posted: true });
  expect((await fetchFaRun(next)).runs).toHaveLength(1);
});

test('a label, its token and the number of the card are one line of a count', async () => {
  const place = company.tables.locations[3].id;
  const none = { responsible_employee_id: null, note: null };
  const { id, ...count } = await createFaCount({ ...none, count_date: day(), location_id: place });
  const here = inUse((card) => card.location_id === place);
  for (const code of [here.token, `https://x.test/finance/fixed-assets/qr/${here.token}?a=1`, here.asset_no])
    expect((await scanFaCount(id, code)).result).toBe('found');
  expect((await scanFaCount(id, inUse((card) => card.location_id !== place).token)).result).toBe('other_location');
  expect((await scanFaCount(id, '4760012345678')).result).toBe('unknown');
  expect('status' in count).toBe(true);
  const { stats, lines } = await fetchFaCount(id);
  expect(stats).toMatchObject({ found: 2, other_location: 1, unknown: 1, pending: stats.expected - 1 });
  expect(lines).toHaveLength(stats.expected + 2);
  await closeFaCount(id);
  await expect(scanFaCount(id, here.token)).rejects.toMatchObject({ code: 'fa_count_closed' });
});

test('a closed tax year gives the next one its opening', async () => {
  const year = Number(day().slice(0, 4));
  const [before, now] = [await fetchFaTaxBook(year - 1), await fetchFaTaxBook(year)];
  expect([before.locked, now.locked, now.previous_year_open]).toEqual([true, false, false]);
  const [group] = now.groups;
  expect(group).toMatchObject({
    opening_source: 'previous_year',
    opening: before.groups.find((one) => one.group === group.group)?.closing,
  });
  const own = { carry_forward_used: null, opening: null };
  await expect(saveFaTaxChoice(year, group.group, { ...own, rate: '90' })).rejects.toMatchObject({
    code: 'fa_tax_rate_above_max',
  });
  await saveFaTaxChoice(year, group.group, { ...own, rate: '1' });
  expect((await fetchFaTaxBook(year)).groups[0]).toMatchObject({ rate: '1.00', rate_chosen: true });
  await expect(closeFaTaxYear(year + 1)).rejects.toMatchObject({ code: 'fa_tax_previous_open' });
});
