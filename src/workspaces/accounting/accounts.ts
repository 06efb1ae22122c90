import { post, put } from '@/core/api';
import { createsRecord, savesRecord } from '@/core/booked';
import { type AccountSlot, fetchAllAccounts, type GlAccount } from '@/core/company/ledgerAccounts';
import { pathId } from '@/core/paths';
import { ownName } from '@/i18n/ownName';

export const ACCOUNT_TYPES = ['asset', 'liability', 'equity', 'revenue', 'expense', 'off_balance'] as const;
export const NATURES = ['debit', 'credit', 'active_passive'] as const;
export type Nature = (typeof NATURES)[number];
/** The side on which accounts of a type usually have their balance. */
export const natureOf = (type: string): Nature =>
  ['liability', 'equity', 'revenue'].includes(type) ? 'credit' : 'debit';

/** What an account can be set to, in the order of the switches. */
export const FLAGS = {
  manual_posting: 'mobile.acc3.gl.flag_manual_posting',
  currency_accounting: 'mobile.acc3.gl.flag_currency',
  quantity_accounting: 'mobile.acc3.gl.flag_quantity',
  reconciliation_required: 'mobile.acc3.gl.flag_reconciliation',
  is_group: 'mobile.acc3.gl.flag_group',
  blocked: 'mobile.acc3.gl.flag_blocked',
  active: 'mobile.acc3.acc.active',
} as const;
export type Flag = keyof typeof FLAGS;
export const FLAG_NAMES = Object.keys(FLAGS) as Flag[];

/** An account with all that its editor keeps. */
export type ChartAccount = GlAccount &
  Partial<Record<Flag, boolean>> & {
    nature?: Nature;
    parent_id?: string | null;
    active_from?: string | null;
    active_to?: string | null;
    /** Something has been posted to it. */
    in_use?: boolean;
  };
export const fetchChart = () => fetchAllAccounts() as Promise<ChartAccount[]>;

// ---------------------------------------------------------------- the list

const DEEPEST = 6;
/** How many known accounts stand above each one. */
export function depthsOf(accounts: readonly ChartAccount[]) {
  const byId = new Map(accounts.map((one) => [one.id, one]));
  const above = ({ parent_id }: ChartAccount) => (parent_id ? byId.get(parent_id) : undefined);
  return new Map(
    accounts.map((one) => {
      let depth = 0;
      for (let up = above(one); up && depth < DEEPEST; up = above(up)) depth++;
      return [one.id, depth];
    }),
  );
}

/** The account's name in the user's language, where the chart has one. */
export function accountName({ name, name_ru, name_en }: Pick<GlAccount, 'name' | 'name_ru' | 'name_en'>, lang: string) {
  return ownName(lang, name, name_ru, name_en);
}

/** What an account is found by. */
export const searchTexts = ({ code, name, name_ru, name_en }: ChartAccount) => [code, name, name_ru, name_en];

// ---------------------------------------------------------------- the editor

export type Slot = Pick<AccountSlot, 'dimension_type_id' | 'required' | 'turnover_only'>;
export const MOST_SLOTS = 3;
export type AccountForm = Record<Flag, boolean> & {
  code: string;
  type: string;
  nature: Nature;
  name: string;
  name_ru: string;
  name_en: string;
  parent_id: string | null;
  active_from: string;
  active_to: string;
  slots: Slot[];
};

export const formOf = (account: ChartAccount | null): AccountForm => ({
  code: account?.code ?? '',
  type: account?.type ?? 'expense',
  nature: account?.nature ?? natureOf(account?.type ?? 'expense'),
  name: account?.name ?? '',
  name_ru: account?.name_ru ?? '',
  name_en: account?.name_en ?? '',
  parent_id: account?.parent_id ?? null,
  active_from: account?.active_from ?? '',
  active_to: account?.active_to ?? '',
  is_group: account?.is_group ?? false,
  manual_posting: account?.manual_posting ?? true,
  currency_accounting: account?.currency_accounting ?? false,
  quantity_accounting: account?.quantity_accounting ?? false,
  reconciliation_required: account?.reconciliation_required ?? false,
  blocked: account?.blocked ?? false,
  active: account?.active ?? true,
  slots: (account?.dimensions ?? []).map(({ dimension_type_id, required, turnover_only }) => ({
    dimension_type_id,
    required,
    turnover_only,
  })),
});

export const bodyOf = ({ slots, ...form }: AccountForm) => ({
  ...form,
  code: form.code.trim(),
  name: form.name.trim(),
  name_ru: form.name_ru.trim() || null,
  name_en: form.name_en.trim() || null,
  active_from: form.active_from || null,
  active_to: form.active_to || null,
  dimensions: slots.filter((slot) => slot.dimension_type_id),
});
type AccountBody = ReturnType<typeof bodyOf>;

const PATH = '/accounting/accounts';
const createAccount = createsRecord({
  kind: 'gl_account',
  of: (_: AccountBody) => 'new',
  list: fetchChart,
  same: (there, { code, name }) => there.code === code && there.name === name,
  name: ({ code, name }) => `${code} ${name}`,
  send: (body, signal) => post<ChartAccount>(PATH, body, { signal }),
});
/** Without an id a new one. */
export const saveAccount = savesRecord(createAccount, (id, body) => put<ChartAccount>(`${PATH}/${pathId(id)}`, body));
