import type { ParseKeys } from 'i18next';
import { keysOf, newKey } from '@/core/mergeRows';
import { i18n } from '@/i18n/i18n';
import { undivided } from '@/ui/format';
import { dec, dotted, isBadMoney, numberOf } from '@/ui/numbers';
import type { ModifierGroup, ModifierGroupInput } from '../menu';
import { priceChange } from '../texts';

export type OptionForm = {
  key: string;
  name: string;
  price_delta: string;
  is_default: boolean;
  active: boolean;
};
/** A group as it is edited, its numbers as typed. */
export type GroupForm = {
  name: string;
  required: boolean;
  min: string;
  max: string;
  free: string;
  modifiers: OptionForm[];
};

export const NEW_GROUP: GroupForm = { name: '', required: false, min: '0', max: '1', free: '0', modifiers: [] };
export const newOption = (): OptionForm => ({
  ...{ key: newKey(), name: '', price_delta: '0', is_default: false, active: true },
});

export const groupForm = ({
  name,
  required,
  min_select,
  max_select,
  free_count,
  modifiers,
}: ModifierGroup): GroupForm => {
  const keys = keysOf(modifiers, (one) => one.name);
  return {
    ...{ name, required, min: dec(min_select), max: dec(max_select), free: dec(free_count ?? 0) },
    modifiers: modifiers.map(({ name, price_delta, is_default, active }, i) => ({
      ...{ key: keys[i], name, price_delta: dec(price_delta), is_default: !!is_default, active },
    })),
  };
};

/** Why it can't be saved; null when it can. Which numbers go together the server knows. */
export function groupFault({ name, modifiers }: GroupForm): ParseKeys | null {
  if (!name.trim()) return 'mobile.rest2.mod.err_name';
  return isBadMoney(...modifiers.map(({ price_delta }) => price_delta)) ? 'mobile.crm2.bad_number' : null;
}

export const optionAsSent = ({ name, price_delta, is_default, active }: OptionForm) => ({
  ...{ name: name.trim(), price_delta: dotted(price_delta) || '0', is_default, active },
});
const whole = (text: string) => Math.max(0, Math.round(numberOf(text)));

export const groupBody = (form: GroupForm, now: ModifierGroup | null): ModifierGroupInput => ({
  name: form.name.trim(),
  required: form.required,
  ...{ min_select: whole(form.min), max_select: whole(form.max), free_count: whole(form.free) },
  active: now?.active ?? true,
  modifiers: form.modifiers
    .filter(({ name }) => name.trim())
    .map((one, sort_order) => ({ ...optionAsSent(one), sort_order })),
});

/** Whether something must be chosen, and how many: "Məcburi", "1–3". */
export const groupTerms = ({ required, min_select, max_select }: ModifierGroup) => [
  i18n.t(required ? 'mobile.rest2.mod.required' : 'mobile.rest2.mod.optional'),
  undivided(`${min_select}–${max_select}`),
];
/** "Pendir (+1,50), Soğansız" */
export const optionsText = (options: ModifierGroup['modifiers']): string =>
  options
    .map(({ name, price_delta }) => {
      const change = priceChange(price_delta);
      return change ? `${name} (${change})` : name;
    })
    .join(', ');
