import type { IconName } from '@/ui/icon';
import type { Tone } from '@/ui/theme';
import type { SubsContract, SubsStatus } from './contracts';

export type Step = 'activate' | 'trial' | 'suspend' | 'resume' | 'cancel' | 'reopen' | 'bill_now' | 'renewal_deal';
type Rule = { step: Step; icon: IconName; tone: Tone /** In every status without it. */; on?: readonly SubsStatus[] };

const OPEN = ['trial', 'active', 'suspended'] as const;
const RULES: readonly Rule[] = [
  { step: 'activate', icon: 'play-circle-outline', tone: 'green', on: ['draft'] },
  { step: 'trial', icon: 'timer-sand', tone: 'blue', on: ['draft'] },
  { step: 'suspend', icon: 'pause-circle-outline', tone: 'orange', on: ['active', 'trial'] },
  { step: 'resume', icon: 'play-circle-outline', tone: 'green', on: ['suspended'] },
  { step: 'cancel', icon: 'close-circle-outline', tone: 'red', on: ['draft', ...OPEN] },
  { step: 'reopen', icon: 'undo', tone: 'grey', on: ['cancelled'] },
  { step: 'bill_now', icon: 'receipt-text-plus-outline', tone: 'purple' },
  { step: 'renewal_deal', icon: 'handshake-outline', tone: 'teal', on: OPEN },
];

/** What can be done with a contract now. `bills`: the user may make invoices. */
export const stepsOf = ({ status, end_date, due_now }: SubsContract, bills: boolean): readonly Rule[] =>
  RULES.filter(({ step, on }) => {
    if (step === 'bill_now' && !(bills && due_now)) return false;
    if (step === 'renewal_deal' && !end_date) return false;
    return !on || on.includes(status);
  });
