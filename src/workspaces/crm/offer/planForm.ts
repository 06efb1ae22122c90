import { i18n } from '@/i18n/i18n';
import { dec, dotted } from '@/ui/numbers';
import { isBadBudget } from '../campaign/form';
import type { PricePlan, PricePlanInput } from '../meta';

type Words = 'name' | 'code' | 'product' | 'unit' | 'description';
type Numbers = 'price' | 'per_user_price' | 'included_users';
export type PlanForm = Record<Words | Numbers, string> & Pick<PricePlan, 'kind' | 'cycle' | 'is_active' | 'sort'>;

export const NEW_PLAN: PlanForm = {
  ...{ name: '', code: '', product: '', unit: '', description: '', price: '', per_user_price: '', included_users: '' },
  ...{ kind: 'subscription', cycle: 'month', is_active: true, sort: null },
};
export const planForm = (plan: PricePlan): PlanForm => {
  const { name, code, product, unit, description, kind, cycle, is_active, sort } = plan;
  return {
    ...{ name, code: code ?? '', product: product ?? '', unit: unit ?? '', description: description ?? '' },
    ...{ price: dec(plan.price), per_user_price: dec(plan.per_user_price), included_users: dec(plan.included_users) },
    ...{ kind, cycle, is_active, sort },
  };
};

export function planFault({ name, price, per_user_price, included_users }: PlanForm): string | null {
  if (!name.trim()) return i18n.t('crm.errors.name_required');
  const isBad = isBadBudget(price) || isBadBudget(per_user_price) || !/^\d{0,6}$/.test(included_users.trim());
  return isBad ? i18n.t('mobile.crm2.bad_number') : null;
}

export function planBody({ price, per_user_price, included_users, sort, ...form }: PlanForm): PricePlanInput {
  const text = (name: Words) => form[name].trim() || null;
  return {
    ...{ code: text('code'), name: form.name.trim(), product: text('product'), kind: form.kind, cycle: form.cycle },
    price: dotted(price) || '0',
    per_user_price: dotted(per_user_price) || null,
    included_users: included_users.trim() ? Number(included_users) : null,
    ...{ unit: text('unit'), description: text('description'), is_active: form.is_active },
    ...(sort != null && { sort }),
  };
}
