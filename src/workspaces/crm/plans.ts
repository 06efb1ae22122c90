import type { Amount } from '@/core/amount';
import { codeText } from '@/i18n/codeText';
import { i18n } from '@/i18n/i18n';
import { money } from '@/ui/format';
import { numberOf } from '@/ui/numbers';
import { type Cycle, PLAN_KINDS, type PlanKind, type PricePlan } from './meta';

/** The kinds that have plans, each with its own in their order. */
export const plansByKind = (plans: readonly PricePlan[]): [PlanKind, PricePlan[]][] =>
  PLAN_KINDS.map((kind): [PlanKind, PricePlan[]] => [kind, plans.filter((plan) => plan.kind === kind)]).filter(
    ([, rows]) => rows.length > 0,
  );
export const inOrder = (plans: readonly PricePlan[]) => [...plans].sort((a, b) => (a.sort ?? 0) - (b.sort ?? 0));

/** An amount with the period that it is for. */
export const perCycle = (amount: Amount, cycle: Cycle) =>
  cycle === 'once' ? money(amount) : `${money(amount)} / ${codeText('crm.deal.per.', cycle)}`;

/** What a plan costs, to somebody who chooses it. */
export function planRule({ price, per_user_price, included_users, cycle }: PricePlan): string {
  const { t } = i18n;
  if (per_user_price == null) return perCycle(price, cycle);
  const base = money(price);
  const per = codeText('crm.deal.per.', cycle);
  const extra = money(per_user_price);
  if (numberOf(included_users) > 0) return t('crm.offer2.rule_included', { base, n: included_users, extra, per });
  return numberOf(price) > 0
    ? t('crm.offer2.rule_base_user', { base, extra, per })
    : t('crm.offer2.rule_user', { extra, per });
}

/** The same in short, for who keeps the list. */
export function planPrice({ price, per_user_price, included_users }: PricePlan): string {
  const { t } = i18n;
  const parts = [
    numberOf(price) !== 0 && money(price),
    per_user_price != null && `+ ${money(per_user_price)} / ${t('mobile.crm2.plans.user')}`,
    numberOf(included_users) > 0 && t('mobile.crm2.plans.included_n', { n: included_users }),
  ];
  return parts.filter(Boolean).join(' ') || money(0);
}
