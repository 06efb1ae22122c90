import { sendDec } from '@/ui/numbers';
import { TRIP_TYPES, type TripInput } from '../trips';

/** Days that nobody has touched are empty, and become today. */
export const START = {
  ...{ employee: '', type: TRIP_TYPES[0] as (typeof TRIP_TYPES)[number], destination: '', purpose: '' },
  ...{ start: '', end: '', allowance: '', advance: '' },
};
export type TripForm = typeof START;

/** The last day goes along with a first one that would be after it. */
export const withStart = ({ end }: TripForm, start: string, today: string): Partial<TripForm> =>
  start > (end || today) ? { start, end: start } : { start };

/** `own`: the signed-in employee's, who names neither himself nor any money. */
export function bodyOf(form: TripForm, own: boolean, today: string): TripInput {
  const wanted = {
    trip_type: form.type,
    destination: form.destination,
    purpose: form.purpose || null,
    start_date: form.start || today,
    end_date: form.end || today,
  };
  if (own) return wanted;
  const { employee, allowance, advance } = form;
  return {
    ...wanted,
    employee_id: employee || null,
    daily_allowance: sendDec(allowance),
    advance_amount: sendDec(advance),
  };
}
