import { dotted, numberOf } from '@/ui/numbers';
import {
  badPct,
  cleanLines,
  blankLine as dealLine,
  lineFromPlan as dealLineFromPlan,
  dealPreview,
} from '@/workspaces/crm/dealLines';
import type { PricePlan } from '@/workspaces/crm/meta';
import type { ContractFields, ContractLine, SubsContract, SubsLine } from './contracts';

// A contract as it is entered: its head, and the lines that are billed.

/** All texts as typed. */
export type SubsHead = {
  /** Empty as long as nobody has chosen it: a new contract starts on the day on which it is saved. */
  start_date: string;
  term_months: string;
  end_date: string;
  auto_renew: boolean;
  bill_in_advance: boolean;
  due_days: string;
  discount_pct: string;
  note: string;
};
export const NEW_HEAD: SubsHead = {
  ...{ start_date: '', term_months: '12', end_date: '', auto_renew: true, bill_in_advance: true },
  ...{ due_days: '', discount_pct: '0', note: '' },
};
export const headOf = (contract: SubsContract): SubsHead => ({
  start_date: contract.start_date ?? '',
  term_months: String(contract.term_months ?? ''),
  end_date: contract.end_date ?? '',
  auto_renew: contract.auto_renew ?? true,
  bill_in_advance: contract.bill_in_advance ?? true,
  due_days: String(contract.due_days ?? ''),
  discount_pct: String(numberOf(contract.discount_pct)),
  note: contract.note ?? '',
});

/** A whole number within these limits. */
export const okInt = (text: string, min: number, max: number) =>
  /^\d+$/.test(text.trim()) && Number(text) >= min && Number(text) <= max;
export const badTerm = (text: string) => text.trim() !== '' && !okInt(text, 1, 120);
export const badDueDays = (text: string) => text.trim() !== '' && !okInt(text, 0, 180);
export const headInvalid = ({ term_months, due_days, discount_pct }: SubsHead) =>
  badTerm(term_months) || badDueDays(due_days) || badPct(discount_pct);

const whole = (text: string) => (text.trim() === '' ? null : Number(text));
/** As the server takes it, but for the dates. */
export const headFields = (head: SubsHead): Omit<ContractFields, 'start_date' | 'end_date'> => ({
  auto_renew: head.auto_renew,
  bill_in_advance: head.bill_in_advance,
  term_months: whole(head.term_months),
  due_days: whole(head.due_days),
  discount_pct: dotted(head.discount_pct) || '0',
  note: head.note.trim() || null,
});

// ---------------------------------------------------------------- lines

export const blankLine = (): SubsLine => ({ ...dealLine(), kind: 'subscription', cycle: 'month', active: true });
export const lineFromPlan = (plan: PricePlan): SubsLine => ({ ...dealLineFromPlan(plan), active: true });
/** The stored lines as they are edited. */
export const editable = (lines: readonly ContractLine[]): SubsLine[] =>
  lines.map(({ id, plan_id, name, kind, cycle, unit, start_date, active, next_bill_date, billed_until, ...line }) => ({
    ...{ id, plan_id: plan_id ?? null, name, kind, cycle, qty: String(numberOf(line.qty)), unit: unit ?? null },
    ...{ unit_price: String(numberOf(line.unit_price)), discount_pct: String(numberOf(line.discount_pct)) },
    ...{ start_date: start_date ?? null, active },
    ...{ next_bill_date: next_bill_date ?? null, billed_until: billed_until ?? null },
  }));
export const asSent = ({ key: _, ...line }: SubsLine): SubsLine => cleanLines([line])[0];

/** What the lines bring in a month, as far as they are billed again and again. */
export const monthlyOf = (lines: readonly SubsLine[], discount: string) =>
  dealPreview(
    lines.filter(({ active }) => active),
    discount,
  ).mrr;
