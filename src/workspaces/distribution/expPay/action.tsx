import { useState } from 'react';
import { sameTerms } from '@/core/sameFields';
import { Notice } from '@/ui/notice';
import { useRowAction } from '@/ui/useRecord';
import { useWork } from '@/ui/working';
import { type ExpPayCard, fetchExpPayCard, type PlanOf, parseMonth } from '../expPay';
import { expPayError } from './text';

/** What an action has come to; `part`: some of it failed. */
export type Outcome = { text: string; part?: boolean };
export const OutcomeNotice = ({ of }: { of: Outcome | null }) =>
  of && <Notice tone={of.part ? 'red' : 'green'} text={of.text} />;

const RATE = ['month_rate', 'month_rate_manual'] as const;
/** What the user sees of a month when he decides about it. */
const AGREED: Record<string, readonly (keyof ExpPayCard)[]> = {
  rate: RATE,
  manual: RATE,
  approve: ['status', 'bonus', 'fixed_salary', 'total'],
  save: ['target', 'met_rates', 'met_default', 'not_met_rates', 'not_met_default'],
};
const agreed = (card: ExpPayCard | undefined, action: string) =>
  Object.fromEntries((AGREED[action] ?? []).map((name) => [name, card?.[name]]));

/** The decisions about one expeditor's month. Others can be decided about meanwhile, but not the whole month. */
export function usePayRow(card: ExpPayCard, month: string, reload: () => unknown) {
  const of = { ...parseMonth(month), user_id: card.user_id };
  const begin = useWork();
  const [last, say] = useState<Outcome | null>(null);
  const { busy, act, refusal } = useRowAction(reload, {
    title: '',
    errorText: expPayError,
    row: card,
    still: async (signal, action) =>
      !AGREED[action] || sameTerms(agreed(await fetchExpPayCard(of, false, signal), action), agreed(card, action)),
  });
  const run = (name: string, said: string, work: () => Promise<unknown>, after?: () => void) => {
    const end = begin();
    say(null);
    const done = () => {
      say({ text: said });
      after?.();
    };
    return act(name, work, done).finally(end);
  };
  const { plan_id } = card;
  /** For what a month without a plan does not have. */
  const decide = async (name: string, said: string, send: (plan: PlanOf) => Promise<unknown>, after?: () => void) => {
    if (plan_id) await run(name, said, () => send({ ...of, plan_id }), after);
  };
  return { busy, run, decide, notice: <OutcomeNotice of={refusal ? { text: refusal, part: true } : last} /> };
}
export type Decide = ReturnType<typeof usePayRow>['decide'];
