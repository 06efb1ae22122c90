import type { Amount } from '@/core/amount';
import { api, post, put } from '@/core/api';
import { changesState } from '@/core/booked';
import { pathId, query } from '@/core/paths';
import { today } from '@/ui/days';

/** One document of the month. */
export type ExpPayLine = {
  doc_type: 'sale' | 'return' | 'payment' | 'payment_back' | 'advance';
  doc_id: string;
  doc_no: string | null;
  order_no: string | null;
  day: string;
  customer_name: string | null;
  district: string | null;
  net: Amount;
  /** What the bonus is worked out on. */
  base: Amount;
  /** Null: the document earns a fixed amount. */
  rate: Amount | null;
  /** The month's rate, that of the sale it belongs to, or its own. */
  rate_source: string;
  bonus: Amount;
  changed: boolean;
  reason: string | null;
  /** Part of the money had earned a bonus before: the whole amount, and in which months. */
  capped_from: Amount | null;
  earned_in: string | null;
  /** Paid from an advance, which has earned its bonus already. */
  covered: Amount | null;
};

/** An expeditor's month. */
export type ExpPayCard = {
  user_id: string;
  name: string | null;
  phone: string | null;
  status: 'no_plan' | 'open' | 'approved';
  plan_id: string | null;
  target: Amount | null;
  net_sales: Amount;
  progress_pct: Amount | null;
  /** The target is reached. */
  met: boolean;
  met_rates: Amount[];
  met_default: Amount | null;
  not_met_rates: Amount[];
  not_met_default: Amount | null;
  /** Whichever of the two sets counts this month. */
  offered_rates: Amount[];
  default_rate: Amount | null;
  month_rate: Amount | null;
  /** Entered by hand, not taken from the set. */
  month_rate_manual: boolean;
  fixed_salary: Amount | null;
  bonus: Amount | null;
  total: Amount | null;
  has_employee: boolean;
  approved_by_name: string | null;
  approved_at: string | null;
  line_count: number;
  changed_lines: number;
  lines?: ExpPayLine[];
};

export type ExpPayMonth = {
  cards: ExpPayCard[];
  month_over: boolean;
  paid_only: boolean;
  net_sales: Amount;
  bonus: Amount;
  fixed_salary: Amount;
  total: Amount;
  lines_net: Amount;
  lines_bonus: Amount;
};

export type ExpPayChange = {
  id: string;
  field: string;
  doc_id: string | null;
  doc_no: string | null;
  at: string;
  by_name: string | null;
  expeditor_name: string | null;
  old_value: string | null;
  new_value: string | null;
  reason: string | null;
};

// ---------------------------------------------------------------- months

const MONTH = /^(\d{4})-(\d\d)$/;

export type Month = { year: number; month: number };

export const monthKey = (year: number, month: number) => `${year}-${String(month).padStart(2, '0')}`;
export const thisMonth = () => today().slice(0, 7);
/** The month that an address names; the present one when it names none. */
export const monthOr = (text: string | undefined) => (text && MONTH.test(text) ? text : thisMonth());
export function parseMonth(text: string | undefined): Month {
  const [, year, month] = MONTH.exec(monthOr(text)) ?? [];
  return { year: Number(year), month: Number(month) };
}

// ---------------------------------------------------------------- what is read

const PATH = '/distribution/expeditor-pay';

export type ExpPayFilter = Month & { user_id?: string | null; district?: string | null; lines?: boolean };

export const fetchExpPayMonth = (
  { year, month, user_id, district, lines = true }: ExpPayFilter,
  signal?: AbortSignal,
) => api<ExpPayMonth>(PATH + query({ year, month, user_id, district, lines: lines ? null : false }), { signal });
export const fetchExpPayHistory = ({ year, month, user_id }: ExpPayFilter) =>
  api<ExpPayChange[]>(`${PATH}/history${query({ year, month, user_id })}`);
export const expPayExportPath = ({ year, month, user_id, district }: ExpPayFilter) =>
  `${PATH}/export${query({ year, month, user_id, district })}`;

// ---------------------------------------------------------------- what is decided

const plan = (id: string) => `${PATH}/plans/${pathId(id)}`;

/** A month's plan and whose it is: after a lost answer its card tells what has come of the decision. */
export type PlanOf = Month & { user_id: string; plan_id: string };
type Place = Month & { id: string; user_id: string };

const placeOf = ({ plan_id, user_id, year, month }: PlanOf): Place => ({ id: plan_id, user_id, year, month });
export const fetchExpPayCard = async (
  { year, month, user_id }: Omit<Place, 'id'>,
  lines: boolean,
  signal: AbortSignal,
) => (await fetchExpPayMonth({ year, month, user_id, lines }, signal)).cards.find((card) => card.user_id === user_id);
const cardAlone = (of: Place, signal: AbortSignal) => fetchExpPayCard(of, false, signal);

const equal = (a: Amount | null | undefined, b: Amount | null) =>
  a == null || b === null ? (a ?? null) === b : Number(a) === Number(b);
const sameSet = (a: Amount[], b: Amount[]) => a.length === b.length && a.every((rate, i) => equal(rate, b[i]));

