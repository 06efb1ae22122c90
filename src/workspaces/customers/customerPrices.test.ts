/*
 * Checks the order, search and price comparison of the overview on plain rows, and the price hook
 * against a demo company. For the hook, a wrapper around `fetch` notes the product ids of each
 * price request, so the tests can check what was asked for as well as what came back.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { signInAs, startCompany } from 'demo/testing';
import { findInOverview, inOverviewOrder, lastAgainstNow, useCustomerPrices } from './customerPrices';
import type { PriceOverviewRow } from './priceLists';

/**
 * Fills in just the fields that sorting and searching read; the cast covers the rest of the type.
 */
const row = (name: string, last_date: string | null = null) => ({ name, code: null, last_date }) as PriceOverviewRow;

// Un and Süd have dates, and the later one leads. The others follow the alphabet; by character
// codes Şor would come before Əriştə.
test('what was bought last comes first, the rest in the order of the alphabet', () => {
  const rows = [row('Şor'), row('Süd', '2026-05-01'), row('Çay'), row('Un', '2026-06-01'), row('Corab'), row('Əriştə')];
  const names = inOverviewOrder(rows).map(({ name }) => name);
  expect(names).toEqual(['Un', 'Süd', 'Corab', 'Çay', 'Əriştə', 'Şor']);
});

// The trimmed query becomes "ıstı" with dotless letters, which "İstiot" does not contain.
test('the search tells I from İ', () => {
  const found = findInOverview([row('Istı'), row('İstiot')], ' ISTI ');
  expect(found.map(({ name }) => name)).toEqual(['Istı']);
});

// A gap of 0.004 is under the 0.005 limit and gives null, while 0.01 either way gets a mark.
// Without a last price there is nothing to compare.
test.each([
  ['10.00', '10.004', null],
  ['10.00', '10.01', 'less'],
  ['10.00', '9.99', 'more'],
  [null, '9.99', null],
])('paid %s last, %s today: %s', (last_price, customer_price, mark) =>
  expect(lastAgainstNow({ last_price, customer_price })).toBe(mark),
);

describe('the prices of an order', () => {
  let company: ReturnType<typeof startCompany>;
  let asked: string[][];
  beforeEach(async () => {
    company = startCompany({ products: 200 });
    await signInAs(company, 'agent');
    asked = [];
    const send = globalThis.fetch;
    globalThis.fetch = (input, init) => {
      // Other requests lack this text, so the second part is undefined and they pass through
      // unrecorded.
      const ids = String(input).split('/prices?product_ids=')[1];
      if (ids) asked.push(ids.split(','));
      return send(input, init);
    };
  });
  const use = (customer: string, ids: string[]) =>
    renderHook(({ customer, ids }: { customer: string; ids: string[] }) => useCustomerPrices(customer, ids), {
      initialProps: { customer, ids },
    });
  const known = (map: object) => Object.keys(map).length;

  test('are asked for in batches of 80, each product once', async () => {
    const ids = company.tables.products.map(({ id }) => id);
    const [one] = company.tables.customers;
    // The first product comes three times, yet it must take only one of the 80 places.
    const { result, rerender } = use(one.id, [ids[0], ids[0], ...ids]);
    await waitFor(() => expect(known(result.current)).toBe(80));
    // Reversing the list changes the joined ids, which makes the hook run again and take 80
    // products from the other end.
    rerender({ customer: one.id, ids: [...ids].reverse() });
    await waitFor(() => expect(known(result.current)).toBe(160));
    expect(asked.map((batch) => batch.length)).toEqual([80, 80]);
    expect(new Set(asked.flat()).size).toBe(160);
    // Without a customer the hook asks for nothing and keeps the prices it had.
    rerender({ customer: '', ids });
    expect(known(result.current)).toBe(160);
  });

  test('are never those of the customer before', async () => {
    const [one, other] = company.tables.customers;
    const [a, b] = company.tables.products.map(({ id }) => id);
    const { result, rerender } = use(one.id, [a]);
    await waitFor(() => expect(known(result.current)).toBe(1));
    // Holds back the first customer's answer for `b` until after the switch; the 100 ms wait below
    // outlasts the 50 ms delay.
    company.faults.next({ kind: 'delay', ms: 50, match: `/customers/${one.id}/prices` });
    rerender({ customer: one.id, ids: [a, b] });
    rerender({ customer: other.id, ids: [a] });
    // Checked before the new customer's answer: the old prices must be gone at once.
    expect(result.current).toEqual({});
    await act(() => new Promise((resolve) => setTimeout(resolve, 100)));
    expect(Object.keys(result.current)).toEqual([a]);
  });

  test('are asked for again after a failure, once the list changes', async () => {
    const [one] = company.tables.customers;
    const [a, b] = company.tables.products.map(({ id }) => id);
    company.faults.next({ kind: 'dead', match: '/customers' });
    const { result, rerender } = use(one.id, [a]);
    await waitFor(() => expect(asked).toEqual([[a]]));
    // Gives the failed call time to take `a` off the asked list.
    await act(() => new Promise((resolve) => setTimeout(resolve, 20)));
    // The same ids join to the same text, so this render asks for nothing; adding `b` then asks
    // for both.
    rerender({ customer: one.id, ids: [a] });
    rerender({ customer: one.id, ids: [a, b] });
    await waitFor(() => expect(known(result.current)).toBe(2));
    expect(asked).toEqual([[a], [a, b]]);
  });
});
