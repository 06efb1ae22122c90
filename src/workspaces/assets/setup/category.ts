import { dec, isBadNumber, sendDec } from '@/ui/numbers';
import type { FaLists } from '../lists';
import type { FaCategory, FaCategoryInput } from '../settings';

/** The accounts of a category, each with the codes that are usual for it, the likeliest first. */
export const CATEGORY_ACCOUNTS = {
  cost: ['1110', '111'],
  accum: ['1120', '112'],
  expense: ['5070', '721'],
  cip: ['113'],
  gain: ['4090', '611'],
  loss: ['5090', '731'],
} as const;
export type AccountName = keyof typeof CATEGORY_ACCOUNTS;
export const ACCOUNT_NAMES = Object.keys(CATEGORY_ACCOUNTS) as AccountName[];
/** A category can't do without these. */
export const REQUIRED: readonly AccountName[] = ['cost', 'accum', 'expense', 'cip'];

type Accounts = Record<AccountName, string>;
/** What the company's chart has of the usual accounts. */
export const usualAccounts = (accounts: FaLists['accounts'] = []) =>
  Object.fromEntries(
    ACCOUNT_NAMES.map((name) => [
      name,
      CATEGORY_ACCOUNTS[name].map((code) => accounts.find((one) => one.code === code)?.id).find(Boolean) ?? '',
    ]),
  ) as Accounts;

export type CategoryForm = Pick<FaCategoryInput, 'code' | 'name' | 'active' | 'method'> & {
  name_en: string;
  name_ru: string;
  factor: string;
  life: string;
  salvage: string;
  tax_group: string;
  /** One that nobody has chosen is the usual one. */
  accounts: Partial<Accounts>;
};
export const NEW_CATEGORY: CategoryForm = {
  ...{ code: '', name: '', name_en: '', name_ru: '', active: true },
  ...{ method: 'straight_line', factor: '', life: '60', salvage: '0', tax_group: '', accounts: {} },
};

export const formOf = (category: FaCategory): CategoryForm => ({
  code: category.code,
  name: category.name,
  name_en: category.name_en ?? '',
  name_ru: category.name_ru ?? '',
  active: category.active,
  method: category.method,
  factor: dec(category.declining_factor),
  life: String(category.useful_life_months),
  salvage: dec(category.salvage_pct),
  tax_group: category.tax_group ?? '',
  accounts: Object.fromEntries(ACCOUNT_NAMES.map((name) => [name, category[`${name}_account_id`] ?? ''])),
});

export const isComplete = ({ code, name, life }: CategoryForm, accounts: Accounts) =>
  !!code.trim() && !!name.trim() && Number(life) > 0 && REQUIRED.every((one) => accounts[one]);
export const isBadCategory = ({ factor, salvage }: CategoryForm) => isBadNumber(factor, salvage);

export const categoryOf = (form: CategoryForm, accounts: Accounts): FaCategoryInput => ({
  code: form.code.trim(),
  name: form.name.trim(),
  name_en: form.name_en.trim() || null,
  name_ru: form.name_ru.trim() || null,
  active: form.active,
  method: form.method,
  declining_factor: form.method === 'declining' ? (sendDec(form.factor) ?? '2') : null,
  useful_life_months: Number(form.life),
  salvage_pct: sendDec(form.salvage) ?? '0',
  cost_account_id: accounts.cost,
  accum_account_id: accounts.accum,
  expense_account_id: accounts.expense,
  cip_account_id: accounts.cip,
  gain_account_id: accounts.gain || null,
  loss_account_id: accounts.loss || null,
  tax_group: form.tax_group || null,
});