export type ExpPlan = Month & {
  user_id: string;
  target: string;
  met_rates: string[];
  met_default: string;
  not_met_rates: string[];
  not_met_default: string;
  reason: string | null;
};
/** Makes the expeditor's plan for the month, or changes it. */
export const saveExpPlan = changesState({
  kind: 'exp_pay_plan',
  decides: true,
  of: ({ year, month, user_id }: ExpPlan): Place => ({
    id: `${monthKey(year, month)} ${user_id}`,
    user_id,
    year,
    month,
  }),
  read: cardAlone,
  reached: (card, sent) =>
    !!card?.plan_id &&
    equal(card.target, sent.target) &&
    sameSet(card.met_rates, sent.met_rates) &&
    sameSet(card.not_met_rates, sent.not_met_rates) &&
    equal(card.met_default, sent.met_default) &&
    equal(card.not_met_default, sent.not_met_default),
  send: (body, signal) => put<void>(`${PATH}/plans`, body, { signal }),
});

/** `manual`: outside the set, with a reason. */
export type MonthRate = { rate: Amount; manual?: true; reason?: string };
export const setMonthRate = changesState({
  kind: 'exp_pay_rate',
  decides: true,
  of: (input: PlanOf & { body: MonthRate }) => placeOf(input),
  read: cardAlone,
  reached: (card, { body }) => equal(card?.month_rate, body.rate) && card?.month_rate_manual === (body.manual ?? false),
  send: ({ plan_id, body }, signal) => post<void>(`${plan(plan_id)}/month-rate`, body, { signal }),
});

export type LineOverride = {
  doc_type: string;
  doc_id: string;
  /** Back to the month's rate. */
  clear: boolean;
  rate: string | null;
  amount: string | null;
  reason: string | null;
};
export const setExpLine = changesState({
  kind: 'exp_pay_line',
  decides: true,
  of: (input: PlanOf & { body: LineOverride }) => placeOf(input),
  read: (of, signal) => fetchExpPayCard(of, true, signal),
  reached: (card, { body }) => {
    const line = card?.lines?.find((one) => one.doc_id === body.doc_id && one.doc_type === body.doc_type);
    if (!line || body.clear) return line?.changed === false;
    const same =
      body.amount === null ? equal(line.rate, body.rate) : line.rate === null && equal(line.bonus, body.amount);
    return line.changed && same && line.reason === body.reason;
  },
  send: ({ plan_id, body }, signal) => put<void>(`${plan(plan_id)}/lines`, body, { signal }),
});

export const approveExpPlan = changesState({
  kind: 'exp_pay_approve',
  decides: true,
  of: placeOf,
  read: cardAlone,
  reached: (card) => card?.status === 'approved',
  send: ({ plan_id }, signal) => post<void>(`${plan(plan_id)}/approve`, {}, { signal }),
});
export const reopenExpPlan = changesState({
  kind: 'exp_pay_reopen',
  decides: true,
  of: (input: PlanOf & { reason: string }) => placeOf(input),
  read: cardAlone,
  reached: (card) => card?.status === 'open',
  send: ({ plan_id, reason }, signal) => post<void>(`${plan(plan_id)}/reopen`, { reason }, { signal }),
});

// ---------------------------------------------------------------- a whole month at once

type Whole = Month & { id: string };
const wholeMonth = ({ year, month }: Month): Whole => ({ id: monthKey(year, month), year, month });
const readWhole = async ({ year, month }: Month, signal: AbortSignal) =>
  (await fetchExpPayMonth({ year, month, lines: false }, signal)).cards;
const isOpen = (card: ExpPayCard) => card.status === 'open';

export type Approval = { approved: unknown[]; failed: { name: string | null; code: string | null }[] };

const approveAll = changesState({
  kind: 'exp_pay_approve_all',
  decides: true,
  of: (input: Month & { open: string[] }) => wholeMonth(input),
  read: readWhole,
  reached: (cards, { open }) =>
    !!cards?.some((card) => card.status === 'approved' && open.includes(card.user_id)) &&
    !cards.some((card) => isOpen(card) && card.has_employee),
  send: ({ year, month }, signal) => post<Approval>(`${PATH}/approve-all`, { year, month }, { signal }),
});
/** Approves all open plans of the month. `cards`: those that the user was asked about. */
export async function approveAllExp({ year, month }: Month, cards: ExpPayCard[]): Promise<Approval> {
  const open = cards.filter(isOpen).map((card) => card.user_id);
  const answer = await approveAll({ year, month, open });
  if (answer && 'approved' in answer) return answer;
  const there = (answer ?? []).filter((card) => open.includes(card.user_id)); // the answer was lost
  return {
    approved: there.filter((card) => card.status === 'approved'),
    failed: there.filter(isOpen).map(({ name, phone }) => ({ name: name ?? phone, code: 'no_employee' })),
  };
}

const copyPlans = changesState({
  kind: 'exp_pay_copy',
  decides: false,
  of: (input: Month & { without: string[] }) => wholeMonth(input),
  read: readWhole,
  reached: (cards, { without }) => !!cards?.some((card) => card.plan_id && without.includes(card.user_id)),
  send: ({ year, month }, signal) => post<{ copied: number }>(`${PATH}/plans/copy`, { year, month }, { signal }),
});
/** Fills the month with the plans of the one before, and tells how many. `cards`: the month as the screen shows it. */
export async function copyLastMonth({ year, month }: Month, cards: ExpPayCard[]): Promise<number> {
  const without = cards.filter((card) => !card.plan_id).map((card) => card.user_id);
  const answer = await copyPlans({ year, month, without });
  if (answer && 'copied' in answer) return answer.copied;
  return (answer ?? []).filter((card) => card.plan_id && without.includes(card.user_id)).length; // the answer was lost
}
