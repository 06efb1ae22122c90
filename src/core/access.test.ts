import { screenAllowed } from './access';
import { courierKey, type FeaturePath, fallbackFor, featureForPath, pathAllowed, workspaceAllowed } from './features';
import { type PushContext, type PushData, routeForPush } from './push';
import { decodeJwt, hasPerm } from './session';

const claims = (...perms: string[]) => ({ sub: 'u', tid: 't', role: 'office', perms });

test.each([
  ['/manage/inventory/catalog/quick-entry', ['catalog.read'], null, null, false],
  ['/manage/inventory/catalog/quick-entry?x=1', ['catalog.write'], null, null, true],
  ['/manage/inventory/catalogue', [], null, null, true],
  ['/manage/finance/cash-book', ['cash.read'], ['/manage/finance'], null, true],
  ['/manage/finance/cash-book', ['cash.read'], ['/manage/finance/cash'], null, false],
  ['/manage/reports/sales', ['reports.view'], [], ['pos'], true],
  ['/manage/reports/sales', ['*'], [], ['sales'], false],
  ['/manage/finance/receipt/edit', ['ar.payment.edit'], ['/manage/finance'], ['finance'], false],
  ['/credit', ['*'], null, [], false],
  ['/manage', [], [], [], true],
] as const)('%s with %j, workspaces %j and modules %j: %s', (path, perms, moduleRoutes, tenantModules, open) => {
  expect(screenAllowed({ claims: claims(...perms), moduleRoutes, tenantModules }, path)).toBe(open);
});

test.each([
  ['/field', ['/manage/sales'], false],
  ['/field/0a1b2c3d-0000-4000-a000-0123456789AB', [], true],
  ['/field/orders/17', [], true],
  ['/field/orders/17/edit', [], false],
  ['/field/pay', [], true],
  ['/field/pay/more', [], false],
  ['/field/map', ['/field'], true],
  ['/manager', ['/manage/finance'], false],
  ['/crm', [], true],
] as const)('%s with the workspaces %j: %s', (path, routes, open) => expect(workspaceAllowed(path, routes)).toBe(open));

const PATHS: FeaturePath[] = [
  ['/p', 'x.home'],
  ['/p/b', 'x.list'],
  ['/p/b/c', 'x.list'],
  ['/p/d', 'x.docs'],
  ['/manager/reorder', 'orders.control'],
];

test('a switched-off feature gives way to its nearest open screen', () => {
  expect(featureForPath('/p/b/z?q=1', PATHS)).toBe('x.list');
  expect(featureForPath('/order-control/7', PATHS)).toBe('orders.control');
  expect(pathAllowed('/p/z', ['x.home'], PATHS)).toBe(false);
  expect(fallbackFor('/p', ['x.home'], PATHS)).toBe('/p/d');
  expect(fallbackFor('/p', ['x.home', 'x.docs'], PATHS)).toBe('/p/b/c');
  expect(fallbackFor('/p/z', ['x.home'], PATHS)).toBeNull();
});

test('couriers are called what the company calls them', () => {
  expect(courierKey('modules.courier.name', 'deliverer')).toBe('modules.deliverer.name');
  expect(courierKey('delivery.no_couriers', 'deliverer')).toBe('mobile.delivery.no_deliverers');
  expect(courierKey('modules.courier.name', 'courier')).toBe('modules.courier.name');
});

test('tokens are read, not trusted', () => {
  const token = (payload: object) => `h.${Buffer.from(JSON.stringify(payload)).toString('base64url')}`;
  for (const sub of ['a', 'ab', 'abc']) expect(decodeJwt(token({ sub }))).toEqual({ sub });
  expect(decodeJwt('nonsense')).toBeNull();
  expect([hasPerm(null), hasPerm(null, 'a'), hasPerm(claims('*'), 'a'), hasPerm(claims('b'), 'a')]).toEqual([
    true,
    false,
    true,
    false,
  ]);
});

const NOBODY: PushContext = { orderControl: false, field: false, courier: false, delivery: false };
const CONTROL = { ...NOBODY, orderControl: true };
const FIELD = { ...NOBODY, field: true };

test.each<[PushData, PushContext, string | null]>([
  [{}, CONTROL, null],
  [{ type: 'unheard_of' }, CONTROL, null],
  [{ type: 'reorder_summary' }, CONTROL, '/order-control?status=late'],
  [{ type: 'reorder_summary' }, FIELD, null],
  [{ type: 'reorder_late', customer_id: 7 }, CONTROL, null],
  [{ type: 'reorder_late', customer_id: 'c' }, FIELD, '/field/c'],
  [{ type: 'reorder_late', customer_id: '../../auth' }, CONTROL, '/order-control/..%2F..%2Fauth'],
  [{ type: 'reorder_late', customer_id: '..' }, CONTROL, null],
  [{ type: 'reorder_task', customer_id: 'c', task_id: 't' }, CONTROL, '/order-control/c?task=t'],
  [{ type: 'reorder_task', customer_id: 'c', task_id: 't' }, FIELD, '/field/c'],
  [{ type: 'reorder_order_arrived', customer_id: 'c', order_id: 'o' }, { ...CONTROL, field: true }, '/field/orders/o'],
  [{ type: 'reorder_order_arrived', customer_id: 'c' }, CONTROL, '/order-control/c'],
  [{ type: 'tax_deadline' }, NOBODY, '/manage/finance/tax'],
  [{ type: 'route_changed' }, { ...NOBODY, courier: true }, '/courier'],
  [{ type: 'courier_location_lost' }, { ...NOBODY, delivery: true }, '/manage/delivery/live'],
  [{ type: 'delivery_returned' }, { ...NOBODY, delivery: true }, '/manage/delivery/dispatch'],
  [{ type: 'sales_order', order_id: 'o', status: 'handed_to_expeditor' }, NOBODY, '/field/handed'],
  [{ type: 'sales_order', order_id: 'o' }, NOBODY, '/field/orders/o'],
  [{ type: 'sales_order' }, NOBODY, null],
  [{ type: 'payment_change', id: 'p' }, NOBODY, '/field/payment?id=p&kind=change'],
  [{ type: 'crm_digest' }, NOBODY, '/crm'],
  [{ type: 'crm_new_lead' }, NOBODY, '/crm/leads'],
])('the notification %j opens %j', (data, context, route) => expect(routeForPush(data, context)).toBe(route));
