import { act, fireEvent, render, screen, waitFor } from '@testing-library/react-native';
import type { Company } from 'demo/company';
import type { Row } from 'demo/kit';
import { signInAs, startCompany } from 'demo/testing';
import { renderRouter } from 'expo-router/testing-library';
import { useState } from 'react';
import { ApiError } from '@/core/api';
import { i18n, initI18n } from '@/i18n/i18n';
import {
  type CreditPartner,
  type CreditSettings,
  fetchSaleCredit,
  type InternalCreditQuote,
  type PartnerCreditQuote,
} from './calls';
import { InternalCreditPanel } from './internalPanel';
import { PartnerCreditPanel } from './partnerPanel';
import { SaleCreditBlock } from './sale/saleBlock';
import {
  creditErrText,
  emptyInternalCredit,
  emptyPartnerCredit,
  type InternalCreditInput,
  internalCreditReady,
  type PartnerCreditInput,
  partnerCreditReady,
  pctText,
  settlePartner,
  withDefaults,
} from './saleCredit';

beforeAll(() => initI18n());

const quoted = { ok: true } as PartnerCreditQuote & InternalCreditQuote;
const partnerInput = { ...emptyPartnerCredit, partner_id: 'p', term_months: 6 };

test.each<[string, Partial<PartnerCreditInput>, PartnerCreditQuote | null, boolean]>([
  ['all there', {}, quoted, true],
  ['no partner', { partner_id: '' }, quoted, false],
  ['no term', { term_months: null }, quoted, false],
  ['nearly all paid at once', { cash_part: '99.996' }, quoted, false],
  ['an amount that is no number', { cash_part: '1.2.3' }, quoted, false],
  ['no quote', {}, null, false],
  ['a refused quote', {}, { ...quoted, ok: false }, false],
])('a sale for a partner with %s', (_, change, quote, ready) => {
  expect(partnerCreditReady({ ...partnerInput, ...change }, 100, quote)).toBe(ready);
});

test.each<[string, Partial<InternalCreditInput>, boolean, boolean]>([
  ['all there', {}, true, true],
  ['no customer', {}, false, false],
  ['no months', { months: '0' }, true, false],
  ['all paid at once', { down_payment: '100' }, true, false],
])('an in-house credit with %s', (_, change, customer, ready) => {
  expect(internalCreditReady({ ...emptyInternalCredit, months: '6', ...change }, 100, customer, quoted)).toBe(ready);
});

test('what leaves no choice is chosen, and a term that is no longer offered is dropped', () => {
  const partners = [{ id: 'p', terms: [12] }] as CreditPartner[];
  const two = [...partners, { id: 'q', terms: [3, 6] }] as CreditPartner[];
  expect(settlePartner(emptyPartnerCredit, partners)).toMatchObject({ partner_id: 'p', term_months: 12 });
  expect(settlePartner(emptyPartnerCredit, two)).toBe(emptyPartnerCredit);
  expect(settlePartner({ ...partnerInput, partner_id: 'q', term_months: 9 }, two).term_months).toBeNull();
  expect(settlePartner({ ...partnerInput, partner_id: 'gone' }, two).term_months).toBe(6);
});

test('the usual terms fill only what is empty', () => {
  const settings = { default_months: 6, default_rate_pct: '2.50' } as CreditSettings;
  expect(withDefaults(emptyInternalCredit, settings)).toMatchObject({ months: '6', rate_pct: '2.5' });
  expect(withDefaults({ ...emptyInternalCredit, rate_pct: '1' }, settings)).toMatchObject({
    months: '6',
    rate_pct: '1',
  });
  const typed = { ...emptyInternalCredit, months: '9' };
  expect(withDefaults(typed, settings)).toBe(typed);
  expect([pctText('11.50'), pctText(7), pctText(null)]).toEqual(['11,5', '7', '0']);
});

test('a refused credit sale is worded by its code, anything else by the caller', () => {
  const other = () => 'başqa';
  const refused = new ApiError(422, 'x', '', { code: 'credit_months_invalid' });
  expect(creditErrText(i18n.t, refused, other)).toBe('Bu müddətə kredit vermək olmaz.');
  expect(creditErrText(i18n.t, new ApiError(422, 'x', '', { code: 'no_open_shift' }), other)).toBe('başqa');
  expect(creditErrText(i18n.t, new TypeError('x'), other)).toBe('başqa');
});

