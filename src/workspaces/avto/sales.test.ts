import { isWholePhone } from '@/core/phone';
import { i18n, initI18n } from '@/i18n/i18n';
import type { AvtoDeal, AvtoDealPrint, DealPayment } from './deals';
import type { ListedLead } from './leads';
import { canOpenDeal, type DealForm, isBelowMin, NEW_DEAL, newDealOf } from './sale/dealForm';
import { canBeDelivered, papersOf, paymentActions, takesPayments, waitsForBank } from './sale/dealRules';
import { driveDays, driveRows, slotOf } from './sale/driveForm';
import { isUnclearBudget, NEW_LEAD, newLeadOf } from './sale/leadForm';
import { leadRows } from './sale/leadList';
import { paperOf, paperPage, printDocOf } from './sale/paper';
import type { ListedDrive } from './testDrives';

beforeAll(() => initI18n());

describe('leads', () => {
  const lead = (id: string, stage: string, next: string | null, overdue = false) =>
    ({ id, stage, next_action_at: next, overdue }) as ListedLead;
  const day = '2026-12-24';
  const noon = new Date(2026, 11, 24, 12).toISOString();
  const tomorrow = new Date(2026, 11, 25, 10).toISOString();
  const ALL = [
    lead('none', 'new', null),
    lead('tomorrow', 'offer', tomorrow),
    lead('won', 'won', null),
    lead('noon', 'contact', noon),
    lead('late', 'new', null, true),
    lead('lost', 'lost', noon),
  ];

  test.each([
    ['today', 'late noon'],
    ['open', 'late noon tomorrow none'],
    ['mine', 'late noon tomorrow none'],
    ['closed', 'late noon lost tomorrow none won'], // all that the server gives
  ] as const)('under "%s" stand %s', (chip, ids) => {
    const shown = leadRows(ALL, chip, day).map(({ id }) => id);
    expect(shown.join(' ')).toBe(ids);
  });

  test('a new one is sent without blanks, and its next step at the chosen time from now on', () => {
    const form = { ...NEW_LEAD, name: ' ', phone: ' +994 50-123-45-67 ', budget: '25000,5', when: 'today18' as const };
    const sent = newLeadOf(form);
    expect(sent).toMatchObject({ name: null, phone: '+994 50-123-45-67', budget: '25000.5', source: 'walk_in' });
    expect(new Date(sent.next_action_at ?? '').getHours()).toBe(18);
    expect(newLeadOf({ ...form, budget: '0', when: null })).toMatchObject({ budget: null, next_action_at: null });
    expect(['23.500', '23500', '12,,5'].map(isUnclearBudget)).toEqual([true, false, false]);
    expect(['+994 50-123-45-67', '99 412 34 56'].map(isWholePhone)).toEqual([true, true]);
    expect(['050 12 34', '050 123 45 6', '+994 50 123 45 6'].map(isWholePhone)).toEqual([false, false, false]);
  });
});

describe('test drives', () => {
  test('the last slot of a day ends at half past eight, and the days go on in the next month', () => {
    const { starts_at, ends_at } = slotOf('2026-12-31', 19, 90);
    expect(new Date(starts_at)).toEqual(new Date(2026, 11, 31, 19));
    expect(new Date(ends_at)).toEqual(new Date(2026, 11, 31, 20, 30));
    expect(driveDays('2026-12-30').at(-1)).toBe('2027-01-05');
  });

  test('those to come stand first to last, whatever their time; all of them newest first', () => {
    const at = (day: number) => new Date(2026, 11, day, 12).toISOString();
    const drives = [
      { id: 'booked', status: 'booked', starts_at: at(26) },
      { id: 'over', status: 'booked', starts_at: at(20) },
      { id: 'cancelled', status: 'cancelled', starts_at: at(24) },
    ] as ListedDrive[];
    const shown = (chip: 'upcoming' | 'today' | 'all') =>
      driveRows(drives, chip, '2026-12-24')
        .map(({ id }) => id)
        .join(' ');
    expect([shown('upcoming'), shown('today'), shown('all')]).toEqual([
      'over booked',
      'cancelled',
      'booked cancelled over',
    ]);
  });
});

