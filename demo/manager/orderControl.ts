import type { Company } from '../company';
import { noticesOf } from '../home/notices';
import { body, type Ctx, day, done, find, may, need, refuse, search, sum } from '../kit';
import type { Person } from '../people';
import { watchOf } from './reorderWatch';

const STATUSES = ['late', 'due', 'normal', 'no_interval'];
const TIME = /^([01]\d|2[0-3]):[0-5]\d$/;

/** Who should order again: a manager watches all customers, an agent his own. */
export function orderControl(company: Company) {
  const { app, tables, people } = company;
  const { customers } = tables;
  const watch = () => watchOf(company);
  const notices = () => noticesOf(company);
  const all = (me: Person) => may(me, 'customers.reorder.view');

  const reader = (c: Ctx) => need(c, 'customers.reorder.view', 'customers.reorder.own');
  function customerOf(c: Ctx, me: Person) {
    const customer = find(customers, c.req.param('id'));
    const asked = watch().read(customer).open_task?.expeditor_id;
    if (!all(me) && ![customer.expeditor_id, asked].includes(me.id)) refuse(404, 'not_found', 'Müştəri tapılmadı.');
    return customer;
  }

  app.get('/reorder/customers', (c) => {
    const me = reader(c);
    const { q, status, expeditor_id, district, limit = '500' } = c.req.query();
    const rows = watch()
      .list(all(me) ? undefined : me)
      .filter(
        (row) => (!expeditor_id || row.expeditor_id === expeditor_id) && (!district || row.district === district),
      );
    const found = search(
      rows.map((row) => ({ ...row, id: row.customer_id, shops: row.shop_names.join(' ') })),
      q,
      ['name', 'phone', 'shops'],
    );
    const counters = Object.fromEntries(
      STATUSES.map((one) => [one, sum(found, (row) => (row.status === one ? 1 : 0))]),
    );
    const shown = found.filter((row) => !status || row.status === status).slice(0, Number(limit));
    const told = ({
      gaps,
      order_dates,
      alert_log,
      open_task,
      settings,
      explain,
      today,
      id,
      ...row
    }: (typeof found)[0]) => row;
    return c.json({ rows: shown.map(told), counters, today: day() });
  });
  app.get('/reorder/customers/:id', (c) => c.json(watch().read(customerOf(c, reader(c)))));
  app.put('/reorder/customers/:id', async (c) => {
    watch().change(customerOf(c, need(c, 'customers.reorder.edit')), await body(c));
    return done(c);
  });

  app.post('/reorder/customers/:id/snooze', async (c) => {
    const me = need(c, 'order_control.postpone');
    const customer = customerOf(c, me);
    const { days, until, reason = null } = await body(c);
    const end = until ?? (days > 0 ? day(days) : null);
    if (end && (end <= day() || end > day(90))) refuse(422, 'bad_date', 'Tarix 90 gündən uzaq olmamalıdır.');
    watch().snooze(customer, end, { by_name: me.name, reason, ...(until ? { until } : { days_late: days }) });
    return c.json(watch().read(customer));
  });

  app.post('/reorder/customers/:id/assign-expeditor', async (c) => {
    const me = need(c, 'customers.reorder.view');
    const customer = customerOf(c, me);
    const { expeditor_id = customer.expeditor_id, note } = await body(c);
    if (!expeditor_id) refuse(422, 'no_expeditor');
    const agent = people.find((one) => one.id === expeditor_id && one.role === 'expeditor');
    if (!agent) return refuse(422, 'bad_expeditor');
    const task = watch().assign(customer, agent, me, note);
    notices().tell(agent, 'reorder_task', 'Yeni tapşırıq', note ?? customer.name, {
      customer_id: customer.id,
      task_id: task.id,
    });
    return done(c);
  });
  app.post('/reorder/tasks/:id/opened', (c) => {
    reader(c);
    const seen = watch().opened(c.req.param('id'));
    const manager = people.find((one) => one.id === seen?.task.created_by);
    if (seen && manager) {
      const { customer_id, task } = seen;
      notices().tell(manager, 'reorder_task_opened', 'Tapşırıq açıldı', task.expeditor_name, { customer_id });
    }
    return done(c);
  });

  // ---------------------------------------------------------------- who is told what, and when

  const chosen = new Map<string, Record<string, unknown>>();
  const choiceOf = (me: Person) => ({
    enabled: true,
    mode: 'both',
    summary_time: null,
    send_sunday: false,
    sound: true,
    ...chosen.get(me.id),
  });
  app.get('/me/reorder-alert-preferences', (c) => {
    const me = need(c);
    const can_receive = may(me, 'customers.reorder.view', 'customers.reorder.own');
    return c.json({ ...choiceOf(me), can_receive, run_now_enabled: all(me), scope: all(me) ? 'all' : 'own' });
  });
  app.put('/me/reorder-alert-preferences', async (c) => {
    const me = reader(c);
    const sent = await body(c);
    if (sent.summary_time && !TIME.test(sent.summary_time)) refuse(422, 'bad_time', 'Vaxt düzgün deyil.');
    chosen.set(me.id, { ...choiceOf(me), ...sent });
    return done(c);
  });

  app.post('/reorder/run-now', (c) => {
    const me = need(c, 'customers.reorder.view');
    const { enabled, mode } = choiceOf(me);
    const late = watch()
      .list()
      .filter((row) => row.status === 'late' && !row.snoozed_until && row.alert_enabled);
    if (!enabled || late.length === 0) return done(c);
    if (mode !== 'summary') {
      for (const { customer_id, name, days_late } of late.slice(0, 3)) {
        watch().log(customer_id, { kind: 'single', days_late });
        notices().tell(me, 'reorder_late', 'Sifariş gecikir', name, { customer_id });
      }
    }
    if (mode !== 'single') {
      notices().tell(me, 'reorder_summary', 'Gecikən müştərilər', `${late.length} müştərinin sifarişi gecikir.`);
    }
    return done(c);
  });
}
