import type { Company } from '../company';
import {
  at,
  body,
  done,
  find,
  fold,
  need,
  now,
  page,
  past,
  type Row,
  refuse,
  resource,
  search,
  slice,
  uuid,
} from '../kit';
import { pack, workbook } from '../sheet';

const ACTIONS = ['sale.create', 'product.update', 'customer.create', 'price_list.update', 'user.sign_in'];
const ABOUT = ['sale', 'product', 'customer', 'price_list', 'user'];

const TEXTS = {
  payment_received: 'Hörmətli {customer}, {amount} AZN ödənişiniz qəbul edildi.',
  order_confirmed: '{order} nömrəli sifarişiniz təsdiqləndi.',
  order_shipped: '{order} nömrəli sifarişiniz yola düşdü.',
};

/** How the company is tied to other programs, gateways and people: keys, fiscal device, SMS, gifts, and the log of it all. */
export function integrations({ app, tables, people, name }: Company) {
  const ours = people.filter(({ company }) => company === name);

  // ---------------------------------------------------------------- API keys

  const key = (name: string, last_used_at: string | null, revoked_at: string | null = null): Row => ({
    id: uuid(`api key ${name}`),
    name,
    key_preview: `tq_${uuid(name).slice(0, 4)}…`,
    last_used_at,
    revoked_at,
  });
  tables.apiKeys = [
    key('Onlayn mağaza', past(0, '09:15')),
    key('Mühasibat proqramı', null),
    key('Köhnə sayt', at(-60), at(-30)),
  ];
  app.get('/admin/api-keys', (c) => c.json((need(c, 'settings.write'), tables.apiKeys)));
  app.post('/admin/api-keys', async (c) => {
    need(c, 'settings.write');
    const { name } = await body(c);
    const plaintext_key = `tq_${crypto.randomUUID().replaceAll('-', '')}`;
    const made = { ...key(name, null), id: crypto.randomUUID(), key_preview: `${plaintext_key.slice(0, 7)}…` };
    tables.apiKeys.unshift(made);
    return c.json({ ...made, plaintext_key }, 201);
  });
  app.post('/admin/api-keys/:id/revoke', (c) => {
    need(c, 'settings.write');
    find(tables.apiKeys, c.req.param('id')).revoked_at ??= now();
    return done(c);
  });
  app.delete('/admin/api-keys/:id', (c) => {
    need(c, 'settings.write');
    tables.apiKeys.splice(tables.apiKeys.indexOf(find(tables.apiKeys, c.req.param('id'))), 1);
    return done(c);
  });

  // ---------------------------------------------------------------- the log

  tables.auditLog = Array.from({ length: 120 }, (_, i) => ({
    id: uuid(`audit ${i}`),
    action: ACTIONS[i % 5],
    created_at: new Date(Date.now() - (i + 1) * 47 * 60_000).toISOString(),
    entity_type: ABOUT[i % 5],
    entity_label: i % 5 === 0 ? `SF-${2300 - i}` : i % 5 === 4 ? null : `№ ${1000 + i}`,
    actor_name: i % 11 === 10 ? null : (ours[i % ours.length]?.name ?? null),
  }));
  app.get('/audit-log', (c) => {
    need(c, 'admin.users.manage');
    return page(c, search(tables.auditLog, c.req.query('q'), ['actor_name', 'entity_label', 'action']));
  });

  app.get('/admin/backup.zip', (c) => {
    need(c, 'settings.write');
    const lists = { customers: tables.customers, products: tables.products, suppliers: tables.suppliers };
    const files = Object.entries(lists).map(([list, rows]) => [
      `${list}.xlsx`,
      workbook([['id', 'name'], ...rows.map(({ id, name }) => [id, name])]),
    ]);
    return c.body(new Uint8Array(pack(Object.fromEntries(files))), 200, { 'Content-Type': 'application/zip' });
  });

  // ---------------------------------------------------------------- fiscal gateway

  const fiscal = {
    mode: 'local_mock',
    terminal_id: 'TERM-001',
    api_url: null,
    block_on_failure: false,
    updated_at: at(-12),
  };
  tables.fiscalConfig = [{ id: 'fiscal', ...fiscal }];
  const shown = () => {
    const { id: _, ...config } = tables.fiscalConfig[0];
    return config;
  };
  app.get('/sales/fiscal/config', (c) => c.json((need(c, 'admin.settings'), shown())));
  app.put('/sales/fiscal/config', async (c) => {
    const me = need(c, 'admin.settings');
    if (me.role !== 'owner') refuse(403, 'owner_only', 'Bunu yalnız şirkətin sahibkarı dəyişə bilər.');
    const { api_key: _, ...sent } = await body(c);
    if (!['disabled', 'local_mock', 'external'].includes(sent.mode)) refuse(422, 'invalid_mode');
    if (sent.api_url ? !/^https:\/\/\S+$/.test(sent.api_url) : sent.mode === 'external') refuse(422, 'invalid_api_url');
    Object.assign(tables.fiscalConfig[0], sent, { updated_at: now() });
    return c.json(shown());
  });

  // ---------------------------------------------------------------- SMS

  const sms = {
    enabled: true,
    sender: 'TARQUEN',
    notify_portal: true,
    notify_email: false,
    has_config: true,
    templates: { order_shipped: 'Sifarişiniz ({order}) bu gün çatdırılacaq.' } as Record<string, string>,
    default_templates: TEXTS,
    placeholders: { payment_received: ['customer', 'amount'], order_confirmed: ['order'], order_shipped: ['order'] },
  };
  tables.smsMessages = Array.from({ length: 34 }, (_, i) => ({
    id: uuid(`sms ${i}`),
    to_phone: `+99450${3100000 + i * 7919}`,
    status: i % 9 === 4 ? 'failed' : 'delivered',
    created_at: new Date(Date.now() - (i + 1) * 95 * 60_000).toISOString(),
    body: TEXTS.order_confirmed.replace('{order}', `SO-${1900 - i}`),
    error: i % 9 === 4 ? 'Nömrə mövcud deyil' : null,
  }));
  app.get('/sms/settings', (c) => c.json((need(c, 'admin.settings'), sms)));
  app.put('/sms/settings', async (c) => {
    need(c, 'admin.settings');
    const { enabled, sender, notify_portal, notify_email, templates } = await body(c);
    return c.json(Object.assign(sms, { enabled, sender, notify_portal, notify_email, templates }));
  });
  app.get('/sms/messages', (c) => c.json((need(c, 'admin.settings'), slice(c, tables.smsMessages))));
  app.post('/sms/test', async (c) => {
    need(c, 'admin.settings');
    const { to } = await body(c);
    if (!/^\+?[\d ]{9,}$/.test(to)) refuse(422, 'invalid_phone', 'Telefon nömrəsi yanlışdır.');
    const sent = { to_phone: to, status: 'sent', created_at: now(), body: 'Sınaq mesajı', error: null };
    tables.smsMessages.unshift({ id: crypto.randomUUID(), ...sent });
    return c.json({ status: 'sent' });
  });

  // ---------------------------------------------------------------- gifts

  const usual = tables.accounts.find(({ code }) => code === '701');
  const accountOf = (id: string | null) => tables.accounts.find((account) => account.id === id);
  resource(app, '/gifts/reasons', tables.giftReasons, {
    write: ['admin.config'],
    bare: true,
    filters: ['active'],
    required: ['name'],
    show: (reason) => {
      const own = accountOf(reason.account_id);
      return {
        account_id: null,
        cost_limit: null,
        ...reason,
        account_code: own?.code ?? null,
        account_name: own?.name ?? null,
        default_account_code: usual?.code ?? null,
        default_account_name: usual?.name ?? null,
      };
    },
    check: (sent, old) => {
      const taken = tables.giftReasons.some((one) => one !== old && fold(one.name) === fold(sent.name));
      if (taken) refuse(409, 'duplicate_name');
      if (sent.account_id && !accountOf(sent.account_id)) refuse(422, 'unknown_account');
      return sent;
    },
  });
  const gifts = {
    vat_on_gift: true,
    vat_base: 'cost',
    print_value: false,
    purchase_market_value: false,
    order_limit: '50.00',
    over_limit: 'approve',
  };
  app.get('/gifts/settings', (c) => c.json((need(c), gifts)));
  app.put('/gifts/settings', async (c) => {
    need(c, 'admin.config');
    return c.json(Object.assign(gifts, await body(c)));
  });
}
