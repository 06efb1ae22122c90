/*
 * Works out what an expeditor earns in a month, and builds the people, documents and plans to do
 * it with. `monthFor` makes a card for each expeditor asked about; `cardOf` compares net sales
 * with the plan's target to get the month's rate, and `lineOf` applies it to each document through
 * `share`. Nothing is stored along the way, so a card follows the plan, the documents and the
 * paid-only setting as they stand at the call. Months are YYYY-MM texts throughout and are
 * compared as text.
 */
import type { Company } from '../company';
import { day, dec, dice, now, type Row, sum, uuid } from '../kit';

// What the expeditors earn. Each document of a month earns its base times its rate; a plan gives the month's rate.

export type Expeditor = {
  id: string;
  name: string | null;
  phone: string;
  employee: string | null;
  salary: number | null;
};

/** `n` months from now, as YYYY-MM. */
export function monthOf(n: number): string {
  const [year, month] = day().split('-').map(Number);
  // Day 1 exists in each month, so the shift can't spill over. In January, `n` = -1 gives month
  // index -1, which `Date.UTC` turns into December of the year before.
  return new Date(Date.UTC(year, month - 1 + n, 1)).toISOString().slice(0, 7);
}
const monthName = (month: string) => `${month.slice(5)}.${month.slice(0, 4)}`;

/** The share of an amount, to the qəpik; a half goes away from zero. */
export function share(amount: unknown, pct: unknown): number {
  // Works in whole qəpik and thousandths of a percent to keep fractions out of the product. 1.00
  // at 4.5 % is 100 × 4500 = 450000, or 4.5 qəpik, rounded to 0.05.
  const parts = Math.round(Number(amount) * 100) * Math.round(Number(pct) * 1000);
  // `Math.round` takes -4.5 to -4, so the sign is set aside while rounding, and a return loses as
  // much as the sale gained. Adding 0 turns -0 into 0.
  return (Math.sign(parts) * Math.round(Math.abs(parts) / 100_000)) / 100 + 0;
}

/** Agents and the drivers who sell on their way. The last one is not employed, and nobody has written down his name. */
export function expeditorsOf({ people, tables }: Company): Expeditor[] {
  // `id` ties a person to plans and documents, while `employee` is the staff record that payroll
  // needs; for a driver `id` is derived from that record.
  const employed = (row: Row, id: string, salary: number | null): Expeditor => ({
    id,
    name: row.name,
    phone: row.phone,
    employee: row.id,
    salary,
  });
  const agents = people.filter((one) => one.role === 'expeditor');
  const drivers = tables.employees.filter((row) => row.role_title === 'Sürücü' || row.role_title === 'Satıcı');
  // The order matters, because `makePlans` and `makeDocs` choose their special cases by index. The
  // first driver has no fixed salary, the second gets 540. The last person has no employee record,
  // so approval refuses him.
  return [
    ...agents.flatMap((one) =>
      tables.employees.filter((row) => row.user_id === one.id).map((row) => employed(row, one.id, 650)),
    ),
    ...drivers.map((row, i) => employed(row, uuid(`expeditor ${row.id}`), i === 0 ? null : 500 + i * 40)),
    { id: uuid('expeditor without a name'), name: null, phone: '+994558102030', employee: null, salary: null },
  ];
}

const KINDS = ['sale', 'sale', 'payment', 'sale', 'return', 'advance', 'sale', 'payment', 'sale', 'payment_back'];