describe('with the company', () => {
  let company: Company;
  let asked: Record<string, any>[];
  const onQuote = jest.fn();
  const lines = () => [{ product_id: company.tables.products[0].id, qty: 100, line_total: 250 }];

  beforeEach(async () => {
    company = startCompany();
    await signInAs(company, 'owner');
    onQuote.mockReset();
    asked = [];
    const { fetch } = globalThis;
    globalThis.fetch = (input, init) => {
      if (String(input).endsWith('/quote')) asked.push(JSON.parse(String(init?.body)));
      return fetch(input, init);
    };
  });

  function showPartner(start = emptyPartnerCredit) {
    renderRouter({
      index: () => {
        const [value, setValue] = useState<PartnerCreditInput>(start);
        return <PartnerCreditPanel total={250} lines={lines()} value={value} onChange={setValue} onQuote={onQuote} />;
      },
    });
  }
  const keepPartners = (keep: (row: { id: string }, i: number) => boolean) => {
    company.tables.creditPartners.splice(0, 9, ...company.tables.creditPartners.filter(keep));
  };

  test('the only partner with its only term is quoted at once, and typing asks once more when it is over', async () => {
    keepPartners((_, i) => i === 1);
    showPartner();
    await waitFor(() => expect(onQuote).toHaveBeenLastCalledWith(expect.objectContaining({ ok: true })));
    expect(asked).toMatchObject([{ term_months: 12, credit_amount: 250 }]);
    expect(screen.getByText('Komissiya, 10 %')).toBeTruthy();

    for (const text of ['5', '50', '50,', '50,5']) {
      fireEvent.changeText(screen.getByLabelText('İlkin ödəniş'), text);
    }
    await waitFor(() => expect(asked).toHaveLength(2));
    expect(asked[1]).toMatchObject({ credit_amount: 199.5 });
    await screen.findByText('50,50 ₼');

    fireEvent.changeText(screen.getByLabelText('İlkin ödəniş'), '249.996');
    expect(onQuote).toHaveBeenLastCalledWith(null);
    expect(screen.getByText('İlkin ödəniş satışın məbləğindən az olmalıdır.')).toBeTruthy();
  });

  test('a term without a tariff for these goods says so, and a failed quote can be asked for again', async () => {
    const [first] = company.tables.creditPartners;
    first.tariffs.push({ category_id: 'none', term_months: 9, pct: '1', valid_from: '2020-01-01' });
    company.faults.next({ kind: 'dead', match: 'POST /credit/quote' });
    showPartner({ ...emptyPartnerCredit, partner_id: first.id, term_months: 9 });
    const again = await screen.findByText('Yenidən cəhd et');
    expect(onQuote).toHaveBeenLastCalledWith(null);
    await act(async () => fireEvent.press(again));
    expect(await screen.findByText(`${first.name} bu mallar üçün 9 aylıq kredit vermir.`)).toBeTruthy();
  });

  test('an in-house credit starts with the usual terms and shows its plan; a refusal takes its place', async () => {
    const Panel = () => {
      const [value, setValue] = useState<InternalCreditInput>(emptyInternalCredit);
      const about = { total: 250, lines: lines(), value, onChange: setValue, onQuote, customerName: 'Aygün' };
      return <InternalCreditPanel {...about} />;
    };
    render(<Panel />);
    fireEvent.changeText(screen.getByLabelText('İlkin ödəniş'), '50');
    fireEvent.press(await screen.findByText('Ödəniş cədvəlini göstər'));
    expect(asked).toEqual([expect.objectContaining({ down_payment: 50, months: 6, rate_pct: 2.5, first_due: null })]);
    expect(screen.getAllByText(/^\d\. \d\d\.\d\d\.\d{4}$/)).toHaveLength(6);

    fireEvent.changeText(screen.getByLabelText('Müddət, ay'), '99');
    expect(await screen.findByText('Bu müddətə kredit vermək olmaz.')).toBeTruthy();
    fireEvent.changeText(screen.getByLabelText('Müddət, ay'), '');
    expect(onQuote).toHaveBeenLastCalledWith(null);
    expect(screen.queryByText('Bu müddətə kredit vermək olmaz.')).toBeNull();
  });

  test('the card of a sale shows its contract before the credit of a partner, and nothing for a cash sale', async () => {
    const { sales } = company.tables;
    const saleWith = (type: string) =>
      sales.find((sale) => sale.tenders.some((one: { type: string }) => one.type === type));
    const own = saleWith('internal_credit') as Row;
    own.tenders.push({ type: 'partner_credit', amount: 10 });
    let show = (_id: string) => {};
    const Card = () => {
      const [id, setId] = useState(own.id);
      show = setId;
      return <SaleCreditBlock saleId={id} />;
    };
    renderRouter({ index: Card });
    expect(await screen.findByText('Hissə-hissə ödəniş')).toBeTruthy();
    expect(screen.queryByText('Bank krediti')).toBeNull();
    act(() => show(saleWith('partner_credit')?.id ?? ''));
    expect(await screen.findByText('Bank krediti')).toBeTruthy();
    const { id } = saleWith('card') as Row;
    act(() => show(id));
    await act(() => fetchSaleCredit(id).catch(() => {})); // the card's own questions are answered by then
    expect(screen.queryByText(/krediti|ödəniş/)).toBeNull();
  });
});
