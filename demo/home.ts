import type { Company } from './company';
import { at, body, may, need, page, type Row, uuid } from './kit';
import { CUSTOMERS } from './story';

const MODULES: Record<string, { icon: string; route: string }> = {
  manager: { icon: 'chart', route: '/manager' },
  pos: { icon: 'cash-register', route: '/pos' },
  field: { icon: 'truck', route: '/field' },
  customers: { icon: 'users', route: '/manage/customers' },
  sales: { icon: 'receipt', route: '/manage/sales' },
  inventory: { icon: 'boxes', route: '/manage/inventory' },
  purchasing: { icon: 'cart', route: '/manage/purchasing' },
  delivery: { icon: 'bike', route: '/manage/delivery' },
  distribution: { icon: 'store', route: '/manage/distribution' },
  finance: { icon: 'wallet', route: '/manage/finance' },
  hr: { icon: 'id-badge', route: '/manage/hr' },
  admin: { icon: 'settings', route: '/manage/admin' },
  reports: { icon: 'chart', route: '/manage/reports' },
  courier: { icon: 'bike', route: '/courier' },
};

const FEATURES: [string, string][] = [
  ['/field/map', 'field.map'],
  ['/manager/reorder', 'orders.control'],
  ['/manager/approvals', 'manager.approvals'],
  ['/manage/sales/promotions', 'sales.promotions'],
  ['/manage/sales/promotions/report', 'sales.promo_report'],
];

const NOTICES: [string, string, string, object][] = [
  ['reorder_summary', 'Gecikən müştərilər', '12 müştərinin sifarişi gecikir.', {}],
  ['reorder_late', 'Sifariş gecikir', CUSTOMERS[3].name, { customer_id: CUSTOMERS[3].id }],
  ['reorder_task', 'Yeni tapşırıq', 'Müştəriyə zəng edin', { customer_id: CUSTOMERS[4].id, task_id: uuid('task 1') }],
  [
    'reorder_order_arrived',
    'Sifariş gəldi',
    CUSTOMERS[5].name,
    { customer_id: CUSTOMERS[5].id, order_id: uuid('order 1') },
  ],
  ['tax_deadline', 'Vergi müddəti', 'ƏDV bəyannaməsi 3 gün sonra', {}],
  ['route_changed', 'Marşrut dəyişdi', 'Bu günkü marşruta baxın', {}],
  ['courier_location_lost', 'Kuryerin mövqeyi itdi', 'Kamran Şirinov', {}],
  ['delivery_delivered', 'Sifariş çatdırıldı', 'ÇT-1042', {}],
  ['sales_order', 'Sifariş təhvil verilib', 'SF-2210', { status: 'handed_to_expeditor' }],
  ['field_payment', 'Ödəniş təsdiq gözləyir', '340,00 ₼', { id: uuid('payment 1') }],
  ['customer_payment', 'Ödəniş qəbul edildi', '120,00 ₼', { id: uuid('payment 2') }],
  ['payment_change', 'Ödəniş dəyişikliyi', 'Məbləğ düzəldildi', { id: uuid('payment 3') }],
  ['crm_digest', 'Günün xülasəsi', '4 yeni lid', {}],
  ['crm_new_lead', 'Yeni lid', 'Bahar MMC', { lead_id: uuid('lead 1') }],
  ['server_update', 'Server yeniləndi', 'Gecə saat 03:00-da', {}],
];

