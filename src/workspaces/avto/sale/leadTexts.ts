import type { TFunction } from 'i18next';
import { codeText } from '@/i18n/codeText';
import { fmtDateTime, joined, money } from '@/ui/format';
import { carTitle } from '../cars';
import type { ListedLead } from '../leads';

/** What a lead is called: by the customer's name, else by the phone. */
export const leadName = ({ customer }: Pick<ListedLead, 'customer'>): string => customer?.name || customer?.phone || '';

/** The car that is wanted, in stock or in the customer's words. */
export const wantedCar = ({ vehicle, wish }: Pick<ListedLead, 'vehicle' | 'wish'>): string =>
  vehicle ? carTitle(vehicle) : (wish ?? '');

export const budgetText = (t: TFunction, { budget, payment_wish }: ListedLead): string =>
  joined(
    budget !== null && t('salesA.budget_v', { v: money(budget) }),
    payment_wish && codeText('salesA.pw_', payment_wish),
  );

/** "Overdue: call · 24.12.2026 18:00"; empty where nothing was agreed. */
export function stepText(t: TFunction, { next_action, next_action_at, overdue }: ListedLead): string {
  const step = joined(next_action, next_action_at && fmtDateTime(next_action_at));
  return step && overdue ? `${t('salesA.overdue_now')} ${step}` : step;
}
