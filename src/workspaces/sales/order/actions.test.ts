import type { SalesOrder, SalesOrderLine } from '../orderRecord';
import { actionsOf, defaultNewQty } from './actions';
import { desksFor } from './payDesk';
import { rightsOf } from './rules';

const rights = (perms: string, modules: string[] | null = ['credit']) =>
  rightsOf({ sub: 'me', tid: 'company', role: 'office', perms: perms.split(' ') }, modules);
const WRITE = 'sales_orders.write';
const APPROVE = 'sales_orders.approve';
const BOTH = `${WRITE} ${APPROVE}`;

const order = (about: string, more: Partial<SalesOrder> = {}) => {
  const [source, status, delivery_method, payment_terms = 'cash'] = about.split(' ');
  return { source, status, delivery_method, payment_terms, courier_module: true, ...more } as SalesOrder;
};
/** What the main action and the others are called; a dash where there is no main one. */
const offered = (one: SalesOrder, perms: string) => {
  const { main, extras } = actionsOf(one, rights(perms));
  const name = (action: typeof main) => {
    const label = [action?.lead, action?.label].map((key) => key?.replace('mobile.sales2.', ''));
    return action ? label.filter(Boolean).join(': ') : '—';
  };
  return [main, ...extras].map(name).join(', ');
};

const out = (status: string) => ({ courier_delivery: { status } });
test.each<[string, string, string, Partial<SalesOrder>?]>([
  ['office draft pickup', APPROVE, 'confirm'],
  ['office draft pickup', WRITE, 'send_approval', { approval_required: true }],
  ['office draft pickup', BOTH, 'confirm', { approval_required: true }],
  ['office draft pickup', 'pos.use', '—'],
  ['portal submitted pickup', BOTH, 'accept, change_send'],
  ['portal accepted courier', BOTH, 'approve, change_send'],
  ['office submitted pickup', BOTH, 'approve'],
  ['portal submitted pickup', WRITE, '—'],
  ['portal awaiting_customer pickup', BOTH, '—'],
  ['office preparing pickup', 'pos.use', 'give_pay, give_credit'],
  ['office confirmed pickup 15_days', WRITE, 'give_credit_main, give_pay_alt'],
  ['office confirmed pickup', APPROVE, '—'],
  ['portal confirmed pickup', BOTH, 'start_prep, give_now: give_pay'],
  ['portal preparing pickup credit', BOTH, 'mark_ready, give_now: give_credit_main'],
  ['portal confirmed pickup', 'delivery.dispatch', 'start_prep'],
  ['portal confirmed pickup', APPROVE, '—'],
  ['expeditor confirmed expeditor', BOTH, 'start_picking'],
  ['office preparing expeditor', BOTH, '—'],
  ['office ready expeditor', BOTH, 'give_pay, give_credit'],
  ['office handed_to_expeditor expeditor', BOTH, 'deliver_pay, deliver_credit'],
  ['expeditor expeditor_received expeditor 7_days', BOTH, 'deliver_credit, give_pay_alt'],
  ['office confirmed courier', BOTH, 'start_prep'],
  ['office confirmed courier', BOTH, 'start_prep, give_now: deliver_pay', { courier_module: false }],
  ['office ready courier', BOTH, 'deliver_pay, deliver_credit', { courier_module: false }],
  ['office ready courier', BOTH, '—, courier_self: deliver_pay'],
  ['office ready courier', BOTH, '—', out('picking')],
  ['office ready courier', BOTH, '—, courier_self: deliver_pay', out('returned')],
  ['office handed_to_expeditor courier', BOTH, '—', out('on_the_way')],
  ['office completed pickup', BOTH, '—'],
  ['office cancelled pickup', BOTH, '—'],
])('%s: who holds "%s" is offered %s', (about, perms, wanted, ...[more]) => {
  expect(offered(order(about, more), perms)).toBe(wanted);
});

test('a credit finances manats that can be given away now, where the company and its seller give credits', () => {
  const credits = (one: SalesOrder, perms = `${WRITE} credit.sell`, modules: string[] | null = ['credit']) =>
    actionsOf(one, rights(perms, modules)).extras.filter(({ key }) => /^[pi]credit$/.test(key)).length;
  expect(credits(order('office ready pickup'))).toBe(2);
  expect(credits(order('office ready courier'))).toBe(2);
  expect(credits(order('expeditor confirmed expeditor'))).toBe(0);
  expect(credits(order('office ready pickup', { currency_code: 'USD' }))).toBe(0);
  expect(credits(order('office ready pickup'), WRITE)).toBe(0);
  expect(credits(order('office ready pickup'), '*', ['pos'])).toBe(0);
  expect(credits(order('office ready pickup'), '*', null)).toBe(0);
});

test.each<[string, Partial<SalesOrderLine>]>([
  ['12', { qty: '12.000', available_stock: '40' }],
  ['7.5', { qty: 12, available_stock: '7.5' }],
  ['0', { qty: 12, available_stock: '-3' }],
  ['0', { qty: 12 }],
  ['1', { qty: 2, alt_unit: true, base_qty: '24', available_stock: '23' }],
  ['31', { qty: 40, alt_unit: true, base_qty: 12, available_stock: 9.3 }], // 31 bags of 0.3 kg
])('%s of a line is proposed: %j', (qty, line) => {
  expect(defaultNewQty(line as SalesOrderLine)).toBe(qty);
});

test('money goes to a desk of its kind; only the desk of the warehouse is chosen without asking', () => {
  const desks = [
    { id: 'till', name: 'Till', kind: 'drawer' },
    { id: 'safe', name: 'Safe', kind: 'safe' },
    { id: 'bank', name: 'Bank', kind: 'bank' },
  ];
  const ids = (default_id: string | null, payment: 'cash' | 'card') => {
    const { fitting, own } = desksFor({ desks, default_id }, payment);
    return [fitting.map(({ id }) => id).join(), own];
  };
  expect(ids('safe', 'cash')).toEqual(['till,safe', 'safe']);
  expect(ids('safe', 'card')).toEqual(['bank', null]);
  expect(ids('gone', 'cash')).toEqual(['till,safe', null]);
});
