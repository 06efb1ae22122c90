import { BASE, startCompany } from 'demo/testing';
import { phone } from '@/platform/twins/phone';
import {
  cancelPortalOrder,
  createPortalOrder,
  createPortalUser,
  fetchPortalMe,
  portalApi,
  portalCan,
  portalLogin,
  usePortalStore,
} from './portal';
import { useServerStore } from './server';

let company: ReturnType<typeof startCompany>;
const portal = () => usePortalStore.getState();

beforeEach(async () => {
  company = startCompany();
  await useServerStore.getState().setBaseUrl(BASE);
  const { access_token } = await portalLogin('+994552223344', 'tarquen');
  await portal().setToken(access_token);
});

test('a customer signs in, and the permissions are taken to the letter', async () => {
  const me = await fetchPortalMe();
  expect([portal().welcomePending, phone.store.kesta_portal_token]).toEqual([true, portal().token]);
  expect(portalCan(me, 'portal.order')).toBe(false);
  expect(portalCan({ ...me, perms: ['portal.order', '*'] }, 'portal.order')).toBe(true);
  expect(portalCan({ ...me, perms: ['portal.order', '*'] }, 'portal.users.manage')).toBe(false);
  expect(portalCan(null, 'portal.order')).toBe(false);
});

test('a refused token ends the session and the call; a wrong password ends nothing', async () => {
  await expect(portalLogin('+994552223344', 'wrong')).rejects.toMatchObject({ status: 401 });
  expect(portal().token).not.toBeNull();
  company.faults.next({ kind: 'status', status: 401, match: 'GET /portal/me' });
  await expect(fetchPortalMe()).rejects.toMatchObject({ status: 401 });
  expect(portal()).toMatchObject({ token: null, me: null, welcomePending: false });
  expect(phone.store).not.toHaveProperty('kesta_portal_token');
});

test('a late refusal of the old token leaves the new session alone, also while it is being stored', async () => {
  company.faults.next({ kind: 'status', status: 401, match: 'GET /portal/summary' });
  const late = portalApi('/summary').catch((e) => e.status);
  await portal().setToken('new');
  expect(await late).toBe(401);
  const old = portal().token as string;
  await Promise.all([portal().setToken('newest'), portal().clear(old)]);
  expect([portal().token, phone.store.kesta_portal_token]).toEqual(['newest', 'newest']);
});

test('an order is cancelled though the answer is lost, and not when the company has accepted it meanwhile', async () => {
  const { access_token } = await portalLogin('+994553334455', 'tarquen');
  await portal().setToken(access_token);
  const { id } = await createPortalOrder({ lines: [{ product_id: company.tables.products[0].id, qty: 1 }] });
  const order = company.tables.salesOrders.find((one) => one.id === id)!;
  order.status = 'accepted';
  await expect(cancelPortalOrder(id)).rejects.toMatchObject({ status: 409 });
  order.status = 'submitted';
  company.faults.next({ kind: 'drop', match: 'POST /portal/orders' });
  expect(await cancelPortalOrder(id)).toMatchObject({ id, status: 'cancelled' });
});

const colleague = { phone: '+994 50 987 65 43', name: null, portal_role: 'viewer' } as const;
test.each<[string, string, string, (product: string) => Promise<object>, object]>([
  ['order', 'salesOrders', '/orders', (product_id) => createPortalOrder({ lines: [{ product_id, qty: 1.5 }] }), {}],
  ['user', 'portalUsers', '/users', () => createPortalUser(colleague), { temp_password: expect.any(String) }],
])('a new %s whose answer is lost is there once', async (_, table, path, create, more) => {
  const { access_token } = await portalLogin('+994553334455', 'tarquen');
  await portal().setToken(access_token);
  const before = company.tables[table].length;
  company.faults.next({ kind: 'drop', match: `POST /portal${path}` });
  const made = await create(company.tables.products[0].id);
  expect(company.tables[table]).toHaveLength(before + 1);
  expect(made).toMatchObject({
    id: company.tables[table].find((row) => 'id' in made && row.id === made.id)?.id,
    ...more,
  });
});