/** The documents of three months: sales partly paid, what came for them later, and what went back. */
export function makeDocs(expeditors: Expeditor[], customers: Row[]): Row[] {
  const roll = dice(29);
  return expeditors.flatMap((expeditor, e) =>
    [-2, -1, 0].flatMap((n) =>
      Array.from({ length: 22 }, (_, i): Row => {
        const customer = customers[(e * 31 + i * 7) % customers.length];
        const type = KINDS[i % KINDS.length];
        // Modulo 28 keeps the day between 1 and 28, which exists in every month.
        const date = `${monthOf(n)}-${String(1 + ((i * 5 + e) % 28)).padStart(2, '0')}`;
        const amount = 60 + roll(52_000) / 100;
        const sign = type === 'return' || type === 'payment_back' ? -0.3 : 1;
        const sells = type === 'sale' || type === 'return';
        // A month takes 22 of its 30 numbers and three months take 90 of 100, so an expeditor's
        // numbers do not collide: `e` = 1, `n` = -1, `i` = 5 gives 2135.
        const number = 2000 + e * 100 + (n + 2) * 30 + i;
        // Some sales are half paid, so their base is below their net; a return takes 30 % of its
        // amount back.
        const paid = type === 'sale' && i % 3 === 1 ? amount / 2 : amount * sign;
        // One payment a month counts for 40 % of its amount, with the full sum kept in
        // `capped_from`. Likewise the sale at index 8 has a zero base and its amount in `covered`.
        const capped = type === 'payment' && i === 7;
        const before = monthName(monthOf(n - 1));
        return {
          id: uuid(`pay document ${e} ${n} ${i}`),
          user_id: expeditor.id,
          month: monthOf(n),
          doc_type: type,
          doc_no: `${{ sale: 'SF', return: 'QT', payment: 'OD', payment_back: 'OL', advance: 'AV' }[type]}-${number}`,
          order_no: type === 'advance' ? null : `SS-${number - (type === 'sale' ? 0 : 4)}`,
          day: date < day() ? date : day(),
          customer_name: customer.name,
          district: customer.district,
          net: dec(sells ? amount * sign : 0),
          base: dec(capped ? amount * 0.4 : i === 8 ? 0 : paid),
          sale_rate: type === 'payment' || type === 'payment_back' ? 5 : null,
          capped_from: capped ? dec(amount) : null,
          earned_in: capped || type === 'payment_back' ? before : null,
          covered: i === 8 ? dec(amount) : null,
          own: null,
        };
      }),
    ),
  );
}

/** Everybody's plans of the last months, but for one who had none; this month only the agents have theirs. */
export function makePlans(expeditors: Expeditor[]): Row[] {
  // The approval time is the earlier of the next month's first morning and now, so it can't lie in
  // the future; ISO times sort correctly as text.
  const plan = (expeditor: Expeditor, i: number, n: number): Row => ({
    id: uuid(`pay plan ${i} ${n}`),
    user_id: expeditor.id,
    month: monthOf(n),
    target: dec([3200, 4500, 2800, 3600, 2400, 3000][i % 6]),
    met_rates: ['7', '8.5', '10'],
    met_default: '8.5',
    not_met_rates: ['3', '4.5', '5'],
    not_met_default: '4.5',
    rate: null,
    manual: false,
    approved_at: n === -2 || (n === -1 && i === 0) ? [`${monthOf(n + 1)}-01T06:15:00.000Z`, now()].sort()[0] : null,
    approved_by: n === -2 || (n === -1 && i === 0) ? 'Murad Əlizadə' : null,
  });
  return expeditors.flatMap((expeditor, i) => [
    plan(expeditor, i, -2),
    ...(i === 2 ? [] : [plan(expeditor, i, -1)]),
    ...(i < 2 ? [plan(expeditor, i, 0)] : []),
  ]);
}

