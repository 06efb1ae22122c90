import { addDays, hourOf, today } from '@/ui/days';
import { aboveZero, isNoNumber } from '@/ui/numbers';
import { orNull } from '@/ui/orNull';
import type { NewLead } from '../leads';
import { isBadPrice } from '../numbers';
import { type LeadSource, NEXT_WHEN, type NextWhen, type PayWish } from '../salesKit';

// What the form of a new lead holds, and what is sent of it.

export type LeadForm = {
  name: string;
  phone: string;
  source: LeadSource;
  vehicle: string | null;
  wish: string;
  budget: string;
  payment_wish: PayWish | null;
  trade_in_note: string;
  next_action: string;
  when: NextWhen | null;
  note: string;
};

export const NEW_LEAD: LeadForm = {
  ...{ name: '', phone: '', source: 'walk_in', vehicle: null, wish: '', budget: '', payment_wish: null },
  ...{ trade_in_note: '', next_action: '', when: 'tom10', note: '' },
};

/** The instant of a quick time, from now on; null for none. */
export function instantOf(when: NextWhen | null): string | null {
  const chosen = NEXT_WHEN.find((one) => one.key === when);
  return chosen ? hourOf(addDays(today(), chosen.day), chosen.hour) : null;
}

/** Whether a budget may mean thousands: "23.500". What is no number at all counts as none. */
export const isUnclearBudget = (typed: string): boolean => isBadPrice(typed) && !isNoNumber(typed);

export const newLeadOf = (form: LeadForm): NewLead => ({
  name: orNull(form.name),
  phone: form.phone.trim(),
  source: form.source,
  vehicle_id: form.vehicle,
  wish: orNull(form.wish),
  budget: aboveZero(form.budget) || null,
  payment_wish: form.payment_wish,
  trade_in_note: orNull(form.trade_in_note),
  next_action: orNull(form.next_action),
  next_action_at: instantOf(form.when),
  note: orNull(form.note),
});
