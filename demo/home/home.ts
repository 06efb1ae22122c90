import type { Company } from '../company';
import { body, done, find, may, need, now, page, type Row, slice, uuid } from '../kit';
import type { Person } from '../people';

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
  admin: ['settings', '/manage/admin'],
  reports: ['chart', '/manage/reports'],
  courier: ['bike', '/courier'],
};

/** Which feature owns which screens. */
const FEATURES = [
  ['/field/map', 'field.map'],
  ['/manager/reorder', 'orders.control'],
  ['/manager/approvals', 'manager.approvals'],
  ['/manage/inventory', 'inventory.home'],
  ['/manage/inventory/catalog', 'inventory.catalog'],
  ['/manage/inventory/scales', 'inventory.scales'],
];
/** One small company has switched off its stock, which leaves the catalogue below it, and its scales. */
const SWITCHED_OFF: Record<string, string[]> = { 'Bakı Market': ['inventory.home', 'inventory.scales'] };

/** One notification of each kind, and one that opens nothing. */
function notices({ customers, salesOrders, payments }: Company['tables']): Row[] {
  const of = (i: number) => ({ customer_id: customers[i].id });
  const order_id = salesOrders[0].id;
  const list: [string, string, string, object?][] = [
    ['reorder_summary', 'Gecikən müştərilər', '120 müştərinin sifarişi gecikir.'],
    ['reorder_late', 'Sifariş gecikir', customers[4].name, of(4)],
    ['reorder_task', 'Yeni tapşırıq', 'Müştəriyə zəng edin.', { ...of(5), task_id: uuid('reorder task 1') }],
    ['reorder_order_arrived', 'Sifariş gəldi', customers[0].name, { ...of(0), order_id }],
    ['sales_order', 'Anbar sifarişi təhvil verdi', 'SF-2256', { status: 'handed_to_expeditor' }],
    ['field_payment', 'Ödəniş təsdiq gözləyir', payments[0].customer_name, { id: payments[0].id }],
    ['tax_deadline', 'Vergi müddəti', 'ƏDV bəyannaməsinə 3 gün qalıb.'],
    ['reorder_task_opened', 'Tapşırıq açıldı', customers[6].name, of(6)],
    ['route_order_added', 'Marşruta sifariş əlavə olundu', 'ÇT-1047'],
    ['route_order_removed', 'Marşrutdan sifariş çıxarıldı', 'ÇT-1039'],
    ['route_changed', 'Marşrut dəyişdi', 'Bu günkü sıraya baxın.'],
    ['courier_departed', 'Kuryer yola çıxdı', 'Kamran Şirinov'],
    ['courier_location_lost', 'Kuryerin mövqeyi itdi', 'Kamran Şirinov'],
    ['delivery_delivered', 'Sifariş çatdırıldı', 'ÇT-1042'],
    ['delivery_returned', 'Sifariş geri qayıtdı', 'ÇT-1040'],
    ['courier_day_finished', 'Kuryer günü bitirdi', 'Kamran Şirinov'],
    ['sales_order', 'Sifariş təsdiqləndi', salesOrders[1].doc_no, { order_id: salesOrders[1].id }],
    ['customer_payment', 'Ödəniş qəbul edildi', payments[1].customer_name, { id: payments[1].id }],
    ['payment_change', 'Ödəniş düzəldildi', payments[2].customer_name, { id: payments[2].id }],
    ['crm_digest', 'Günün xülasəsi', '4 yeni lid, 2 gecikən zəng.'],
    ['crm_new_lead', 'Yeni lid', '«Bahar» MMC', { lead_id: uuid('lead 1') }],
    ['server_update', 'Server yeniləndi', 'Gecə saat 03:00-da.'],
  ];
  return list.map(([kind, title, text, data], i) => ({
    id: uuid(`notice ${i}`),
    kind,
    category: kind.startsWith('reorder') ? 'order_control' : 'other',
    title,
    body: text,
    created_at: new Date(Date.now() - (0.3 + i * 2.7) * 3_600_000).toISOString(),
    read_at: i < 7 ? null : now(),
    data: { type: kind, notification_id: uuid(`notice ${i}`), ...data },
  }));
}

/** The newest document of each type. */
function firstActivity({ customers, payments, salesOrders, suppliers }: Company['tables']): Row[] {
  const [order] = salesOrders;
  const [payment] = payments;
  const rows: [string, string, string | null, string | null, unknown][] = [
    ['sale', '/manage/sales/history', 'ST-1000', customers[1].name, 86.4],
    ['sales_order', '/manage/sales/orders', order.doc_no, order.customer_name, order.total],
    ['payment', '/manage/finance/receipts', null, payment.customer_name, payment.amount],
    ['stock_movement', '/manage/inventory/movements', 'AN-1118', 'Mərkəzi anbar', '0.00'],
    ['sale_return', '/manage/sales/history', 'QT-1031', null, '12.50'],
    ['supplier_payment', '/manage/purchasing/supplier-payments', 'TO-1077', suppliers[3].name, '2150.00'],
  ];
  return rows.map(([type, route, doc_no, title, amount]) => ({
    id: uuid(`activity ${type}`),
    type,
    route,
    doc_no,
    title,
    amount,
  }));
}

/** The words of the agent's inbox for the states of an order. */
const COUNT_STATUS: Record<string, string> = { pending_approval: 'pending', posted: 'approved' };
const INBOX_STATUS: Record<string, string> = {
  draft: 'draft',
  submitted: 'pending',
  rejected: 'rejected',
  cancelled: 'cancelled',
};

export function home({ app, name, tables }: Company) {
  tables.activity = firstActivity(tables);

  app.get('/mobile/home', (c) => {
    const me = need(c);
    return c.json({
      user: { name: me.name },
      tenant: { name },
      branch: me.branch && { name: me.branch },
      modules: me.modules.map((code, order) => {
        const [icon, route] = WORKSPACES[code];
        return { code, name_key: `modules.${code}.name`, desc_key: `modules.${code}.desc`, icon, route, order };
      }),
      disabled_features: SWITCHED_OFF[name] ?? [],
      feature_paths: FEATURES,
      tenant_modules: [...Object.keys(WORKSPACES), 'subscriptions', 'crm'],
      courier_label: name === 'Sürət Kuryer' ? 'deliverer' : 'courier',
    });
  });
  app.get('/mobile/activity', (c) => c.json({ items: (need(c), slice(c, tables.activity, 4)) }));

  app.get('/settings', (c) => c.json((need(c), tables.settings[0])));

  const read = new Map<string, Row[]>();
  const noticesOf = (me: Person) => {
    const known = read.get(me.id);
    if (known) return known;
    const controlsOrders = may(me, 'customers.reorder.view', 'customers.reorder.own');
    const rows = notices(tables).filter((notice) => controlsOrders || notice.category !== 'order_control');
    read.set(me.id, rows);
    return rows;
  };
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

  app.get('/reorder/customers', (c) => {
    const me = need(c, 'customers.reorder.view', 'customers.reorder.own');
    const all = may(me, 'customers.reorder.view');
    const mine = tables.customers.filter((row) => all || row.expeditor_id === me.id);
    return page(c, mine, { counters: { late: mine.filter((row) => row.reorder_late).length } });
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
