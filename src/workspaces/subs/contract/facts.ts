import { i18n } from '@/i18n/i18n';
import { joined, money } from '@/ui/format';
import type { ListedContract } from '../contracts';

const SOON = 30; // days

/** It ends soon, and somebody should see to that. */
export const isEnding = ({ status, renewal_in_days: days }: ListedContract) =>
  ['trial', 'active'].includes(status) && typeof days === 'number' && days <= SOON;

export const overdueText = ({ overdue_amount, overdue_days }: ListedContract) =>
  joined(
    `${i18n.t('mobile.subs4.overdue')}: ${money(overdue_amount)}`,
    i18n.t('mobile.subs4.days_n', { count: overdue_days }),
  );
