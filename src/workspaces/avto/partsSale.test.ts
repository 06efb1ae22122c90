import { waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import { startAs } from 'demo/user';
import { i18n, initI18n } from '@/i18n/i18n';
import { pressAlert } from '@/platform/twins/phone';
import type { AvtoPartRow, PartsCustomer } from './parts';
import { counterSale, findPartsCustomers, searchParts } from './parts';
import { type Payment, usePartsBasket } from './partsBasket';
import { saleErrorText, sellBasket, totalsOf } from './partsSale';

beforeAll(() => initI18n());

test.each([
  [10, 20.05, 1, { subtotal: 20.05, discount: 2.01, total: 18.04 }],
  [5, 0.7, 3, { subtotal: 2.1, discount: 0.1, total: 2 }],
  [null, 9.5, 2, { subtotal: 19, discount: 0, total: 19 }],
])('%p per cent off %p, %p of them', (discount_pct, retail, qty, sums) => {
  const part = { id: 'a', prices: { retail } } as AvtoPartRow;
  const totals = totalsOf([{ part, qty }], discount_pct === null ? null : ({ discount_pct } as PartsCustomer));
  for (const [name, sum] of Object.entries(sums)) expect(totals[name as 'total']).toBeCloseTo(sum, 6);
});

describe('a sale', () => {
  let company: Company;
  let parts: AvtoPartRow[];
  const basket = () => usePartsBasket.getState();
  const inBasket = () => basket().lines.map(({ part, qty }) => [part.name, qty]);
  const sold = (before: number) => company.tables.sales.length - before;
  let before: number;
  beforeEach(async () => {
    company = await startAs('parts-clerk');
    parts = (await searchParts({ q: 'Yağ filtri', with_analogues: false })).rows.filter((one) => +one.available > 2);
    basket().clear();
    basket().add(parts[0], 2);
    before = company.tables.sales.length;
  });
  const SELL = 'POST /avto/parts/counter-sale';
  const loseAnswer = () => company.faults.next({ kind: 'drop', match: SELL });
  /** Sells; gives the number of the sale, or what the clerk is told in its place. */
  const sell = (payment: Payment) =>
    sellBasket(payment).then(
      ({ doc_no }) => doc_no,
      (e) => e.message,
    );

  test('takes out what was sent, and leaves what came meanwhile', async () => {
    const sale = sellBasket('card');
    while (company.tables.sales.length === before) await new Promise((next) => setTimeout(next));
    basket().add(parts[0]);
    basket().add(parts[1]);
    await sale;
    expect(inBasket()).toEqual([
      [parts[0].name, 1],
      [parts[1].name, 1],
    ]);
  });

  test('whose answer was lost is sent again as the same', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    expect(inBasket()).toEqual([[parts[0].name, 2]]);
    const { doc_no } = await sellBasket('cash');
    expect([doc_no, sold(before), inBasket()]).toEqual([company.tables.sales[0].doc_no, 1, []]);
  });

  test('whose answer was lost is looked for once the basket has changed', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    basket().add(parts[1]);
    expect(await sell('card')).toMatch(company.tables.sales[0].doc_no);
    expect([sold(before), inBasket(), basket().receipt?.doc_no]).toEqual([
      1,
      [[parts[1].name, 1]],
      company.tables.sales[0].doc_no,
    ]);
    await sellBasket('card');
    expect([sold(before), company.tables.sales[0].tenders[0].type]).toEqual([2, 'card']);
  });

  test('whose answer was lost is known again, however often it has changed and got lost since', async () => {
    loseAnswer();
    await sell('cash');
    const [{ doc_no }] = company.tables.sales;
    basket().add(parts[1]);
    loseAnswer();
    await sell('cash');
    expect(await sell('cash')).toMatch(new RegExp(`${doc_no} · .*yenidən basın`));
    expect([sold(before), inBasket()]).toEqual([1, [[parts[1].name, 1]]]);
    await sellBasket('cash');
    expect([sold(before), inBasket()]).toEqual([2, []]);
  });

  test('that never arrived goes out as it stands by then', async () => {
    company.faults.next({ kind: 'status', match: SELL });
    await expect(sellBasket('cash')).rejects.toThrow();
    basket().setQty(parts[0].id, 1);
    await sellBasket('cash');
    expect([sold(before), company.tables.sales[0].lines[0].qty]).toEqual([1, 1]);
  });

  test('that the server may still be at work on holds up a changed one, also when a colleague has sold the same', async () => {
    const lines = [{ product_id: parts[0].id, qty: '2' }];
    await counterSale({ id: 'colleague', customer_id: null, payment: 'cash', lines });
    company.faults.next({ kind: 'status', status: 504, match: SELL });
    await sell('cash');
    basket().add(parts[1]);
    expect([await sell('cash'), sold(before)]).toEqual([i18n.t('mobile.common.booked.wait'), 1]);
  });

  test('that never arrived is not taken for a colleague’s, who has sold the last ones, and the next one goes out', async () => {
    const [last, other] = parts;
    const all = { product_id: last.id, qty: last.available as string };
    basket().setQty(last.id, Number(last.available));
    company.faults.next({ kind: 'status', match: SELL });
    await expect(sellBasket('cash')).rejects.toThrow();
    await counterSale({ id: 'colleague', customer_id: null, payment: 'cash', lines: [all] });
    basket().remove(last.id);
    basket().add(other);
    await sell('cash');
    expect([sold(before), company.tables.sales[0].lines[0].product_id, inBasket()]).toEqual([2, other.id, []]);
  });

  test('whose answer was lost is told as it was booked, and paid otherwise it is no other one', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    const [customer] = await findPartsCustomers(company.tables.customers[0].name);
    usePartsBasket.setState({ customer });
    const { doc_no } = company.tables.sales[0];
    expect(await sell('credit')).toMatch(new RegExp(`^Artıq yazılıb: ${doc_no} · .*₼ · Nağd$`));
    expect([sold(before), inBasket(), basket().customer]).toEqual([1, [], null]);
  });

  test('whose answer was lost takes nothing out of a basket that was emptied since', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    basket().remove(parts[0].id);
    basket().add(parts[0], 2);
    expect(await sell('cash')).toMatch(company.tables.sales[0].doc_no);
    expect([sold(before), inBasket()]).toEqual([1, [[parts[0].name, 2]]]);
    await sellBasket('cash');
    expect([sold(before), inBasket()]).toEqual([2, []]);
  });

  test('that never arrived is not booked because a colleague has sold the same', async () => {
    company.faults.next({ kind: 'status', match: SELL });
    await expect(sellBasket('cash')).rejects.toThrow();
    const lines = [{ product_id: parts[0].id, qty: '2' }];
    await counterSale({ id: 'colleague', customer_id: null, payment: 'cash', lines });
    basket().setQty(parts[0].id, 1);
    const told = await sell('cash');
    expect([sold(before), told]).toEqual([2, company.tables.sales[0].doc_no]);
    expect(company.tables.sales[0].lines[0].qty).toBe(1);
  });

  test('is not made again by a server that refuses what it has booked', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    const { fetch } = globalThis;
    const refusal = { detail: { code: 'known' } };
    globalThis.fetch = async (url, init) =>
      init?.method === 'POST' ? Response.json(refusal, { status: 409 }) : fetch(url, init);
    const told = sell('cash');
    await waitFor(() => pressAlert('Bəli')); // it is the clerk's
    expect(await told).toMatch(company.tables.sales[0].doc_no);
    expect([sold(before), inBasket()]).toEqual([1, []]);
  });

  test('that has changed since is another one for a seller who may not see the earlier ones, and he is told', async () => {
    loseAnswer();
    await expect(sellBasket('cash')).rejects.toThrow();
    company.faults.next({ kind: 'status', status: 403, match: `GET /avto/parts/${parts[0].id}/sales` });
    await expect(sellBasket('card')).rejects.toThrow(/yazılmış ola bilər/);
    await sellBasket('card');
    expect(sold(before)).toBe(2);
  });

  test('of more than is free names the part, and is another one afterwards', async () => {
    const id = basket().saleId;
    basket().setQty(parts[0].id, 900);
    const failure = await sellBasket('cash').catch((e) => e);
    expect(saleErrorText(failure)).toMatch(`${parts[0].name} (boş: ${+parts[0].available})`);
    expect(basket().saleId).not.toBe(id);
    expect(inBasket()).toEqual([[parts[0].name, 900]]);
  });
});
