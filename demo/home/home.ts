import type { Company } from '../company';
import { body, done, find, need, now, type Row, slice } from '../kit';
import type { Person } from '../people';
import { noticesOf as notices } from './notices';

/** The workspaces that a person's home screen can offer: their icon and where they begin. */
const WORKSPACES: Record<string, [icon: string, route: string]> = {
  manager: ['chart', '/manager'],
  pos: ['cash-register', '/pos'],
  field: ['truck', '/field'],
  customers: ['users', '/manage/customers'],
  sales: ['receipt', '/manage/sales'],
  inventory: ['boxes', '/manage/inventory'],
  purchasing: ['cart', '/manage/purchasing'],
  delivery: ['bike', '/manage/delivery'],
  distribution: ['store', '/manage/distribution'],
  credit: ['credit-card', '/credit'],
  finance: ['wallet', '/manage/finance'],
  hr: ['id-badge', '/manage/hr'],
  crm: ['handshake', '/crm'],
  subs: ['repeat', '/subs'],
  admin: ['settings', '/manage/admin'],
  reports: ['chart', '/manage/reports'],
  courier: ['bike', '/courier'],
  manufacturing: ['factory', '/manufacturing'],
  restaurant: ['utensils', '/restaurant'],
  avto: ['car', '/avto'],
  projects: ['folder-kanban', '/projects'],
  service: ['wrench', '/service'],
};

/** Which feature owns which screens. */
const FEATURES = [
  ['/field/map', 'field.map'],
  ['/field/stock-transfers', 'field.stock_transfers'],
  ['/manager/reorder', 'orders.control'],
  ['/manager/approvals', 'manager.approvals'],
  ['/manage/inventory', 'inventory.home'],
  ['/manage/inventory/catalog', 'inventory.catalog'],
  ['/manage/inventory/scales', 'inventory.scales'],
];
/** One small company has switched off its stock, which leaves the catalogue below it, and its scales. */
const SWITCHED_OFF: Record<string, string[]> = { 'Bakı Market': ['inventory.home', 'inventory.scales'] };

/** The newest document of each type. */
function activityOf({ tables }: Company): Row[] {
  const { sales, saleReturns, salesOrders, payments, supplierPayments } = tables;
  const types: [type: string, route: string, rows: Row[], amount: string][] = [
    ['sale', '/manage/sales/history', sales, 'grand_total'],
    ['sales_order', '/manage/sales/orders', salesOrders, 'total'],
    ['payment', '/manage/finance/receipts', payments, 'amount'],
    ['sale_return', '/manage/sales/history', saleReturns, 'refund_amount'],
    ['supplier_payment', '/manage/purchasing/supplier-payments', supplierPayments, 'amount'],
  ];
  const when = (row: Row): string => row.server_ts ?? row.created_at;
  return types
    .flatMap(([type, route, rows, amount]) => {
      const [last] = [...rows].sort((a, b) => when(b).localeCompare(when(a)));
      if (!last) return [];
      const { id, doc_no, customer_name, supplier_name, collector_id } = last;
      const title = customer_name ?? supplier_name ?? null;
      const opens = collector_id ? `/field/payment?id=${id}&kind=payment` : route; // what an agent has taken
      return [{ id, type, route: opens, doc_no, title, amount: last[amount], at: when(last) }];
    })
    .sort((a, b) => b.at.localeCompare(a.at));
}

/** The words of the agent's inbox for the states of an order. */
const COUNT_STATUS: Record<string, string> = { pending_approval: 'pending', posted: 'approved' };
const INBOX_STATUS: Record<string, string> = {
  draft: 'draft',
  submitted: 'pending',
  rejected: 'rejected',
  cancelled: 'cancelled',
};

