import { inAzOrder } from '@/ui/azOrder';
import { num, roundMoney } from '@/ui/numbers';
import type { KassaState } from '../kassa';

export type Target = KassaState['targets'][number];

const GROUPS = ['kassa', 'expeditor', 'bank'];

export const sortedTargets = (targets: readonly Target[]): Target[] =>
  inAzOrder(targets, ({ name }) => name).sort((a, b) => GROUPS.indexOf(a.group) - GROUPS.indexOf(b.group));

/** The one cash desk there is; with several the agent chooses. */
export function onlyKassa(targets: readonly Target[]): string | null {
  const desks = targets.filter(({ group }) => group === 'kassa');
  return desks.length === 1 ? desks[0].id : null;
}

type Read = { amount: number } | { fault: 'amount_invalid' | 'more_than_available' };

/** The amount to send, in whole qəpik. What is free is compared with the amount as it was typed. */
export function readAmount(text: string, free: number): Read {
  const typed = num(text.replace(/\s/g, ''));
  const amount = roundMoney(typed);
  if (!(amount > 0)) return { fault: 'amount_invalid' };
  if (typed - free > 0.001 + 1e-9) return { fault: 'more_than_available' };
  return { amount };
}
