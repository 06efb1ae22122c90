import { codeText } from '@/i18n/codeText';
import { i18n, textOf } from '@/i18n/i18n';
import { joined } from '@/ui/format';
import { dec, dotted, isBadNumber } from '@/ui/numbers';
import type { CorrectionInput } from '../corrections';
import type { DayInput, TimesheetDay, TimesheetStatus, WorkType } from '../timesheets';

/** A day as it is edited; its numbers as typed. */
export type DayRow = {
  /** Empty for a day without an entry. */
  work_type: WorkType | '';
  hours: string;
  night: string;
  /** In minutes. */
  ot: string;
  meal: boolean;
  transport: boolean;
  note: string;
};
const NUMBERS = {
  hours: 'ONSHORE_HOURS',
  night: 'ONSHORE_NIGHT_HOURS',
  ot: 'ONSHORE_OVERTIME_MINUTES',
} as const;
const SWITCHES = { meal: 'MEAL_ALLOWANCE_DAYS', transport: 'TRANSPORT_ALLOWANCE_DAYS' } as const;

const amountIn = ({ entry }: TimesheetDay, category: string) => dec(entry?.quantities[category]?.quantity);
export const fromDay = (day: TimesheetDay): DayRow => ({
  work_type: day.entry?.work_type ?? '',
  hours: amountIn(day, NUMBERS.hours),
  night: amountIn(day, NUMBERS.night),
  ot: amountIn(day, NUMBERS.ot),
  meal: !!day.entry?.quantities[SWITCHES.meal],
  transport: !!day.entry?.quantities[SWITCHES.transport],
  note: day.entry?.note ?? '',
});

const NOTHING = { hours: '', night: '', ot: '', meal: false, transport: false };
/** A day on which nobody works has no hours and no allowances. A trip shows no night hours: what is no number goes there. */
export const withType = (row: DayRow, work_type: DayRow['work_type']): DayRow => {
  if (work_type === '' || work_type === 'NON_WORKING') return { ...row, ...NOTHING, work_type };
  return { ...row, work_type, night: work_type === 'BUSINESS_TRIP' && isBadNumber(row.night) ? '' : row.night };
};
export const isUnreadable = ({ hours, night }: DayRow) => isBadNumber(hours, night);

function quantitiesOf(row: Partial<DayRow>): Record<string, string> {
  const numbers = Object.entries(NUMBERS).map(([name, category]) => [
    category,
    dotted(row[name as keyof DayRow] as string),
  ]);
  const switches = Object.entries(SWITCHES).map(([name, category]) => [category, row[name as keyof DayRow] ? '1' : '']);
  return Object.fromEntries([...numbers, ...switches].filter(([, quantity]) => quantity));
}
export const toInput = (date: string, row: DayRow): DayInput =>
  row.work_type
    ? { date, work_type: row.work_type, quantities: quantitiesOf(row), note: row.note || null }
    : { date, clear: true };

/** A day of an approved month is changed by a request. */
export const canRequest = (day: TimesheetDay, status: TimesheetStatus) =>
  !day.editable && !!day.entry && ['APPROVED', 'LOCKED'].includes(status);

/** What such a request starts with. */
export function wantedDay(day?: TimesheetDay) {
  const { work_type, hours, ot } = day ? fromDay(day) : { ...NOTHING, work_type: '' as const };
  return { work_type: work_type || ('ONSHORE' as const), hours, ot, reason: '' };
}
export function correctionOf(date: string, form: ReturnType<typeof wantedDay>): CorrectionInput {
  const { work_type, hours, ot, reason } = form;
  return { date, reason: reason.trim(), entry: { date, work_type, quantities: quantitiesOf({ hours, ot }) } };
}

const w = (key: string, values?: object) => textOf(`mobile.hr2.w.${key}`, { ...values });
const hours = (n: string) => `${n} ${i18n.t('mobile.hr2.w.hours_short')}`;

/** What kind of day it is: leave, a trip, or what the calendar says. */
export function dayTitle({ leave, trip_no, kind, scheduled, expected_hours, calendar_norm }: TimesheetDay): string {
  const what = leave
    ? leave.type + (leave.half_day ? ' ½' : '')
    : trip_no
      ? `${w('ts.trip')} ${trip_no}`
      : w(`day_kinds.${kind}`);
  const other = scheduled && !leave && Number(expected_hours) !== Number(calendar_norm);
  return other ? `${what} (${hours(dec(expected_hours))})` : what;
}

/** What is entered for it, and while nothing is changed what the server has made of that. */
export function daySummary(day: TimesheetDay, row: DayRow, changed: boolean): string {
  const made = (category: string) => (changed ? '' : amountIn(day, category));
  const holiday = made('ONSHORE_HOLIDAY_HOURS') || made('ONSHORE_REST_DAY_HOURS');
  const named = (key: string, value: string) => value && `${w(key)} ${value}`;
  return joined(
    row.work_type && codeText('mobile.hr2.w.work_types.', row.work_type),
    row.hours && hours(row.hours),
    named('ts.night', row.night),
    named('ts.ot_minutes', row.ot),
    named('ts.ot_hours', made('ONSHORE_OVERTIME_HOURS')),
    named('ts.holiday_rest', holiday),
    row.meal && w('ts.meal'),
    row.transport && w('ts.transport'),
  );
}
