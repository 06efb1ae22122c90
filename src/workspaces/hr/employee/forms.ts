import type { TextKey } from '@/i18n/keys';
import { today } from '@/ui/days';
import { asFraction, dotted, isBadAmount, isBadNumber } from '@/ui/numbers';
import { EMPLOYMENT_STATUSES, EMPLOYMENT_TYPES, type EmployeeRecord } from '../employees';
import type { LeaveType } from '../leaveTypes';
import type { SalaryComponent } from '../organisation';
import { REDUCED_CATEGORIES, type RecordKind, SCHEDULE_TYPES, WEEKDAYS } from '../records';

/** A form holds texts; a switch that is on is "1". */
export type Values = Record<string, string>;
/** What a form knows besides its fields. */
export type Side = { employee: EmployeeRecord; components: SalaryComponent[]; leaveTypes: LeaveType[] };

type Kind =
  | 'text'
  | 'note'
  | 'capitals'
  | 'time'
  | 'money'
  | 'decimal'
  | 'whole'
  | 'day'
  | 'switch'
  | 'chips'
  | 'choice'
  | 'weekdays'
  | 'month';
export type FieldSpec = {
  name: string;
  label: TextKey | { text: string };
  kind: Kind;
  /** What it begins with. An empty day that is needed is today. */
  start?: string;
  needed?: boolean | ((values: Values) => boolean);
  shown?: (values: Values, side: Side) => boolean;
  options?: (side: Side) => readonly string[];
  /** The section of the options' texts, or their own names. */
  named?: string | ((id: string, side: Side) => string);
  /** An option for nothing. */
  none?: boolean;
  hint?: TextKey;
  placeholder?: string;
  /** Where it is not sent as its kind is. */
  send?: (value: string, values: Values) => unknown;
};
export type FormSpec = {
  title: TextKey;
  hint?: TextKey;
  save?: TextKey;
  needs: 'write' | 'pay';
  fields: FieldSpec[];
};

const field = (
  name: string,
  label: TextKey | { text: string },
  kind: Kind,
  more: Partial<FieldSpec> = {},
): FieldSpec => ({
  name,
  label,
  kind,
  ...more,
});
const from = field('effective_from', 'mobile.hr2.w.effective_from', 'day', { needed: true });
const why = field('reason', 'mobile.hr2.w.reason', 'text');
const isOf = (name: string, value: string) => (values: Values) => values[name] === value;
const isPercent = ({ component_id }: Values, { components }: Side) =>
  components.find(({ id }) => id === component_id)?.method === 'PERCENT_OF_BASE';
const wholeOrNone = (typed: string) => (typed ? Number(typed) : null);
const forChild = isOf('category', 'CHILD_UNDER_18_MONTHS');
const byDays = isOf('mode', 'days');
const fromBalance = (values: Values) => byDays(values) && values.deduct_balance === '1';
/** Those of which somebody can have days left. */
export const paidOut = ({ leaveTypes }: Side) =>
  leaveTypes.filter((one) => one.is_active && (Number(one.annual_entitlement_days) !== 0 || one.accrues_monthly));

