import { day, type Row } from '../kit';
import { startCompany } from '../testing';

const company = startCompany();
const phoneOf = (key: string) => {
  const { access_token } = company.sessions.open(company.people.find((one) => one.key === key)!);
  return async (call: string, sent?: object): Promise<any> => {
    const [method, path] = call.split(' ');
    const headers = { Authorization: `Bearer ${access_token}`, 'Content-Type': 'application/json' };
    const request = new Request(`http://company.test/api${path}`, { method, headers, body: JSON.stringify(sent) });
    const answer = await (await company.fetch(request)).json();
    return answer.detail?.code ?? answer;
  };
};
const accountant = phoneOf('accountant');
const cents = (amount: unknown) => Math.round(Number(amount) * 100);
const total = (rows: Row[], of: (row: Row) => unknown) => rows.reduce((sum, row) => sum + cents(of(row)), 0);
const safe = company.tables.moneyNodes.find((one) => one.name === 'Nərimanov seyfi')!; // it has an account of its own
const today = day();

/** What lies in the safe and in all places, and what customers have paid into it today, as every list tells it. */
async function look() {
  const get = (path: string) => accountant(`GET ${path}`);
  const there = cents((await get('/cash/locations/balances')).find((one: Row) => one.id === safe.id).balance);
  const all = await get('/cash/balances');
  const moves: Row[] = await get(`/cash/locations/${safe.id}/movements?from_date=${today}&limit=200`);
  const book = await get(`/finance/cash-book?cash_location_id=${safe.id}&date_from=${today}&date_to=${today}`);
  const nodes: Row[] = await get('/finance/money-nodes');
  const { rows, totals } = await get(`/ar/receipts?date_from=${today}&cash_location_id=${safe.id}`);

  const moved = total(moves, (move) => (move.flow === 'in' ? move.amount : -move.amount));
  expect([cents(book.closing), cents(book.opening) + moved]).toEqual([there, there]);
  expect(cents(nodes.find((one) => one.id === safe.id)?.gl_balance)).toBe(there);
  expect(total(all.accounts, (one) => one.balance)).toBe(cents(all.total));
  const standing = (rows as Row[]).filter((row) => row.status === 'received');
  const lines = (book.days as Row[]).flatMap((one) => one.lines as Row[]);
  const ofCustomers = lines.filter((line) => line.corr_accounts[0].startsWith('1030'));
  const paid = total(ofCustomers, (line) => line.receipt - line.payment);
  expect([total(standing, (row) => row.amount), cents(totals.total)]).toEqual([paid, paid]);
  return [there, cents(all.total), paid];
}

test('every list of money tells the same after a receipt, a cash order, an expense and their cancellation', async () => {
  const start = await look();
  const since = async () => (await look()).map((figure, i) => (figure - start[i]) / 100);
  const [customer] = company.tables.customers.filter((one) => one.status === 'active' && Number(one.debt_amount) > 100);
  const debt = Number(customer.debt_amount);
  const reason = 'Səhv yazılıb';

  const sent = { customer_id: customer.id, amount: 50.35, method: 'cash', cash_location_id: safe.id };
  const receipt = await accountant('POST /customer-payments', sent);
  expect(await since()).toEqual([50.35, 50.35, 50.35]);
  const order = { direction: 'out', reason: 'other_out', amount: 20, location_id: safe.shop_location_id };
  await accountant('POST /cash/adjustments', { ...order, from_location_id: safe.id });
  const paidBy = { payment_method: 'cash', cash_location_id: safe.id };
  const cost = { ...paidBy, doc_date: today, net_amount: '1.25', vat_rate: '18', action: 'post' };
  const expense = await accountant('POST /finance/expenses', cost);
  expect(await since()).toEqual([28.87, 28.87, 50.35]);

  const { id } = await accountant(`POST /customer-payments/${receipt.id}/edit`, { ...sent, reason, amount: '30.00' });
  expect(await since()).toEqual([8.52, 8.52, 30]);
  expect(Number(customer.debt_amount)).toBeCloseTo(debt - 30);
  await accountant(`POST /customer-payments/${id}/cancel`, { reason });
  await accountant(`POST /finance/expenses/${expense.id}/cancel`, { reason, make_copy: false });
  const back = { ...order, direction: 'in', reason: 'other_in', to_location_id: safe.id };
  await accountant('POST /cash/adjustments', back);
  expect(await since()).toEqual([0, 0, 0]);
  expect(Number(customer.debt_amount)).toBeCloseTo(debt);

  const much = { ...order, amount: 1e6, from_location_id: safe.id };
  expect(await accountant('POST /cash/adjustments', much)).toBe('insufficient_cash');
  expect(await phoneOf('finance-reader')('POST /cash/adjustments', { ...much, amount: 1 })).toBe('forbidden');
  expect(await accountant('POST /finance/expenses', { ...cost, net_amount: '1000000.00' })).toBe('insufficient_cash');
  expect(await since()).toEqual([0, 0, 0]);
});
