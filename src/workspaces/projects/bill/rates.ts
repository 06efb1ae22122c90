import { changedFields } from '@/core/sameFields';
import { dec, sendDec } from '@/ui/numbers';
import type { PrjBilling, RatesInput } from '../billing';
import type { Project } from '../projects';

/** The typed rates: that of the project, and those of its people by user id. */
export type RatesForm = Record<string, string>;
export const PROJECT_RATE = 'project';

const shown = (rate: PrjBilling['hourly_rate']) => (rate ? dec(rate) : '');
export const ratesOf = ({ hourly_rate, member_rates }: PrjBilling): RatesForm => ({
  [PROJECT_RATE]: shown(hourly_rate),
  ...Object.fromEntries(member_rates.map(({ user_id, sale_rate }) => [user_id, shown(sale_rate)])),
});

/** Who can have a rate of his own: those who have one, then those who have tasks. */
export function ratedPeople({ users, tasks }: Pick<Project, 'users' | 'tasks'>, { member_rates }: PrjBilling) {
  const rated = new Set(member_rates.map(({ user_id }) => user_id));
  const owners = new Set(tasks.map(({ owner_id }) => owner_id));
  return [
    ...member_rates.map(({ user_id, name }) => ({ id: user_id, name: name || users[user_id] })),
    ...Object.entries(users)
      .filter(([id]) => owners.has(id) && !rated.has(id))
      .map(([id, name]) => ({ id, name })),
  ];
}

/** Sends the rate of the project, and of its people those that were changed. */
export function ratesBody(there: PrjBilling, form: RatesForm): RatesInput {
  const { [PROJECT_RATE]: project, ...members } = changedFields(ratesOf(there), form);
  return {
    hourly_rate: sendDec(project ?? ratesOf(there)[PROJECT_RATE]),
    members: Object.entries(members).map(([user_id, text = '']) => ({ user_id, sale_rate: sendDec(text) })),
  };
}
