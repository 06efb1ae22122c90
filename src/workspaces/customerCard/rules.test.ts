import { i18n, initI18n } from '@/i18n/i18n';
import type { CustomerCardSummary, CustomerHistoryItem, DepositLine } from '@/workspaces/customers/summary';
import type { InboxItem } from '@/workspaces/field/inbox';
import { LINES, sectionsOf } from './crm';
import { byDay, histMatches, kindsIn, toEvents } from './history';
import {
  ageBucket,
  commonUnit,
  depositProducts,
  openDebts,
  returnScreen,
  rightsOf,
  tabsOf,
  thisMonth,
  waitingOf,
} from './rules';

beforeAll(() => initI18n());

const rights = (perms: string, settings = {}) =>
  rightsOf({ sub: 'me', tid: 'company', role: 'office', perms: perms.split(' ') }, ['/field'], settings);

test.each([
  ['', false, false, 'history', null],
  ['', false, true, 'history archive', null],
  ['sales_orders.read ar.read', false, false, 'sales payments history', null],
  ['ar.write', true, false, 'deposit payments history', '/field/return'],
  ['ar.write pos.refund', false, false, 'payments history', '/field/return-kind'],
  ['consignment.manage', false, false, 'history', null],
  ['consignment.manage', true, false, 'deposit history', '/field/return-kind'],
])('with "%s" (deposit %s, archive %s): tabs %s, return %s', (perms, deposit, archive, tabs, back) => {
  expect(tabsOf(rights(perms), deposit, archive).join(' ')).toBe(tabs);
  expect(returnScreen(rights(perms), deposit)).toBe(back);
});

test('a company that lets its cashiers take goods back offers the choice to everybody', () =>
  expect(returnScreen(rights('', { pos_cashier_can_return: true }), false)).toBe('/field/return-kind'));

const summary = (part: Partial<CustomerCardSummary>) => part as CustomerCardSummary;

test('debts stand by their age, and what is paid is none', () => {
  const debt = [
    { id: 'new', created_at: '2026-05-20T08:00:00Z', outstanding: '10.00' },
    { id: 'paid', created_at: '2026-01-01T08:00:00Z', outstanding: '0.00' },
    { id: 'old', created_at: '2026-04-01T08:00:00Z', outstanding: 5 },
  ];
  expect(openDebts(summary({ debt })).map((row) => row.id)).toEqual(['old', 'new']);
  expect([0, 30, 31, 60, 61].map(ageBucket)).toEqual(['0–30', '0–30', '31–60', '31–60', '60+']);
});

test('the month is the calendar month, whatever form its days come in', () => {
  const sale = (date: string, total: string) => ({ id: date, date, total, status: 'completed' });
  const taken = (created_at: string, amount: number) => ({ id: created_at, created_at, amount, method: 'cash' });
  const month = thisMonth(
    summary({
      sales: [
        sale('2026-05-01', '10.50'),
        sale('2026-05-31T10:00:00Z', '4.50'),
        sale('2025-05-10', '99'),
        sale('2026-04-30', '99'),
      ],
      collections: [taken('2026-05-12T10:00:00Z', 7), taken('2026-06-12T10:00:00Z', 99)],
    }),
    new Date(2026, 4, 15),
  );
  expect(month).toEqual({ salesCount: 2, sales: 15, collections: 7 });
});

test('a store count that names no customer is known by his name, which must be one', () => {
  const item = (more: Partial<InboxItem>) =>
    ({ id: '', kind: 'order', status: 'pending', at: '', ...more }) as InboxItem;
  const items = [
    item({ doc_no: 'own', customer_id: 'c1' }),
    item({ doc_no: 'decided', customer_id: 'c1', status: 'approved' }),
    item({ doc_no: 'count', kind: 'settlement', customer_name: 'Ulduz' }),
    item({ doc_no: 'namesake', customer_name: 'Ulduz' }),
    item({ doc_no: 'nameless', kind: 'settlement', customer_name: '' }),
  ];
  expect(waitingOf(items, 'c1', 'Ulduz').map((one) => one.doc_no)).toEqual(['own', 'count']);
  expect(waitingOf(items, 'c2', '')).toEqual([]);
});

