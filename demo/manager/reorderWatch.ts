import type { Company } from '../company';
import { at, day, dec, groups, now, type Row, refuse, sum } from '../kit';
import type { Person } from '../people';

// When each customer should order again. What is told of a customer follows from the days of the orders, so that a new
// order ends a delay; kept are only the settings, the postponement, the open task and what has been told so far.

type Settings = {
  interval_days: number | null;
  interval_source: 'manual' | 'suggested' | null;
  tolerance_days: number;
  alert_enabled: boolean;
  notify_manager: boolean;
  notify_expeditor: boolean;
  repeat_every_days: number | null;
};
type Kept = {
  settings: Settings;
  snoozed_until: string | null;
  task: Row | null;
  /** The newest first. */
  log: object[];
  /** The days of the orders from before the company had this system. */
  before: string[];
};
export type Watch = ReturnType<typeof makeWatch>;

const known = new WeakMap<Company, Watch>();
export function watchOf(company: Company): Watch {
  const made = known.get(company) ?? makeWatch(company);
  known.set(company, made);
  return made;
}

const addDays = (date: string, n: number) => new Date(Date.parse(date) + n * 86_400_000).toISOString().slice(0, 10);
const between = (from: string, to: string) => Math.round((Date.parse(to) - Date.parse(from)) / 86_400_000);

/** How many days lie between a customer's last order and the next one, seen from today. */
const AHEAD = [9, 14, -9, 5, 1, 7, 0, -4, 3, 11, 6, -3];