describe('a new sale', () => {
  const car = { list_price: '26000.00', min_price: '25000.00' };
  const form: DealForm = { ...NEW_DEAL, vehicle: 'car', car, phone: '050 123 45 67' };
  const tradeIn = { has_trade_in: true, vin: 'abcdefghijk', make: 'T', model: 'i5', value: '6500' };

  test.each<[string, Partial<DealForm>, boolean]>([
    ['the list price', {}, true],
    ['a price below the lowest without a note', { price: '24999,99' }, false],
    ['the same with a note', { price: '24999,99', approval_note: 'Nağd' }, true],
    ['a list price below the lowest', { car: { ...car, list_price: '24000' } }, false],
    ['a price that may mean thousands', { price: '25.500' }, false],
    ['a car that is not on offer', { car: null, price: '1' }, true],
    ['no car', { vehicle: null }, false],
    ['a short phone', { phone: '12345678' }, false],
    ['a whole trade-in', tradeIn, true],
    ['a VIN of ten characters', { ...tradeIn, vin: 'abcdefghij' }, false],
    ['a trade-in whose value may mean thousands', { ...tradeIn, value: '6.500' }, false],
    ['the same once it is switched off', { ...tradeIn, value: '6.500', has_trade_in: false }, true],
  ])('%s', (_, change, can) => expect(canOpenDeal({ ...form, ...change }, null)).toBe(can));

  test('with a lead the buyer is the lead, and what is 0 or empty is not sent', () => {
    const typed = { ...form, ...tradeIn, price: '950,50', year: '0', warranty_km: '10.000', approval_note: 'x' };
    expect(isBelowMin(typed)).toBe(true);
    expect(newDealOf(typed, 'car', 'lead')).toEqual({
      ...{ vehicle_id: 'car', lead_id: 'lead', name: null, phone: null, price: '950.50', approval_note: 'x' },
      trade_in: { vin: 'ABCDEFGHIJK', make: 'T', model: 'i5', year: null, mileage_km: null, value: '6500' },
      ...{ warranty_months: null, warranty_km: 10_000 },
    });
    expect(canOpenDeal({ ...form, phone: '' }, 'lead')).toBe(true);
  });
});

describe('a sale', () => {
  const deal = (status: string, balance: string, payments: Partial<DealPayment>[] = [], approval?: string) =>
    ({
      ...{ status, totals: { balance }, payments, approval_status: approval ?? null },
      documents: { bank_approval: 'pending' },
    }) as unknown as AvtoDeal;

  test.each([
    ['draft', '100', undefined, true, false],
    ['deposit', '0.00', undefined, false, true],
    ['paid', '-50.00', 'approved', false, true],
    ['paid', '0.00', 'pending', false, false],
    ['paid', '0.00', 'rejected', false, false],
    ['delivered', '0.00', undefined, false, true],
  ])('%s with a balance of %s, approval %s', (status, balance, approval, pays, delivers) => {
    const one = deal(status, balance, [], approval);
    expect([takesPayments(one), canBeDelivered(one)]).toEqual([pays, delivers]);
  });

  test.each([
    ['draft', 'cash', 'planned', true, true],
    ['deposit', 'installment', 'planned', false, true],
    ['deposit', 'trade_in', 'planned', false, true],
    ['paid', 'card', 'received', false, false],
    ['delivered', 'leasing', 'planned', false, false],
  ])('%s: a payment "%s" that is %s', (status, kind, state, receives, deletes) => {
    const payment = { kind, status: state } as DealPayment;
    expect(paymentActions(deal(status, '1'), payment)).toEqual({ receives, deletes });
  });

  test('the bank is asked about only while a bank is to pay', () => {
    const [bank, cash] = [deal('draft', '1', [{ kind: 'leasing' }]), deal('draft', '1', [{ kind: 'cash' }])];
    expect([waitsForBank(bank), waitsForBank(cash)]).toEqual([true, false]);
    expect([papersOf(bank).length, papersOf(cash).length]).toEqual([5, 4]);
  });
});

describe('papers', () => {
  const data: AvtoDealPrint = {
    ...{ doc_no: 'AS-1', seller: { name: 'A & B <MMC>' }, customer: { name: null, phone: '050' }, price: '12500.00' },
    vehicle_full: { make: 'T', model: 'i5', year: null, vin: 'VIN1', colour: null, engine: null, mileage_km: null },
    totals: { total: '12750.00' },
    payments: [
      { kind: 'deposit', provider: 'Xəzri', amount: '500.00', status: 'refunded' },
      { kind: 'leasing', provider: 'Xəzri', amount: '12000.00', status: 'planned' },
    ],
    ...{ trade_in: null, trade_in_value: null, warranty_months: 6, warranty_km: null },
  };
  const paper = (doc?: string, change: Partial<AvtoDealPrint> = {}) =>
    paperOf(i18n.t, printDocOf(doc), { ...data, ...change }, '2026-12-24');

  test('a contract lists what is paid and not refunded, and what holds beside it', () => {
    expect(paper('unknown')).toMatchObject({
      head: ['A & B <MMC>', 'AS-1 · 24.12.2026'],
      title: 'Alqı-satqı müqaviləsi',
      bullets: ['Lizinq (Xəzri): 12 000,00 AZN'],
      after: ['Zəmanət: 6 ay, —'],
    });
    expect(paper('contract').lines[2]).toBe('Avtomobil: T i5, VIN VIN1');
  });

  test('a receipt counts no refunded deposit', () => {
    expect(paper('deposit_receipt').lines.at(-1)).toContain(' 0,00 AZN beh');
    const [refunded] = data.payments;
    const paid = paper('deposit_receipt', { payments: [refunded, { ...refunded, amount: '700', status: 'received' }] });
    expect(paid.lines.at(-1)).toContain(' 700,00 AZN beh');
  });

  test('the page shows names as they are written, and has no empty list', () => {
    const page = paperPage(paper('contract', { payments: [] }), 'AS-1', 'az');
    expect(page).toContain('<html lang="az">');
    expect(page).toContain('<span>A &amp; B &lt;MMC&gt;</span>');
    expect(page).not.toMatch(/<ul>|<MMC>/);
  });
});