test('the lines of a product make one card, and what has run out comes last', () => {
  const line = (product_id: string, remaining: string, more: Partial<DepositLine> = {}) =>
    ({
      product_id,
      remaining,
      placed: '10',
      sold: '3',
      returned: '1',
      written_off: '1',
      value: '2.5',
      unit: 'pcs',
      ...more,
    }) as DepositLine;
  const lines = [line('gone', '0', { unit: 'kg' }), line('tea', '4'), line('tea', '5', { source: 'transfer' })];
  const [tea, gone] = depositProducts(lines);
  expect(tea).toMatchObject({ id: 'tea', name: '—', placed: 20, sold: 6, returned: 4, left: 9, value: 5 });
  expect(tea.docs).toHaveLength(2);
  expect(gone.left).toBe(0);
  expect(commonUnit(lines)).toBe('pcs');
  expect(commonUnit([...lines, line('rice', '1', { unit: 'kg' })])).toBeNull();
});

const event = (type: string, archive_type?: string, at = '') => ({ type, archive_type, at }) as CustomerHistoryItem;

test.each([
  [event('deposit_sale'), 'all sale'],
  [event('deposit_return_request'), 'all return'],
  [event('archive', 'sale'), 'all sale archive'],
  [event('archive', 'stock_writeoff'), 'all archive'],
  [event('something new'), 'all'],
])('%j is found under %s', (row, found) => {
  const kinds = kindsIn([event('archive')]);
  expect(kinds.filter((kind) => histMatches(row, kind)).join(' ')).toBe(found);
  expect(kindsIn([event('sale')])).not.toContain('archive');
});

test('a document with several goods makes several events', () => {
  const moved = (title: string) => ({ ...event('deposit_placement'), id: 'placement', title });
  const ids = toEvents([moved('tea'), moved('rice'), moved('rice')]).map(({ id }) => id);
  expect(new Set(ids).size).toBe(3);
});

test('an event stands under the day that its time belongs to', () => {
  const at = ['2026-05-02T09:00:00Z', '2026-05-01T21:30:00Z', '2026-05-01T12:00:00Z']; // 13:00 and 01:30 in Baku, then 16:00
  const rows = byDay(at.map((one) => ({ id: one, row: event('sale', undefined, one) })));
  expect(rows.map(({ day, first, last }) => [day, first, last])).toEqual([
    ['2026-05-02', true, false],
    ['2026-05-02', false, true],
    ['2026-05-01', true, true],
  ]);
});

describe('what the CRM knows', () => {
  const none = { leads: null, activities: null, deals: null, contracts: null, projects: null };

  test('only the sections that there are, and none at all without a single row', () => {
    expect(sectionsOf({ ...none, activities: [], deals: [] })).toEqual([]);
    expect(sectionsOf({ ...none, activities: [], deals: [{ id: '1' }] })).toEqual(['activities', 'deals']);
  });

  test('a contract shows what is overdue in place of its state', () => {
    const contract = { id: '1', start_date: '2026-05-01', mrr: '45', status: 'ended' };
    expect(LINES.contracts({ ...contract, overdue: '0.00' })).toMatchObject({
      sub: '01.05.2026 · MRR 45,00 ₼',
      pill: { label: i18n.t('mobile.crm.contract_ended'), tone: 'grey' },
    });
    expect(LINES.contracts({ ...contract, status: 'odd' }).pill?.label).toBe('odd');
    expect(LINES.contracts({ ...contract, end_date: '2026-06-01', overdue: '12' })).toMatchObject({
      sub: '01.05.2026 – 01.06.2026 · MRR 45,00 ₼',
      pill: { label: expect.stringContaining('12,00 ₼'), tone: 'red' },
    });
  });
});