export type Section = Exclude<RecordKind, 'status'> | 'status' | 'terminate' | 'unused-vacation';
export const FORMS: Record<Section, FormSpec> = {
  compensation: {
    title: 'mobile.hr2.w.set_salary',
    hint: 'mobile.hr2.w.compensation_hint',
    needs: 'pay',
    fields: [field('monthly_base_salary', 'mobile.hr2.w.monthly_base', 'money', { needed: true }), from, why],
  },
  contracts: {
    title: 'mobile.hr2.w.new_contract',
    hint: 'mobile.hr2.w.contract_renew_hint',
    needs: 'write',
    fields: [
      field('contract_type', 'mobile.hr2.w.contract_type', 'choice', {
        start: 'PERMANENT',
        options: () => EMPLOYMENT_TYPES,
        named: 'mobile.hr2.w.types.',
      }),
      field('start_date', 'mobile.hr2.w.start_date', 'day', { needed: true }),
      field('end_date', 'mobile.hr2.w.end_date', 'day'),
      field('probation_end_date', 'mobile.hr2.w.probation_end', 'day'),
      field('notice_period_days', 'mobile.hr2.w.notice_days', 'whole', { start: '30' }),
      field('signed_at', 'mobile.hr2.w.signed_at', 'day'),
      field('notes', 'mobile.hr2.w.notes', 'note'),
    ],
  },
  terminate: {
    title: 'mobile.hr2.w.terminate_contract',
    save: 'mobile.hr2.w.terminate',
    needs: 'write',
    fields: [field('end_date', 'mobile.hr2.w.end_date', 'day', { needed: true }), { ...why, needed: true }],
  },
  components: {
    title: 'mobile.hr2.w.assign_component',
    needs: 'pay',
    fields: [
      field('component_id', 'mobile.hr2.w.component', 'choice', {
        needed: true,
        options: ({ components }) => components.filter(({ active }) => active).map(({ id }) => id),
        named: (id, { components }) => components.find((one) => one.id === id)?.name ?? '—',
      }),
      field('percent', 'mobile.hr2.w.percent_of_base', 'decimal', {
        shown: isPercent,
        send: (typed) => (typed ? asFraction(typed) : null),
      }),
      field('amount', 'mobile.hr2.w.amount', 'money', { shown: (values, side) => !isPercent(values, side) }),
      from,
      why,
    ],
  },
  bank: {
    title: 'mobile.hr2.w.add_bank_account',
    needs: 'pay',
    fields: [
      field('bank_name', 'mobile.hr2.w.bank', 'text', { needed: true, send: (typed) => typed }),
      field('iban', { text: 'IBAN' }, 'capitals', {
        needed: true,
        placeholder: 'AZ00XXXX0000000000000000000',
        send: (typed) => typed.replace(/\s/g, ''),
      }),
      field('swift_bic', { text: 'SWIFT / BIC' }, 'capitals'),
      field('split_percent', 'mobile.hr2.w.split', 'decimal', { start: '100' }),
      field('is_primary', 'mobile.hr2.w.primary', 'switch'),
    ],
  },
  alimony: {
    title: 'mobile.hr2.w.record_alimony',
    hint: 'mobile.hr2.w.alimony_hint',
    needs: 'pay',
    fields: [
      field('alimony_type', 'mobile.hr2.w.obligation_type', 'chips', {
        start: 'PERCENTAGE',
        options: () => ['PERCENTAGE', 'FIXED'],
        named: 'mobile.hr2.w.alimony_types.',
      }),
      field('rate', 'mobile.hr2.w.share_percent', 'decimal', {
        start: '25',
        shown: isOf('alimony_type', 'PERCENTAGE'),
        send: (typed, { alimony_type }) => (alimony_type === 'PERCENTAGE' ? asFraction(typed) : null),
      }),
      field('fixed_amount', 'mobile.hr2.w.monthly_amount', 'money', {
        shown: isOf('alimony_type', 'FIXED'),
        send: (typed, { alimony_type }) => (alimony_type === 'FIXED' ? dotted(typed) : null),
      }),
      from,
      field('order_reference', 'mobile.hr2.w.order', 'text'),
      field('order_date', 'mobile.hr2.w.order_date', 'day'),
      field('issuing_authority', 'mobile.hr2.w.issued_by', 'text'),
      field('recipient_name', 'mobile.hr2.w.recipient', 'text'),
    ],
  },
  status: {
    title: 'mobile.hr2.w.change_status',
    needs: 'write',
    fields: [
      field('status', 'mobile.hr2.w.status', 'choice', {
        needed: true,
        options: ({ employee }) => EMPLOYMENT_STATUSES.filter((one) => one !== employee.employment_status),
        named: 'mobile.hr2.w.statuses.',
      }),
      from,
      { ...why, needed: isOf('status', 'TERMINATED') },
    ],
  },
  'unused-vacation': {
    title: 'mobile.hr2.w.unused_vacation',
    needs: 'pay',
    fields: [
      field('month', 'mobile.hr2.w.period', 'month'),
      field('mode', 'mobile.hr2.w.mode', 'chips', {
        start: 'days',
        options: () => ['days', 'gross'],
        named: 'mobile.hr2.w.pay_modes.',
      }),
      field('days', 'mobile.hr2.w.days', 'decimal', { needed: byDays, shown: byDays }),
      field('deduct_balance', 'mobile.hr2.w.deduct_balance', 'switch', { start: '1', shown: byDays }),
      field('leave_type_id', 'mobile.hr2.w.leave_type', 'choice', {
        none: true,
        shown: fromBalance,
        options: (side) => paidOut(side).map(({ id }) => id),
        named: (id, { leaveTypes }) => leaveTypes.find((one) => one.id === id)?.name ?? '—',
        send: (id, values) => (fromBalance(values) && id) || null,
      }),
      field('gross_amount', 'mobile.hr2.w.gross', 'money', {
        needed: (values) => !byDays(values),
        shown: (values) => !byDays(values),
      }),
      field('note', 'mobile.hr2.w.notes', 'note'),
    ],
  },
  schedule: {
    title: 'mobile.hr2.w.assign_schedule',
    hint: 'mobile.hr2.w.schedule_hint',
    needs: 'write',
    fields: [
      from,
      field('schedule_code', 'mobile.hr2.w.schedule_code', 'text', { needed: true, start: '5x8' }),
      field('name', 'mobile.hr2.w.name', 'text'),
      field('schedule_type', 'mobile.hr2.w.schedule_type', 'chips', {
        start: 'FIXED',
        options: () => SCHEDULE_TYPES,
        named: 'mobile.hr2.w.schedule_types.',
      }),
      field('work_days', 'mobile.hr2.w.work_days', 'weekdays', { start: '1111100' }),
      field('work_start', 'mobile.hr2.w.work_start', 'time', { start: '09:00', placeholder: '09:00' }),
      field('work_end', 'mobile.hr2.w.work_end', 'time', { start: '18:00', placeholder: '18:00' }),
      field('break_minutes', 'mobile.hr2.w.break_minutes', 'whole', { start: '60' }),
      field('standard_hours_day', 'mobile.hr2.w.hours_per_day', 'decimal', { start: '8', send: dotted }),
      field('standard_hours_month', 'mobile.hr2.w.monthly_norm_override', 'decimal', {
        hint: 'mobile.hr2.w.calendar_norm',
      }),
    ],
  },
  reduced: {
    title: 'mobile.hr2.w.add_reduced',
    hint: 'mobile.hr2.w.reduced_hint',
    needs: 'write',
    fields: [
      field('category', 'mobile.hr2.w.category', 'choice', {
        start: 'CHILD_UNDER_18_MONTHS',
        options: () => REDUCED_CATEGORIES,
        named: 'mobile.hr2.w.rwt_categories.',
      }),
      field('weekly_hours_limit', 'mobile.hr2.w.weekly_limit', 'decimal', { start: '36' }),
      from,
      field('effective_to', 'mobile.hr2.w.effective_to', 'day'),
      ...WEEKDAYS.map((day, i) =>
        field(`daily_norm_${day}`, `mobile.hr2.w.weekdays.${day}`, 'decimal', {
          hint: i === 0 ? 'mobile.hr2.w.daily_norms_hint' : undefined,
        }),
      ),
      field('feeding_breaks', 'mobile.hr2.w.feeding_breaks', 'switch', { shown: forChild }),
      field('children_under_18_months', 'mobile.hr2.w.children_u18m', 'whole', {
        start: '1',
        shown: forChild,
        send: wholeOrNone,
      }),
      field('break_minutes_per_3h', 'mobile.hr2.w.break_minutes_per_3h', 'whole', {
        start: '30',
        shown: forChild,
        send: wholeOrNone,
      }),
      field('order_no', 'mobile.hr2.w.order_no', 'text'),
      field('order_date', 'mobile.hr2.w.order_date', 'day'),
    ],
  },
};
export const sectionOf = (name: string | undefined): Section =>
  name !== undefined && Object.hasOwn(FORMS, name) ? (name as Section) : 'unused-vacation';