export function home({ app }: Company) {
  app.get('/mobile/home', (c) => {
    const me = need(c);
    return c.json({
      user: { name: me.name },
      tenant: { name: me.company },
      branch: me.branch && { name: me.branch },
      modules: me.modules.map((code, order) => ({
        code,
        name_key: `modules.${code}.name`,
        desc_key: `modules.${code}.desc`,
        order,
        ...MODULES[code],
      })),
      disabled_features: ['sales.promo_report'],
      feature_paths: FEATURES,
      tenant_modules: null,
      courier_label: me.courierLabel ?? 'courier',
    });
  });
  app.get('/mobile/activity', (c) => {
    need(c);
    const row = (type: string, n: number, route: string, more: object) => ({
      type,
      id: uuid(`${type} ${n}`),
      route,
      doc_no: null,
      title: null,
      amount: null,
      ...more,
    });
    const items = [
      row('sale', 1, '/manage/sales/history', { doc_no: 'ST-00412', title: CUSTOMERS[1].name, amount: '86.40' }),
      row('sales_order', 1, '/manage/sales/orders', { doc_no: 'SF-2210', title: CUSTOMERS[2].name, amount: 1240 }),
      row('payment', 1, '/manage/finance/receipts', { title: CUSTOMERS[3].name, amount: '340.00' }),
      row('stock_movement', 1, '/manage/inventory/movements', {
        doc_no: 'AN-118',
        title: 'Mərkəzi anbar',
        amount: '0.00',
      }),
      row('sale_return', 1, '/manage/sales/returns', { doc_no: 'QT-031', amount: '12.50' }),
      row('supplier_payment', 1, '/manage/purchasing/supplier-payments', { title: 'Lənkəran Çay', amount: '2150.00' }),
    ];
    return c.json({ items: items.slice(0, Number(c.req.query('limit') ?? 4)) });
  });

  const notices: Row[] = NOTICES.map(([kind, title, text, data], i) => ({
    id: uuid(`notice ${i}`),
    kind,
    category: kind.startsWith('reorder') ? 'order_control' : 'other',
    title,
    body: text,
    created_at: at(-Math.floor(i / 4), `${18 - (i % 4)}:20`),
    read_at: i < 7 ? null : at(0, '08:00'),
    data: { type: kind, notification_id: uuid(`notice ${i}`), ...data },
  }));
  const unread = () => notices.filter((n) => n.read_at === null).length;
  app.get('/me/notifications', (c) => {
    need(c);
    const category = c.req.query('category');
    const rows = notices.filter((n) => !category || n.category === category);
    const offset = Number(c.req.query('offset') ?? 0);
    return c.json({ rows: rows.slice(offset, offset + Number(c.req.query('limit') ?? 50)), unread: unread() });
  });
  app.get('/me/notifications/unread-count', (c) => c.json({ unread: (need(c), unread()) }));
  app.post('/me/notifications/read-all', (c) => {
    need(c);
    const category = c.req.query('category');
    for (const n of notices) if (!category || n.category === category) n.read_at ??= at(0);
    return c.json({ unread: unread() });
  });
  app.post('/me/notifications/:id/read', (c) => {
    need(c);
    const notice = notices.find((n) => n.id === c.req.param('id'));
    if (notice) notice.read_at ??= at(0);
    return c.body(null, 204);
  });

  const devices = new Set<string>();
  app.post('/me/push-devices', async (c) => {
    need(c);
    devices.add((await body(c)).token);
    return c.body(null, 204);
  });
  app.post('/push-devices/release', async (c) => c.body(null, devices.delete((await body(c)).token) ? 204 : 404));
  app.delete('/me/push-devices/:token', (c) => c.body(null, devices.delete(c.req.param('token')) ? 204 : 404));

  app.get('/reorder/customers', (c) => {
    const me = need(c, 'customers.reorder.view', 'customers.reorder.own');
    const late = may(me, 'customers.reorder.view') ? 120 : 6;
    return page(c, CUSTOMERS.slice(0, 20), { counters: { late } });
  });
  app.get('/approvals/inbox', (c) => {
    need(c);
    return c.json({ customer_requests: 2, deposit_returns: 1, portal_orders: 3, settlements: 1, items: [] });
  });
  app.get('/field/inbox', (c) => {
    need(c);
    const of = (i: number) => ({ customer_id: CUSTOMERS[i].id, customer_name: CUSTOMERS[i].name });
    const items = [
      {
        id: uuid('inbox 2'),
        kind: 'customer_request',
        status: 'pending',
        at: at(0, '10:10'),
        customer_name: 'Günəş Market',
      },
      {
        id: uuid('inbox 1'),
        kind: 'sales_order',
        status: 'rejected',
        at: at(-1),
        doc_no: 'SO-1042',
        amount: '184.50',
        reject_reason: 'Kredit limiti keçilib',
        ...of(6),
      },
      {
        id: uuid('inbox 3'),
        kind: 'count',
        status: 'approved',
        at: at(-2),
        doc_no: 'CNT-77',
        amount: '96.20',
        ...of(3),
      },
    ];
    return c.json({ items, counts: { pending: 1, needs_fix: 1 } });
  });
  for (const path of ['/courier/shift', '/courier/location']) {
    app.post(path, (c) => {
      need(c);
      return c.body(null, 204);
    });
  }
}