function makeWatch({ tables, books, people }: Company) {
  const { customers, stores } = tables;
  const real = (order: Row) => !['draft', 'rejected', 'cancelled'].includes(order.status);
  const ordersBy = () => new Map(groups(tables.salesOrders.filter(real), (order) => order.customer_id));

  const kept = new Map<string, Kept>();
  const fresh = (): Kept => ({
    settings: {
      interval_days: null,
      interval_source: null,
      tolerance_days: 1,
      alert_enabled: true,
      notify_manager: true,
      notify_expeditor: true,
      repeat_every_days: null,
    },
    snoozed_until: null,
    task: null,
    log: [],
    before: [],
  });
  const first = ordersBy();
  customers.forEach((customer, i) => {
    const own = fresh();
    const ago = i % 40;
    const interval = Math.max(4, ago + AHEAD[i % AHEAD.length]);
    const began = (first.get(customer.id) ?? []).map((order) => order.entry_date).sort()[0];
    const last = began ? addDays(began, -interval) : day(-ago);
    const count = i % 37 === 30 ? 0 : i % 37 === 21 ? 2 : 3 + (i % 6); // one has never ordered, one only twice
    own.before = Array.from({ length: count }, (_, n) => addDays(last, -n * interval - ((i + n * n) % 3)));
    const source = i % 4 ? 'manual' : 'suggested';
    if (i % 9 !== 8) Object.assign(own.settings, { interval_days: interval, interval_source: source });
    own.settings.repeat_every_days = [null, 1, 3, 7][i % 4]; // 7 comes from the server's own screens
    kept.set(customer.id, own);
  });
  const keptOf = (customer: Row) => {
    const own = kept.get(customer.id) ?? fresh();
    kept.set(customer.id, own);
    return own;
  };

  /** Everything that follows from the orders of a customer. */
  function read(customer: Row, orders: Row[] = ordersBy().get(customer.id) ?? []) {
    const own = keptOf(customer);
    const { interval_days, tolerance_days } = own.settings;
    const since = own.task?.created_at;
    const answer = since && orders.find((order) => order.created_at > since);
    if (answer) {
      own.task = null;
      own.log.unshift({ kind: 'order_arrived', sent_at: answer.created_at, reason: answer.doc_no });
    }
    const order_dates = [...new Set([...own.before, ...orders.map((order) => String(order.entry_date))])].sort();
    const gaps = order_dates.slice(1).map((date, n) => between(order_dates[n], date));
    const last = order_dates.at(-1) ?? null;
    const expected = last && interval_days ? addDays(last, interval_days) : null;
    const over = expected ? between(expected, day()) : Number.NEGATIVE_INFINITY;
    const late = Math.max(0, over - tolerance_days);
    const status = !interval_days ? 'no_interval' : late > 0 ? 'late' : over >= -1 ? 'due' : 'normal';
    const middle = [...gaps].sort((a, b) => a - b)[Math.floor(gaps.length / 2)];
    const totals = orders.map((order) => Number(order.total));
    const usual = order_dates.length > 0 ? 60 + (parseInt(customer.id.slice(0, 4), 16) % 400) : null;
    const average = totals.length > 0 ? sum(totals, Number) / totals.length : usual;
    return {
      customer_id: customer.id,
      name: customer.name,
      customer_no: customer.doc_no,
      phone: customer.phone,
      district: customer.district,
      expeditor_id: customer.expeditor_id,
      expeditor_name: customer.expeditor_name,
      shop_names: stores.filter((store) => store.customer_id === customer.id).map((store) => store.name),
      status,
      days_late: late,
      expected_date: expected,
      last_order_date: last,
      interval_progress: last && interval_days ? between(last, day()) / interval_days : null,
      snoozed_until: own.snoozed_until && own.snoozed_until > day() ? own.snoozed_until : null,
      avg_order_amount: average === null ? null : dec(average),
      debt: books.customers.settled(customer).debt_amount,
      interval_days,
      alert_enabled: own.settings.alert_enabled,
      task_expeditor_name: own.task?.expeditor_name ?? null,
      today: day(),
      suggested_interval: order_dates.length >= 3 ? Math.max(1, middle) : null,
      gaps,
      order_dates,
      alert_log: own.log,
      open_task: own.task,
      settings: own.settings,
      explain: {
        last_order_date: last,
        days_since_last: last ? between(last, day()) : 0,
        interval_days,
        expected_date: expected,
        tolerance_days,
        days_late: late,
      },
    };
  }
  type Told = ReturnType<typeof read>;

  const ORDER = ['late', 'due', 'normal', 'no_interval'];
  /** The customers whom a person watches, the latest first. */
  function list(person?: Person): Told[] {
    const orders = ordersBy();
    return customers
      .filter((row) => row.status === 'active' && (!person || row.expeditor_id === person.id))
      .map((row) => read(row, orders.get(row.id) ?? []))
      .sort(
        (a, b) =>
          ORDER.indexOf(a.status) - ORDER.indexOf(b.status) ||
          b.days_late - a.days_late ||
          ((a.expected_date ?? '') < (b.expected_date ?? '') ? -1 : 1),
      );
  }

  function assign(customer: Row, expeditor: { id: string; name: string | null }, by: Person, note?: string): Row {
    const own = keptOf(customer);
    own.task = {
      id: crypto.randomUUID(),
      note: note ?? null,
      created_by: by.id,
      created_by_name: by.name,
      created_at: now(),
      expeditor_id: expeditor.id,
      expeditor_name: expeditor.name,
      opened_at: null,
    };
    own.log.unshift({ kind: 'assign', sent_at: now(), by_name: by.name, reason: note ?? null });
    return own.task;
  }
  /** Marks a task as seen, once; nothing for one that is over. */
  function opened(id: string) {
    for (const [customer_id, { task, log }] of kept) {
      if (task?.id !== id || task.opened_at) continue;
      task.opened_at = now();
      log.unshift({ kind: 'task_opened', sent_at: now(), by_name: task.expeditor_name });
      return { task, customer_id };
    }
    return null;
  }
  function snooze(customer: Row, until: string | null, more: object) {
    const own = keptOf(customer);
    own.snoozed_until = until;
    own.log.unshift({ kind: until ? 'snooze' : 'snooze_ended', sent_at: now(), ...more });
  }
  function change(customer: Row, changes: Partial<Settings>) {
    const { interval_days: n = null, tolerance_days: grace = 0, repeat_every_days: again = null } = changes;
    const wrong = (n !== null && !(n >= 1 && n <= 90)) || !(grace >= 0 && grace <= 10) || (again !== null && again < 1);
    if (wrong) refuse(422, 'invalid_settings', 'İnterval və ya güzəşt düzgün deyil.');
    const { settings } = keptOf(customer);
    Object.assign(settings, changes);
    if (settings.interval_days === null) settings.interval_source = null;
  }
  const log = (customer_id: string, entry: object) => kept.get(customer_id)?.log.unshift({ sent_at: now(), ...entry });

  // ---------------------------------------------------------------- late customers, one for each thing that can happen

  const agent = people.find((one) => one.key === 'agent');
  const manager = people.find((one) => one.key === 'manager');
  const late = list(agent).filter((row) => row.status === 'late');
  const examples = late.map((row) => customers.find((one) => one.id === row.customer_id) as Row);
  const [unseen, seen, asleep, silent, eventful] = examples;
  if (eventful && agent && manager) {
    assign(unseen, agent, manager, 'Bu gün zəng edin, yeni şirələri təklif edin.');
    assign(seen, agent, manager);
    Object.assign(keptOf(seen).task as Row, { created_at: at(-1, '09:20'), opened_at: at(-1, '10:05') });
    keptOf(seen).log = [
      { kind: 'task_opened', sent_at: at(-1, '10:05'), by_name: agent.name },
      { kind: 'assign', sent_at: at(-1, '09:20'), by_name: manager.name },
    ];
    snooze(asleep, day(5), { until: day(5), by_name: manager.name, reason: 'Mağaza təmirdədir' });
    keptOf(silent).settings.alert_enabled = false;
    const by_name = manager.name;
    const days_late = late[4].days_late - 1;
    keptOf(eventful).log = [
      { kind: 'single', sent_at: at(-1, '09:00'), days_late },
      { kind: 'summary', sent_at: at(-1, '09:00'), days_late },
      { kind: 'order_arrived', sent_at: at(-12, '15:42'), reason: 'SF-2190 · 214,60 ₼' },
      { kind: 'task_opened', sent_at: at(-12, '11:15'), by_name: agent.name },
      { kind: 'assign', sent_at: at(-12, '10:50'), by_name, days_late: 3, reason: 'Qiymətləri soruşun' },
      { kind: 'snooze_ended', sent_at: at(-13, '09:00') },
      { kind: 'snooze', sent_at: at(-15, '17:30'), days_late: 2, by_name, reason: 'Sahibi səfərdədir' },
      { kind: 'visit_planned', sent_at: at(-20, '12:00'), by_name },
    ];
  }
  return { list, read, assign, opened, snooze, change, log, examples };
}
