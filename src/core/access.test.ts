import { screenAllowed } from './access';
import { courierKey, type FeaturePath, fallbackFor, featureForPath, pathAllowed, workspaceAllowed } from './features';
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