/** Reads a month from plans and documents. */
export function readerOf(expeditors: Expeditor[], tables: Record<string, Row[]>) {
  const { expPayPlans: plans, expPayDocs: docs } = tables;
  const planOf = (user: string, month: string) => plans.find((row) => row.user_id === user && row.month === month);
  // Looked up at each call, so a changed setting takes effect on the next read.
  const paidOnly = () => Boolean(tables.consignmentSettings[0].exp_pay_paid_only);
  /** Otherwise a sale earns at once, whenever it is paid. */
  const asSold = (doc: Row) => ({ ...doc, base: doc.net, capped_from: null, earned_in: null, covered: null });
  // Copies the document, which keeps its stored payment figures for when the setting is switched
  // back.
  const docsOf = (user: string, month: string): Row[] => {
    const mine = docs.filter((doc) => doc.user_id === user && doc.month === month);
    // When sales earn at once, payments and advances are left out; counting them too would pay for
    // the same sale twice.
    return paidOnly() ? mine : mine.filter((doc) => ['sale', 'return'].includes(doc.doc_type)).map(asSold);
  };

  function lineOf(doc: Row, monthRate: string | null): Record<string, any> {
    const { id, own, sale_rate, user_id: _, month: __, ...shown } = doc;
    // An own entry beats the sale's rate, which beats the month's. Without a plan there is no rate
    // and the bonus is 0. A payment of 40.00 with a sale rate of 5 earns 2.00 even if the month's
    // rate is 8.5.
    const rate = monthRate === null ? null : own ? own.rate : (sale_rate ?? monthRate);
    // An amount entered by hand replaces the calculation; an own entry with just a rate has no
    // amount and goes through `share`.
    const bonus = monthRate === null ? 0 : (own?.amount ?? share(doc.base, rate));
    const rate_source = own ? 'own' : sale_rate === null ? 'month' : 'sale';
    const changed = { changed: own !== null, reason: own?.reason ?? null };
    return { ...shown, doc_id: id, rate, rate_source, bonus: dec(bonus), ...changed };
  }

  function cardOf(expeditor: Expeditor, month: string, district?: string) {
    const { id, name, phone, employee, salary } = expeditor;
    const plan = planOf(id, month);
    const mine = docsOf(id, month);
    const net = sum(mine, (doc) => doc.net);
    // Reaching the target exactly is enough. Returns have a negative net and can push a month back
    // below it.
    const met = !!plan && net >= Number(plan.target);
    const [offered, usual] = !plan
      ? [[], null]
      : met
        ? [plan.met_rates, plan.met_default]
        : [plan.not_met_rates, plan.not_met_default];
    // A chosen rate counts if it was set by hand or is still on offer. If "10" was chosen and a
    // return drops sales below the target, the offer becomes 3, 4.5 and 5, and the month falls
    // back to 4.5.
    const kept =
      plan?.rate != null && (plan.manual || offered.some((rate: string) => Number(rate) === Number(plan.rate)));
    const month_rate = kept ? plan.rate : usual;
    const lines = mine.map((doc) => lineOf(doc, month_rate));
    // Adds the rounded line bonuses, so the total agrees with the lines shown.
    const bonus = sum(lines, (line) => line.bonus);
    // The district narrows just `lines`; the rate, bonus and totals cover the whole month. A
    // target of 0 gives no progress, as it would mean dividing by zero. A missing salary stays
    // null but counts as 0 in `total`.
    return {
      user_id: id,
      name,
      phone,
      has_employee: employee !== null,
      plan_id: plan?.id ?? null,
      status: !plan ? 'no_plan' : plan.approved_at ? 'approved' : 'open',
      target: plan?.target ?? null,
      net_sales: dec(net),
      met,
      offered_rates: offered,
      default_rate: usual,
      progress_pct: plan && Number(plan.target) > 0 ? dec((net / plan.target) * 100, 1) : null,
      met_rates: plan?.met_rates ?? [],
      met_default: plan?.met_default ?? null,
      not_met_rates: plan?.not_met_rates ?? [],
      not_met_default: plan?.not_met_default ?? null,
      month_rate,
      month_rate_manual: !!plan?.manual,
      fixed_salary: salary === null ? null : dec(salary),
      bonus: dec(bonus),
      total: dec(bonus + (salary ?? 0)),
      approved_by_name: plan?.approved_by ?? null,
      approved_at: plan?.approved_at ?? null,
      line_count: mine.length,
      changed_lines: mine.filter((doc) => doc.own).length,
      lines: lines.filter((line) => !district || line.district === district).sort((a, b) => (a.day < b.day ? 1 : -1)),
    };
  }

  /** The month of those who are asked about; with a district, of those who have sold there. */
  function monthFor(month: string, user?: string, district?: string) {
    const cards = expeditors
      .filter((one) => !user || one.id === user)
      .map((one) => cardOf(one, month, district))
      .filter((card) => !district || card.lines.length > 0);
    // These sums follow the district, while those made by `all` are the full month of the
    // expeditors kept.
    const lines = cards.flatMap((card) => card.lines);
    const all = (name: 'net_sales' | 'bonus' | 'fixed_salary' | 'total') => dec(sum(cards, (card) => card[name] ?? 0));
    return {
      cards,
      month_over: month < monthOf(0),
      paid_only: paidOnly(),
      net_sales: all('net_sales'),
      bonus: all('bonus'),
      fixed_salary: all('fixed_salary'),
      total: all('total'),
      lines_net: dec(sum(lines, (line) => line.net)),
      lines_bonus: dec(sum(lines, (line) => line.bonus)),
    };
  }
  return { planOf, cardOf, monthFor };
}