/** What a form begins with. */
export function startOf(section: Section, side: Side): Values {
  const values = Object.fromEntries(FORMS[section].fields.map(({ name, start = '' }) => [name, start]));
  if (section === 'status') values.status = side.employee.employment_status === 'ACTIVE' ? 'ON_LEAVE' : 'ACTIVE';
  if (section === 'unused-vacation')
    values.leave_type_id = paidOut(side).find(({ code }) => code === 'ANNUAL')?.id ?? '';
  return values;
}

/** Whether a form can't do without a field. */
export const isNeeded = ({ needed }: FieldSpec, values: Values) =>
  typeof needed === 'function' ? needed(values) : needed === true;
/** Whether all is there that the form can't do without. */
export const isReady = ({ fields }: FormSpec, values: Values) =>
  fields.every((one) => one.kind === 'day' || !isNeeded(one, values) || values[one.name].trim() !== '');
const isBad = ({ name, kind }: FieldSpec, values: Values) =>
  kind === 'money' ? isBadAmount(values[name]) : kind === 'decimal' && isBadNumber(values[name]);
/** Whether a figure that the form shows is no number. */
export const isUnreadable = ({ fields }: FormSpec, values: Values, side: Side) =>
  fields.some((one) => (!one.shown || one.shown(values, side)) && isBad(one, values));

const SENDS: Partial<Record<Kind, (value: string) => unknown>> = {
  money: (value) => dotted(value) || null,
  decimal: (value) => dotted(value) || null,
  whole: Number,
  switch: (value) => value === '1',
};
/**
 * What is sent of a form. A needed day that nobody has touched is the day of sending; a figure out of sight that is no number
 * counts as none.
 */
export const bodyOf = ({ fields }: FormSpec, values: Values) =>
  Object.fromEntries(
    fields.map((one) => {
      const value = isBad(one, values) ? '' : values[one.name];
      if (one.send) return [one.name, one.send(value, values)];
      if (one.kind === 'day') return [one.name, value || (isNeeded(one, values) ? today() : null)];
      return [one.name, (SENDS[one.kind] ?? ((text: string) => text.trim() || null))(value)];
    }),
  );