export function home(company: Company) {
  const { app, name, tables } = company;

  /** All who work here have their own papers in the staff's workspace. */
  const modulesOf = (me: Person) => {
    const isStaff = tables.employees.some((one) => one.user_id === me.id);
    return isStaff && !me.modules.includes('hr') ? [...me.modules, 'hr'] : me.modules;
  };
  app.get('/mobile/home', (c) => {
    const me = need(c);
    return c.json({
      user: { name: me.name },
      tenant: { name },
      branch: me.branch && { name: me.branch },
      modules: modulesOf(me).map((code, order) => {
        const [icon, route] = WORKSPACES[code];
        return { code, name_key: `modules.${code}.name`, desc_key: `modules.${code}.desc`, icon, route, order };
      }),
      disabled_features: SWITCHED_OFF[name] ?? [],
      feature_paths: FEATURES,
      tenant_modules: [...Object.keys(WORKSPACES), 'subscriptions'],
      courier_label: name === 'Sürət Kuryer' ? 'deliverer' : 'courier',
    });
  });
  app.get('/mobile/activity', (c) => c.json({ items: (need(c), slice(c, activityOf(company), 4)) }));

  app.get('/settings', (c) => c.json((need(c), tables.settings[0])));

  const noticesOf = (me: Person) => notices(company).of(me);
  const unread = (me: Person) => noticesOf(me).filter((n) => n.read_at === null).length;
  const inCategory = (me: Person, category?: string) =>
    noticesOf(me).filter((n) => !category || n.category === category);
  app.get('/me/notifications', (c) => {
    const me = need(c);
    return c.json({ rows: slice(c, inCategory(me, c.req.query('category'))), unread: unread(me) });
  });
  app.get('/me/notifications/unread-count', (c) => c.json({ unread: unread(need(c)) }));
  app.post('/me/notifications/read-all', (c) => {
    const me = need(c);
    for (const notice of inCategory(me, c.req.query('category'))) notice.read_at ??= now();
    return c.json({ unread: unread(me) });
  });
  app.post('/me/notifications/:id/read', (c) => {
    find(noticesOf(need(c)), c.req.param('id')).read_at ??= now();
    return done(c);
  });

  const devices = new Set<string>();
  app.post('/me/push-devices', async (c) => {
    need(c);
    devices.add((await body(c)).token);
    return done(c);
  });
  app.post('/push-devices/release', async (c) => c.body(null, devices.delete((await body(c)).token) ? 204 : 404));
  app.delete('/me/push-devices/:token', (c) => {
    need(c);
    return c.body(null, devices.delete(c.req.param('token')) ? 204 : 404);
  });

  const waiting = (rows: Row[], status = 'pending') => rows.filter((row) => row.status === status).length;
  app.get('/approvals/inbox', (c) => {
    need(c);
    const kinds: [type: string, rows: Row[], status: string][] = [
      ['settlement', tables.settlements, 'pending_approval'],
      ['customer_request', tables.customerRequests, 'pending'],
      ['deposit_return', tables.depositReturns, 'pending'],
      ['portal_order', tables.salesOrders, 'submitted'],
    ];
    const items = kinds.flatMap(([type, rows, status]) =>
      rows
        .filter((row) => row.status === status)
        .map(({ id, doc_no, customer_name: title, created_at }) => ({ type, id, title, doc_no, created_at })),
    );
    const [settlements, customer_requests, deposit_returns, portal_orders] = kinds.map(([, rows, status]) =>
      waiting(rows, status),
    );
    items.sort((a, b) => b.created_at.localeCompare(a.created_at));
    return c.json({ settlements, customer_requests, deposit_returns, portal_orders, items });
  });
  app.get('/field/inbox', (c) => {
    const me = need(c);
    const item = (kind: string) => (row: Row) => ({
      ...row,
      kind,
      at: row.created_at,
      amount: row.amount ?? row.total,
    });
    const mine = (rows: Row[]) => rows.filter((row) => me.role !== 'expeditor' || row.created_by === me.id);
    const items = [
      ...mine(tables.salesOrders.filter((order) => order.source === 'expeditor')).map((order) => ({
        ...item('sales_order')(order),
        status: INBOX_STATUS[order.status] ?? 'approved',
      })),
      ...mine(tables.customerRequests).map(item('customer_request')),
      ...mine(tables.depositReturns).map(item('deposit_return')),
      ...mine(tables.settlements).map((row) => ({
        ...item('count')({ ...row, amount: row.billed_total }),
        status: COUNT_STATUS[row.status] ?? row.status,
      })),
    ];
    const needsFix = items.filter((row: Row) => row.status === 'rejected' && !row.resubmitted_by_id);
    return c.json({ items: slice(c, items), counts: { pending: waiting(items), needs_fix: needsFix.length } });
  });
}
