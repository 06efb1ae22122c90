import type { Company } from 'demo/company';
import { day } from 'demo/kit';
import { startAs } from 'demo/user';
import { initI18n } from '@/i18n/i18n';
import { shiftMonth } from '@/ui/days';
import { fetchFinanceDashboard } from '@/workspaces/accounting/reports';
import { fetchLandPlots, saveLandPlot } from './assets';
import {
  correctEDoc,
  eDocAction,
  eqaimeCreatePurchase,
  fetchEDocOutbox,
  fetchEqaimeRecon,
  inboxRowToExpense,
} from './eInvoices';
import { taxErr } from './errors';
import { fetchFiling, fetchTaxCentre, lockFiling, unlockFiling } from './filings';
import { fetchPurchaseEqaime, savePurchaseEqaime } from './purchases';
import { addDepositEntry, deleteDepositEntry, fetchDepositEntries, fetchVatReport } from './vat';
import { fetchVatRegisters, rebuildVatRegisters } from './vatRegisters';

beforeAll(() => initI18n());
let company: Company;
beforeEach(async () => {
  company = await startAs('chief-accountant');
});
const month = (n: number) => shiftMonth(day().slice(0, 7), n);
const last = month(-1);
const loses = (match: string) => company.faults.next({ kind: 'drop', match });
const refused = (work: Promise<unknown>) =>
  work.then(
    () => 'done',
    (e) => e.code ?? e.message,
  );

test.each([0, -1, -2, -7])('the VAT of the month %i months from now is the same on every screen', async (n) => {
  const period = month(n);
  const registers = await fetchVatRegisters(period);
  const payable = Number(registers.payable);
  const { declaration, deposit } = await fetchVatReport(period);
  expect(Number(declaration.find((line) => line.source_key === 'payable')?.vat)).toBe(payable);
  const rows = await fetchTaxCentre(Number(period.slice(0, 4)));
  expect(Number(rows.find((row) => row.tax_code === 'vat' && row.period === period)?.amount)).toBe(payable);
  if (n === 0) expect(Number((await fetchFinanceDashboard()).kpis.vat_payable)).toBe(payable);
  const { opening, received, paid_suppliers, paid_budget, closing } = deposit;
  expect(Number(opening) + Number(received) - Number(paid_suppliers) - Number(paid_budget)).toBeCloseTo(
    Number(closing),
  );
});

test('a register that lacks an entry says so until it is rebuilt, and a locked month takes nothing more', async () => {
  const gaps = async () => (await fetchVatRegisters(last)).reconciliation.map((row) => Number(row.difference) === 0);
  expect(await gaps()).toEqual([false, true]);
  expect(await rebuildVatRegisters(last)).toEqual({ added: 1 });
  expect(await gaps()).toEqual([true, true]);

  await lockFiling({ tax: 'vat', period: last });
  const entry = { period: last, kind: 'received', amount: '5', note: null } as const;
  expect(await refused(addDepositEntry(entry))).toBe('tax_period_locked');
  await unlockFiling({ tax: 'vat', period: last, reason: 'Gec gələn qaimə' });
  expect(await refused(addDepositEntry(entry))).toBe('done');
});

test('a lost answer to a lock is looked up; a colleague who was quicker is told of', async () => {
  const period = { tax: 'vat', period: last };
  loses('POST /tax/filings');
  await lockFiling(period);
  expect((await fetchFiling('vat', last)).locked).toBe(true);
  expect(await lockFiling(period).catch(taxErr)).toBe('Dövr artıq kilidlidir.');
  loses('POST /tax/filings');
  await unlockFiling({ ...period, reason: 'Düzəliş' });
  expect(await fetchFiling('vat', last)).toMatchObject({ locked: false, unlock_reason: 'Düzəliş' });
});

test('after lost answers e-invoices have moved on once, and their documents are made once', async () => {
  const { items } = await fetchEDocOutbox(last);
  const [sent, accepted] = ['submitted', 'accepted'].map((status) => items.find((one) => one.status === status)!);
  loses('POST /finance/edocuments');
  await eDocAction({ id: sent.id, period: last, action: 'accept', serial: 'EQ-77' });
  const corrections = async () => (await fetchEDocOutbox(last)).items.filter((one) => one.kind === 'correction').length;
  const before = await corrections();
  loses('POST /finance/edocuments');
  await correctEDoc(accepted);
  expect((await fetchEDocOutbox(last)).items.find((one) => one.id === sent.id)?.portal_serial).toBe('EQ-77');
  expect(await corrections()).toBe(before + 1);

  const unknown = (await fetchEqaimeRecon(last)).rows.filter((row) => row.result === 'only_etaxes' && row.id);
  const [first, second] = unknown.map((row) => ({ id: row.id as string, period: last }));
  loses('POST /finance/edocuments');
  const { expenses, purchaseOrders } = company.tables;
  const count = [expenses.length, purchaseOrders.length];
  expect((await inboxRowToExpense(first))?.expense_id).toBe(expenses[0].id);
  loses('POST /tax/eqaime');
  expect((await eqaimeCreatePurchase(second))?.po_id).toBe(purchaseOrders[0].id);
  expect([expenses.length, purchaseOrders.length]).toEqual(count.map((n) => n + 1));
});

test('the number of a supplier’s e-invoice makes the VAT of a purchase recoverable', async () => {
  const recoverable = async () => Number((await fetchVatRegisters(last)).input_recoverable);
  const without = (await fetchVatReport(last)).purchase_register?.find((row) => !row.recoverable);
  const before = await recoverable();
  await savePurchaseEqaime(without!.doc_id, { eqaime_no: 'EQ-1', eqaime_date: `${last}-05` });
  expect((await fetchPurchaseEqaime(without!.doc_id)).eqaime_no).toBe('EQ-1');
  expect(await recoverable()).toBeCloseTo(before + Number(without!.vat));
});

test('records made without an answer are there once', async () => {
  const plot = { name: 'Yeni sahə', cadastre_no: null, area_m2: '100', purpose: 'industrial', region: 'baku' };
  loses('POST /tax/land-plots');
  await saveLandPlot(null, { ...plot, exempt: false, note: null });
  expect((await fetchLandPlots()).filter((one) => one.name === plot.name)).toHaveLength(1);

  const entry = { period: last, kind: 'received', amount: '7.5', note: 'Düzəliş' } as const;
  loses('POST /tax/vat/deposit-entries');
  await addDepositEntry(entry);
  const [mine, ...more] = (await fetchDepositEntries(last)).filter((one) => one.note === entry.note);
  expect(more).toEqual([]);
  loses('DELETE /tax/vat/deposit-entries');
  await deleteDepositEntry({ id: mine.id, period: last });
  expect((await fetchDepositEntries(last)).some((one) => one.id === mine.id)).toBe(false);
});
